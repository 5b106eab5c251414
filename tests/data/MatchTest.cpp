/*
 * Checks the data a match needs: game modes, maps, tips, rewards and the report at its end. Game
 * modes and reports arrive as protocol messages, which Read builds from JSON, while maps, tips and
 * scores are parsed straight into their own types. Most tests load a configuration and query it,
 * and some load a second one to see what is replaced, kept or switched off. Errors are collected
 * in the fixture, and reading them empties the list, so each check covers what happened since the
 * one before.
 */
#include <gmock/gmock.h>

#include "data/ContentConfiguration.h"
#include "data/RemoteConfigCollection.h"
#include "data/Support.h"
#include "data/game/RandomUtils.h"
#include "data/game/TipsCollection.h"
#include "data/match/EnvironmentData.h"
#include "data/match/GamemodesData.h"
#include "data/progress/MatchResultsData.h"
#include "data/progress/ScoreData.h"
#include "protocol/Message.h"
#include "protocol/account_match/client_config.pb.h"
#include "protocol/account_match/gamemodes.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::Pair;

using MatchConfigTest = DataTest;

namespace {

template <class Message>
Message Read(std::string_view json) {
    // The message type appears just in the result, so callers must name it. If parsing fails, the
    // test is marked as failed and prints the JSON, but it goes on with whatever the message
    // holds.
    Message message;
    EXPECT_TRUE(Protocol::FromJson(json, message)) << json;
    return message;
}

}  // namespace

TEST_F(MatchConfigTest, ReadsGameModesFromTheLogin) {
    GamemodesData modes;
    auto message = Read<protos::GamemodesConfig>(R"({"modes": {
        "skirmish": {"enabled": true, "match_duration": 240, "max_score": 20, "is_combat_trial_enabled": true,
            "combat_trial": {"trials": [{"firstWinRewards": [
                {"type": "paintJob", "category": "camo", "amount": 1}, {"type": "gold", "amount": 4294967297}]}]}},
        "payload": {"number_of_ships": 3, "amount_of_winners": 1, "combat_trial": {"enabled": true, "trials": [{}]},
            "spawn_points_variants_weights": {"desert": {"weights": {"north": 0, "south": 5}},
                                              "volcano": {"weights": {"north": 0}}}}}})");
    modes.LoadFromProto(&message);
    EXPECT_TRUE(modes.Loaded());
    EXPECT_EQ(modes.GetMatchDuration("skirmish"), 240);
    // A field missing from the message reads as 0.
    EXPECT_EQ(modes.GetGamemode("skirmish").amountOfWinners, 0);
    EXPECT_FALSE(modes.TryGetGamemode("race"));
    EXPECT_THROW(modes.GetMaxScore("race"), std::out_of_range);

    // Returns the first mode that has trials, even if they are disabled.
    auto [key, skirmish] = modes.GetGameModeWithCombatTrial();
    EXPECT_EQ(key, "skirmish");
    // What counts is the "enabled" field inside combat_trial, which skirmish lacks. Its
    // is_combat_trial_enabled alone isn't enough.
    EXPECT_FALSE(skirmish->HasCombatTrial());
    auto& rewards = skirmish->combatTrial->trials[0].firstWinRewards;
    EXPECT_EQ(rewards[0].type, RewardType::PAINTJOB);
    // An unknown type becomes INVALID instead of failing the login. The amount is 2^32 + 1, which
    // would wrap around to 1 in 32 bits, so it is capped at the largest int.
    EXPECT_EQ(rewards[1].type, RewardType::INVALID);
    EXPECT_EQ(rewards[1].amount, INT32_MAX);

    const Gamemode& payload = modes.GetGamemode("payload");
    EXPECT_TRUE(payload.HasCombatTrial());
    // North has the weight 0 and must never be drawn, which one draw couldn't show. If all weights
    // are 0, as for the volcano, there is no variant, while a map that isn't listed throws.
    for (int i = 0; i < 20; ++i) EXPECT_EQ(payload.GetRandomSpawnPointVariantForMap("desert"), "south");
    EXPECT_FALSE(payload.GetRandomSpawnPointVariantForMap("volcano"));
    EXPECT_THROW(payload.GetRandomSpawnPointVariantForMap("moon"), std::out_of_range);
}

TEST_F(MatchConfigTest, KeepsItsGameModesIfALoginHasNone) {
    GamemodesData modes;
    modes.LoadFromProto(nullptr);
    EXPECT_FALSE(modes.Loaded());
    EXPECT_THAT(modes.GetGameModeWithCombatTrial(), Pair("", nullptr));
    EXPECT_THAT(Errors(), ElementsAre("Invalid game mode config", "There is combat trial configured"));
    // An empty message still counts as loaded, unlike a null pointer.
    protos::GamemodesConfig empty;
    modes.LoadFromProto(&empty);
    EXPECT_TRUE(modes.Loaded());
}

