/*
 * Runs configuration documents through the loader into a collection of sections and checks what
 * the sections then hold. Game documents arrive as JSON through the loader, while economy settings
 * arrive as protobuf messages through the collection itself. The tests watch the order of loading,
 * the events it raises, what survives a partial or repeated load, and whether pointers taken
 * earlier can still be read. Some tests also load the content that ships with the game and check
 * that its parts fit together.
 */
#include <gmock/gmock.h>

#include "data/ContentConfiguration.h"
#include "data/RemoteConfigLoader.h"
#include "data/Support.h"
#include "data/aircraft/AircraftData.h"
#include "data/economy/EnergyData.h"
#include "data/economy/InstantRespawnData.h"
#include "data/economy/PurchasableData.h"
#include "data/economy/StarTierData.h"
#include "data/events/EventsData.h"
#include "data/events/SeasonalEventsData.h"
#include "data/game/DivAduzData.h"
#include "data/items/ConsumablesData.h"
#include "data/items/EnhancementData.h"
#include "data/items/LootboxData.h"
#include "data/progress/RankData.h"
#include "data/progress/RatingData.h"
#include "protocol/account_match/authenticate.pb.h"

using namespace Stratolance;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

class RemoteConfigTest : public DataTest {
protected:
    // Parses the whole document before the loader sees it, whereas OverrideConfigs is given the
    // raw text.
    void Load(std::string_view json) { loader.LoadMetagameConfigs(Engine::FromJson<MetagameConfigs>(json)); }

    // Must stay above the loader, which is constructed with a reference to it.
    RemoteConfigCollection configs;
    RemoteConfigLoader loader{configs};
};

}  // namespace

TEST_F(RemoteConfigTest, ListsEverySectionOnceInOrder) {
    std::vector<std::string> keys;
    for (const IRemoteConfigurable* section : configs.RemoteConfigurables()) {
        const std::string& key = section->ConfigMetadata().key;
        EXPECT_THAT(keys, Not(Contains(key)));
        keys.push_back(key);
    }
    // Later sections use what earlier ones have loaded.
    const auto place = [&](const char* key) { return std::ranges::find(keys, key) - keys.begin(); };
    EXPECT_LT(place("AircraftData"), place("Ranks"));
    EXPECT_LT(place("Ranks"), place("RatingData"));
    // A missing key would get the place after the last one, which equals the size. Together with
    // the two checks above, this proves that all three keys are listed.
    EXPECT_LT(place("RatingData"), std::ssize(keys));
}

TEST_F(RemoteConfigTest, LoadsSectionsInOrderAndRaisesTheirEventsInline) {
    std::vector<std::string> order;
    auto ranks = configs.Ranks().onLoad.Subscribe([&](auto&) {
        // The document below contains no aircraft, yet they count as loaded here because they come
        // from the game's files and precede the ranks.
        EXPECT_TRUE(configs.Aircrafts().Loaded());
        EXPECT_FALSE(configs.Rating().Loaded());
        order.push_back("Ranks");
    });
    auto rating = configs.Rating().onLoad.Subscribe([&](const RatingConfig& config) {
        EXPECT_EQ(config.maxDisplayAmount, 3);
        order.push_back("RatingData");
    });
    // The rating stands first in the document and is written in lower case, but the order of the
    // sections decides, so the ranks still load first. The unknown key is ignored.
    Load(R"({"ratingdata": {"MaxDisplayAmount": 3}, "Ranks": [{"Id": "a"}], "unknown": 1})");
    EXPECT_THAT(order, ElementsAre("Ranks", "RatingData"));
}

TEST_F(RemoteConfigTest, KeepsSectionsThatTheDocumentLacks) {
    Load(R"({"Events": {"BattleRush": {"EventType": "x"}}})");
    // Drops what the first load logged, so that the check below sees the second load alone.
    log.Take();
    Load(R"({"RatingData": {"maxDisplayAmount": 5}})");
    EXPECT_THAT(Errors(),
                Contains("Config EventsConfig has null value! Please be advised that this should not happen."));
    // A section that is absent from a later document is reported, but keeps the data of the
    // earlier one.
    EXPECT_TRUE(configs.Events().Loaded());
    EXPECT_TRUE(configs.Events().BattleRushConfig());
    EXPECT_EQ(configs.Rating().MaxDisplayAmount(), 5);
    EXPECT_FALSE(configs.Ranks().Loaded());
}

