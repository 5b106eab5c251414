/*
 * Checks the economy's arithmetic and configuration: prices and discounts, rewards, delivery,
 * respawn and skip costs, meta items, tiers, unlock times and shards. Each test builds its own
 * data from JSON, structs or protocol messages, so the tests share no records. What they do share
 * is the fixture, with its clock, which SetTime moves, and its log, from which Errors reads. Many
 * cases sit right on a boundary, because rounding, clamping and inclusive limits are what these
 * rules depend on.
 */
#include <gmock/gmock.h>

#include "data/Support.h"
#include "data/aircraft/AircraftData.h"
#include "data/economy/InstantRespawnData.h"
#include "data/economy/NewEconomyConfiguration.h"
#include "data/economy/PurchasableData.h"
#include "data/economy/RewardsCalendarData.h"
#include "data/economy/SkipDeliveryCostData.h"
#include "data/economy/StarTierData.h"
#include "data/economy/StoreItems.h"
#include "data/items/EnhancementData.h"
#include "data/items/MetaItemsData.h"
#include "protocol/Message.h"
#include "protocol/economy/deliver_result.pb.h"
#include "protocol/economy/new_economy.pb.h"
#include "protocol/economy/star_tier.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::Pair;

using EconomyTest = DataTest;

TEST_F(EconomyTest, PricesRiseWithTheTier) {
    // The price is soft * tierMultiplier^(tier - 1), rounded up: 100 * 1.5^2 = 225 at tier 3, and
    // 337.5 becomes 338 at tier 4.
    Price growing{.soft = 100, .tierMultiplier = 1.5};
    EXPECT_EQ(growing.Value(1), 100);
    EXPECT_EQ(growing.Value(3), 225);
    EXPECT_EQ(growing.Value(4), 338);
    // 1.1 has no exact binary form, so the product lies just above 110 and rounding up gives 111.
    // Rounding to the nearest number would change this price.
    EXPECT_EQ((Price{.soft = 100, .tierMultiplier = 1.1}.Value(2)), 111);
    // Without a multiplier the price is the same at each tier.
    EXPECT_EQ((Price{.hard = 7}.Value(9)), 7);
    EXPECT_EQ((Price{.hard = 7}.Currency().type), "hard");
    EXPECT_EQ(Price().Currency().type, "soft");

    // The tier is applied once, on construction. Asking for the value at tier 5 afterwards must
    // not raise the price again.
    PurchaseInfo fixed(growing, 3);
    EXPECT_EQ(fixed.soft, 225);
    EXPECT_EQ(fixed.hard, 0);
    EXPECT_EQ(fixed.Value(5), 225);
    // An empty price names "soft" as its currency, but the PurchaseInfo made from it reports
    // "hard".
    EXPECT_EQ(PurchaseInfo(Price(), 3).Type(), "hard");
}

TEST_F(EconomyTest, SellsNothingWithoutARecord) {
    PurchasableData products;
    // A null record counts as absent, whereas an empty object is a product with default values.
    products.Load(Engine::FromJson<PurchasableItems>(R"({"DirectPurchases": {"gift": null, "clan.create": {}}})"));
    EXPECT_FALSE(products.GetProductById("gift"));
    EXPECT_TRUE(products.GetProductById("clan.create"));
}

TEST_F(EconomyTest, PrefersPricesInShards) {
    PurchaseInfo price;
    price.soft = 500;
    // A shard cost of 0 does not count as a price, so the soft price still applies. From 40 on,
    // the shards take precedence over the 500 soft.
    price.genericCurrencyCost = {"dart_shard", 0, "dart"};
    EXPECT_EQ(price.Type(), "soft");
    EXPECT_EQ(price.Cost(), 500);
    price.genericCurrencyCost->cost = 40;
    EXPECT_EQ(price.Type(), "generic");
    EXPECT_EQ(price.RichTextIconName(), "dart");
    EXPECT_EQ(price.Value(4), 40);

    price.deliverTime = 100;
    // The first argument is the share taken off the soft price: 500 * 0.85 = 425. The delivery
    // time drops to 0, and the cost in shards survives, so the type stays generic.
    PurchaseInfo cheap = price.Discounted(0.15, 0.7, 0.5);
    EXPECT_EQ(cheap.soft, 425);
    EXPECT_EQ(cheap.deliverTime, 0);
    EXPECT_EQ(cheap.Type(), "generic");
    // What is left is rounded up as well: 99 at half price is 49.5 and gives 50. In floating point
    // 10 * (1 - 0.7) comes out slightly above 3, which gives 4, and 100 * (1 - 0.45) gives 56 in
    // the same way.
    for (auto [soft, discount, left] : {std::tuple(10, 0.7, 4), {100, 0.45, 56}, {99, 0.5, 50}}) {
        price.soft = soft;
        EXPECT_EQ(price.Discounted(discount, 0, 0).soft, left);
    }
}

