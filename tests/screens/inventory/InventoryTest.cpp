/*
 * Tests the inventory screen and the popups that open from it: equipping, upgrading, shards,
 * decals, paint jobs and the shortening of lootbox deliveries. The fixture fills caches that the
 * screen works on as well, so a test sets up what the player owns, calls Open, clicks on views and
 * then reads the same caches again. Requests to the server pile up in the client, where a test
 * inspects them and, if it needs to, supplies the answer itself. Run has to come between an action
 * and its check wherever the result appears with a delay, such as a popup that opens or closes.
 * Code that uses the screen pointer must come after Open.
 */
#include <gmock/gmock.h>

#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/game/ConstantsData.h"
#include "data/match/MissileData.h"
#include "libs/analytics/SentEvents.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/upgrade_item.pb.h"
#include "protocol/economy/use_ads_time_skip.pb.h"
#include "screens/ScreenTest.h"
#include "screens/customization/CustomizationView.h"
#include "screens/inventory/InventoryViewController.h"
#include "screens/inventory/LoadoutViewController.h"
#include "screens/inventory/MetaItemShortcutPopupViewController.h"
#include "screens/inventory/UpgradeItemViewController.h"
#include "screens/rewards/RewardsSummaryViewController.h"
#include "screens/store/ads/AdsLimiter.h"
#include "screens/store/ads/IAdsMediation.h"
#include "ui/framework/overlays/KeyNavigation.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Loadout = std::vector<std::string>;

/// A player with a dart and some missiles.
class InventoryTest : public ScreenTest {
protected:
    // Other tests count on these numbers: four kinds of missiles give the tiles 0 to 3, with
    // missile_rapid_fire_1 last, and the 4 pieces of each are part of the sums in the upgrade
    // tests.
    InventoryTest() {
        MetagameAircraft dart;
        dart.id = dart.aircraftId = "dart";
        dart.upgrades = AircraftData::DefaultAircraftUpgrades();
        caches.aircrafts->AddOwnedAircraft(dart);
        caches.aircrafts->SetSelectedAircraft("dart");
        for (const char* id : {"missile_fast_1", "missile_strong_1", "missile_tracking_1", "missile_rapid_fire_1"}) {
            caches.consumables->Add(id, 4);
        }
    }
    // Keeps a raw pointer before the controller is moved into the wireframe, because the unique
    // owner here is empty afterwards. The returned view belongs to that controller and must not be
    // used once the screen is gone.
    InventoryView& Open() {
        auto made = factory.CreateInventoryViewController();
        screen = made.get();
        wireframe.PresentViewController(std::move(made));
        Run(5);
        return *screen->View();
    }
    // Takes out the item at place 0 until nothing is left, which works because the remaining items
    // move up. Place 9 lies behind the end of every list used here, so the items line up in the
    // given order.
    void SetMissiles(const Loadout& ids) {
        while (!caches.consumables->MissileLoadout().empty()) {
            caches.consumables->RemoveFromLoadout(ConsumableType::Missile, 0);
        }
        for (const std::string& id : ids) caches.consumables->AddToLoadout(ConsumableType::Missile, id, 9);
    }
    /// Returns the tile of an item. Null if it isn't shown.
    LoadoutSlotView* Tile(InventoryView& view, size_t index) {
        auto& tiles = view.grid->Content()->Owner();
        return int(index) < tiles.ChildCount() ? tiles.Child(int(index)).Get<LoadoutSlotView>() : nullptr;
    }
    // Null both if nothing is presented and if the presented controller has another type, so one
    // EXPECT_TRUE checks for the right popup.
    template <class Controller>
    Controller* Shown() const {
        return dynamic_cast<Controller*>(screen->PresentedViewController());
    }

    // Not owned. Null until Open has run, so Shown must not be called earlier.
    InventoryViewController* screen = nullptr;
};

