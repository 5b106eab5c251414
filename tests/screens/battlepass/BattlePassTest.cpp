/*
 * Runs the battle pass screen against a local server: claiming rewards, buying the premium lane
 * and changing seasons. The fixture logs in, plays until level 5 and opens the screen. The tests
 * then tap cards, answer purchase popups and check the cached pass and currencies. The screen
 * shows the cache while the server keeps its own state, so a test can change the cache alone and
 * bring the server's version back with Refresh. Replies take an unknown number of frames and are
 * awaited with RunUntil, while fixed counts let the views settle.
 */
#include "libs/clock/AppDateTime.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/battlepass/MetagameBattlePassRequestor.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/store/MetagameStoreRequestor.h"
#include "protocol/economy/battle_pass.pb.h"
#include "screens/ScreenTest.h"
#include "screens/battlepass/BattlePassAircraftSelectorPopupViewController.h"
#include "screens/battlepass/BattlePassMissionsViewController.h"
#include "screens/battlepass/BattlePassPopupViewController.h"
#include "screens/battlepass/BattlePassViewController.h"
#include "standins/billing/LocalBilling.h"
#include "store/fakes/IAPPopup.h"

using namespace Stratolance;
using Harrowen::Store::Fakes::IAPPopup;

namespace {

/// A player on a real server who has reached the fifth milestone of the season.
class BattlePassTest : public ServedScreenTest {
protected:
    // The pass has to be fetched before its level is read, since Pass expects at least one in the
    // cache. The level decides when to stop playing, not a number of matches. The screen opens
    // last and so starts with milestones 0 to 4 reached.
    BattlePassTest() {
        LogIn();
        // Matches bring more experience during some events.
        for (Refresh(); Pass().level < 5; Refresh()) PlayMatches(900);
        wireframe.PresentViewController(factory.CreateBattlePassViewController());
        Run(40);
        view = world.FindFirst<BattlePassView>();
    }

