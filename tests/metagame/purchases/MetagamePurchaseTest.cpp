/*
 * Buys what the shop offers and checks balances, goods and callbacks before and after the server's
 * answer. Some purchases are booked at once and corrected or undone by the answer, such as
 * aircraft, upgrades and skipped deliveries, while direct purchases change nothing until they are
 * confirmed. A request that cannot be paid fails without asking the server. The constructor gives
 * each test the same start, 1000 soft and 100 hard currency and a selected "dart" with wings of
 * level 1, from which the expected balances follow.
 */
#include "analytics/AnalyticsManager.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "data/economy/PurchasableData.h"
#include "data/economy/StarTierData.h"
#include "data/events/EventsData.h"
#include "data/items/LootboxData.h"
#include "metagame/Support.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/claim_aircraft_upgrade.pb.h"
#include "protocol/economy/currency.pb.h"
#include "protocol/economy/purchase_aircraft.pb.h"
#include "protocol/economy/purchase_lootbox.pb.h"
#include "protocol/economy/purchase_lootbox_instant_open.pb.h"
#include "protocol/economy/purchase_paint_job.pb.h"
#include "protocol/economy/restore_purchases_finished.pb.h"
#include "protocol/economy/upgrade_star_fragments.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Holds the catalogue, the owned aircraft and shortcuts to the player and the shop. The two
// references are set before the constructor's body runs, which already pays money into the
// player's account.
class MetagamePurchaseTest : public MetagameTest {
protected:
    MetagamePurchaseTest() {
        // The prices used below: 100 soft for the second level of the wings, which take 60 seconds
        // to arrive, and 300 soft for the "kite", which is of tier 2.
        Configure(configs.Aircrafts(), R"({
            "dart": {"Id": "dart", "Tier": 1, "PurchaseInfo": {"GenericCurrencyCost": {"CurrencyId": "dart_shard", "Cost": 9}},
                     "Upgrades": {"wings": [{"Level": 1}, {"Level": 2, "PurchaseInfo": {"Soft": 100, "DeliverTime": 60}}]}},
            "kite": {"Id": "kite", "Tier": 2, "PurchaseInfo": {"Soft": 300}}})");
        Configure(configs.Events(), "{}");
        MetagameAircraft dart;
        dart.aircraftId = "dart";
        // Level 1 is owned, so "dart:wings:2" is the next step and can be bought.
        dart.upgrades["wings"] = 1;
        caches.aircrafts->AddOwnedAircraft(dart);
        caches.aircrafts->SetSelectedAircraft("dart");
        player.AddSoftCurrency(1000, "test");
        player.AddHardCurrency(100, "test");
    }
    // The id must be in the catalogue, as the result is dereferenced without a check.
    const Aircraft& Catalogue(const char* id) const { return *configs.Aircrafts().GetAircraftById(id); }
    // Needs a selected aircraft with an entry for its wings, which the constructor provides.
    int Wings() const { return caches.aircrafts->SelectedAircraft()->upgrades.at("wings"); }

    MetagamePlayerCache& player = *caches.player;
    MetagamePurchaseRequestor& shop = *requestors.purchase;
};

TEST_F(MetagamePurchaseTest, RepeatedRequestsBuyOnlyOnce) {
    shop.PurchaseAircraft(Catalogue("kite"), success, failure);
    // A screen that was closed and opened again repeats the request.
    shop.PurchaseAircraft(Catalogue("kite"), success, failure);
    // 1000 - 300: the price is taken at once and only for the first of the two requests.
    EXPECT_EQ(player.SoftCurrency(), 700);
    protos::PurchaseAircraftResponse reply;
    reply.mutable_new_aircraft()->set_aircraft_id("kite");
    Answer(reply);
    // One answer serves both callers. The screen that was opened again would otherwise wait
    // forever.
    EXPECT_EQ(successes, 2);
}