TEST_F(MatchConfigTest, DisablesModesThatWouldEndImmediately) {
    RemoteConfigCollection configs;
    const protos::ClientConfig whole = ContentConfiguration().ClientConfig();
    GamemodesData& modes = configs.GamemodesData();
    modes.LoadFromProto(&whole.gamemodes());
    // The unchanged configuration must load without complaints, so that the errors at the end can
    // be put down to the changes below.
    EXPECT_THAT(Errors(), ElementsAre());
    // Works on a copy, since the whole configuration has to go through Load again for its modes to
    // be checked.
    GamemodesConfig changed = modes.RemoteConfig();
    changed.modes["payload"].shipNumberOfParts = 0;
    changed.modes["skirmish"].maxScore = 0;
    changed.modes["deathmatch"].jetLives = 0;  // one life
    modes.Load(std::move(changed));
    for (const char* key : {"payload", "skirmish"}) EXPECT_FALSE(modes.IsEnabled(key)) << key;
    for (const char* key : {"deathmatch", "freeForAll"}) EXPECT_TRUE(modes.IsEnabled(key)) << key;
    EXPECT_THAT(Errors(), ElementsAre("The game mode payload is switched off: it has no ship_number_of_parts",
                                      "The game mode skirmish is switched off: it has no max_score"));
}

TEST_F(MatchConfigTest, DrawsRandomKeysByTheirWeights) {
    int rare = 0;
    // The weights 9 and 1 make about 100 of 1000 draws a "b", with a standard deviation of about
    // 9.5. The limits are more than five deviations away, so chance hardly ever breaks the test,
    // but equal weights, with about 500, would.
    for (int i = 0; i < 1000; ++i) rare += RandomUtils::GetRandomKeyFromDictionary({{"a", 9}, {"b", 1}}) == "b";
    EXPECT_GT(rare, 50);
    EXPECT_LT(rare, 170);
}

TEST_F(MatchConfigTest, FindsMapsAndLogsMissingOnes) {
    EnvironmentData maps;
    EXPECT_EQ(maps.GetRandomEnvironmentKey(), "");
    // Drops whatever the lookup without maps has logged, so that it doesn't show up in the checks
    // below.
    log.Take();
    maps.Load(Engine::FromJson<EnvironmentsConfig>(
        R"({"Maps": {"desert": {"SceneName": "maps/Desert", "SceneNameServer": "maps/DesertServer"}}})"));
    // The server's entry supplies the scene names, and the local one the spawn points and
    // cutscenes. A map needs both, which is why the moon is left out below.
    maps.SetLocalMaps(Engine::FromJson<LocalEnvironmentDictionary>(R"({"desert": {"SpawnPointSystem": "spawns",
        "CutscenesData": {"victoryCutscenes": {"payload": {"PositionByTeam": [[0, 0, 0], [1, 2, 3]]}}}}})"));
    EXPECT_EQ(maps.GetSceneNameByKey("desert"), "maps/Desert");
    EXPECT_EQ(maps.GetSceneNameServerByKey("desert"), "maps/DesertServer");
    EXPECT_EQ(maps.GetSceneSpawnPointByKey("desert"), "spawns");
    EXPECT_EQ(maps.GetRandomEnvironmentKey(), "desert");  // The desert is the only choice, although it is disabled.
    maps.Load(Engine::FromJson<EnvironmentsConfig>(
        R"({"Maps": {"moon": {"SceneName": "a", "SceneNameServer": "b"}, "desert": {}}})"));
    EXPECT_THAT(Errors(), ElementsAre("The map moon is left out: this game doesn't have it",
                                      "The map desert is left out: it has neither SceneName nor SceneNameServer"));
    // One of the two scene names is enough to keep a map. This load also brings back the desert,
    // which the previous one left out.
    maps.Load(Engine::FromJson<EnvironmentsConfig>(R"({"Maps": {"desert": {"SceneName": "maps/Desert"}}})"));
    EXPECT_EQ(maps.GetSceneNameByKey("desert"), "maps/Desert");
    EXPECT_EQ(maps.GetSceneNameServerByKey("desert"), "");
    // IsEnabled throws for an unknown map, whereas the getters below log an error and return an
    // empty value.
    EXPECT_THROW(maps.IsEnabled("moon"), std::out_of_range);
    const CutscenesData& cutscenes = *maps.GetCutscenesDataByKey("desert");
    // The team is the index into PositionByTeam: TeamId1 gets the second position. TeamId2 is past
    // the end of the list and gets the zero vector and an error.
    EXPECT_EQ(cutscenes.GetVictoryPosition("payload", Team::TeamId1), Engine::Vector3(1, 2, 3));
    EXPECT_THAT(Errors(), ElementsAre());

    EXPECT_EQ(cutscenes.GetVictoryPosition("payload", Team::TeamId2), Engine::Vector3());
    EXPECT_EQ(cutscenes.GetIntroPosition("payload", Team::None), Engine::Vector3());
    EXPECT_EQ(maps.GetSceneNameByKey("moon"), "");
    EXPECT_EQ(maps.GetSceneShipPathsByKey("moon"), "");
    EXPECT_FALSE(maps.GetCutscenesDataByKey("moon"));
    EXPECT_THAT(Errors(), ElementsAre("Attempt to get cutscene intro position: payload, TeamId2",
                                      "Attempt to get cutscene intro position: payload, None",
                                      "Attempt to get environment scene with invalid key: moon",
                                      "Attempt to get environment scene ship paths with invalid key: moon",
                                      "Attempt to get environment cutscenes data with invalid key: moon"));
}

