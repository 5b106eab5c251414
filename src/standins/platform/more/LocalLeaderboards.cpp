/*
 * Builds a board's ranking anew for each request that reads it and answers with a part of it.
 * Answer sends score changes to SetScore and cuts the other answers from the sorted list that
 * Ranking returns. Only scores and expiry times are stored, so ranks can't become outdated.
 * SetScore uses the same ranking to report the new place, and asks the clans whether a player may
 * set a score under an id other than their own.
 */
#include "standins/platform/more/LocalLeaderboards.h"

#include <algorithm>

#include "engine/base/Text.h"

namespace Stratolance {
namespace {

using Engine::Json;

Engine::HttpAnswer Members(const std::vector<Json>& members) {
    return Reply({{"success", true}, {"members", members}});
}

}  // namespace

std::optional<Engine::HttpAnswer> LocalLeaderboards::Answer(const ServiceCall& call) {
    if (!call.Is("l/*/*/**")) return std::nullopt;
    if (call.player.empty()) return Refuse(401, "wrong player or token");
    if (call.Is("PUT l/*/members/*/score")) return SetScore(call);
    const std::vector<Json> ranking = Ranking(call.path[1]);
    // Limited to 1 to 100 entries, so a zero or negative size still gives one.
    const auto pageSize = size_t(std::clamp<int64_t>(QueryNumber(call.http, "pageSize", 10), 1, 100));
    const auto page = [&](size_t begin) {
        const size_t end = std::min(begin + pageSize, ranking.size());
        return Members({ranking.begin() + ptrdiff_t(std::min(begin, end)), ranking.begin() + ptrdiff_t(end)});
    };
    if (call.Is("l/*/top/*")) return page(0);
    if (call.Is("l/*/members")) {
        const std::vector<std::string> ids = Engine::Split(call.http.Query("ids"), ",");
        std::vector<Json> found;
        // Members come in the order of the ranking, not of the requested ids. Unknown and expired
        // ids are left out.
        std::ranges::copy_if(ranking, std::back_inserter(found), [&ids](const Json& member) {
            return std::ranges::find(ids, member["publicID"].get<std::string>()) != ids.end();
        });
        return Members(found);
    }
    if (call.Is("l/*/members/*/around")) {
        const auto self =
            std::ranges::find_if(ranking, [&](const Json& member) { return member["publicID"] == call.path[3]; });
        if (self == ranking.end()) return Refuse(404, "no such member");
        const auto place = size_t(self - ranking.begin());
        // Starts half a page before the member, but not before the top; the minimum keeps the
        // unsigned difference from wrapping. With a page size of 10, index 20 starts at 15 and
        // shows ranks 16 to 25, while index 3 starts at 0.
        return page(place - std::min(place, pageSize / 2));
    }
    return Refuse(404, "no such route");
}

std::vector<Json> LocalLeaderboards::Ranking(const std::string& board) const {
    std::vector<Json> ranking;
    const Board* scores = state->boards.Find(board);
    if (!scores) return ranking;
    for (const auto& [id, score] : *scores) {
        // An expiry time of 0 means that the score stays. Expired scores are skipped here but
        // remain in the state.
        if (score.expireAt != 0 && score.expireAt <= SecondsNow()) continue;
        ranking.push_back({{"publicID", id}, {"score", score.score}, {"rank", 0}, {"metadata", Json::object()}});
    }
    // Ranks can be assigned only after sorting. Equal scores keep the order of the board and still
    // get different ranks: 500, 500 and 300 become 1, 2 and 3.
    std::ranges::stable_sort(ranking, std::greater(), [](const Json& one) { return one["score"].get<int64_t>(); });
    for (size_t i = 0; i < ranking.size(); ++i) ranking[i]["rank"] = i + 1;
    return ranking;
}

Engine::HttpAnswer LocalLeaderboards::SetScore(const ServiceCall& call) {
    const std::string &board = call.path[1], &id = call.path[3];
    // A score belongs to the player or to a clan, and any member may set the clan's.
    if (id != call.player && !clans.IsMember(call.player, id)) return Refuse(401, "somebody else's score");
    const auto score = call.body.find("score");
    if (score == call.body.end() || !score->is_number_integer()) return Refuse(400, "no score");
    const int64_t seconds = QueryNumber(call.http, "scoreTTL", 0);
    // The lifetime is capped before the addition to avoid an overflow. Without a positive
    // scoreTTL, the score doesn't expire.
    const int64_t expireAt = seconds > 0 ? SecondsNow() + std::min<int64_t>(seconds, INT32_MAX) : 0;
    // Replaces the earlier score and its expiry time, even if the new score is lower.
    state->boards[board][id] = {score->get<int64_t>(), expireAt};
    state.Save();
    for (const Json& member : Ranking(board)) {
        if (member["publicID"] != id) continue;
        return Reply({{"success", true},
                      {"entityUpdate", {{"publicID", id}, {"rank", member["rank"]}, {"expireAt", expireAt}}}});
    }
    // A score without an expiry time is always found above. One that lasts a second can expire
    // between being stored and being ranked.
    return Refuse(500, "the score got lost");
}

}  // namespace Stratolance