// An equipped item replaces the one at its place and also pushes out any other level of its own
// type. In the second case missile_fast_2 goes to place 1: missile_strong_1 is replaced,
// missile_fast_1 leaves as the same type, and two items remain of three. A place behind the end
// appends, so place 2 in a list of one gives a list of two without a gap.
TEST_F(InventoryTest, ALoadoutHoldsOneItemOfEachType) {
    const struct {
        Loadout before;
        const char* item;
        size_t place;
        Loadout after;
    } cases[] = {
        {{"missile_fast_1", "missile_strong_1", "missile_tracking_1"},
         "missile_rapid_fire_1",
         1,
         {"missile_fast_1", "missile_rapid_fire_1", "missile_tracking_1"}},
        {{"missile_fast_1", "missile_strong_1", "missile_tracking_1"},
         "missile_fast_2",
         1,
         {"missile_fast_2", "missile_tracking_1"}},
        {{"missile_fast_1", "missile_strong_1"}, "missile_fast_2", 0, {"missile_fast_2", "missile_strong_1"}},
        {{"missile_fast_1"}, "missile_strong_1", 2, {"missile_fast_1", "missile_strong_1"}},
        // Moving an equipped item keeps all others.
        {{"missile_fast_1", "missile_strong_1"}, "missile_fast_1", 1, {"missile_strong_1", "missile_fast_1"}},
        {{"missile_fast_1", "missile_strong_1"}, "missile_fast_1", 2, {"missile_fast_1", "missile_strong_1"}},
    };
    for (const auto& one : cases) {
        SetMissiles(one.before);
        // The fixture gives the player no missile_fast_2, yet it is expected in the loadout. This
        // function doesn't ask who owns what; the next test checks that rule on the screen.
        EquipConsumable(*caches.consumables, *collections.consumables.GetById(one.item), one.place);
        EXPECT_EQ(caches.consumables->MissileLoadout(), one.after) << one.item << " at " << one.place;
    }
}

TEST_F(InventoryTest, EquipsTheSelectedItemAndShowsIt) {
    SetMissiles({"missile_fast_1"});
    InventoryView& view = Open();
    ASSERT_TRUE(Tile(view, 3));
    EXPECT_FALSE(Tile(view, 4));
    Tile(view, 3)->OnSlotClicked();
    std::map<std::string, std::string> texts;
    // Collects the texts by object name. If two objects share a name, the later one wins, and a
    // name that doesn't exist yields an empty text, so the check fails without a crash.
    for (auto* text : view.Owner().GetAllInChildren<Engine::Text>()) texts[text->Owner().Name()] = text->GetText();
    EXPECT_EQ(texts["itemNameText"], "consumableName_missile_rapid_fire");
    EXPECT_EQ(texts["itemAmountText"], "ownedAmount");
    // Slot 2 is clicked while only one missile is equipped, so the new one lands directly behind
    // it, at place 1.
    view.missileLoadout->OnSlotClicked(2);
    EXPECT_THAT(caches.consumables->MissileLoadout(), ElementsAre("missile_fast_1", "missile_rapid_fire_1"));
    view.missileLoadout->OnSlotRemoveClicked(0);
    EXPECT_THAT(caches.consumables->MissileLoadout(), ElementsAre("missile_rapid_fire_1"));
    // Items that the player doesn't own can be viewed, but not equipped.
    screen->SetShowUnownedItems(true);
    Run(5);
    // Tries to equip every tile in turn. The child count and the tile are read afresh in each
    // round, so no pointer is kept across a click.
    for (int i = 0; i < view.grid->Content()->Owner().ChildCount(); ++i) {
        Tile(view, size_t(i))->OnSlotClicked();
        view.missileLoadout->OnSlotClicked(2);
    }
    for (const std::string& id : caches.consumables->MissileLoadout())
        EXPECT_GT(caches.consumables->GetAmount(id), 0) << id;
}

