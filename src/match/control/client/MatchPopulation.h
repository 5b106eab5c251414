#pragma once

namespace protos {
class MatchInfo;
}

namespace Stratolance::Match {

/// Who meets whom in a match, for the statistics.
struct MatchPopulation {
    /// NaN for a side without people.
    double mmrPlayer = 0, mmrAverageAlly = 0, mmrAverageOpponent = 0;
    int botCountAlly = 0, botCountOpponent = 0;

    static MatchPopulation Of(const protos::MatchInfo& match, int playerJetIndex);
};

}  // namespace Stratolance::Match