TEST_F(EconomyTest, OffersTheFirstPurchaseBonusForALimitedTime) {
    RewardOnFirstPurchase bonus{.duration = 60};
    auto now = Engine::DateTime::FromUnixSeconds(Now);
    // The argument is the moment from which the 60 seconds run. The end is exclusive: after 59
    // seconds the bonus holds, after exactly 60 it is gone.
    EXPECT_TRUE(bonus.IsValid(now.AddSeconds(-59)));
    EXPECT_FALSE(bonus.IsValid(now.AddSeconds(-60)));
}

TEST_F(EconomyTest, ParsesDeliveryTypes) {
    using enum StoreDeliveryType;
    // The type is found inside longer text and "BATTLEPASS" matches in capitals. If the text
    // mentions both an aircraft and a lootbox, the aircraft decides, so the order of the checks
    // matters.
    for (auto [text, type] : {std::pair("a currency", Currency),
                              {"aircraft lootbox", Aircraft},
                              {"BATTLEPASS", BattlePass},
                              {"PiggyBank", Unknown},
                              {"iap.piggyBank.2", PiggyBank}}) {
        EXPECT_EQ(StoreDeliveredItem::ParseType(text), type) << text;
    }
    protos::DeliverResult result;
    result.set_deliver_type("consumable");
    result.mutable_rewards()->set_soft(5);
    StoreDeliveredItem item = StoreDeliveredItem::BuildStoreDeliveredItem(result);
    EXPECT_TRUE(item.IsOfType(Consumable));
    EXPECT_EQ(item.reward.currency.soft, 5);
    EXPECT_TRUE(StoreSectionMetadata(R"({"enabled": true})").enabled);
    EXPECT_FALSE(StoreSectionMetadata("").enabled);
}

namespace {

Reward Bundle(std::string_view json) {
    return Engine::FromJson<Reward>(json);
}

}  // namespace

TEST_F(EconomyTest, RecognisesEmptyRewards) {
    EXPECT_TRUE(Reward().IsEmpty());
    // Amounts of zero or less in NewCurrencies count as nothing, and one positive entry is enough
    // to make the reward count. Hard currency differs: -5 is not empty.
    EXPECT_TRUE(Bundle(R"({"Currency": {"NewCurrencies": {"a": 0, "b": -1}}})").IsEmpty());
    EXPECT_FALSE(Bundle(R"({"Currency": {"NewCurrencies": {"a": 0, "b": 3}}})").IsEmpty());
    EXPECT_FALSE(Bundle(R"({"Currency": {"Hard": -5}})").IsEmpty());
    EXPECT_FALSE(Bundle(R"({"EnergyRefill": true})").IsEmpty());
}