TEST_F(InventoryTest, TheWayDownFromAnItemLeadsToASlotThatTakesIt) {
    InventoryView& view = Open();
    const auto* tile = Tile(view, 3)->Owner().GetInChildren<Engine::Control>();
    const Engine::Control* next = KeyNavigation::FindNext(world, KeyNavigation::CenterOf(*tile), {0, -1}, tile);
    ASSERT_TRUE(next);
    EXPECT_TRUE(next->Owner().IsChildOf(view.missileLoadout->Owner())) << next->Owner().Name();

    // The way right leads to the slots for other items.
    while (next && next->Owner().IsChildOf(view.missileLoadout->Owner())) {
        next = KeyNavigation::FindNext(world, KeyNavigation::CenterOf(*next), {1, 0}, next);
    }
    ASSERT_TRUE(next);
    EXPECT_TRUE(next->Owner().IsChildOf(view.countermeasureLoadout->Owner())) << next->Owner().Name();
}

TEST_F(InventoryTest, ExplainsShardsUntilThePlayerKnowsThem) {
    // The amounts differ so that they identify the tile: 8 on the first one means that rare_shard
    // comes before dart_shard.
    caches.player->AddCurrencies({{"dart_shard", 5}, {"rare_shard", 8}}, "test");
    InventoryView& view = Open();
    screen->ForceTabSelection(ConsumableType::Shard);
    Run(1);  // Removes the tiles of the previous tab.
    EXPECT_EQ(view.grid->Content()->Owner().Child(0).Get<ShardCurrencyView>()->ViewModel().amount, 8);
    view.infoButton->Click();
    Run(40);
    ASSERT_TRUE(screen->IsPresentingViewController());
    screen->PresentedViewController()->Back();
    Run(40);
    EXPECT_FALSE(screen->IsPresentingViewController());
}

TEST_F(InventoryTest, AttachesADecalAfterConfirmation) {
    caches.consumables->Add("bullseye", 1);
    InventoryView& view = Open();
    screen->ForceTabSelection(ConsumableType::Decal);
    // No tile is clicked first: the slot works with the decal that the tab has already selected.
    view.decalLoadout->OnSlotClicked(0);
    Run(40);
    EXPECT_THAT(client.requests, IsEmpty());
    ASSERT_TRUE(Shown<IGenericPopupViewController>());
    Click(*screen->PresentedViewController()->View(), "rightButtonComponent");
    ASSERT_EQ(client.requests.size(), 1u);
    EXPECT_EQ(client.requests[0].route, "metagame.decalHandler.selectDecal");
    // The test never answers the request, so the decal is applied and used up in the caches as
    // soon as the request goes out.
    EXPECT_TRUE(caches.decals->GetDecalById("bullseye")->IsApplied("dart"));
    EXPECT_EQ(caches.consumables->GetAmount("bullseye"), 0);
}

TEST_F(InventoryTest, OffersPaintJobsIfThePlayerHasNone) {
    InventoryView& view = Open();
    screen->ForceTabSelection(ConsumableType::PaintJob);
    Run(1);
    EXPECT_FALSE(view.seeInHangarButton->Owner().ActiveInHierarchy());
    view.getInStoreButton->Click();
    Run(5);
    EXPECT_TRUE(world.FindFirst<CustomizationView>());
}

TEST_F(InventoryTest, ShowsAPaintJobOnItsAircraft) {
    MetagameAircraft titan;
    titan.id = titan.aircraftId = "titan";
    titan.upgrades = AircraftData::DefaultAircraftUpgrades();
    caches.aircrafts->AddOwnedAircraft(titan);
    // Both paint jobs get the same id and differ only in their aircraft. A selection that compared
    // ids alone would frame the wrong tile or both.
    const std::string pattern = configs.PaintJobs().PatternIds().front();
    for (const char* jet : {"dart", "titan"}) {
        MetagamePaintJob paintJob;
        paintJob.id = pattern;
        paintJob.aircraftId = jet;
        caches.paintJobs->Add(paintJob);
    }
    InventoryView& view = Open();
    screen->ForceTabSelection(ConsumableType::PaintJob);
    Run(1);
    Tile(view, 1)->OnSlotClicked();
    // Looks the tile up on each call instead of keeping it. Finding the part named "active" isn't
    // enough, since it has to be switched on as well.
    const auto isFramed = [&](size_t index) {
        const auto parts = Tile(view, index)->Owner().GetAllInChildren<Engine::RectTransform>(true);
        return std::ranges::any_of(
            parts, [](auto* part) { return part->Owner().Name() == "active" && part->Owner().ActiveSelf(); });
    };
    EXPECT_FALSE(isFramed(0));
    EXPECT_TRUE(isFramed(1));
    view.seeInHangarButton->Click();
    Run(5);
    // The visit to the hangar selects the titan for as long as it lasts. Going back has to restore
    // the dart, which is checked at the end.
    EXPECT_TRUE(caches.aircrafts->IsSelected("titan"));
    const auto* customization = world.FindFirst<CustomizationView>();
    ASSERT_TRUE(customization && customization->IsActiveAndEnabled());
    EXPECT_EQ(customization->nameText->GetText(), "paintJobName_" + pattern);
    wireframe.TopMostViewController()->OnAppBackKeyPressed();
    Run(60);
    EXPECT_TRUE(caches.aircrafts->IsSelected("dart")) << "the player only looked at the paint job";
}

