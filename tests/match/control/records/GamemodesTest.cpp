/*
 * Checks how the overrides in a match's info change a configured mode, how a spawn point variant
 * is drawn for a map, and what GamemodesUtils answers for each mode key. The override tests mostly
 * go through Resolve, which parses JSON and applies it to a fresh Configured(), so an expected
 * value comes either from the JSON, from Configured() or from a default. The utilities are checked
 * with a table that has one row for each mode and one for an unknown key.
 */
#include <gmock/gmock.h>

#include "data/match/GamemodesUtils.h"
#include "engine/world/World.h"
#include "match/control/records/GamemodeOverride.h"
#include "protocol/Message.h"
#include "protocol/account_match/get_match_info.pb.h"

using namespace Stratolance;
using namespace Stratolance::Match;
using testing::ElementsAre;

namespace {

// The numbers differ from zero and the combat trial is on, so a test can tell a value that was
// kept from one that was replaced by a default.
Gamemode Configured() {
    Gamemode mode;
    mode.matchDuration = 180;
    mode.maxScore = 30;
    mode.jetLives = 3;
    mode.combatTrial.emplace();
    mode.isCombatTrialEnabled = true;
    // With a single variant for the map, a weighted draw can have only one outcome, which the
    // spawn point test relies on.
    mode.spawnPointsVariantsWeights["desert"]["north"] = 1;
    return mode;
}

Gamemode Resolve(const char* matchInfo) {
    protos::MatchInfo match;
    // A text that can't be parsed is reported together with its content, but the function goes on
    // with what it has.
    EXPECT_TRUE(Protocol::FromJson(matchInfo, match)) << matchInfo;
    return ProtoMatchInfoExtensions::ResolveGamemodeWithOverrides(match, Configured());
}

}  // namespace

// A value counts only together with its own mark. The 5 for max_score is marked and replaces 30,
// while the 9 for jet_lives has no mark, so 3 stays. The match duration is marked but has no
// value, so 180 becomes the default 0.
TEST(GamemodeOverride, ChangesOnlyMarkedFields) {
    const Gamemode mode = Resolve(R"({"overrideGamemode": {"override": {
        "max_score": 5, "override_max_score": true, "jet_lives": 9, "override_match_duration": true,
        "spawn_points_variants_weights": {"volcano": {"weights": {"south": 2}}},
        "override_spawn_points_variants_weights": true}}})");
    EXPECT_EQ(mode.maxScore, 5);
    EXPECT_EQ(mode.jetLives, 3);
    EXPECT_EQ(mode.matchDuration, 0);
    // The weights are replaced as a whole, not merged: "desert" from Configured() is gone and only
    // "volcano" is left.
    EXPECT_EQ(mode.spawnPointsVariantsWeights.size(), 1u);
    EXPECT_EQ(mode.spawnPointsVariantsWeights.at("volcano").at("south"), 2);
    // The JSON doesn't mention the combat trial, yet applying an override switches it off.
    EXPECT_FALSE(mode.combatTrial || mode.isCombatTrialEnabled);
}

// The override can be missing at two levels: the outer object is absent, or it is there but has no
// inner "override". Both must leave the mode as configured, including its combat trial.
TEST(GamemodeOverride, ChangesNothingIfMissing) {
    for (const char* match : {"{}", R"({"overrideGamemode": {}})"}) {
        const Gamemode mode = Resolve(match);
        EXPECT_EQ(mode.maxScore, 30);
        EXPECT_TRUE(mode.combatTrial && mode.isCombatTrialEnabled);
    }
    // Applying an override made from a null message keeps the numbers but still drops the combat
    // trial. The cases above keep the trial, so a missing override must not be treated like an
    // empty one that is applied.
    const Gamemode copy = GamemodeOverride::FromProto(nullptr).ApplyOverrideToGamemode(Configured());
    EXPECT_EQ(copy.maxScore, 30);
    EXPECT_FALSE(copy.combatTrial);
}

TEST(GamemodeOverride, AMapWithoutVariantsUsesTheModesSpawnPoints) {
    Engine::World world;
    EXPECT_EQ(ProtoMatchInfoExtensions::DrawSpawnPointVariant(Configured(), "desert"), "north");
    // A map without weights gives no variant at all, which callers can tell from a drawn name.
    EXPECT_EQ(ProtoMatchInfoExtensions::DrawSpawnPointVariant(Configured(), "volcano"), std::nullopt);
}

