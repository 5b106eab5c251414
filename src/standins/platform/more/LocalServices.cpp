/*
 * Answers the game's platform requests on this machine from a state in memory. The listener passes
 * each request to Answer, which parses the body, splits the path and finds out who is calling.
 * Route then tries the routes that work without a login, next the other services in their order,
 * and last the routes that need a login. Handlers that change the state call Save before they
 * reply, which writes the whole state to the file.
 */
#include "standins/platform/more/LocalServices.h"

#include <algorithm>

#include "engine/base/Crypto.h"
#include "engine/base/Text.h"
#include "engine/world/ProgramFolders.h"
#include "libs/persistence/FilePersistency.h"
#include "standins/platform/LocalEvents.h"
#include "standins/platform/LocalLiveOps.h"
#include "standins/platform/LocalNews.h"
#include "standins/platform/LocalPlaytests.h"
#include "standins/platform/LocalSupport.h"
#include "standins/platform/more/LocalChatRooms.h"
#include "standins/platform/more/LocalClans.h"
#include "standins/platform/more/LocalConfigurations.h"
#include "standins/platform/more/LocalCrossPromo.h"
#include "standins/platform/more/LocalFriends.h"
#include "standins/platform/more/LocalLeaderboards.h"
#include "standins/platform/more/LocalMailbox.h"
#include "standins/platform/more/LocalPlayerJourneys.h"
#include "standins/platform/more/LocalStore.h"
#include "standins/platform/more/LocalWallet.h"