TEST_F(InventoryTest, UpgradesTheChosenItemAtThePriceThatWasShown) {
    configs.Constants().SetDefault({{"MinSoftValueToConfirmPurchase", 0}});  // All purchases ask for confirmation.
    caches.player->AddSoftCurrency(100000, "test");
    // Together with the 4 from the fixture this makes 140, the amount that the popup proposes at
    // first.
    caches.consumables->Add("missile_fast_1", 136);
    SetMissiles({"missile_fast_1"});
    Open();
    screen->PresentViewController(
        factory.CreateUpgradeItemViewController(*collections.consumables.GetById("missile_fast_1")));
    Run(40);
    auto* popup = Shown<UpgradeItemViewController>();
    EXPECT_EQ(popup->View()->AmountToUpgrade(), 140);
    popup->View()->OnUpgradeClicked("soft");
    Run(5);
    // The confirmation is presented by the upgrade popup, not by the screen, so Shown wouldn't
    // find it.
    ASSERT_TRUE(popup->PresentedViewController());
    // The player now has 143, but the request and the price must stay at the 140 that were
    // confirmed.
    caches.consumables->Add("missile_fast_1", 3);  // The player receives more of these items meanwhile.
    Run(5);
    Click(*popup->PresentedViewController()->View(), "rightButtonComponent");
    ASSERT_EQ(client.requests.size(), 1u);
    EXPECT_EQ(client.Argument<protos::UpgradeItemArgs>().amount(), 140);
    const auto price = int64_t(configs.Missile().Get("missile_fast_1").upgradeInfo.cost.soft);
    // Checked before the answer arrives: the price is deducted when the request is sent.
    EXPECT_EQ(caches.player->SoftCurrency(), 100000 - 140 * price);
    client.Answer(protos::Response());
    Run(60);
    EXPECT_EQ(caches.consumables->GetAmount("missile_fast_2"), 140);
    EXPECT_TRUE(Shown<RewardsSummaryViewController>());
}

TEST_F(InventoryTest, EndlessItemsCanBeImprovedAllAtOnce) {
    constexpr int Endless = std::numeric_limits<int>::max();
    // The fixture has already added 4, so a plain sum would overflow. The amount has to stop at
    // the largest int.
    caches.consumables->Add("missile_fast_1", Endless);
    Open();
    screen->PresentViewController(
        factory.CreateUpgradeItemViewController(*collections.consumables.GetById("missile_fast_1")));
    Run(40);
    auto& view = *Shown<UpgradeItemViewController>()->View();
    // At the maximum, one more step must neither wrap around to a negative number nor change the
    // amount.
    Click(view, "plusButton");
    EXPECT_EQ(view.AmountToUpgrade(), Endless);
    auto& slider = *view.Owner().GetInChildren<Engine::Slider>();
    slider.SetValue(1);
    EXPECT_EQ(view.AmountToUpgrade(), 1);
    // A float can't hold the largest 32-bit int, 2147483647, and rounds it to 2147483648. The view
    // has to limit the value before it becomes an int again.
    slider.SetValue(float(Endless));
    EXPECT_EQ(view.AmountToUpgrade(), Endless);
}

