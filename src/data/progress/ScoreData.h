#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/RemoteConfigurableData.h"
#include "data/economy/Reward.h"

namespace Stratolance {

/// Scores for the actions of players in a match. The first kill gives scorePerKill. Each further kill gives
/// killScoreDeprecation less than the kill before, but at least minKillScore.
struct GameModeScores {
    int minKillScore = 0, scorePerKill = 0, scorePerAssist = 0;
    /// Score for each kill of the player's longest streak.
    int scorePerStreak = 0;
    int scorePerTarget = 0, revengeKillBonus = 0;
    /// Bonus for the first kill of the match.
    int scorePerFirstKill = 0;
    int scorePerObjective = 0, killScoreDeprecation = 0;
    // Soft currency for a match by player tier.
    std::vector<int64_t> matchVictorySoftCurrencyRewardPerTier, matchLossSoftCurrencyRewardPerTier;

    void Describe(Engine::Fields& fields);
};

struct Scores {
    GameModeScores deathmatch, payloadAttacker, payloadDefender, skirmish, freeForAll;

    void Describe(Engine::Fields& fields);
};

/// Configuration of the scores and rewards in all game modes.
class ScoreData : public RemoteConfigurableData<Scores> {
public:
    /// Returns the scores by the game mode's key with a capital first letter. Payload matches have one key for each
    /// team, "PayloadAttacker" and "PayloadDefender". The result is cached at the first call, and doesn't change when
    /// the section is loaded again.
    const Engine::OrderedMap<std::string, GameModeScores>& ScoreConfigPerGameMode() const;

    /// Returns the reward without bonuses. Throws std::out_of_range if the key is unknown.
    RewardCurrency MatchFinishedBaseCurrencyReward(std::string_view scoreKey, int playerTier, bool won) const;
    /// Returns the reward of the game mode that gives the least.
    int64_t MinMatchFinishedSoftCurrencyReward(int playerTier, bool won) const;

private:
    mutable std::optional<Engine::OrderedMap<std::string, GameModeScores>> perGameMode;
};

}  // namespace Stratolance
