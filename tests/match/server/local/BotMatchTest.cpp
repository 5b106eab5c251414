/*
 * Plays whole matches in each of four modes and checks that the teams, the duration, the winners
 * and the scores are plausible. BotMatch receives a mode, a map and optionally a function that
 * edits the match description before play. The match is first stepped to the first network tick to
 * inspect the starting positions, and Play then takes the same match to its end. Every test
 * creates its Engine::World before the BotMatch.
 */
#include "match/server/local/BotMatch.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/world/World.h"
#include "match/jets/JetSystemsController.h"
#include "match/net/Clock.h"

using namespace Stratolance::Match;

namespace {

struct BotMatchTest : testing::TestWithParam<const char*> {};

TEST_P(BotMatchTest, EndsWithAPlausibleResult) {
    Engine::World world{{.content = "content", .seed = 3}};
    const std::string mode = GetParam();
    // A party follows each other in the list.
    BotMatch match(mode, "desert", [](protos::MatchInfo& info) {
        // Players 0, 1 and 4 form one team and players 2, 3 and 5 the other, three on each side.
        // The match must not list more than six players, since the index isn't checked.
        const int teams[] = {1, 1, 2, 2, 1, 2};
        for (int i = 0; i < info.players_size(); ++i) info.mutable_players(i)->set_team_id(teams[i]);
    });
    while (NetTime::Now().tick < 1) match.Step();
    EXPECT_GT(world.Time().UnscaledNow(), 5) << "in a room, bots have more time to approach each other";
    const auto& jets = ComponentsContainer<SystemsController>::ListIterator();
    // Each pair is measured in both orders. A jet is not compared with itself, because that
    // distance would be 0.
    for (auto one : jets) {
        for (auto other : jets) {
            if (one != other) EXPECT_GT(Distance(one->Owner().Position(), other->Owner().Position()), 30);
        }
    }
    const MatchResult result = match.Play();
    EXPECT_EQ(result.gameMode, mode);
    EXPECT_GT(result.duration, 90);
    EXPECT_LT(result.duration, 420);
    // In freeForAll, each of the six players counts as a team, and three of them win.
    EXPECT_EQ(result.teams.size(), mode == "freeForAll" ? 6u : 2u);
    EXPECT_EQ(result.winners.size(), mode == "freeForAll" ? 3u : 1u);

    int kills = 0, deaths = 0, targets = 0;
    for (const PlayerEndMatchResult* player : result.GetAllPlayerResults()) {
        kills += player->kills;
        deaths += player->deaths;
        targets += player->targets;
        EXPECT_TRUE(player->isBot || player->playerId.starts_with("bot-"));
    }
    // A jet may be lost without a kill for anybody, but each kill needs a death.
    EXPECT_GE(deaths, kills);
    EXPECT_GT(mode == "skirmish" ? targets : kills, 2);
}
TEST(DescribeMatch, AnUnknownModeOrMapIsRefusedWithTheChoices) {
    Engine::World world({.content = "content"});
    for (auto [mode, map] : {std::pair("dogfight", "desert"), std::pair("payload", "moon")}) {
        try {
            BotMatch match(mode, map);
            FAIL() << mode << " on " << map;
        } catch (const std::invalid_argument& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr("There are:\n"));
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Modes, BotMatchTest, testing::Values("payload", "skirmish", "deathmatch", "freeForAll"));

}  // namespace
