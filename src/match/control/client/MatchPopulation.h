#pragma once

namespace protos {
class MatchInfo;
}

namespace Stratolance::Match {

/// Matchmaking ratings of the players and numbers of bots in a match, for analytics.
struct MatchPopulation {
    /// NaN for a side that consists only of bots.
    double mmrPlayer = 0, mmrAverageAlly = 0, mmrAverageOpponent = 0;
    int botCountAlly = 0, botCountOpponent = 0;

    static MatchPopulation Of(const protos::MatchInfo& match, int playerJetIndex);
};

}  // namespace Stratolance::Match
