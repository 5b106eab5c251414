#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/RemoteConfigurableData.h"
#include "data/economy/Reward.h"

namespace Stratolance {

/// What players score for in a match. The first kill is worth scorePerKill, each further one killScoreDeprecation less
/// than the one before, down to minKillScore.
struct GameModeScores {
    int minKillScore = 0, scorePerKill = 0, scorePerAssist = 0;
    /// For each kill of the longest streak.
    int scorePerStreak = 0;
    int scorePerTarget = 0, revengeKillBonus = 0;
    /// Once, for the first kill of the match.
    int scorePerFirstKill = 0;
    int scorePerObjective = 0, killScoreDeprecation = 0;
    /// For who stays until the end, and for as much damage as destroys a jet or a part of a ship.
    int scorePerMatch = 0, scorePerDamage = 0;
    // Soft currency, by player tier
    std::vector<int64_t> matchVictorySoftCurrencyRewardPerTier, matchLossSoftCurrencyRewardPerTier;

    void Describe(Engine::Fields& fields);
};

struct Scores {
    GameModeScores deathmatch, payloadAttacker, payloadDefender, skirmish, freeForAll;

    void Describe(Engine::Fields& fields);
};

/// The points and the pay of all game modes.
class ScoreData : public RemoteConfigurableData<Scores> {
public:
    /// By score key: the game mode's key with its first letter in upper case; payload matches have a key for each side,
    /// "PayloadAttacker" and "PayloadDefender". From the first call on it stays as it is, also when the section loads.
    const Engine::OrderedMap<std::string, GameModeScores>& ScoreConfigPerGameMode() const;

    /// Without any bonus. Throws std::out_of_range for an unknown key.
    RewardCurrency MatchFinishedBaseCurrencyReward(std::string_view scoreKey, int playerTier, bool won) const;
    /// Of the game mode that pays least.
    int64_t MinMatchFinishedSoftCurrencyReward(int playerTier, bool won) const;

private:
    mutable std::optional<Engine::OrderedMap<std::string, GameModeScores>> perGameMode;
};

}  // namespace Stratolance