TEST_F(MetagamePurchaseTest, ChargesWhatTheServerCharged) {
    // The shop screen's delivery of 30 seconds exists before the purchase is sent.
    caches.pendingDeliveries->CreateDelivery("dart:wings:2", ItemType::AircraftUpgrade, 30);
    shop.PurchaseAircraftUpgrade("dart:wings:2", success, failure);
    const auto& delivery = *caches.pendingDeliveries->GetById("dart:wings:2");
    // 60 seconds are more than the 30 of the delivery, so only the missing answer can hold it
    // back.
    SetTime(Now + 60);
    caches.pendingDeliveries->ExecuteOnTick();
    EXPECT_FALSE(delivery.isClaimable) << "the server hasn't confirmed the delivery yet";
    EXPECT_GT(delivery.TimeRemaining(), Engine::TimeSpan());
    protos::ClaimAircraftUpgradeResponse reply;
    // The server asks for 80, while the catalogue says 100. The difference has to be given back:
    // 1000 - 80 = 920.
    reply.mutable_paid()->set_value(80);
    // The answer contains both a duration and a point in time. The point in time wins, as the last
    // check shows.
    reply.set_deliver_time(45);
    constexpr int64_t ReadyAt = 2'000'000'000;
    reply.set_ready_at(ReadyAt);
    Answer(reply);
    EXPECT_EQ(player.SoftCurrency(), 1000 - 80);
    EXPECT_EQ(caches.pendingDeliveries->GetById("dart:wings:2")->readyAt.ToUnixSeconds(), ReadyAt);

    // Skipping was offered for 17, but the server took nothing, so the balance returns to 100 and
    // the upgrade is still delivered.
    reply.mutable_paid()->set_value(0);
    shop.PurchaseAircraftUpgradeSkipDeliveryTime("dart:wings:2", 17, success, failure);
    Answer(reply);
    EXPECT_EQ(player.HardCurrency(), 100);
    EXPECT_EQ(Wings(), 2);
}

TEST_F(MetagamePurchaseTest, TimeSkippedBeforeTheServersAnswerCountsOnce) {
    // With 0 the delivery keeps its own end, Now + 60, from which 20 seconds are already gone.
    // With Now + 60 from the server the 20 seconds are taken off after the answer. Both must give
    // Now + 40, and not Now + 60 or Now + 20.
    for (int64_t readyAt : {int64_t(0), Now + 60}) {  // not every server sends the time
        caches.pendingDeliveries->CreateDelivery("dart:wings:2", ItemType::AircraftUpgrade, 60);
        shop.PurchaseAircraftUpgrade("dart:wings:2", success, failure);
        caches.pendingDeliveries->SkipTime("dart:wings:2", 20);
        protos::ClaimAircraftUpgradeResponse reply;
        reply.set_ready_at(readyAt);
        Answer(reply);
        EXPECT_EQ(caches.pendingDeliveries->GetById("dart:wings:2")->readyAt.ToUnixSeconds(), Now + 40) << readyAt;
        // The next round creates a delivery with the same id and must not find this one.
        caches.pendingDeliveries->RemovePendingDelivery("dart:wings:2");
    }
}

TEST_F(MetagamePurchaseTest, SellsAircraft) {
    // Loads an empty shop, so that the cache is valid and the purchase has something to
    // invalidate.
    caches.purchasableItems->UpdateCache(std::make_unique<StoreItems>());
    protos::PurchaseAircraftResponse reply;
    reply.mutable_new_aircraft()->set_aircraft_id("kite");
    shop.PurchaseAircraft(Catalogue("kite"), success, failure);
    EXPECT_EQ(player.SoftCurrency(), 700);
    // Price and tier change without waiting for the server: the "kite" raises the player to tier
    // 2.
    EXPECT_EQ(player.Tier(), 2);
    Answer(reply);
    EXPECT_TRUE(caches.aircrafts->IsOwned("kite"));
    EXPECT_EQ(successes, 1);
    EXPECT_TRUE(caches.purchasableItems->IsInvalidated())
        << "the shop may have an offer with this aircraft, which has to be fetched again";
}

TEST_F(MetagamePurchaseTest, SellsUpgradesAndFasterDelivery) {
    // Paying does not improve the wings yet. They stay at level 1 until the delivery is over or
    // skipped.
    shop.PurchaseAircraftUpgrade("dart:wings:2", success, failure);
    EXPECT_EQ(player.SoftCurrency(), 900);
    EXPECT_EQ(Wings(), 1);
    Answer(protos::ClaimAircraftUpgradeResponse());

    caches.pendingDeliveries->CreateDelivery("dart:wings:2", ItemType::AircraftUpgrade, 60);
    shop.PurchaseAircraftUpgradeSkipDeliveryTime("dart:wings:2", 10, success, failure);
    // A double click: 10 is taken once, and only one request is waiting.
    shop.PurchaseAircraftUpgradeSkipDeliveryTime("dart:wings:2", 10, success, failure);
    EXPECT_EQ(player.HardCurrency(), 90);
    EXPECT_EQ(Wings(), 2);
    EXPECT_FALSE(caches.pendingDeliveries->HasPendingDelivery());
    ASSERT_EQ(client.requests.size(), 1u);
    // The refusal has to undo everything that was booked in advance, both the 10 hard currency and
    // the new level of the wings.
    client.Refuse("QV-500");
    RunFrame();
    EXPECT_EQ(player.HardCurrency(), 100);
    EXPECT_EQ(Wings(), 1);
}

