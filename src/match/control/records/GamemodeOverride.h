#pragma once

#include <optional>

#include "data/match/GamemodesData.h"

namespace protos {
class BotGamemodeOverride;
class MatchInfo;
}  // namespace protos

namespace Stratolance::Match {

/// Other rules for one match: those of a game mode's values that it changes.
struct GamemodeOverride {
    using VariantsWeights = decltype(Gamemode::spawnPointsVariantsWeights);

    std::optional<bool> enabled;
    std::optional<float> matchDuration;
    std::optional<int> numberOfShips, shipNumberOfParts, shipRespawnCooldown;
    std::optional<float> shipMaxHealthMultiplier, shipMaxHealthConstant;
    std::optional<int> maxScore, jetLives;
    std::optional<bool> jetOvertimeDamageEnabled;
    std::optional<float> jetOvertimeDamagePerSecond, jetInvulnerabilityDuration, jetInitInvulnerabilityDuration;
    std::optional<int> minimumPlayerRank;
    std::optional<bool> battleZoneEnabled;
    std::optional<int> battleZoneRadius, toleranceOutsideOfZoneInSeconds;
    std::optional<float> minimumPlayTimeToScoreInSeconds;
    std::optional<int> amountOfWinners;
    /// All of them; none are merged.
    std::optional<VariantsWeights> spawnPointsVariantsWeights;

    /// Null changes nothing.
    static GamemodeOverride FromProto(const protos::BotGamemodeOverride* message);
    /// Without the combat trial.
    Gamemode ApplyOverrideToGamemode(const Gamemode& configured) const;
};

/// The rules that count in a match, which may bring some of its own.
struct ProtoMatchInfoExtensions {
    static Gamemode ResolveGamemodeWithOverrides(const protos::MatchInfo& matchInfo, const Gamemode& configured) {
        return TryApplyOverrideToGamemode(matchInfo, configured).value_or(configured);
    }
    /// None when the match has no rules of its own.
    static std::optional<Gamemode> TryApplyOverrideToGamemode(const protos::MatchInfo& matchInfo,
                                                              const Gamemode& configured);
    static const protos::BotGamemodeOverride* TryGetOverrideGamemode(const protos::MatchInfo& matchInfo);
};

}  // namespace Stratolance::Match