TEST(GamemodesUtils, ReturnPropertiesOfEachMode) {
    using Utils = GamemodesUtils;
    // The rows below are filled by position, so the order of these fields must match them. A
    // number after a name is the team that the value is expected for.
    struct Row {
        std::string_view key, name, practice, team1, team3, analytics2, analytics6, score1, score2, objective2;
        bool attack1, attack2, damaged, destroyed1, spawned, lives, teamBased;
        std::pair<int, int> teams;
        size_t columns, hidden;
    };
    // The last row is a key that no mode has. It fixes the fallbacks: empty names, a score key
    // that is just the capitalized mode key, true for each yes-or-no question, and no teams.
    const Row rows[]{
        {"payload",
         "gameModePayload",
         "gameModeTitlePayloadPractice",
         "attackers",
         "",
         "Defender",
         "",
         "PayloadAttacker",
         "PayloadDefender",
         "objectiveDefendShort",
         true,
         false,
         true,
         false,
         false,
         false,
         true,
         {2, 3},
         3,
         0},
        {"skirmish",
         "gameModeSkirmish",
         "gameModeTitleSkirmishPractice",
         "alpha",
         "tango",
         "TeamId2",
         "",
         "Skirmish",
         "Skirmish",
         "objectiveSkirmishShort",
         true,
         true,
         false,
         true,
         true,
         false,
         true,
         {2, 3},
         3,
         1},
        {"deathmatch",
         "gameModeDeathmatch",
         "gameModeTitleDeathmatchPractice",
         "alpha",
         "tango",
         "TeamId2",
         "",
         "Deathmatch",
         "Deathmatch",
         "objectiveDeathmatchShort",
         false,
         false,
         false,
         true,
         false,
         false,
         true,
         {2, 3},
         3,
         2},
        {"freeForAll",
         "gameModeFreeForAll",
         "gameModeTitleFreeForAllPractice",
         "",
         "",
         "TeamId2",
         "TeamId6",
         "FreeForAll",
         "FreeForAll",
         "objectiveFreeForAllShort",
         false,
         false,
         false,
         true,
         false,
         false,
         false,
         {6, 1},
         4,
         2},
        {"other", "", "", "", "", "", "", "Other", "Other", "", true, true, true, true, true, true, true, {0, 0}, 3, 0},
    };
    for (const Row& row : rows) {
        // The same checks run for each row, so a failure must also name the mode.
        SCOPED_TRACE(row.key);
        EXPECT_EQ(Utils::GetNameKey(row.key), row.name);
        EXPECT_EQ(Utils::GetCutsceneNameKey(row.key, false), row.name);
        EXPECT_EQ(Utils::GetCutsceneNameKey(row.key, true), row.practice);
        EXPECT_EQ(Utils::GetTeamNameKey(row.key, Team::TeamId1, Team::TeamId1), row.team1);
        EXPECT_EQ(Utils::GetTeamNameKey(row.key, Team::TeamId3, Team::TeamId1), row.team3);
        EXPECT_EQ(Utils::GetAnalyticsTeamName(row.key, Team::TeamId2), row.analytics2);
        EXPECT_EQ(Utils::GetAnalyticsTeamName(row.key, Team::TeamId6), row.analytics6);
        // This result is the same for each mode, so it is written here and has no column. The same
        // goes for the second team's toast about a destroyed ship below.
        EXPECT_EQ(Utils::GetAnalyticsTeamName(row.key, Team::None), "");
        EXPECT_EQ(Utils::GetScoreKeyFromTeamAndGameModeKey(row.key, Team::TeamId1), row.score1);
        EXPECT_EQ(Utils::GetScoreKeyFromTeamAndGameModeKey(row.key, Team::TeamId2), row.score2);
        EXPECT_EQ(Utils::GetObjectiveLongDescriptionKey(row.key, Team::TeamId2), row.objective2);
        EXPECT_EQ(Utils::CanAttackShip(row.key, Team::TeamId1), row.attack1);
        EXPECT_EQ(Utils::CanAttackShip(row.key, Team::TeamId2), row.attack2);
        EXPECT_EQ(Utils::ShowShipDamagedToast(row.key, Team::TeamId1), row.damaged);
        EXPECT_EQ(Utils::ShowShipDestroyedToast(row.key, Team::TeamId1), row.destroyed1);
        EXPECT_TRUE(Utils::ShowShipDestroyedToast(row.key, Team::TeamId2));
        EXPECT_EQ(Utils::ShowShipSpawnedToast(row.key), row.spawned);
        EXPECT_EQ(Utils::ShowLivesCountBar(row.key), row.lives);
        EXPECT_EQ(Utils::IsGameModeTeamBased(row.key), row.teamBased);
        EXPECT_EQ(Utils::GetGameModeNumberOfTeamsAndTeammates(row.key), row.teams);
        // The table compares only how many attributes there are. Their names and order are checked
        // after the loop for some of the modes.
        EXPECT_EQ(Utils::AttributesToShow(row.key).size(), row.columns);
        EXPECT_EQ(Utils::AttributesToHideOnScoreBreakdown(row.key).size(), row.hidden);
    }
    EXPECT_THAT(Utils::AttributesToShow("freeForAll"),
                ElementsAre("kills", "assists", "deaths", "gameplayScoreboardPosition"));
    EXPECT_THAT(Utils::AttributesToShow("skirmish"), ElementsAre("objectives", "kills", "deaths"));
    EXPECT_THAT(Utils::AttributesToHideOnScoreBreakdown("skirmish"), ElementsAre("objectives"));
}
