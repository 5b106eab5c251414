/*
 * Checks the names of lootbox qualities, the chances of extra items and the contents of a box. The
 * last test loads the boxes first and then joins them with the currencies through
 * SetupNewEconomyParameters, which finds out which generic currencies are shards. Multipliers are
 * applied to a copy, so the loaded rewards keep their amounts.
 */
#include <gmock/gmock.h>

#include "data/Support.h"
#include "data/economy/NewEconomyConfiguration.h"
#include "data/events/EventsData.h"
#include "data/items/LootboxCollection.h"
#include "data/items/LootboxData.h"
#include "protocol/Message.h"
#include "protocol/economy/currency.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

using LootboxTest = DataTest;

TEST_F(LootboxTest, ReadsItsQualities) {
    // Reading a name ignores case, but an unknown name throws instead of giving a default.
    EXPECT_EQ(LootboxQuality::FromString("goldWAR"), LootboxQuality::GoldWar);
    EXPECT_EQ(LootboxQuality(LootboxQuality::Tutorial).Id(), "Tutorial");
    EXPECT_EQ(LootboxQuality(LootboxQuality::DiamondWar).GetQualityIndex(), 11);
    EXPECT_THROW(LootboxQuality::FromString("wood"), std::invalid_argument);

    auto boxes =
        Engine::FromJson<LootboxCollection>(R"({"lootboxes": [{"qualityId": "Gold", "localizationKey": "g"}]})");
    // The stored id is "Gold", so the plain lookup fails. The second argument makes it ignore
    // case.
    EXPECT_FALSE(boxes.GetById("gold"));
    EXPECT_EQ(boxes.GetById("gold", true)->GetBoxLocalizedDropRateHeader(), "g_chestContentHeader");
}

TEST_F(LootboxTest, CalculatesTheChancesOfBetterItems) {
    auto rewards = Engine::FromJson<LootboxRewardsConfig>(R"({"GuaranteedAmountByRarity": {"Epic": 2},
        "RarityUpgradeChance": {"Rare": 0.2, "Epic": 0.05, "Legendary": 0.01}})");
    // Common gets what the better rarities leave over: 1 - 0.2 - 0.05 - 0.01 = 0.74. Without any
    // chances it gets the whole 1.
    EXPECT_FLOAT_EQ(rewards.GetAdditionalItemChance("Common"), 0.74f);
    EXPECT_FLOAT_EQ(rewards.GetAdditionalItemChance("Epic"), 0.05f);
    EXPECT_EQ(rewards.GetGuaranteedAmountOfRarity("Rare"), 0);
    EXPECT_EQ(LootboxRewardsConfig().GetAdditionalItemChance("Common"), 1);
    EXPECT_EQ(LootboxRewardsConfig().GetAdditionalItemChance("Epic"), 0);
}

TEST_F(LootboxTest, ContainsShardsInTheNewEconomyEvenDuringASupplyRush) {
    LootboxData boxes;
    boxes.Load(Engine::FromJson<LootboxConfig>(R"({"Qualities": {"Gold": {"TierRewards": [{
        "MinSoftCurrency": 100, "MaxSoftCurrency": 101, "ConsumablesAmount": 3, "GuaranteedAmountByRarity": {"Rare": 1},
        "GenericCurrencies": {"a": {"Min": 0, "Max": 2}, "medal": {"Min": 9, "Max": 9}, "b": {"Min": 1, "Max": 3}}}]}}})"));
    const LootboxRewardsConfig& plain = boxes.GetQualityConfig("gold").tierRewards[0];

    protos::Currencies message;
    ASSERT_TRUE(Protocol::FromJson(
        R"({"Shards": {"a": {"id": "a", "rarity": "rare"}, "b": {"id": "b", "rarity": "epic"}}})", message));
    CurrenciesData currencies;
    currencies.SetCurrenciesConfig(message);
    NewEconomyConfiguration economy;
    economy.enabled = true;
    boxes.SetupNewEconomyParameters(economy, currencies);
    // The second call must not add the shards again, or the sums below would double.
    boxes.SetupNewEconomyParameters(economy, currencies);
    EXPECT_THAT(plain.ShardDrawConfigs(), IsEmpty())
        << "the old record stays unchanged, because others may still use it";
    const LootboxRewardsConfig& rewards = boxes.GetQualityConfig("gold").tierRewards[0];
    EXPECT_EQ(rewards.ShardDrawConfigs().size(), 2u);
    // The shards a and b add up to a minimum of 0 + 1 and a maximum of 2 + 3. The medal isn't
    // among the shards of the currencies, so its 9 doesn't count.
    EXPECT_EQ(rewards.MinAmountOfGuaranteedShards(), 1);
    EXPECT_EQ(rewards.MaxAmountOfShards(), 5);

    LootboxRewardsConfig richer = rewards.ApplySupplyRushMultipliers({.soft = 0.1, .items = 0.5});
    // Amounts are multiplied by 1 plus the bonus and rounded up. 100 * 1.1 is slightly above 110
    // in floating point and becomes 111. In the same way 3 * 1.5 = 4.5 becomes 5 and 1.5 becomes
    // 2, while shards stay as they are.
    EXPECT_EQ(richer.minSoftCurrency, 111);
    EXPECT_EQ(richer.maxSoftCurrency, 112);
    EXPECT_EQ(richer.consumablesAmount, 5);
    EXPECT_THAT(richer.guaranteedAmountByRarity, ElementsAre(Pair("Rare", 2)));
    EXPECT_EQ(richer.MaxAmountOfShards(), 5);
    EXPECT_EQ(rewards.consumablesAmount, 3);
    EXPECT_THROW(boxes.GetQualityConfig(LootboxQuality::Silver), std::out_of_range);
}
