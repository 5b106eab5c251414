#pragma once

namespace protos {
class MatchInfo;
}

namespace Stratolance::Match {

/// Ratings and numbers of the people and bots in a match, for statistics.
struct MatchPopulation {
    /// Matchmaking ratings. NaN for a side without people.
    double mmrPlayer = 0, mmrAverageAlly = 0, mmrAverageOpponent = 0;
    int botCountAlly = 0, botCountOpponent = 0;

    static MatchPopulation Of(const protos::MatchInfo& match, int playerJetIndex);
};

}  // namespace Stratolance::Match
