/*
 * Serves each player's gifts over HTTP: a game posts a gift, lists the mailbox and claims gifts
 * one by one. Answer checks that the caller owns the mailbox, then hands over to Add or Take. Both
 * save the state before they reply, and both remember the request's key, so a repeated request
 * changes nothing.
 */
#include "standins/platform/more/LocalMailbox.h"

#include <algorithm>

#include "engine/base/Uuid.h"

namespace Stratolance {

std::optional<Engine::HttpAnswer> LocalMailbox::Answer(const ServiceCall& call) {
    const bool adds = call.Is("POST v2/games/*/players/*/claims");
    if (!adds && !call.Is("games/*/players/*/claims/**")) return std::nullopt;
    // The route for adding has "v2" in front, which moves the later parts by one: the player is
    // part 4 there and part 3 elsewhere.
    const std::string &game = call.path[adds ? 2 : 1], &player = call.path[adds ? 4 : 3];
    if (call.player.empty()) return Refuse(401, "wrong player or token");
    if (player != call.player) return Refuse(403, "another player's mailbox");

    const std::string mailbox = game + "/" + player;
    if (adds) return Add(mailbox, call);
    if (call.Is("GET games/*/players/*/claims")) return Reply({{"claims", state->claims[mailbox]}});
    if (call.Is("PUT games/*/players/*/claims/*/claim")) {
        return Take(mailbox, call.path[5], std::string(call.http.Header("Idempotency-Key")));
    }
    return Refuse(404, "no such route");
}

Engine::HttpAnswer LocalMailbox::Add(const std::string& mailbox, const ServiceCall& call) {
    const Engine::Json given = call.body.value("claim", Engine::Json::object());
    if (!given.is_object()) return Refuse(400, "a claim is an object");
    const std::string key = mailbox + "/" + std::string(call.http.Header("Idempotency-Key"));
    // Without the header the key is "GAME/PLAYER/". Such requests are neither looked up nor
    // remembered, or the second gift without a key would pass for the first.
    if (const std::string* added = key.ends_with('/') ? nullptr : state->added.Find(key)) {
        const auto& claims = state->claims[mailbox];
        const auto known = std::ranges::find(claims, *added, [](auto& claim) { return TextOf(claim, "id"); });
        if (known != claims.end()) return Reply({{"successfulClaims", {*known}}});
    }
    const Engine::Json claim{{"id", Engine::NewUuid()},
                             {"type", "claim"},
                             {"releaseEpoch", Engine::DateTime::SystemNow().ToUnixSeconds()},
                             {"message", TextOf(given, "message")},
                             {"resources", given.value("resources", Engine::Json::object())},
                             {"claimed", false}};
    state->claims[mailbox].push_back(claim);
    if (!key.ends_with('/')) state->added[key] = TextOf(claim, "id");
    state.Save();
    return Reply({{"successfulClaims", {claim}}});
}

// Claimed gifts stay in the list with their flag set, so that a repeat still finds them. If key
// "a" took the gift, "a" succeeds again and "b" is told that it was claimed before. A claim
// without a key isn't remembered, so its repeat fails too.
Engine::HttpAnswer LocalMailbox::Take(const std::string& mailbox, const std::string& claimId, const std::string& key) {
    for (Engine::Json& claim : state->claims[mailbox]) {
        if (TextOf(claim, "id") != claimId) continue;
        if (claim["claimed"] == true) {
            const std::string* first = state->taken.Find(claimId);
            if (first && *first == key) return Reply({{"success", true}});
            return Reply({{"success", false}, {"message", "It was claimed before"}});
        }
        claim["claimed"] = true;
        if (!key.empty()) state->taken[claimId] = key;
        state.Save();
        return Reply({{"success", true}});
    }
    return Refuse(404, "no such claim");
}

}  // namespace Stratolance