TEST_F(MetagamePurchaseTest, SellsProductsOnceTheServerConfirms) {
    Configure(configs.Purchasables(), R"({"DirectPurchases": {
        "missiles": {"Id": "missiles", "Reward": {"Consumables": [{"ItemId": "missile_fast", "Amount": 10}]}, "Price": {"Soft": 500}},
        "dear": {"Id": "dear", "Reward": {}, "Price": {"Hard": 500}}}})");
    // Both fail before any request is sent, the first for an unknown id and the second because 500
    // is more than the 100 owned.
    shop.DirectPurchase("none", success, failure);
    shop.DirectPurchase("dear", success, failure);
    EXPECT_THAT(failures, ElementsAre("QV-PURC-000", "QV-CURR-000"));

    // The reward names "missile_fast" without a level. The player's tier completes it, so tier 2
    // yields "missile_fast_2".
    player.UpdateTier(2);
    shop.DirectPurchase("missiles", success, failure);
    // Unlike an aircraft, a product is neither paid for nor handed over before the answer.
    EXPECT_EQ(player.SoftCurrency(), 1000);
    Answer(protos::Response());
    EXPECT_EQ(player.SoftCurrency(), 500);
    EXPECT_EQ(caches.consumables->GetAmount("missile_fast_2"), 10);

    configs.Purchasables().Load(Engine::FromJson<PurchasableItems>(
        R"({"DirectPurchases": {"both": {"Id": "both", "Reward": {}, "Price": {"Hard": 20, "Soft": 20}}}})"));
    // The price names both currencies, but only the hard one is charged: 100 - 20 = 80, and the
    // soft balance stays at 500.
    shop.DirectPurchase("both", success, failure);
    Answer(protos::Response());
    EXPECT_EQ(player.HardCurrency(), 80) << "the currency on the button";
    EXPECT_EQ(player.SoftCurrency(), 500);
}

TEST_F(MetagamePurchaseTest, SellsStarsForShards) {
    // Each entry is the price of the next star. The third star is free, and -1 marks the end,
    // where nothing more can be bought.
    Configure(configs.StarTier(),
              R"({"Tiers": [{"CurrencyCostToUnlockNextTier": 5}, {"CurrencyCostToUnlockNextTier": 5},
                            {"CurrencyCostToUnlockNextTier": 0}, {"CurrencyCostToUnlockNextTier": -1}]})");
    protos::Currencies shards;
    // Links the shards to the "dart" and gives them a rarity, through which "epic_shard" can stand
    // in for missing ones.
    ASSERT_TRUE(
        Protocol::FromJson(R"({"Shards": {"dart_shard": {"id": "dart_shard", "aircraftId": "dart", "rarity": "epic",
                                                                 "colorHex": "#FFFFFF"}}})",
                           shards));
    configs.Currencies().SetCurrenciesConfig(shards);
    player.AddCurrencies({{"dart_shard", 8}, {"epic_shard", 1}}, "test");

    auto buy = [&] { shop.PurchaseStarTierUpgrade(Catalogue("dart"), success, failure); };
    // The aircraft's own shards are enough for the first star: 8 - 5 = 3 remain, and no generic
    // ones are touched.
    buy();
    EXPECT_FALSE(client.Argument<protos::UpgradeStarFragmentsArgs>().use_generic_shard());
    Answer(protos::Response());
    // Now 3 of its own and 1 generic make 4, one short of the price of 5.
    buy();
    EXPECT_THAT(failures, ElementsAre("Insufficient currency"));
    // With 3 + 3 = 6 it is enough. Its own shards go first, and the generic ones cover the
    // remaining 2, which leaves 0 and 1.
    player.AddCurrencies({{"epic_shard", 2}}, "test");
    buy();
    EXPECT_TRUE(client.Argument<protos::UpgradeStarFragmentsArgs>().use_generic_shard());
    Answer(protos::Response());
    EXPECT_EQ(player.GetCurrencyBalance("dart_shard"), 0);
    EXPECT_EQ(player.GetCurrencyBalance("epic_shard"), 1);
    EXPECT_EQ(caches.aircrafts->GetStarFragments("dart"), 2);

    failures.clear();
    // A price of 0 must not be mistaken for the end of the list, nor may it take the last generic
    // shard.
    buy();
    EXPECT_FALSE(client.Argument<protos::UpgradeStarFragmentsArgs>().use_generic_shard());
    Answer(protos::Response());
    EXPECT_EQ(caches.aircrafts->GetStarFragments("dart"), 3) << "this tier costs nothing";
    // Here the price is -1. The purchase is refused, and the balance does not grow by a negative
    // price.
    buy();
    EXPECT_THAT(failures, ElementsAre("Insufficient currency"));
    EXPECT_EQ(player.GetCurrencyBalance("epic_shard"), 1);
}

