/*
 * Checks how bots get an aircraft and equipment that suit the experience of the players. The
 * experience selects a row of the power table, and the BotPowerCalculator turns that row into
 * modifiers by drawing tiers and items at random. The tests load small tables for exact results,
 * repeat random draws, and finally try the shipped configuration as a whole. The last test covers
 * the helpers that tell bots from human players.
 */
#include <gmock/gmock.h>

#include "data/ContentConfiguration.h"
#include "data/MissingEntry.h"
#include "data/RemoteConfigCollection.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/match/CountermeasureData.h"
#include "data/match/MissileData.h"
#include "engine/world/World.h"
#include "match/jets/bots/BotPowerCalculator.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {

using testing::IsEmpty;
using testing::SizeIs;

struct BotPowerTest : testing::Test {
    Engine::World world{{.content = "content"}};
    RemoteConfigCollection configs;
    BotPowerCalculationData& powers = configs.BotPowerCalculationData();
    // The calculator is constructed before the defaults are loaded. It works with the collections'
    // current content when it is called, so tests can also load other tables later.
    BotPowerCalculator calculator{configs.Aircrafts(), configs.Decals(), configs.PaintJobs(), powers};

    BotPowerTest() { ContentConfiguration().SetDefaults(configs); }
};

TEST_F(BotPowerTest, UsesTheLastRowWhoseExperienceIsReached) {
    powers.Load({.params = {{.minXP = 100, .aircraftTier = 1}, {.minXP = 1000, .aircraftTier = 2}, {5000, 3}}});
    struct Case {
        int64_t xp, tier;
    };
    // Experience below the first row, such as 0 or 50, still uses the first row.
    for (auto [xp, tier] : {Case{0, 1}, {50, 1}, {999, 1}, {1000, 2}, {4999, 2}, {5000, 3}, {1 << 30, 3}}) {
        EXPECT_EQ(powers.GetBotParamsByRank(float(xp))->aircraftTier, tier) << xp;
        EXPECT_EQ(powers.GetBotParamsByXp(xp)->aircraftTier, tier) << xp;
    }
    powers.Load(BotPowerCalculationConfig{});
    EXPECT_FALSE(powers.GetBotParamsByXp(5));
    // The lookup just returns nothing if the table is empty, but calculating a bot from it throws.
    EXPECT_THROW(calculator.CalculateModifiers(5), MissingEntry);
    // No aircraft belongs to this tier.
    powers.Load({.params = {{.aircraftTier = 0}}});
    // The bot still gets an aircraft, so an unusable tier doesn't leave it without one.
    EXPECT_FALSE(calculator.CalculateModifiers(5).aircraftId.empty());
}

TEST_F(BotPowerTest, UpgradesAreAShareOfThePartLevels) {
    struct Case {
        float share;
        int levels, expected;
    };
    // Halves are rounded to the even number: 0.5 * 5 = 2.5 gives 2, and 0.5 * 7 = 3.5 gives 4. A
    // share of 0 gives level 1 and not 0.
    for (auto [share, levels, expected] : {Case{0.5f, 5, 2}, {0.5f, 7, 4}, {1, 1, 1}, {0, 9, 1}, {1, 9, 9}}) {
        EXPECT_EQ(BotPowerCalculator::CalculateUpgradeValue({share, share}, levels), expected) << share * float(levels);
    }
}

TEST_F(BotPowerTest, TiersAreDrawnByTheirWeights) {
    EXPECT_EQ(BotPowerCalculator::GetWeightedRandomKey({}), "");
    // If all weights are zero, the first key is taken.
    EXPECT_EQ(BotPowerCalculator::GetWeightedRandomKey({{"a", 0.0f}, {"b", 0.0f}}), "a");
    int rare = 0;
    for (int i = 0; i < 2000; ++i) {
        rare += BotPowerCalculator::GetWeightedRandomKey({{"often", 3.0f}, {"rare", 1.0f}}) == "rare";
    }
    // The rare key has 1 of 4 parts, so about 500 of 2000 draws are expected. The standard
    // deviation is about 19, so chance alone hardly ever exceeds the tolerance of 80.
    EXPECT_NEAR(rare, 500, 80);
}

TEST_F(BotPowerTest, DecalsDifferFromEachOther) {
    EXPECT_THAT(calculator.GetDecals({{"NoDecal", 1.0f}}), IsEmpty());
    EXPECT_THAT(calculator.GetDecals({{"Unheard", 1.0f}}), IsEmpty());
    // The decals are drawn at random, so a single draw could differ by luck.
    for (int i = 0; i < 20; ++i) {
        const auto decals = calculator.GetDecals({{"DecalTier1", 1.0f}});
        ASSERT_THAT(decals, SizeIs(2));
        EXPECT_NE(decals[0], decals[1]);
    }
    auto lonely = configs.Decals().Decals();
    while (lonely.items.size() > 1) lonely.items.erase(lonely.items.begin()->first);
    // The decal that is left may belong to another tier, so it is moved to the one that is drawn.
    // With one candidate for two places, the bot gets one decal and not the same one twice.
    lonely.items.begin()->second.tierToUnlock = 1;
    configs.Decals().Load(lonely);
    EXPECT_THAT(calculator.GetDecals({{"DecalTier1", 1.0f}}), SizeIs(1));
}

TEST_F(BotPowerTest, TheShippedBotsCanFly) {
    for (float xp : {0.0f, 500.0f, 20000.0f, 1e7f}) {
        for (int i = 0; i < 20; ++i) {
            const BotPowerModifiers bot = calculator.CalculateModifiers(xp);
            ASSERT_TRUE(configs.Aircrafts().GetAircraftById(bot.aircraftId));
            EXPECT_THAT(bot.upgrades, SizeIs(5));
            // A bot may go without a paint job, but an id that it does get must exist.
            EXPECT_TRUE(bot.paintJobId.empty() || configs.PaintJobs().GetById(bot.paintJobId));
            for (auto& missile : bot.missiles) EXPECT_TRUE(configs.Missile().Get(missile.itemID).damage > 0);
            for (auto& flare : bot.countermeasures) EXPECT_TRUE(configs.PlayerCountermeasure().Get(flare.itemID));
        }
    }
}

TEST_F(BotPowerTest, DistinguishesBotsFromPlayers) {
    protos::MatchInfo match;
    auto add = [&](const char* id, int64_t xp) {
        auto& player = *match.add_players();
        player.set_id(id);
        player.set_xp(xp);
    };
    add(BotPowerCalculationData::MatchBotPlayerId, 900);
    // The bot's experience of 900 doesn't count, and without human players the maximum is 0.
    EXPECT_EQ(BotPowerCalculationData::GetMaxHumanPlayerXp(match.players()), 0);
    add("anna", 70);
    add("ben", 50);
    EXPECT_EQ(BotPowerCalculationData::CountHumanPlayers(match.players()), 2);
    EXPECT_EQ(BotPowerCalculationData::GetMaxHumanPlayerXp(match.players()), 70);
    // A null player counts as a bot.
    EXPECT_TRUE(BotPowerCalculationData::IsMatchBot(nullptr));
}

}  // namespace Stratolance::Match