TEST_F(MatchConfigTest, RepeatsTheTipsInAShuffledOrder) {
    auto tips = Engine::FromJson<TipsCollection>(R"({"tips": ["a", "b", "c"]})");
    // Without Initialize there is no order to follow yet, so the tip is empty.
    EXPECT_EQ(tips.GetNextTip(), "");
    tips.Initialize();
    std::vector<std::string> first, second;
    for (int i = 0; i < 3; ++i) first.push_back(tips.GetNextTip());
    for (int i = 0; i < 3; ++i) second.push_back(tips.GetNextTip());
    EXPECT_THAT(first, testing::UnorderedElementsAre("a", "b", "c"));
    // The list is shuffled once and then repeated, so no tip comes back before all the others have
    // been shown.
    EXPECT_EQ(first, second);
}

TEST_F(MatchConfigTest, CalculatesMatchRewardsByTier) {
    ScoreData scores;
    auto config = Engine::FromJson<Scores>(R"({
        "Deathmatch": {"MatchVictorySoftCurrencyRewardPerTier": [100, 150, 300]},
        "PayloadAttacker": {"MatchVictorySoftCurrencyRewardPerTier": [200]},
        "PayloadDefender": {"MatchVictorySoftCurrencyRewardPerTier": [200]},
        "Skirmish": {"MatchVictorySoftCurrencyRewardPerTier": [200]},
        "FreeForAll": {"MatchVictorySoftCurrencyRewardPerTier": [200]}})");
    scores.Load(config);
    // Tiers count from 1 and are clamped to the list: 0 gives the first reward, and 7 the third
    // and last.
    for (auto [tier, soft] : {std::pair(0, 100), {1, 100}, {3, 300}, {7, 300}}) {
        RewardCurrency reward = scores.MatchFinishedBaseCurrencyReward("Deathmatch", tier, true);
        EXPECT_EQ(reward.soft, soft) << tier;
        EXPECT_EQ(reward.hard, 0);
    }
    EXPECT_EQ(scores.MatchFinishedBaseCurrencyReward("Deathmatch", 1, false).soft, 0);
    // The lowest reward of all modes at tier 2: Deathmatch gives 150, and the others give 200,
    // because their single value holds for higher tiers as well.
    EXPECT_EQ(scores.MinMatchFinishedSoftCurrencyReward(2, true), 150);
    EXPECT_THROW(scores.MatchFinishedBaseCurrencyReward("deathmatch", 1, true), std::out_of_range);

    // Empty scores don't replace the loaded ones, so the minimum is still 150.
    scores.Load(Scores());
    EXPECT_EQ(scores.MinMatchFinishedSoftCurrencyReward(2, true), 150);
}

TEST_F(MatchConfigTest, FindsTheFirstKillOfAMatch) {
    auto report = Read<protos::EndMatchArgs>(R"({"teams": [
        {"players": [{"playerId": "a"}, {"playerId": "b", "killLog": [{"time": 900}, {"time": 100}]}]},
        {"players": [{"playerId": "c", "killLog": [{"time": 500}]}, {"playerId": "d", "killLog": [{"time": 500}]}]}]})");
    MatchResultsData results(report);
    // Players are compared by the first entry of their kill log. For b that is 900, not the later
    // 100, so the 500 of c wins. The player d has the same time, and a tie goes to the one listed
    // first. The player a has no kills and is passed over.
    EXPECT_EQ(results.FirstKillPlayerResult().player_id(), "c");
    EXPECT_EQ(results.GetPlayerTeam("d"), 1);
    // Teams are numbered by their position in the report, so -1 can't be mistaken for one.
    EXPECT_EQ(results.GetPlayerTeam("e"), -1);
    EXPECT_EQ(MatchResultsData(protos::EndMatchArgs()).FirstKillPlayerResult().player_id(), "");
}
