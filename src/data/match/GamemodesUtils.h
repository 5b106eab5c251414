#pragma once

#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "data/KnownNames.h"
#include "data/match/Team.h"

namespace Stratolance {

/// Properties of the game modes that aren't configurable, by the mode's key. Unknown keys get default values.
struct GamemodesUtils {
    static constexpr std::string_view PayloadKey = "payload";
    static constexpr std::string_view SkirmishKey = "skirmish";
    static constexpr std::string_view DeathmatchKey = "deathmatch";
    static constexpr std::string_view FreeForAllKey = "freeForAll";
    static KnownNames Keys() { return {PayloadKey, SkirmishKey, DeathmatchKey, FreeForAllKey}; }

    /// Number of ships that one team defends, and number of all their parts.
    static constexpr int PayloadAmountOfObjectives = 3, PayloadAmountOfTargets = 18;

    // The following functions return localization keys, or an empty text if there is nothing to show.

    static std::string_view GetNameKey(std::string_view gamemodeKey);
    static std::string_view GetCutsceneNameKey(std::string_view gamemodeKey, bool practice);
    static std::string_view GetTeamNameKey(std::string_view gamemodeKey, Team team, Team localTeam);
    static std::string_view GetSkirmishTeamName(bool isAlly) { return isAlly ? "alpha" : "tango"; }
    static std::string_view GetObjectiveLongDescriptionKey(std::string_view gamemodeKey, Team team);

    // The following functions decide what players see during a match.

    static bool ShowShipDamagedToast(std::string_view gamemodeKey, Team team);
    static bool ShowShipDestroyedToast(std::string_view gamemodeKey, Team team);
    static bool ShowShipSpawnedToast(std::string_view gamemodeKey);
    static bool ShowLivesCountBar(std::string_view gamemodeKey);
    /// Return the columns of the score table.
    static std::span<const std::string_view> AttributesToShow(std::string_view gamemodeKey);
    static std::span<const std::string_view> AttributesToHideOnScoreBreakdown(std::string_view gamemodeKey);

    // The following functions describe the teams.

    static bool CanAttackShip(std::string_view gamemodeKey, Team team);
    static bool IsGameModeTeamBased(std::string_view gamemodeKey);
    /// Returns the number of teams and the number of players in each.
    static std::pair<int, int> GetGameModeNumberOfTeamsAndTeammates(std::string_view gamemodeKey);

    static std::string_view GetAnalyticsTeamName(std::string_view gamemodeKey, Team team);
    /// Returns the key for ScoreData::ScoreConfigPerGameMode.
    static std::string GetScoreKeyFromTeamAndGameModeKey(std::string_view gamemodeKey, Team team);
};

}  // namespace Stratolance
