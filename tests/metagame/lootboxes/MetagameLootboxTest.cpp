/*
 * Takes lootboxes through their life: they fill a limited number of slots, open one at a time over
 * a set duration, and leave their slot when claimed. A request goes out through the requestors,
 * Answer supplies the server's reply, and the caches are then checked. The constructor's settings
 * carry the numbers that the tests rely on: one ordinary slot, one more for pass holders, and 3600
 * seconds for a Gold box, which the members' discount cuts by a quarter.
 */
#include "data/game/DivAduzData.h"
#include "data/items/LootboxData.h"
#include "metagame/Support.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/lootboxes/MetagameLootboxRequestor.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "protocol/economy/claim_lootbox_rewards.pb.h"
#include "protocol/economy/get_lootboxes.pb.h"
#include "protocol/economy/start_lootbox_delivery.pb.h"

using namespace Stratolance;
using testing::ElementsAre;

class MetagameLootboxTest : public MetagameTest {
protected:
    MetagameLootboxTest() {
        // The perk turns 3600 seconds into 3600 * (1 - 0.25) = 2700 and one slot into two, but
        // only while the player has a pass.
        Configure(configs.DivAduz(), R"({"EnabledForActiveMembers": true, "Perks": [{"Tier": 1, "Modifiers":
            {"LootboxExtraSlots": 1, "LootboxOpeningDurationDiscount": 0.25}}]})");
        Configure(configs.Lootbox(),
                  R"({"InventoryLimit": 1, "Qualities": {"Gold": {"DeliveryDurationSeconds": 3600}}})");
    }

    // Passes on whether the box found a free slot. The player is handed over because the pass
    // decides how many slots there are.
    bool Add(const char* id) { return caches.lootboxes->TryAddLootbox({id, LootboxQuality::Gold}, *caches.player); }
    const MetagamePendingDelivery* Opening() { return caches.pendingDeliveries->GetLootboxPendingDelivery(); }
};

TEST_F(MetagameLootboxTest, ClubMembersHaveAnAdditionalSlot) {
    EXPECT_TRUE(Add("a"));
    EXPECT_FALSE(Add("b"));
    // The same box that was just refused fits now, as the limit has grown from 1 to 1 + 1.
    caches.player->AddDivAduzPassTime(10'000);
    EXPECT_TRUE(Add("b"));
}

TEST_F(MetagameLootboxTest, OpensOneAtATimeAndFasterWithVideos) {
    caches.player->AddDivAduzPassTime(10'000);
    Add("a");
    Add("b");
    // Nothing has been started yet, so the discount does not count here: 3600 seconds, not 2700.
    EXPECT_EQ(requestors.purchase->GetRemainingTimeForLootbox(*caches.lootboxes->GetById("a")),
              Engine::TimeSpan::FromHours(1))
        << "members pay for the full time if they open it at once";
    requestors.lootbox->UnlockLootbox("a", success, failure);
    EXPECT_EQ(Opening()->TimeRemaining(), Engine::TimeSpan::FromSeconds(2700)) << "members wait a quarter less";
    // No answer is needed for this failure: with "a" still opening, the request for "b" is turned
    // down at once.
    requestors.lootbox->UnlockLootbox("b", success, failure);
    EXPECT_THAT(failures, ElementsAre("QV-500"));

    protos::StartLootboxDeliveryResponse started;
    // The server's time is one second shorter than the 2700 assumed so far, which shows below
    // whose time is kept.
    started.set_ready_at(Now + 2699);
    started.set_amount_of_ads_skip(2);
    // This has to happen between the request and its answer. The answer then sets 2699 seconds,
    // from which the 100 skipped ones must still be taken: 2699 - 100 = 2599.
    caches.pendingDeliveries->SkipTime("a", 100);
    Answer(started);
    EXPECT_EQ(Opening()->TimeRemaining(), Engine::TimeSpan::FromSeconds(2599)) << "the late answer lost skipped time";
    // One video takes off 2000 seconds, 2599 - 2000 = 599, and uses up one of the two skips that
    // the server granted.
    caches.pendingDeliveries->RunAdSkipTime(2000);
    EXPECT_EQ(Opening()->TimeRemaining(), Engine::TimeSpan::FromSeconds(599));
    EXPECT_EQ(Opening()->amountOfAdsSkip, 1);
}

TEST_F(MetagameLootboxTest, ClaimingAddsTheContentsAndFreesTheSlot) {
    Add("a");
    requestors.lootbox->UnlockLootbox("a", success, failure);
    Answer(protos::StartLootboxDeliveryResponse());

    protos::ClaimLootboxRewardsResponse reply;
    reply.mutable_rewards()->set_soft(50);
    Protocol::Set(*reply.mutable_rewards()->mutable_consumables(), std::string("flare_1"), 2);
    int64_t shown = 0;
    // The callback receives the rewards for display, while the requestor itself books them into
    // the caches.
    requestors.lootbox->ClaimLootboxReward("a", [&](auto& rewards) { shown = rewards.soft(); }, failure);
    Answer(reply);
    EXPECT_EQ(shown, 50);
    EXPECT_EQ(caches.player->SoftCurrency(), 50);
    EXPECT_EQ(caches.consumables->GetAmount("flare_1"), 2);
    // Both records must go: a delivery left behind would keep the next box from opening, and a box
    // left behind would keep its slot.
    EXPECT_FALSE(caches.pendingDeliveries->HasPendingDelivery());
    EXPECT_FALSE(caches.lootboxes->GetById("a"));
}

TEST_F(MetagameLootboxTest, TheListIsNeverOlderThanAnOpenedBox) {
    Add("a");
    // The list is requested before the claim, so the server may still name the box in it. The two
    // answers have to be applied in that same order, or the list would bring a claimed box back.
    requestors.lootbox->GetLootboxes(success, failure);
    // The claim works without a success callback.
    requestors.lootbox->ClaimLootboxReward("a", {}, failure);
    protos::GetLootboxesResponse list;
    protos::Lootbox& box = *list.add_lootboxes();
    box.set_lootbox_id("a");
    box.set_quality("Gold");
    Answer(list);  // The box is claimed only after this answer.
    EXPECT_TRUE(caches.lootboxes->GetById("a"));
    Answer(protos::ClaimLootboxRewardsResponse());
    EXPECT_FALSE(caches.lootboxes->GetById("a"));
}
