#pragma once

#include "standins/platform/KeptState.h"
#include "standins/platform/LocalService.h"
#include "standins/platform/more/LocalClans.h"

namespace Stratolance {

/// Leaderboards of players or clans. Each is created with its first score. Players can set only their own score and
/// that of their clan.
class LocalLeaderboards final : public LocalService {
public:
    /// The clans must outlive this object.
    LocalLeaderboards(const std::filesystem::path& folder, const LocalClans& clans)
        : clans(clans), state(folder, "leaderboards.json") {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    struct Score {
        int64_t score = 0;
        /// In seconds since 1970; 0 if the score never expires.
        int64_t expireAt = 0;
        void Describe(Engine::Fields& fields) { fields("score", score)("expireAt", expireAt); }
    };
    using Board = Engine::OrderedMap<std::string, Score>;
    struct State {
        Engine::OrderedMap<std::string, Board> boards;
        void Describe(Engine::Fields& fields) { fields("boards", boards); }
    };

    /// Returns the members of a leaderboard, the best first.
    std::vector<Engine::Json> Ranking(const std::string& board) const;
    Engine::HttpAnswer SetScore(const ServiceCall& call);

    const LocalClans& clans;
    KeptState<State> state;
};

}  // namespace Stratolance
