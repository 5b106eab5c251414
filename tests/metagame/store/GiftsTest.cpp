/*
 * Covers free items, meta items, the free trial of the club and the piggy bank. Most actions first
 * change the caches and send a request, so the tests check the effect and then answer. A second
 * group of checks is about time: when something has run out, the world has to run for a while
 * before a new request appears. Caches are also filled directly, to set up states that would
 * otherwise need an answer from the server.
 */
#include "data/game/DivAduzData.h"
#include "data/game/IAPPiggyBankData.h"
#include "data/items/MetaItemsData.h"
#include "metagame/Support.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/consumables/MetagameMetaItemRequestor.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/piggybank/MetagameIAPPiggyBankCache.h"
#include "metagame/piggybank/MetagameIAPPiggyBankRequestor.h"
#include "metagame/player/MetagameDivAduzRequestor.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/store/MetagameFreeItemRequestor.h"
#include "metagame/store/MetagameStoreCache.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/free_item.pb.h"
#include "protocol/economy/iap_piggy_bank.pb.h"
#include "protocol/economy/pending_delivery.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

/// Tests everything that players get for free.
using GiftsTest = MetagameTest;

TEST_F(GiftsTest, FetchesANewFreeItemEachDay) {
    protos::FreeItem item;
    item.set_type("soft");
    item.set_amount(500);
    item.set_refreshed_at(Now);
    caches.store->UpdateCache(item);
    requestors.freeItem->Claim(success, failure);
    // The item is marked as claimed by the first call, before any answer, so the second fails
    // without paying another 500.
    requestors.freeItem->Claim(success, failure);
    EXPECT_THAT(failures, ElementsAre("Invalid free item!"));
    EXPECT_EQ(caches.player->SoftCurrency(), 500);
    Answer(protos::Response());

    world.RunFor(11);
    EXPECT_THAT(client.Routes(), IsEmpty());
    SetTime(Now + 86400);
    world.RunFor(11);
    EXPECT_THAT(client.Routes(), ElementsAre("metagame.freeItemHandler.get"));
    client.Refuse("QV-500");
    // A refusal must not lead to a retry at once. Nothing is sent within 1.9 seconds, but a new
    // request is waiting for its answer after another 11.
    world.RunFor(1.9);
    EXPECT_THAT(client.Routes(), IsEmpty());
    world.RunFor(11);
    item.set_refreshed_at(Now + 86400);
    Answer(item);
    EXPECT_FALSE(caches.store->FreeItem()->claimed);
    EXPECT_EQ(app.restarts, 0);
    // The item was refreshed at Now + 86400, so it is now a full day old and can no longer be
    // claimed.
    SetTime(Now + 2 * 86400);
    requestors.freeItem->Claim(success, failure);
    EXPECT_EQ(caches.player->SoftCurrency(), 500) << "the server already has the next item";
    // An empty message means that there is nothing to offer. The cache drops its item, and the
    // requests stop as well.
    caches.store->UpdateCache(protos::FreeItem());
    EXPECT_FALSE(caches.store->FreeItem()) << "the server has no free items";
    world.RunFor(11);
    EXPECT_THAT(client.Routes(), IsEmpty());
}

TEST_F(GiftsTest, UsesMetaItems) {
    Configure(configs.MetaItems(), R"({
        "skip": {"Id": "skip", "Type": "SkipLootboxTime", "Metadata": {"SecondsToSkip": 50}},
        "double": {"Id": "double", "Type": "RewardsMultiplier", "Metadata": {"Multiplier": 2, "DurationInSeconds": 60}}})");
    // The player doesn't own this item yet, so nothing may be sent.
    requestors.metaItems->ActivateItem("skip", "Inventory");
    EXPECT_THAT(client.Routes(), IsEmpty());

    for (const char* id : {"skip", "double"}) caches.consumables->Add(id, 1);
    caches.pendingDeliveries->CreateDelivery("box", ItemType::Lootbox, 60);
    requestors.metaItems->ActivateItem("skip", "Inventory", {{MetaItemConfig::DeliveryItemMetadata, "box"}}, success);
    // The delivery takes 60 seconds and the item skips 50, which leaves 10. Both this and the use
    // of the item show before the server answers.
    EXPECT_EQ(caches.pendingDeliveries->GetById("box")->TimeRemaining(), Engine::TimeSpan::FromSeconds(10));
    EXPECT_EQ(caches.consumables->GetAmount("skip"), 0);
    Answer(protos::Response());
    requestors.metaItems->ActivateItem("double", "Inventory", {}, success);
    EXPECT_EQ(caches.player->RewardMultiplierFactor(), 2);
    Answer(protos::Response());
    EXPECT_EQ(successes, 2);

    // The server may end the waiting time early.
    google::protobuf::RepeatedPtrField<protos::PendingDelivery> deliveries;
    protos::PendingDelivery& box = *deliveries.Add();
    box.set_item_type(ItemType::Lootbox);
    box.set_created_at_unix(Now);
    box.set_deliver_time(60);
    for (const bool isClaimable : {false, true}) {
        box.set_claimable(isClaimable);
        caches.pendingDeliveries->UpdateCache(deliveries);
        // Both deliveries have the same 60 seconds to go, so only the claimable flag decides. The
        // last "skip" was used above, so the check doesn't depend on owning one.
        EXPECT_EQ(configs.MetaItems().GetById("skip")->CanBeActivated(*caches.playerState), !isClaimable);
    }
}

