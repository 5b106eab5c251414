/*
 * Answers fixed questions about a game mode from one constant table, Modes, whose rows hold the
 * texts, flags, team sizes and score columns. ModeOf picks the row by key, and many functions just
 * return one of its members. Where the answer also depends on the team, as for the attackers and
 * defenders of the payload mode, the functions handle that key themselves.
 */
#include "data/match/GamemodesUtils.h"

#include "engine/base/EnumNames.h"

namespace Stratolance {
namespace {

using Names = std::span<const std::string_view>;

constexpr std::string_view Objectives[]{"objectives", "kills", "deaths"};
constexpr std::string_view Kills[]{"kills", "assists", "deaths"};
constexpr std::string_view Ranking[]{"kills", "assists", "deaths", "gameplayScoreboardPosition"};
// Skirmish hides just the first of these, so "objectives" must stay in front.
constexpr std::string_view NoShips[]{"objectives", "targets"};

// Members that a row leaves out keep these defaults, so the deathmatch mode shows the columns in
// Kills.
struct Mode {
    std::string_view key = "", name = "", practiceName = "", objective = "";
    bool shipDamagedToast = false, shipSpawnedToast = false, livesCountBar = false;
    bool attacksShips = false, teamBased = false;
    std::pair<int, int> teams = {0, 0};
    Names shown = Kills, hiddenOnBreakdown = {};
};

// The row with the empty key must stay last. It ends the search in ModeOf and serves unknown
// modes, for which it turns on both ship toasts and attacks on ships but has 0 teams.
constexpr Mode Modes[]{
    {.key = GamemodesUtils::PayloadKey,
     .name = "gameModePayload",
     .practiceName = "gameModeTitlePayloadPractice",
     .shipDamagedToast = true,
     .attacksShips = true,
     .teamBased = true,
     .teams = {2, 3},
     .shown = Objectives},
    {.key = GamemodesUtils::SkirmishKey,
     .name = "gameModeSkirmish",
     .practiceName = "gameModeTitleSkirmishPractice",
     .objective = "objectiveSkirmishShort",
     .shipSpawnedToast = true,
     .attacksShips = true,
     .teamBased = true,
     .teams = {2, 3},
     .shown = Objectives,
     .hiddenOnBreakdown = Names(NoShips, 1)},
    {.key = GamemodesUtils::DeathmatchKey,
     .name = "gameModeDeathmatch",
     .practiceName = "gameModeTitleDeathmatchPractice",
     .objective = "objectiveDeathmatchShort",
     .teamBased = true,
     .teams = {2, 3},
     .hiddenOnBreakdown = NoShips},
    {.key = GamemodesUtils::FreeForAllKey,
     .name = "gameModeFreeForAll",
     .practiceName = "gameModeTitleFreeForAllPractice",
     .objective = "objectiveFreeForAllShort",
     .teams = {6, 1},
     .shown = Ranking,
     .hiddenOnBreakdown = NoShips},
    {.key = "",
     .shipDamagedToast = true,
     .shipSpawnedToast = true,
     .livesCountBar = true,
     .attacksShips = true,
     .teamBased = true},
};

const Mode& ModeOf(std::string_view key) {
    // The search is case-sensitive, and the empty key is its only limit: "deathmatch" stops at the
    // third row, "Deathmatch" at the last.
    const Mode* mode = Modes;
    while (!mode->key.empty() && mode->key != key) ++mode;
    return *mode;
}

std::string_view OfTwoTeams(Team team, std::string_view first, std::string_view second) {
    return team == Team::TeamId1 ? first : team == Team::TeamId2 ? second : "";
}

}  // namespace

std::string_view GamemodesUtils::GetNameKey(std::string_view gamemodeKey) {
    return ModeOf(gamemodeKey).name;
}

std::string_view GamemodesUtils::GetCutsceneNameKey(std::string_view gamemodeKey, bool practice) {
    return practice ? ModeOf(gamemodeKey).practiceName : ModeOf(gamemodeKey).name;
}

std::string_view GamemodesUtils::GetTeamNameKey(std::string_view gamemodeKey, Team team, Team localTeam) {
    if (gamemodeKey == PayloadKey) return OfTwoTeams(team, "attackers", "defenders");
    // These names depend on who is looking: the same team is "alpha" to its own players and
    // "tango" to the others.
    if (gamemodeKey == SkirmishKey || gamemodeKey == DeathmatchKey) return GetSkirmishTeamName(team == localTeam);
    return "";
}

std::string_view GamemodesUtils::GetObjectiveLongDescriptionKey(std::string_view gamemodeKey, Team team) {
    if (gamemodeKey == PayloadKey) return OfTwoTeams(team, "objectiveAttackShort", "objectiveDefendShort");
    return ModeOf(gamemodeKey).objective;
}

bool GamemodesUtils::ShowShipDamagedToast(std::string_view gamemodeKey, Team) {
    return ModeOf(gamemodeKey).shipDamagedToast;
}
bool GamemodesUtils::ShowShipDestroyedToast(std::string_view gamemodeKey, Team team) {
    // In the payload mode, this is true only for TeamId2, the defenders. Other modes, even unknown
    // ones, ignore the team.
    return gamemodeKey != PayloadKey || team == Team::TeamId2;
}
bool GamemodesUtils::ShowShipSpawnedToast(std::string_view gamemodeKey) {
    return ModeOf(gamemodeKey).shipSpawnedToast;
}
bool GamemodesUtils::ShowLivesCountBar(std::string_view gamemodeKey) {
    return ModeOf(gamemodeKey).livesCountBar;
}
Names GamemodesUtils::AttributesToShow(std::string_view gamemodeKey) {
    return ModeOf(gamemodeKey).shown;
}
Names GamemodesUtils::AttributesToHideOnScoreBreakdown(std::string_view gamemodeKey) {
    return ModeOf(gamemodeKey).hiddenOnBreakdown;
}

bool GamemodesUtils::CanAttackShip(std::string_view gamemodeKey, Team team) {
    return ModeOf(gamemodeKey).attacksShips && (gamemodeKey != PayloadKey || team == Team::TeamId1);
}
bool GamemodesUtils::IsGameModeTeamBased(std::string_view gamemodeKey) {
    return ModeOf(gamemodeKey).teamBased;
}
std::pair<int, int> GamemodesUtils::GetGameModeNumberOfTeamsAndTeammates(std::string_view gamemodeKey) {
    return ModeOf(gamemodeKey).teams;
}

std::string_view GamemodesUtils::GetAnalyticsTeamName(std::string_view gamemodeKey, Team team) {
    if (gamemodeKey == PayloadKey) return OfTwoTeams(team, "Attacker", "Defender");
    const int teams = ModeOf(gamemodeKey).teams.first;
    // Team::None has the number 0 and would pass the second test, so it needs its own. With 2
    // teams, team 3 gets an empty text, as does every team of an unknown mode.
    return team != Team::None && int(team) <= teams ? Engine::EnumName(team) : "";
}

std::string GamemodesUtils::GetScoreKeyFromTeamAndGameModeKey(std::string_view gamemodeKey, Team team) {
    std::string key(gamemodeKey);
    if (!key.empty() && key[0] >= 'a' && key[0] <= 'z') key[0] += 'A' - 'a';
    // Compared after the first letter is capitalized: "payload" becomes "PayloadAttacker" for
    // TeamId1 and "PayloadDefender" for any other team, even Team::None.
    if (key == "Payload") key += team == Team::TeamId1 ? "Attacker" : "Defender";
    return key;
}

}  // namespace Stratolance
