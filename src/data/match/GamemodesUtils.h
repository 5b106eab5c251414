#pragma once

#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "data/match/Team.h"

namespace Stratolance {

/// What the game modes differ in, by their keys, as far as it isn't configured. Has an answer for any other key, too.
struct GamemodesUtils {
    static constexpr std::string_view PayloadKey = "payload";
    static constexpr std::string_view SkirmishKey = "skirmish";
    static constexpr std::string_view DeathmatchKey = "deathmatch";
    static constexpr std::string_view FreeForAllKey = "freeForAll";

    /// The ships that one side defends, and all their parts.
    static constexpr int PayloadAmountOfObjectives = 3, PayloadAmountOfTargets = 18;

    // Keys of texts; empty when there is nothing to say

    static std::string_view GetNameKey(std::string_view gamemodeKey);
    static std::string_view GetCutsceneNameKey(std::string_view gamemodeKey, bool practice);
    static std::string_view GetTeamNameKey(std::string_view gamemodeKey, Team team, Team localTeam);
    static std::string_view GetSkirmishTeamName(bool isAlly) { return isAlly ? "alpha" : "tango"; }
    static std::string_view GetObjectiveLongDescriptionKey(std::string_view gamemodeKey, Team team);

    // What the player is shown

    static bool ShowShipDamagedToast(std::string_view gamemodeKey, Team team);
    static bool ShowShipDestroyedToast(std::string_view gamemodeKey, Team team);
    static bool ShowShipSpawnedToast(std::string_view gamemodeKey);
    static bool ShowLivesCountBar(std::string_view gamemodeKey);
    /// Columns of the score table.
    static std::span<const std::string_view> AttributesToShow(std::string_view gamemodeKey);
    static std::span<const std::string_view> AttributesToHideOnScoreBreakdown(std::string_view gamemodeKey);

    // Who fights whom

    static bool CanAttackShip(std::string_view gamemodeKey, Team team);
    static bool IsGameModeTeamBased(std::string_view gamemodeKey);
    /// Teams, and players of each.
    static std::pair<int, int> GetGameModeNumberOfTeamsAndTeammates(std::string_view gamemodeKey);

    static std::string_view GetAnalyticsTeamName(std::string_view gamemodeKey, Team team);
    /// Of the rules for scoring.
    static std::string GetScoreKeyFromTeamAndGameModeKey(std::string_view gamemodeKey, Team team);
};

}  // namespace Stratolance