TEST_F(EconomyTest, AddsAndMultipliesRewards) {
    Reward reward = Bundle(R"({"Currency": {"Soft": 100, "NewCurrencies": {"s": 1}}, "DivAduzPass": 3600,
        "Consumables": [{"ItemId": "flare", "Amount": 3}], "Aircrafts": [{"AircraftId": "dart"}],
        "PaintJobs": [{"PaintJob": {"Id": "p", "AircraftId": "dart"}}]})");
    // Merging adds amounts but keeps owned things unique. Flares become 3 + 2 = 5 and "s" becomes
    // 1 + 2 = 3, while the second "dart" is dropped. Paint jobs are told apart by id and aircraft
    // together, so "p" remains once for "dart" and once for "delta".
    reward.MergeReward(Bundle(R"({"Currency": {"Hard": 1, "NewCurrencies": {"s": 2, "t": 1}}, "EnergyRefill": true,
        "Consumables": [{"ItemId": "flare", "Amount": 2}, {"ItemId": "chaff", "Amount": 1}],
        "Aircrafts": [{"AircraftId": "dart"}, {"AircraftId": "delta"}],
        "PaintJobs": [{"PaintJob": {"Id": "p", "AircraftId": "dart"}}, {"PaintJob": {"Id": "p", "AircraftId": "delta"}}]})"));
    // The order is part of the expectation: items first, then currencies, then the pass. The two
    // paint jobs "p" share one entry with the count 2. The energy refill has no entry and is
    // checked on its own.
    auto amounts = ElementsAre(Pair("flare", 5), Pair("chaff", 1), Pair("dart", 1), Pair("delta", 1), Pair("p", 2),
                               Pair("HardCurrency", 1), Pair("SoftCurrency", 100), Pair("s", 3), Pair("t", 1),
                               Pair("DivAduzPass", 3600));
    EXPECT_THAT(reward.ToRewardsDictionary(), amounts);
    EXPECT_TRUE(reward.energyRefill);

    // A factor of 0 leaves the reward as it is instead of wiping it out.
    reward.MultiplyReward(0);
    EXPECT_THAT(reward.ToRewardsDictionary(), amounts);
    // Amounts and the duration of the pass are scaled (3600 * 3 = 10800), but the list of aircraft
    // does not grow.
    reward.MultiplyReward(3);
    EXPECT_EQ(reward.currency.soft, 300);
    EXPECT_EQ(reward.consumables[0].amount, 15);
    EXPECT_EQ(reward.aircrafts.size(), 2u);
    EXPECT_EQ(reward.divAduzPass, 10800);

    // Sums and products must stop at the largest value instead of overflowing. Doubling INT64_MAX
    // - 1 reaches the limit at once. The consumables double to INT32_MAX - 1, which still fits,
    // and reach their limit when multiplied by 5.
    reward.currency.soft = INT64_MAX - 1;
    reward.consumables[0].amount = INT32_MAX / 2;
    reward.MergeReward(reward);
    EXPECT_EQ(reward.currency.soft, INT64_MAX);
    reward.MultiplyReward(5);
    EXPECT_EQ(reward.currency.soft, INT64_MAX);
    EXPECT_EQ(reward.consumables[0].amount, INT32_MAX);

    // Duplicates within one list are not added up in the dictionary: 2 and 5 give 5, not 7.
    EXPECT_THAT(Bundle(R"({"Consumables": [{"ItemId": "m", "Amount": 2}, {"ItemId": "m", "Amount": 5}]})")
                    .ToRewardsDictionary(),
                ElementsAre(Pair("m", 5)));
}

TEST_F(EconomyTest, BuildsRewardsFromMessagesAndDailyLogins) {
    protos::Rewards message;
    Protocol::Set(*message.mutable_consumables(), "flare", 2);
    Protocol::Set(*Protocol::At(*message.mutable_aircrafts(), "dart").mutable_value()->mutable_upgrades(), "wings", 4);
    message.add_paint_jobs()->set_id("p");
    Reward reward = Reward::BuildReward(message);
    EXPECT_EQ(reward.aircrafts.at(0).aircraft->upgrades.at("wings"), 4);
    EXPECT_EQ(reward.paintJobs.at(0).paintJob->id, "p");

    // The first list holds items described by JSON text, the second currencies by name. The
    // aircraft has no id and adds nothing to the result, without an error. Repeated currencies are
    // summed, 50 + 25 = 75, and "gold" is kept under its own name.
    DailyRewardContent day{
        {{"", R"({"id": "flare", "type": "consumable", "amount": 3})"}, {"", R"({"type": "aircraft"})"}, {"", "null"}},
        {{"soft", 50}, {"soft", 25}, {"hard", 5}, {"gold", 1}}};
    // Earlier messages are taken out of the log so that the expectation below sees just those of
    // this call.
    log.Take();
    reward = Reward::BuildReward(day);
    EXPECT_THAT(Errors(), ElementsAre("Daily Reward metadata has not parseable value: null"));
    EXPECT_THAT(reward.ToRewardsDictionary(),
                ElementsAre(Pair("flare", 3), Pair("HardCurrency", 5), Pair("SoftCurrency", 75), Pair("gold", 1)));
}