namespace Stratolance {
namespace {

using Engine::HttpAnswer;
using Engine::HttpCall;
using Engine::Json;

// Publish and the lookups must build the same key. The account comes first, so two players can use
// the same document id: "A/save" and "B/save" are different entries.
std::string KeyOf(const std::string& accountId, const std::string& documentId) {
    return accountId + "/" + documentId;
}

/// Large enough for the recording of a whole match.
constexpr size_t LongestRequest = 64 << 20;
// Both the default and the upper limit for a link's life: 30 days, or 2,592,000 seconds.
constexpr int64_t SecondsOfALink = 30 * 24 * 3600;

// A link is already expired in the very second of its timestamp. MakeDeepLink writes that field
// into each link, so at() finds it.
bool HasExpired(const Json& link) {
    return link.at("expiration_timestamp").get<int64_t>() <= Engine::DateTime::SystemNow().ToUnixSeconds();
}

}  // namespace

// The order counts, because Route takes the first answer that it gets.
std::vector<std::unique_ptr<LocalService>> MakeLocalServices(const std::filesystem::path& folder) {
    std::vector<std::unique_ptr<LocalService>> services;
    auto wallets = std::make_unique<LocalWallet>(folder);
    // The store keeps to the wallet object itself, so it must be made before the pointer is moved
    // away on the next line. Moving the pointer leaves the object where it is.
    services.push_back(std::make_unique<LocalStore>(folder, *wallets));
    services.push_back(std::move(wallets));
    services.push_back(std::make_unique<LocalLiveOps>(folder / "liveops"));
    services.push_back(std::make_unique<LocalEvents>(folder));
    services.push_back(std::make_unique<LocalNews>(Engine::FindContentFolder()));
    services.push_back(std::make_unique<LocalPlaytests>(folder));
    services.push_back(std::make_unique<LocalConfigurations>(folder / "configuration"));
    auto clans = std::make_unique<LocalClans>(folder);
    services.push_back(std::make_unique<LocalLeaderboards>(folder, *clans));
    services.push_back(std::make_unique<LocalFriends>(folder));
    // Added only now because the leaderboards needed the reference first; after the move, the
    // local pointer is null.
    services.push_back(std::move(clans));
    services.push_back(std::make_unique<LocalMailbox>(folder));
    services.push_back(std::make_unique<LocalSupport>(folder));
    services.push_back(std::make_unique<LocalPlayerJourneys>(folder, folder / "liveops/journeys.json"));
    services.push_back(std::make_unique<LocalCrossPromo>(folder));
    services.push_back(std::make_unique<LocalChatRooms>(folder));
    return services;
}

// The path is made absolute before its folder is taken. A bare "data.json" has an empty parent
// path, which would make the other services keep their data in memory. An empty path is passed on
// as it is, since it asks for just that.
LocalServices::LocalServices(std::filesystem::path path, uint16_t port)
    : file(std::move(path)),
      others(MakeLocalServices(file.empty() ? file : std::filesystem::absolute(file).parent_path())),
      listener("127.0.0.1", port, [this](const HttpCall& call) { return Answer(call); }, nullptr, LongestRequest) {
    if (file.empty()) return;
    // If nothing was stored yet, the state stays empty.
    if (auto stored = Harrowen::FilePersistency(file.string()).Read<State>()) state = std::move(*stored);
}

void LocalServices::Save() const {
    if (!file.empty()) Harrowen::FilePersistency(file.string()).Write(state);
}

// Handlers can rely on a body that is an object: an empty body or a zip archive becomes an empty
// one, and the archive's bytes remain available in http.body. The try block includes Route, so a
// JsonError from a handler is also answered with 400.
HttpAnswer LocalServices::Answer(const HttpCall& http) {
    try {
        const bool isArchive = http.Header("Content-Type") == "application/zip";
        const Json body = http.body.empty() || isArchive ? Json::object() : Engine::ParseJson(http.body, "body");
        if (!body.is_object()) return Refuse(400, "not an object");
        // The first part is empty: the path begins with a slash.
        const std::vector<std::string> path = Engine::Split(http.path, "/");
        return Route({http, body, {path.begin() + 1, path.end()}, Caller(http)});
    } catch (const Engine::JsonError& error) {
        return Refuse(400, error.what());
    }
}

// Creating an account, authenticating and finding an account through a provider come first,
// because the game may not have a token yet.
HttpAnswer LocalServices::Route(const ServiceCall& call) {
    const Json& body = call.body;
    const std::string& caller = call.player;
    if (call.Is("POST accounts")) return CreateAccount(body);
    if (call.Is("POST accounts:authenticate")) return Authenticate(body);
    if (call.Is("POST exchange")) return ExchangeCode(body);
    if (call.Is("providers/*/accounts")) return LinkedAccount(call);
    if (call.Is("POST user-report/*")) {
        // Only the number of reports is kept, and the new count is the id: the first report gets
        // "1".
        ++state.reports;
        Save();
        return Reply({{"report_id", std::to_string(state.reports)}});
    }
    if (call.Is("GET deeplink/*")) {
        const Json* link = state.deepLinks.Find(call.path[1]);
        // Expired links stay in the state until MakeDeepLink removes them, so they must be treated
        // as missing here.
        return link && !HasExpired(*link) ? Reply({{"deep_link", *link}}) : Refuse(404, "no such link");
    }

    // A service returns nullopt for routes that aren't its own. This loop runs before the login
    // check, so services that need a login must check call.player themselves, as LocalMailbox
    // does.
    for (auto& other : others) {
        if (auto answer = other->Answer(call)) return std::move(*answer);
    }

    // All other routes need a login.
    if (caller.empty()) return Refuse(401, "wrong player or token");
    // This path has a single part, so it must be handled before the check that demands two.
    if (call.Is("POST deeplink")) return MakeDeepLink(caller, body);
    if (call.path.size() < 2) return Refuse(404, "no such route");
    const std::string& id = call.path[1];
    // From here on an account route has the caller's own id, which Caller found among the
    // accounts, so at(id) below can't fail.
    if (call.Is("GET accounts/**") && id != caller) return Refuse(403, "another player's account");
    if (call.Is("GET accounts/*/providers")) return Reply({{"providers", ProvidersOf(id)}});
    if (call.Is("GET accounts/*")) return Reply({{"account", state.accounts.at(id)}});
    if (call.Is("documents/*")) {
        if (call.http.method == "POST") return Publish(state.documents, caller, id, body);
        // The key is built from the caller and not from the request's path, so players reach only
        // their own documents.
        const Json* document = state.documents.Find(KeyOf(caller, id));
        return document ? Reply({{"document", *document}}) : Refuse(404, "no such document");
    }
    if (call.Is("POST public-documents/*")) return Publish(state.publicDocuments, caller, id, body);
    if (call.Is("POST get-public-documents/*")) return PublicDocuments(id, body);
    return Refuse(404, "no such route");
}

// An unknown id and a wrong token give the same empty result. It can't be confused with a player,
// because CreateAccount refuses empty ids.
std::string LocalServices::Caller(const HttpCall& call) const {
    const std::string id(call.Header("Harrowen-Platform-Player-Id"));
    const Json* account = state.accounts.Find(id);
    return account && TextOf(*account, "securityToken") == call.Header("Harrowen-Platform-Player-Token") ? id : "";
}

HttpAnswer LocalServices::CreateAccount(const Json& body) {
    const std::string id = TextOf(body, "id");
    if (id.empty()) return Refuse(400, "no id");
    const Json data = body.value("accountData", Json::object());
    if (const Json* known = state.accounts.Find(id)) {
        // If the request comes from the same device, it missed the first answer, which had the account's only token.
        const std::string device = TextOf(data, "fiu");
        // Two missing device ids would be equal, so an empty one must not count as the same
        // device.
        const bool same = !device.empty() && TextOf((*known)["accountData"], "fiu") == device;
        return same ? Reply({{"account", *known}}) : Refuse(409, "the account exists");
    }
    const Json now = Engine::ToJson(Engine::DateTime::SystemNow());
    // The token is made only here. Its 32 random bytes become 64 hex digits.
    state.accounts[id] = {{"tenantId", TextOf(body, "tenantId")},
                          {"id", id},
                          {"securityToken", Engine::Hex(Engine::RandomBytes(32))},
                          {"lastLogin", now},
                          {"createdAt", now},
                          {"updatedAt", now},
                          {"accountData", data}};
    Save();
    return Reply({{"account", state.accounts.at(id)}});
}

// The token is taken from the body, not from the headers that Caller reads. The account data is
// replaced as a whole, so CreateAccount later compares with the device of the latest login.
HttpAnswer LocalServices::Authenticate(const Json& body) {
    const std::string id = TextOf(body, "accountId");
    Json* account = state.accounts.Find(id);
    if (!account) return Refuse(404, "no such account");
    if (TextOf(*account, "securityToken") != TextOf(body, "securityToken")) return Refuse(401, "wrong token");
    (*account)["lastLogin"] = Engine::ToJson(Engine::DateTime::SystemNow());
    (*account)["accountData"] = body.value("accountData", Json::object());
    Save();
    return Reply({{"accountId", id}});
}

// Leaves out the token's hash, which the game has no use for.
Json LocalServices::ProvidersOf(const std::string& accountId) const {
    Json providers = Json::array();
    for (const Link& link : state.links) {
        if (link.accountId != accountId) continue;
        providers.push_back({{"providerName", link.providerName}, {"providerUserId", link.providerUserId}});
    }
    return providers;
}

// GET finds the account of a provider's user, PUT removes the caller's links to the provider, and
// other methods add a link. A provider's user belongs to one account at most.
HttpAnswer LocalServices::LinkedAccount(const ServiceCall& call) {
    const std::string &provider = call.path[1], &owner = call.player;
    const auto answer = [this](const std::string& id) {
        return Reply({{"account", state.accounts.at(id)}, {"providers", ProvidersOf(id)}});
    };
    const bool asks = call.http.method == "GET";
    // GET needs no login, since it serves players who are still looking for their account. Changes
    // need one, and the body must name the same account.
    if (!asks && (owner.empty() || owner != TextOf(call.body, "accountId"))) {
        return Refuse(401, "wrong player or token");
    }
    if (call.http.method == "PUT") {
        // Handled before the user and token are read, because unlinking needs neither.
        std::erase_if(state.links,
                      [&](const Link& link) { return link.providerName == provider && link.accountId == owner; });
        Save();
        return answer(owner);
    }
    // GET sends its values in the query, the other methods in the body.
    const auto textOf = [&](const char* name) {
        return asks ? std::string(call.http.Query(name)) : TextOf(call.body, name);
    };
    const std::string user = textOf("providerUserId"), token = textOf("providerUserToken");
    if (user.empty() || token.empty()) return Refuse(400, "no provider's user");
    const std::string hash = Engine::Hex(Engine::Sha256(token));
    for (const Link& link : state.links) {
        if (link.providerName != provider || link.providerUserId != user) continue;
        if (link.tokenHash != hash) return Refuse(401, "wrong provider's token");
        // Linking the same user to the same account again succeeds without adding a second link.
        return asks || link.accountId == owner ? answer(link.accountId) : Refuse(409, "linked to another account");
    }
    if (asks) return Refuse(404, "linked to no account");
    state.links.push_back({provider, user, owner, hash});
    Save();
    return answer(owner);
}

// Nothing is stored: the token is computed from the provider and the code, so the same code from
// two providers gives different tokens. The access token is new each time.
HttpAnswer LocalServices::ExchangeCode(const Json& body) {
    const std::string code = TextOf(body, "code"), provider = TextOf(body, "provider");
    if (code.empty() || provider.empty()) return Refuse(400, "no code or provider");
    // The same code gives the same token again, so the player finds their account.
    return Reply({{"token", Engine::Hex(Engine::Sha256(provider + " " + code))},
                  {"accessToken", Engine::Hex(Engine::RandomBytes(16))},
                  {"metadata", Json::object()}});
}

// Replaces an earlier document with the same key. The map must be one of those in the state, or
// Save wouldn't write it.
HttpAnswer LocalServices::Publish(Engine::OrderedMap<std::string, Json>& documents, const std::string& account,
                                  const std::string& id, const Json& body) {
    Json document{{"documentId", id}, {"timestampMilli", Engine::DateTime::SystemNow().ToUnixMilliseconds()}};
    // Copied before the data is added, so the answer has only the id and the time.
    const Json answer = document;
    document["data"] = body.value("document", Json());
    documents[KeyOf(account, id)] = std::move(document);
    Save();
    return Reply(answer);
}

HttpAnswer LocalServices::MakeDeepLink(const std::string& account, const Json& body) {
    const std::string domain = TextOf(body, "domain");
    if (domain.empty() || TextOf(body, "action_id").empty()) return Refuse(400, "no domain or action");
    // Collected first and erased afterwards, because erasing from the map during the loop could
    // invalidate its iterators.
    std::vector<std::string> expired;
    for (const auto& [id, link] : state.deepLinks) {
        if (HasExpired(link)) expired.push_back(id);
    }
    for (const std::string& id : expired) state.deepLinks.erase(id);

    const std::string id = Engine::Hex(Engine::RandomBytes(6));
    const Json wanted = body.value("seconds_to_expire", Json(0));
    // Zero, negative numbers and anything but an integer give the default. With the limit below,
    // 3600 lasts an hour, while 0 and 5,000,000 both last 30 days.
    const int64_t seconds = wanted.is_number_integer() && wanted > 0 ? wanted.get<int64_t>() : SecondsOfALink;
    state.deepLinks[id] = {
        {"action_id", TextOf(body, "action_id")},
        {"short_id", id},
        {"creator_account_id", account},
        {"domain", domain},
        {"short_link", "https://" + domain + "/" + id},
        {"payload", TextOf(body, "payload")},
        {"expiration_timestamp", Engine::DateTime::SystemNow().ToUnixSeconds() + std::min(seconds, SecondsOfALink)}};
    Save();
    return Reply({{"deep_link", state.deepLinks.at(id)}});
}

// Accounts without such a document are skipped, so the answer can be shorter than the request.
// Each entry names its account for that reason.
HttpAnswer LocalServices::PublicDocuments(const std::string& id, const Json& body) const {
    Json documents = Json::array();
    for (const Json& account : body.value("public_account_ids", Json::array())) {
        // Converting anything but a string would throw, and one bad id would fail the whole
        // request.
        if (!account.is_string()) continue;
        const Json* document = state.publicDocuments.Find(KeyOf(account.get<std::string>(), id));
        if (document) documents.push_back({{"accountId", account}, {"data", document->at("data")}});
    }
    return Reply({{"documents", documents}});
}

}  // namespace Stratolance