TEST_F(RemoteConfigTest, RefusesAnInvalidDocumentBeforeLoadingAnySection) {
    const char* json = R"({"RatingData": {"maxDisplayAmount": 5},
        "Events": {"JetRush": {"LiveOpsInfo": {"Duration": "soon"}}}})";
    // The rating is valid and stands before the faulty duration. That it stays unloaded shows that
    // the text is parsed completely before any section is applied.
    EXPECT_THROW(loader.OverrideConfigs(json, {}), Engine::JsonError);
    EXPECT_FALSE(configs.Rating().Loaded());
}

TEST_F(RemoteConfigTest, LoadsAircraftFromTheGamesFilesAndOnTheMatchServerAlsoRanks) {
    const char* json = R"({"AircraftData": {"cheat": {"Id": "cheat"}}, "Ranks": [{"Id": "general"}]})";
    Load(json);
    // The aircraft in the document are ignored in favour of the game's files, while its ranks are
    // used.
    EXPECT_FALSE(configs.Aircrafts().RemoteConfig().contains("cheat"));
    EXPECT_TRUE(configs.Aircrafts().RemoteConfig().contains("dart"));
    EXPECT_EQ(configs.Ranks().GetFirst()->id, "general");

    // The same text now leaves the document's ranks out as well, so "general" has to disappear
    // again.
    loader.OverrideConfigs(json, {});
    EXPECT_EQ(configs.Ranks().GetFirst()->xpNeeded, 0);
    EXPECT_NE(configs.Ranks().GetFirst()->id, "general");
}

TEST_F(RemoteConfigTest, CallsBackImmediatelyAndAfterEveryLoad) {
    int calls = 0;
    auto callback = [&](const RatingConfig&) { ++calls; };
    Engine::Subscription subscription = configs.Rating().ExecuteWhenLoaded(callback);
    EXPECT_EQ(calls, 0);
    Load(R"({"RatingData": {}})");
    EXPECT_EQ(calls, 1);
    // The section is already loaded, so the callback runs at once. The assignment also ends the
    // first subscription; otherwise the next load would count twice and give 4.
    subscription = configs.Rating().ExecuteWhenLoaded(callback);
    EXPECT_EQ(calls, 2);
    Load(R"({"RatingData": {}})");
    EXPECT_EQ(calls, 3);
}

TEST_F(RemoteConfigTest, RecordsStayValidUntilTheLoadAfterNext) {
    Load(R"({"Ranks": [{"Id": "a", "TierUnlock": 2}, {"Id": "b", "TierUnlock": 7}]})");
    const Rank* rank = configs.Ranks().GetFirst();
    Load(R"({"Ranks": [{"Id": "a", "TierUnlock": 3}, {"Id": "b", "TierUnlock": 7}]})");
    // The pointer belongs to the previous load, whose records are kept for one more load, so it
    // still shows the old tier.
    EXPECT_EQ(rank->tierUnlock, 2);
    // The old record is matched with its successor by id, not by address, and the answer comes
    // from the new data: 3 instead of 2.
    EXPECT_EQ(configs.Ranks().GetTierUnlockedByRank(rank), 3);
}

TEST_F(RemoteConfigTest, RecordsStayValidWhenTheNewEconomyIsRefreshed) {
    ContentConfiguration content;
    const protos::ClientConfig config = content.ClientConfig("new-economy");
    configs.SetupAuthenticationConfigs(config);
    loader.LoadMetagameConfigs(Engine::FromJson<MetagameConfigs>(content.Metagame()));
    // These pointers are taken before the economy is refreshed in two ways, once alone and once
    // with the whole client configuration. Neither refresh may free or rewrite the records behind
    // them.
    const AircraftPartUpgrade* wings = configs.Aircrafts().GetAircraftById("shadow")->GetUpgrade("wings", 3);
    const int64_t price = wings->purchaseInfo.soft;
    const Shard* shard = configs.Currencies().TryGetShard("shadow_shard");
    configs.UpdateNewEconomyConfig(config.new_economy());
    configs.SetupAuthenticationConfigs(config);
    EXPECT_EQ(wings->purchaseInfo.soft, price);
    EXPECT_EQ(shard->aircraftId, "shadow");
}

TEST_F(RemoteConfigTest, ReconnectionsReloadOnlyAChangedConfiguration) {
    ContentConfiguration content;
    protos::AuthenticateResponse login;
    *login.mutable_client_config() = content.ClientConfig("new-economy");
    // The first login happens before the subscription, so its own load is not counted.
    configs.HookPlayerData(0, login);
    int loads = 0;
    const auto subscription = configs.Consumables().onLoad.Subscribe([&](auto&) { ++loads; });
    for (int reconnection = 0; reconnection < 3; ++reconnection) configs.HookPlayerData(0, login);
    EXPECT_EQ(loads, 0);
    // A single added consumable makes the message differ from the last one, which is enough for
    // exactly one reload.
    login.mutable_client_config()->mutable_consumables()->add_consumables()->set_id("another");
    configs.HookPlayerData(0, login);
    EXPECT_EQ(loads, 1);
}