TEST_F(EconomyTest, FindsCalendarsByTheirEvent) {
    RewardsCalendarData calendars;
    // The key of the record and its EventId differ on purpose: the lookup goes by EventId, and the
    // key finds nothing.
    calendars.SetDefault(Engine::ParseJson(R"({"Premium": {"key": {"EventId": "event", "Rewards": [{}, {}]}}})"));
    EXPECT_EQ(calendars.GetPremiumCalendarByID("event")->rewards.size(), 2u);
    EXPECT_EQ(calendars.GetPremiumCalendarByID("key"), nullptr);
}

TEST_F(EconomyTest, CalculatesThePriceOfSkippingTime) {
    // Loads fresh steps for each case, so that no steps carry over from one price to the next.
    auto cost = [](const char* steps, float seconds) {
        SkipDeliveryCostData data;
        data.SetDefault(Engine::ParseJson(steps));
        return data.CalculateCost(Engine::TimeSpan::FromSeconds(seconds));
    };
    const char* ordered = R"([{"TimeSec": 3600, "CostSeconds": 0.01}, {"TimeSec": 0, "CostSeconds": 0.02}])";
    // Each step charges the time above its TimeSec and passes the rest on: 3600 * 0.01 + 3600 *
    // 0.02 = 108. A span of 1800 does not reach the first step and costs 1800 * 0.02 = 36.
    EXPECT_EQ(cost(ordered, 7200), 108);
    EXPECT_EQ(cost(ordered, 1800), 36);
    EXPECT_EQ(cost(ordered, 0), 0);
    // Steps are taken in the order given, not sorted. The step that starts at 0 comes first here
    // and takes the whole time, 7200 * 0.02 = 144, so a configuration must list the longest time
    // first.
    EXPECT_EQ(cost(R"([{"CostSeconds": 0.02}, {"TimeSec": 3600, "CostSeconds": 0.01}])", 7200), 144);
    EXPECT_EQ(cost("[]", 7200), 0);
}

TEST_F(EconomyTest, ChoosesTheRespawnProductOfATier) {
    InstantRespawnData data;
    // This product is the default as long as no configuration is set.
    EXPECT_EQ(data.GetDirectPurchaseIdByTier(1), "instant.respawn");
    data.SetDefault(Engine::ParseJson(R"({"Configs": [{"Tier": 1, "DirectPurchaseId": "A"},
        {"Tier": 5, "DirectPurchaseId": "B"}, {"Tier": 3, "DirectPurchaseId": "C"}]})"));
    // The last entry in list order whose Tier does not exceed the player's wins, not the nearest
    // one: tier 6 passes A and B and ends at C. Tier 0 is below them all and gets the first entry.
    for (auto [tier, id] : {std::pair(6, "C"), {4, "C"}, {2, "A"}, {0, "A"}}) {
        EXPECT_EQ(data.GetDirectPurchaseIdByTier(tier), id) << tier;
    }
}