TEST_F(InventoryTest, ShortensTheUnlockingOfABoxUntilItIsReady) {
    const Support::SentEvents sent;
    caches.lootboxes->TryAddLootbox({"box", LootboxQuality::Bronze}, *caches.player);
    caches.pendingDeliveries->CreateDelivery("box", ItemType::Lootbox, 2400);
    caches.pendingDeliveries->UpdateDelivery("box", AppDateTime::UtcNow().AddSeconds(2400), 0);
    caches.consumables->Add("skip_lootbox_30m", 2);
    Open();
    auto made = factory.CreateMetaItemShortcutPopupViewController();
    made->SetupWithChest(LootboxQuality::Bronze);
    screen->PresentViewController(std::move(made));
    Run(40);
    auto& cells = Shown<MetaItemShortcutPopupViewController>()->View()->itemListContainer->Owner();
    ASSERT_EQ(cells.ChildCount(), 1);
    cells.Child(0).Get<MetaItemCellView>()->OnActivate("skip_lootbox_30m");
    Run(40);
    // One item takes off 30 minutes: 2400 - 1800 = 600 seconds. The clock may go on during the
    // test, so less is fine too.
    EXPECT_LE(caches.pendingDeliveries->GetById("box")->TimeRemaining().TotalSeconds(), 600);
    EXPECT_TRUE(Shown<MetaItemShortcutPopupViewController>());
    EXPECT_GT(std::ranges::count(sent.all, "lootboxOpeningPopupShown", &Support::SentEvents::Event::id), 1)
        << "reported again, because the time has changed";
    // Fetches the cell again, as the list may have been rebuilt. The second item takes off more
    // than the 600 seconds left, so the box is ready and the popup closes by itself.
    cells.Child(0).Get<MetaItemCellView>()->OnActivate("skip_lootbox_30m");
    Run(60);
    EXPECT_FALSE(screen->IsPresentingViewController());
    EXPECT_EQ(caches.consumables->GetAmount("skip_lootbox_30m"), 0);
}

/// Videos that the player has watched as soon as they start.
struct ShortVideos final : IAdsMediation {
    bool IsInitialized() const override { return true; }
    void SetApplicationPaused(bool) override {}
    bool HasVideoAvailable(const IAdsPlacement&) const override { return true; }
    // Reports success before it returns, so the reward is already under way when the click on the
    // cell ends.
    void ShowVideo(IAdsPlacement& placement) override { placement.HandleSuccess(); }
};

TEST_F(InventoryTest, AVideoCountsEvenIfThePopupIsClosedBeforeTheServerAnswers) {
    ShortVideos videos;
    AdsLimiter limiter(*requestors.ads, configs);
    // Comes before the popup is created, so that the factory has the videos and the limiter when
    // it builds it.
    factory.InjectAds(videos, limiter);
    caches.lootboxes->TryAddLootbox({"box", LootboxQuality::Bronze}, *caches.player);
    caches.pendingDeliveries->CreateDelivery("box", ItemType::Lootbox, 2400);
    caches.pendingDeliveries->UpdateDelivery("box", AppDateTime::UtcNow().AddSeconds(2400), 2);
    Open();
    auto made = factory.CreateMetaItemShortcutPopupViewController();
    made->SetupWithChest(LootboxQuality::Bronze);
    screen->PresentViewController(std::move(made));
    Run(40);
    world.FindFirst<AdItemCellView>()->OnActivate();
    // Closes the popup while the request is still open. The answer must therefore be handled
    // without relying on the popup or its view.
    screen->DismissPresentedViewController();
    Run(10);
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.lootboxHandler.skipTimeWithAds"));
    protos::AdsTimeSkipResult skipped;
    skipped.set_success(true);
    client.Answer(skipped);
    Run(5);
    // The video takes off at least 300 of the 2400 seconds, and one of the 2 skips set above is
    // used up.
    EXPECT_LE(caches.pendingDeliveries->GetById("box")->TimeRemaining().TotalSeconds(), 2100);
    EXPECT_EQ(caches.pendingDeliveries->GetById("box")->amountOfAdsSkip, 1);
}

}  // namespace