TEST_F(RemoteConfigTest, SurvivesALoginWithoutClientConfiguration) {
    protos::ClientConfig config;
    // Accessing the mutable field creates an empty message, so the new economy counts as present
    // although it has no values.
    config.mutable_new_economy();
    configs.SetupAuthenticationConfigs(config);
    auto economy = configs.NewEconomyConfiguration();
    ASSERT_TRUE(economy);
    log.Take();
    configs.SetupAuthenticationConfigs({});
    // A login without the economy logs an error and leaves the earlier configuration in use.
    EXPECT_EQ(configs.NewEconomyConfiguration(), economy);
    EXPECT_THAT(Errors(), Contains("The client configuration has no new economy"));
}

TEST_F(RemoteConfigTest, PrintsSectionsInTheFormatOfTheirDocuments) {
    // The duration is printed with its unit, as a person would write it in the document, and not
    // as a number of seconds.
    EXPECT_THAT(PrintSection("events"), HasSubstr(R"("RepeatAfter": "21d")"));
    EXPECT_THROW(PrintSection("nothing"), std::invalid_argument);
}

TEST_F(RemoteConfigTest, ShipsWithACompleteConfiguration) {
    ContentConfiguration content;
    content.SetDefaults(configs);
    configs.SetupAuthenticationConfigs(content.ClientConfig());
    EXPECT_THAT(Errors(), ElementsAre());
    EXPECT_FALSE(configs.Events().Loaded());

    const PurchasableData& products = configs.Purchasables();
    for (auto& [id, product] : products.DirectPurchases()) {
        EXPECT_EQ(product.id, id);
        // Comparing the two conditions with "not equal" demands exactly one positive price. A
        // product that costs both currencies fails, and so does a free one.
        EXPECT_NE(product.price.hard > 0, product.price.soft > 0) << id;
    }
    EXPECT_TRUE(products.GetProductById(configs.Energy().RefillPurchaseId()));
    EXPECT_TRUE(products.GetProductById(configs.InstantRespawn().GetDirectPurchaseIdByTier(2)));
    for (auto& [id, enhancement] : configs.Enhancements().Enhancements()) {
        const std::string& successor = enhancement.upgradeInfo.successorId;
        if (!successor.empty()) configs.Enhancements().GetEnhancementById(successor);
    }

    // Without a lower bound, an empty table would pass the loop below unnoticed.
    ASSERT_GE(configs.Aircrafts().Aircrafts().size(), 12u);
    for (auto& [id, aircraft] : configs.Aircrafts().Aircrafts()) {
        for (auto& [part, level] : AircraftData::DefaultAircraftUpgrades()) {
            const AircraftPartUpgrade* last = aircraft.GetUpgrade(part, 3);
            // Stops the test here, because the next line dereferences the pointer.
            ASSERT_TRUE(last) << id << part;
            EXPECT_EQ(last->name, AircraftPartUpgrade::BuildUpgradeConfigName(id, part, 3));
        }
        EXPECT_TRUE(configs.Currencies().TryGetShard(id + "_shard")) << "client.json lacks the shards of " << id;
    }
    EXPECT_EQ(configs.StarTier().StarTierConfig().tiers.size(), 26u);
}

TEST_F(RemoteConfigTest, ASecondProfileSwitchesTheNewEconomyOn) {
    ContentConfiguration content;
    configs.SetupAuthenticationConfigs(content.ClientConfig("new-economy"));
    loader.LoadMetagameConfigs(Engine::FromJson<MetagameConfigs>(content.Metagame()));
    const Aircraft& shadow = *configs.Aircrafts().GetAircraftById("shadow");
    EXPECT_EQ(shadow.purchaseInfo.Type(), "generic");
    // Costs are counted from 0 and upgrade levels from 1, so level 3 takes its price from index 2.
    EXPECT_EQ(shadow.GetUpgrade("wings", 3)->purchaseInfo.soft,
              configs.NewEconomyConfiguration()->aircraftUpgradeCosts.at(2));
    EXPECT_TRUE(shadow.unlockData);

    // Upgrades finish immediately in this economy, so nothing may promise to speed them up.
    EXPECT_EQ(configs.Events().JetRushConfig(nullptr)->metadata.timeReduction, 0);
    EXPECT_GT(configs.Events().JetRushConfig(nullptr)->metadata.costDiscount, 0);
    EXPECT_EQ(configs.DivAduz().GetByTier(1).modifiers.upgradeDurationDiscount, 0);
}