    /// Fetches the pass from the server again, as after a restart.
    void Refresh() {
        // The callback writes to this local variable, so the method must not return before it has
        // run. The wait below ensures that.
        bool received = false;
        requestors.battlePass->RefreshBattlePasses(true, [&](bool) { received = true; });
        Support::RunUntil(world, [&] { return received; });
    }
    // Reads the cache anew on each call, so after Refresh or ShowPastSeason it may describe
    // another season. Values needed across such a change have to be copied first.
    const MetagameBattlePass& Pass() const { return *caches.battlePass->SortedBattlePasses().at(0); }
    const RewardCurrency& FirstReward(int lane) const {
        return Pass().milestones.at(0).GetAchievementForLane(lane)->reward.currency;
    }
    // Milestones count from zero: 4 is the fifth one, and 5 is the first that level 5 doesn't
    // reach.
    bool IsClaimed(int milestone, int lane) const {
        return Pass().milestones.at(size_t(milestone)).GetAchievementForLane(lane)->claimed;
    }
    /// Taps the middle of a milestone's card.
    void Tap(int milestone, int lane) {
        for (BattlePassMilestone* cell : world.FindAll<BattlePassMilestone>()) {
            if (cell->DataIndex() != milestone) continue;
            // Corners 0 and 2 lie diagonally opposite each other, so their average is the middle:
            // 100 and 300 give 200. The tap goes through the input system at this point, unlike a
            // direct call of a button's Click.
            const auto corners = Engine::RectTransform::Of(cell->OfferItem(lane)->Owner()).WorldCorners();
            Engine::InterfaceInput::Of(world).Click(
                Engine::Vector2((corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2));
            return Run(3);
        }
        ADD_FAILURE() << "milestone " << milestone << " isn't visible";
    }
    /// Shows the season before the present one, as if it ended only now.
    void ShowPastSeason() {
        // Read first, because the present season is about to leave the cache. The server still has
        // it, so a later Refresh brings it back.
        const int64_t present = Pass().id;
        protos::GetActiveBattlePassesResponse past;
        protos::BattlePass& pass = *past.add_battle_passes();
        pass.set_id(present - 10);
        pass.set_type(Pass().type);
        // With the same product, a purchase begun in the old season still fits the present one.
        pass.set_premium_product_id(Pass().premiumProductId);
        pass.set_end_date(AppDateTime::UtcNow().ToUnixSeconds() + 60);
        protos::Milestone& milestone = *pass.add_milestones();
        milestone.set_completed(true);
        protos::Achievement& achievement = *milestone.add_achievements();
        achievement.mutable_lane()->set_index(BattlePassLanes::Free);
        achievement.mutable_rewards()->set_soft(10);
        caches.battlePass->UpdateCache(past);
        Run(3);
        ASSERT_EQ(view->ShownPassId(), present - 10);
    }
    ViewController& Screen() { return *wireframe.CurrentViewController(); }
    void CloseWhatStandsOnIt() {
        // Waits for something to open, so this may be called only after an action that leads to a
        // popup or a reward.
        Support::RunUntil(world, [&] { return Screen().IsPresentingViewController(); });
        // One reward may open after another.
        for (int quietFrames = 0; quietFrames < 10; ++quietFrames) {
            // An open popup starts the count again. The loop makes it 1 straight away, so nine
            // more frames without a popup end the loop.
            if (Screen().IsPresentingViewController()) quietFrames = 0;
            Screen().DismissPresentedViewController();
            Run(1);
        }
        Run(20);  // Waits, so that the next tap doesn't count as a double click.
    }

    // Initialised before the constructor's body, so it's there when LogIn runs. The server it
    // needs belongs to the base class and exists by then.
    LocalBilling billing{{server.PurchaseUrl(), server.PurchaseKey()}};
    BattlePassView* view = nullptr;
};

// Follows one player through the season, and the steps build on each other: the free lane, the
// purchase, the premium lane, all other rewards at once and finally the paint job, which goes to
// an aircraft bought on the way.
TEST_F(BattlePassTest, PaysEachLaneOnce) {
    ASSERT_EQ(Pass().level, 5);
    const int64_t before = caches.player->SoftCurrency();
    Tap(0, BattlePassLanes::Free);
    CloseWhatStandsOnIt();
    // Without this check, a reward of zero would satisfy the exact comparison below.
    EXPECT_GT(caches.player->SoftCurrency(), before);
    EXPECT_EQ(caches.player->SoftCurrency(), before + FirstReward(BattlePassLanes::Free).soft);
    Tap(0, BattlePassLanes::Free);
    Run(10);
    EXPECT_FALSE(Screen().IsPresentingViewController());
    Tap(5, BattlePassLanes::Free);  // This milestone isn't reached yet.
    Run(10);
    EXPECT_FALSE(IsClaimed(5, BattlePassLanes::Free));

    // Tapping the premium lane opens its purchase.
    Tap(0, BattlePassLanes::Premium);
    Support::RunUntil(world, [&] { return world.FindFirst<BattlePassPopupView>(); });
    Run(40);
    Click(*world.FindFirst<BattlePassPopupView>(), "purchaseButton");
    Support::RunUntil(world, [&] { return world.FindFirst<IAPPopup>(); });
    world.FindFirst<IAPPopup>()->Answer(true);
    Support::RunUntil(world, [&] { return Pass().paidForPremium; });
    Run(3);
    CloseWhatStandsOnIt();

    // Taken after the purchase, so that only the reward of the lane is measured.
    const int64_t diamonds = caches.player->HardCurrency();
    Tap(0, BattlePassLanes::Premium);
    CloseWhatStandsOnIt();
    EXPECT_GT(caches.player->HardCurrency(), diamonds);
    EXPECT_EQ(caches.player->HardCurrency(), diamonds + FirstReward(BattlePassLanes::Premium).hard);

    // Claims all others at once, except for the paint job, for which the player has to choose an aircraft.
    Click(*view, "claimAllMilestonesButton");
    Support::RunUntil(world, [&] { return IsClaimed(4, BattlePassLanes::Free); });
    // With false, the count leaves out the paint job, which the next line shows to be unclaimed.
    // The last check of this test passes true and includes it.
    EXPECT_EQ(Pass().GetAvailableClaimsCount(false), 0);
    EXPECT_FALSE(IsClaimed(4, BattlePassLanes::Premium));
    CloseWhatStandsOnIt();
    Tap(4, BattlePassLanes::Premium);
    // Cancelling claims nothing, so the same card can be tapped again below.
    world.FindFirst<BattlePassAircraftSelectorPopupView>()->cancelButton->Click();
    Run(30);
    Support::Await(world, requestors.store->GetStoreContent());
    // The purchase can't finish before its popup is answered. Its result is therefore kept here
    // and awaited only afterwards.
    const auto secondAircraft = requestors.store->BuyProduct("offer.titan", "store");
    Support::RunUntil(world, [&] { return world.FindFirst<IAPPopup>(); });
    world.FindFirst<IAPPopup>()->Answer(true);
    ASSERT_FALSE(Support::Await(world, secondAircraft).error);
    Tap(4, BattlePassLanes::Premium);
    auto& selector = *world.FindFirst<BattlePassAircraftSelectorPopupView>();
    for (auto* card : selector.Owner().GetAllInChildren<AircraftItem>()) {
        if (card->ItemId() == "titan") card->ItemSelected("titan");
    }
    selector.confirmButton->Click();
    Support::RunUntil(world, [&] { return IsClaimed(4, BattlePassLanes::Premium); });
    EXPECT_TRUE(caches.paintJobs->HasPaintJobByIdAndAircraftId("chrome_shards", "titan"));

    // Fetches the pass once more to prove that the server has stored the purchase and the claims,
    // not just the cache.
    Refresh();
    EXPECT_TRUE(Pass().paidForPremium);
    EXPECT_TRUE(IsClaimed(0, BattlePassLanes::Free));
    EXPECT_TRUE(IsClaimed(0, BattlePassLanes::Premium));
    EXPECT_EQ(Pass().GetAvailableClaimsCount(true), 0);
}

TEST_F(BattlePassTest, OpensThePremiumLaneOnlyOnceTheServerConfirms) {
    const auto isForSale = [&] {
        return std::ranges::any_of(world.FindAll<Engine::Button>(), [](const Engine::Button* button) {
            return button->Owner().Name() == "purchaseRequestButton" && button->Owner().ActiveInHierarchy();
        });
    };
    Click(*view, "purchaseRequestButton");
    // The player has paid, but the purchase hasn't been delivered yet.
    dynamic_cast<BattlePassPopupViewController&>(*wireframe.TopMostViewController())
        .OnPurchaseSuccessful(Pass().id, {});
    // The server knows of no payment, so the reported success alone must leave the lane for sale.
    Refresh();
    EXPECT_TRUE(isForSale());
    wireframe.CurrentViewController()->DismissPresentedViewController();
    Run(3);

    // Unlocks the lane in the cache alone, so that the screen and the server disagree. The claim
    // below has to bring the purchase button back and leave the reward unclaimed.
    caches.battlePass->UnlockPremiumLane(Pass().id);
    caches.battlePass->SetMilestonesClaimed(Pass().id, {});
    Run(3);
    ASSERT_FALSE(isForSale());
    view->ClaimMilestoneLaneRequestAction(Pass().id, 0, BattlePassLanes::Premium);
    Support::RunUntil(world, isForSale);
    EXPECT_FALSE(IsClaimed(0, BattlePassLanes::Premium));
}

TEST_F(BattlePassTest, SwitchesToTheNextSeasonWhileOpen) {
    const int64_t present = Pass().id;
    ShowPastSeason();
    const int64_t before = caches.player->SoftCurrency();
    // This milestone belongs to the old season, which only the cache contains. The tap moves the
    // screen on to the present season and pays nothing.
    Tap(0, BattlePassLanes::Free);
    Support::RunUntil(world, [&] { return view->ShownPassId() == present; });
    EXPECT_TRUE(Screen().IsPresentingViewController());  // A popup explains the change.
    EXPECT_EQ(caches.player->SoftCurrency(), before);
}

TEST_F(BattlePassTest, ASeasonCanBeginWhileAPopupIsOpen) {
    ShowPastSeason();
    Click(*view, "missionsButton");
    ASSERT_TRUE(world.FindAll<BattlePassMissionItem>().empty());
    // Replaces the season under the open popup, which has to fill its list without being opened
    // again.
    Refresh();
    Run(3);
    EXPECT_FALSE(world.FindAll<BattlePassMissionItem>().empty());
    CloseWhatStandsOnIt();

    ShowPastSeason();
    Click(*view, "purchaseRequestButton");
    Click(*world.FindFirst<BattlePassPopupView>(), "purchaseButton");
    Support::RunUntil(world, [&] { return world.FindFirst<IAPPopup>(); });
    // The season changes between the opening of the payment popup and its answer. Pass then means
    // the present season, so the last wait shows that the purchase counts there.
    Refresh();
    world.FindFirst<IAPPopup>()->Answer(true);
    Support::RunUntil(world, [&] { return Pass().paidForPremium; });
}

TEST_F(BattlePassTest, AnUnknownRewardOfANewerServerIsShownAsWell) {
    protos::Achievement future;
    const auto cards = [&] {
        return DescribeBattlePassRewards(MetagameBattlePassAchievement(future), collections, configs);
    };
    EXPECT_TRUE(cards().empty());
    // A reward that the client doesn't know still gets a picture and a title, but only while it
    // stands alone. Soft currency takes its place, so the count stays at one, and the aircraft
    // then raises it to two.
    Protocol::Set(*future.mutable_rewards()->mutable_consumables(), std::string("time_machine_1"), 3);
    ASSERT_EQ(cards().size(), 1u);
    EXPECT_FALSE(cards()[0].picture.empty());
    EXPECT_FALSE(cards()[0].title.empty());
    future.mutable_rewards()->set_soft(10);
    EXPECT_EQ(cards().size(), 1u) << "the known reward is enough";
    Protocol::Set(*future.mutable_rewards()->mutable_aircrafts(), std::string("titan"), protos::Aircraft());
    EXPECT_EQ(cards().size(), 2u);
}

}  // namespace
