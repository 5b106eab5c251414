/*
 * Provides the scores of each game mode by key and works out the soft currency for finished
 * matches. The configuration has one field for each mode, which is turned into a map at the first
 * lookup. Both reward functions go through that map, and the minimum is taken over all of its
 * modes.
 */
#include "data/progress/ScoreData.h"

#include <algorithm>

#include "data/PerTier.h"

namespace Stratolance {

void GameModeScores::Describe(Engine::Fields& fields) {
    fields("MinKillScore", minKillScore)("ScorePerKill", scorePerKill)("ScorePerAssist", scorePerAssist);
    fields("ScorePerStreak", scorePerStreak)("ScorePerTarget", scorePerTarget)("RevengeKillBonus", revengeKillBonus);
    fields("ScorePerFirstKill", scorePerFirstKill)("ScorePerObjective", scorePerObjective);
    fields("KillScoreDeprecation", killScoreDeprecation);
    fields("MatchVictorySoftCurrencyRewardPerTier", matchVictorySoftCurrencyRewardPerTier);
    fields("MatchLossSoftCurrencyRewardPerTier", matchLossSoftCurrencyRewardPerTier);
}

void Scores::Describe(Engine::Fields& fields) {
    fields("Deathmatch", deathmatch)("PayloadAttacker", payloadAttacker)("PayloadDefender", payloadDefender);
    fields("Skirmish", skirmish)("FreeForAll", freeForAll);
}

const Engine::OrderedMap<std::string, GameModeScores>& ScoreData::ScoreConfigPerGameMode() const {
    if (!perGameMode) {
        // Converts through JSON, so the map's keys are the field names in Scores::Describe.
        // Renaming a field there also changes the key that callers must pass.
        perGameMode = Engine::FromJson<Engine::OrderedMap<std::string, GameModeScores>>(Engine::ToJson(RemoteConfig()));
    }
    return *perGameMode;
}

RewardCurrency ScoreData::MatchFinishedBaseCurrencyReward(std::string_view scoreKey, int playerTier, bool won) const {
    const GameModeScores& scores = ScoreConfigPerGameMode().at(scoreKey);
    auto& perTier = won ? scores.matchVictorySoftCurrencyRewardPerTier : scores.matchLossSoftCurrencyRewardPerTier;
    const int64_t* soft = OfTier(perTier, playerTier);
    // A tier without an entry earns 0 instead of failing.
    return {.soft = soft ? *soft : 0};
}

int64_t ScoreData::MinMatchFinishedSoftCurrencyReward(int playerTier, bool won) const {
    int64_t least = INT64_MAX;
    for (auto& [key, scores] : ScoreConfigPerGameMode()) {
        // A mode without an entry for the tier counts as 0 here and so pulls the minimum down to
        // 0.
        least = std::min(least, MatchFinishedBaseCurrencyReward(key, playerTier, won).soft);
    }
    return least;
}

}  // namespace Stratolance