TEST_F(GiftsTest, TheClubCanBeTriedOnce) {
    Configure(configs.DivAduz(), R"({"EnabledForActiveMembers": true, "Enabled": true,
                                     "FreeTrial": {"Enabled": true, "Duration": 60}})");
    requestors.divAduz->ActivateFreeTrial(success);
    EXPECT_TRUE(caches.player->HasDivAduzPass());
    Answer(protos::Response());
    // The trial counts as used from the first call on. The second sends nothing and doesn't report
    // success either.
    requestors.divAduz->ActivateFreeTrial(success);
    EXPECT_THAT(client.Routes(), IsEmpty());
    EXPECT_EQ(successes, 1);
}

TEST_F(GiftsTest, RequestsTheNextPiggyBankOnceAMinute) {
    Configure(configs.IAPPiggyBanks(), R"({"TimeToExpireWhenFullInSeconds": 60, "Banks": [{"PointsMaxAmount": 300}]})");
    protos::GetIAPPiggyBankResponse expired;
    // The bank was full an hour ago and expires after 60 seconds. The server keeps returning this
    // same expired bank, so without a pause there would be a request after every answer.
    expired.mutable_bank()->set_full_at(Now - 3600);
    caches.iapPiggyBank->UpdateCache(expired.bank());
    int asked = 0;
    for (int second = 0; second < 130; ++second) {
        world.RunFor(1);
        if (client.requests.empty()) continue;
        ASSERT_THAT(client.Routes(), ElementsAre("metagame.iapPiggyBankHandler.get"));
        client.Answer(expired);
        ++asked;
    }
    // With a minute between them, three requests fit into 130 seconds.
    EXPECT_EQ(asked, 3);
}

TEST_F(GiftsTest, OnlyAFullPiggyBankExpires) {
    // A default DateTime and 0 both stand for a bank that isn't full, so neither may be read as a
    // moment long ago. The value 1 is a real time and has long expired.
    for (auto [fullAt, expired] : {std::pair{Engine::DateTime().ToUnixSeconds(), false}, {0, false}, {1, true}}) {
        protos::IAPPiggyBank bank;
        bank.set_full_at(fullAt);
        caches.iapPiggyBank->UpdateCache(bank);
        EXPECT_EQ(caches.iapPiggyBank->IsBankExpired(60), expired) << fullAt;
    }
}

TEST_F(GiftsTest, PaysOutThePiggyBank) {
    Configure(configs.IAPPiggyBanks(), R"({"TimeToExpireWhenFullInSeconds": 60, "Banks": [
        {"PointsMaxAmount": 300, "PointsMinAmount": 100, "HardCurrencyPrizeMax": 1000}]})");
    protos::GetIAPPiggyBankResponse reply;
    reply.mutable_bank()->set_points(250);
    reply.mutable_bank()->set_full_at(Engine::DateTime().ToUnixSeconds());
    caches.iapPiggyBank->UpdateCache(reply.bank());
    const IAPPiggyBankConfig& level = *configs.IAPPiggyBanks().GetBankConfigByLevel(0);
    EXPECT_EQ(caches.iapPiggyBank->Bank()->GetState(level), IAPPiggyBankState::PartiallyFull);
    // Even a limit of 0 seconds doesn't expire this bank, because it has no time at which it
    // became full.
    EXPECT_FALSE(caches.iapPiggyBank->IsBankExpired(0));
    // 250 and 100 make 350, which is over the maximum of 300. The bank becomes full and shows 300,
    // and its time starts now, so it hasn't expired after 60 seconds.
    caches.iapPiggyBank->AddDelta(100, configs.IAPPiggyBanks());
    EXPECT_EQ(caches.iapPiggyBank->Bank()->GetState(level), IAPPiggyBankState::Full);
    EXPECT_FALSE(caches.iapPiggyBank->IsBankExpired(60));
    EXPECT_EQ(caches.iapPiggyBank->Bank()->DisplayPoints(level), 300);

    // The answer to the claim carries the bank that follows. With 0 points in it, the cache must
    // show an empty bank once the reward is paid.
    reply.mutable_bank()->set_points(0);
    requestors.iapPiggyBank->ClaimFreeBank({}, failure);
    Answer(reply);
    EXPECT_EQ(caches.player->HardCurrency(), 900);
    EXPECT_EQ(caches.iapPiggyBank->Bank()->GetState(level), IAPPiggyBankState::Empty);
}