TEST_F(MetagamePurchaseTest, SellsLootboxesAndInstantOpening) {
    Configure(configs.Lootbox(), R"({"InventoryLimit": 3, "Qualities": {"Gold": {"DeliveryDurationSeconds": 3600}}})");
    // The shop finds the price of a quality under "lootbox." and its name in lower case.
    Configure(configs.Purchasables(),
              R"({"DirectPurchases": {"lootbox.gold": {"Id": "lootbox.gold", "Price": {"Hard": 30}}}})");
    protos::PurchaseLootboxResponse bought;
    bought.mutable_rewards()->set_soft(7);
    shop.PurchaseLootbox("Gold", [this](auto&) { ++successes; }, failure);
    Answer(bought);
    EXPECT_EQ(player.HardCurrency(), 70);
    // The contents of a bought box are added directly, 1000 + 7, without a slot or a waiting time.
    EXPECT_EQ(player.SoftCurrency(), 1007);

    caches.lootboxes->TryAddLootbox({"a", LootboxQuality::Gold}, player);
    EXPECT_EQ(shop.GetRemainingTimeForLootbox(*caches.lootboxes->GetById("a")), Engine::TimeSpan::FromHours(1));
    // One more than the 70 that are left, so it fails at once and the box stays.
    shop.PurchaseLootboxInstantOpen("a", 71, {}, failure);
    EXPECT_THAT(failures, ElementsAre("QV-CURR-000"));
    protos::PurchaseLootboxInstantOpenResponse opened;
    opened.mutable_rewards()->set_hard(1);
    // The whole balance may be spent. The contents are added after the payment: 70 - 70 + 1 = 1.
    shop.PurchaseLootboxInstantOpen("a", 70, [this](auto&) { ++successes; }, failure);
    Answer(opened);
    EXPECT_EQ(player.HardCurrency(), 1);
    EXPECT_THAT(caches.lootboxes->Lootboxes(), IsEmpty());
    EXPECT_EQ(successes, 2);
}

TEST_F(MetagamePurchaseTest, SellsCosmeticsAndItemUpgrades) {
    Configure(configs.PaintJobs(), R"({"Patterns": {"camo": {"Id": "camo", "PurchaseInfo": {"Soft": 10}}}})");
    Configure(configs.Decals(), R"({"Items": {"eye": {"Id": "eye", "PurchaseInfo": {"Hard": 10}}}})");
    protos::PurchasePaintJobResponse painted;
    painted.mutable_paint_job()->set_id("camo");
    painted.mutable_paint_job()->set_aircraft_id("dart");
    // Because the answer marks it as selected, the new paint job is also put on the aircraft.
    painted.mutable_paint_job()->set_selected(true);
    shop.PurchasePaintJob("camo", success, failure);
    Answer(painted);
    EXPECT_EQ(caches.paintJobs->GetSelectedPaintJobForAircraft("dart")->id, "camo");

    shop.PurchaseDecal("eye", success, failure);
    // A decal is stored among the consumables and is there before the server has answered.
    EXPECT_EQ(caches.consumables->GetAmount("eye"), 1);
    Answer(protos::Response());
    EXPECT_EQ(player.SoftCurrency(), 990);
    EXPECT_EQ(player.HardCurrency(), 90);

    caches.consumables->Add("missile_fast_1", 5);
    // Three of the five are turned into the next level, so 2 remain and 3 of "missile_fast_2" are
    // added.
    shop.PurchaseItemUpgrade("missile_fast_1", 3, "soft", success, failure);
    Answer(protos::Response());
    EXPECT_EQ(caches.consumables->GetAmount("missile_fast_1"), 2);
    EXPECT_EQ(caches.consumables->GetAmount("missile_fast_2"), 3);
    // This test sets no price for the upgrade, so it only checks that something was paid.
    EXPECT_LT(player.SoftCurrency(), 990);
}

TEST_F(MetagamePurchaseTest, ReportsWhenEarlierPurchasesAreRestored) {
    auto finished = shop.OnRestorePurchasesFinish.Subscribe([this] { ++successes; });
    // The server reports this by itself. No request of the shop comes before it, so screens have
    // to listen for the event.
    client.Push("client.restorePurchasesHandler.restorePurchasesFinished", protos::GetRestorePurchasesFinished());
    EXPECT_EQ(successes, 1);
}

}  // namespace