TEST_F(EconomyTest, ReadsMetaItemsAndWhenTheyApply) {
    MetaItemsData data;
    data.Load(data.ReadRecord(Engine::ParseJson(R"({
        "double": {"Id": "double", "Type": "RewardsMultiplier", "Metadata": {"Multiplier": 2, "DurationInSeconds": 2.5}},
        "skip": {"Id": "skip", "Type": "SkipLootboxTime", "Metadata": {"SecondsToSkip": "3.5"}},
        "fuel": {"Id": "fuel", "Type": "EnergyRefill"}, "endless": {"Id": "endless", "Type": "UnlimitedEnergy"},
        "odd": {"Id": "odd", "Type": "Odd"}})")));
    const MetaItemConfig& twice = *data.GetById("double");
    // Fractions become whole seconds, and these halves land on the even number: 2.5 gives 2 and
    // 3.5 gives 4. SecondsToSkip may be written as text.
    EXPECT_EQ(twice.GetDurationInSeconds().TotalSeconds(), 2);
    EXPECT_EQ(data.GetById("skip")->GetSecondsToSkip(), 4);
    // An unknown type is still loaded and can be found by that type. It has the neutral multiplier
    // 1 and cannot be activated.
    EXPECT_EQ(data.GetById("odd")->GetMultiplier(), 1);
    EXPECT_EQ(data.GetByItemType("Odd").size(), 1u);
    EXPECT_EQ(data.GetById("none"), nullptr);

    TestPlayer player;
    EXPECT_TRUE(twice.CanBeActivated(player));
    // A different multiplier that is already active blocks the item, but an equal one does not, so
    // the same item can be used again.
    player.multiplier = 1.5;
    EXPECT_FALSE(twice.CanBeActivated(player));
    player.multiplier = 2;
    EXPECT_TRUE(twice.CanBeActivated(player));
    EXPECT_FALSE(data.GetById("skip")->CanBeActivated(player));
    player.lootboxRunning = true;
    EXPECT_TRUE(data.GetById("skip")->CanBeActivated(player));
    EXPECT_FALSE(data.GetById("odd")->CanBeActivated(player));
    // Both energy items follow the player's need for energy, in either direction.
    for (const bool needed : {true, false}) {
        player.needsEnergy = needed;
        for (const char* id : {"fuel", "endless"}) EXPECT_EQ(data.GetById(id)->CanBeActivated(player), needed) << id;
    }
}

TEST_F(EconomyTest, ShowsDamageReductionInPercent) {
    // The factor is the share of damage that still gets through, so the text shows 100 * (1 -
    // factor), rounded: 0.333 gives 66.7 and thus "67".
    for (auto [factor, text] : {std::pair(0.5f, "50"), {0.25f, "75"}, {0.333f, "67"}, {0.0f, "100"}, {1.0f, "0"}}) {
        EXPECT_EQ(Enhancement::GetDefensePercentage(factor), text);
    }
    // Unlike the lookups above that return null, this one throws for an unknown id.
    EXPECT_THROW(EnhancementData().GetEnhancementById("x"), std::out_of_range);
}

TEST_F(EconomyTest, CalculatesTheTierFromExperience) {
    NewEconomyConfiguration economy;
    // Tier 0 means that no ranges are configured; with ranges the tiers start at 1.
    EXPECT_EQ(economy.CalculatePlayerTierBasedOnXP(5), 0);
    // Each number is the highest experience of its tier, inclusive: 100 is still tier 1 and 101 is
    // tier 2. Two limits therefore make three tiers, the last without an upper end.
    economy.tierXPRange = {100, 300};
    for (auto [xp, tier] : {std::pair(0, 1), {100, 1}, {101, 2}, {300, 2}, {301, 3}}) {
        EXPECT_EQ(economy.CalculatePlayerTierBasedOnXP(xp), tier) << xp;
    }
}

TEST_F(EconomyTest, UnlocksFeaturesByTheAgeOfTheServer) {
    using NewEconomy::CalendarBasedUnlockable;
    protos::SplitServer server;
    server.set_creation_timestamp_unix(Now);
    protos::CalendarBasedUnlockable message;
    message.set_time_unit("HOURS");
    message.set_time_to_show(3);
    // The message carries 64 bits but the field keeps the lower 32, so 2^32 + 4 arrives as 4.
    message.set_time_to_unlock((int64_t(1) << 32) + 4);
    CalendarBasedUnlockable hours(message);
    EXPECT_EQ(hours.timeToUnlock, 4);
    // Both times count from the creation of the server, and the limit itself already belongs to
    // the next phase: hidden until 3 hours have passed, then visible but locked until 4 hours.
    SetTime(Now + 3 * 3600 - 1);
    EXPECT_TRUE(hours.IsHiddenForServer(&server));
    SetTime(Now + 3 * 3600);
    EXPECT_FALSE(hours.IsHiddenForServer(&server));
    EXPECT_TRUE(hours.IsLockedForServer(&server));
    SetTime(Now + 4 * 3600);
    EXPECT_FALSE(hours.IsLockedForServer(&server));
    // Without a server there is no age to compare, and the feature counts as unlocked.
    EXPECT_FALSE(hours.IsLockedForServer(nullptr));

    // An unknown name falls back to minutes, while a number in text form is taken as the value of
    // the enum, so "2" gives days.
    message.set_time_unit("weeks");
    EXPECT_EQ(CalendarBasedUnlockable(message).timeUnit, CalendarBasedUnlockable::TimeUnitEnum::Minutes);
    message.set_time_unit("2");
    // So many days lie beyond the range of dates, and the result must stop at the latest date
    // instead of overflowing.
    message.set_time_to_unlock(INT32_MAX);
    CalendarBasedUnlockable days(message);
    EXPECT_EQ(days.timeUnit, CalendarBasedUnlockable::TimeUnitEnum::Days);
    EXPECT_EQ(days.GetUnlockDateForServer(&server), Engine::DateTime::MaxValue());

    // A number outside the enum is kept and shows up when it is used: the feature stays hidden and
    // locked, and the unlock date is the current time, still 4 hours after creation.
    message.set_time_unit("7");
    CalendarBasedUnlockable odd(message);
    log.Take();
    EXPECT_TRUE(odd.IsHiddenForServer(&server) && odd.IsLockedForServer(&server));
    EXPECT_EQ(odd.GetUnlockDateForServer(&server).ToUnixSeconds(), Now + 4 * 3600);
    EXPECT_THAT(Errors(), testing::Each("Unknown time unit 7"));
}

TEST_F(EconomyTest, KeepsStarTiersIfTheLoginHasNone) {
    StarTierData data;
    // A null message must leave the data unloaded rather than count as an empty configuration.
    data.LoadFromProto(nullptr);
    EXPECT_FALSE(data.Loaded());
    protos::StarTierConfig message;
    message.add_tiers()->set_stat_increment(0.5f);
    data.LoadFromProto(&message);
    EXPECT_TRUE(data.Loaded());
    EXPECT_EQ(data.StarTierConfig().tiers.at(0).statIncrement, 0.5f);
}

TEST_F(EconomyTest, ReadsShards) {
    protos::Currencies message;
    auto add = [&](const char* id, const char* aircraft, const char* rarity) {
        protos::Shard& shard = *Protocol::At(*message.mutable_shards(), id).mutable_value();
        shard.set_id(id);
        shard.set_aircraft_id(aircraft);
        shard.set_rarity(rarity);
        shard.set_color_hex("#FF0000");
    };
    // Rarities are read without regard to case. The unknown one costs just its own shard, with an
    // error, and the others keep the order in which they were added.
    add("epic_shard", "", "EPIC");
    add("dart_shard", "dart", "rare");
    add("odd_shard", "", "odd");
    CurrenciesData currencies;
    currencies.SetCurrenciesConfig(message);
    EXPECT_THAT(currencies.GetCurrencyIds(), ElementsAre("epic_shard", "dart_shard"));
    EXPECT_THAT(Errors(), ElementsAre("Shard odd_shard is left out: unknown shard rarity: odd"));
    const Shard& epic = *currencies.TryGetShard("epic_shard");
    EXPECT_EQ(epic.rarityColor, Engine::Color(Engine::Color::Rgb(0xFF0000)));
    EXPECT_EQ(epic.ShardRarityToShardId(), "epic_shard");
    // A generic shard takes its icon from the rarity, a shard of an aircraft from the aircraft's
    // id.
    EXPECT_EQ(currencies.TryGetShardIcon("epic_shard"), "shard_generic_epic");
    EXPECT_EQ(currencies.TryGetShardIcon("dart_shard"), "shard_dart");
}

TEST_F(EconomyTest, OnlyWholeAircraftCostShards) {
    // The aircraft and its upgrade have the same prices, so the difference below comes from where
    // the price stands: loading removes the shard cost from upgrades, and their soft price
    // applies.
    const auto dart = Engine::FromJson<Aircraft>(R"({
        "PurchaseInfo": {"Soft": 500, "GenericCurrencyCost": {"CurrencyId": "dart_shard", "Cost": 40}},
        "Upgrades": {"Wings": [
            {"PurchaseInfo": {"Soft": 500, "GenericCurrencyCost": {"CurrencyId": "dart_shard", "Cost": 40}}}]}})");
    EXPECT_EQ(dart.purchaseInfo.Type(), "generic");
    const PurchaseInfo& wings = dart.GetUpgrade("Wings", 1)->purchaseInfo;
    EXPECT_EQ(wings.Type(), "soft");
    EXPECT_EQ(wings.Value(1), 500);
}
