/*
 * These tests cover the workshop's tabs for buying, upgrading and customizing aircraft. The client
 * records each request and the server's reply comes only from the test, so the state between a
 * click and its confirmation can be checked. The wall clock reads a field of the fixture, which
 * lets a test skip hours or days by changing a number and then running some frames so that the
 * screens notice.
 */
#include <gmock/gmock.h>

#include "data/game/ConstantsData.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/quests/MetagameQuestsCache.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/economy/claim_aircraft_upgrade.pb.h"
#include "protocol/economy/purchase_aircraft.pb.h"
#include "protocol/economy/quest.pb.h"
#include "screens/ScreenTest.h"
#include "screens/customization/CustomizationViewController.h"
#include "screens/store/StoreViewController.h"
#include "screens/workshop/AircraftStoreViewController.h"
#include "screens/workshop/UpgradeStoreViewController.h"
#include "screens/workshop/WorkshopViewController.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// A player with a dart, and a server that answers only when the test says so.
class WorkshopTest : public ScreenTest {
protected:
    WorkshopTest() {
        // Read anew each time, so raising the field moves the game's time at once. The field has
        // its value before this body runs.
        world.Time().SetWallClock([this] { return Engine::DateTime::FromUnixSeconds(now); });
        protos::GetQuestsResponse quests;  // These quests never expire, so the game doesn't fetch others.
        quests.add_active_quests()->set_expires_at(now * 2);
        caches.quests->UpdateCache(quests);
        MetagameAircraft dart;
        dart.id = dart.aircraftId = "dart";
        dart.upgrades = AircraftData::DefaultAircraftUpgrades();
        caches.aircrafts->AddOwnedAircraft(dart);
        caches.aircrafts->SetSelectedAircraft("dart");
    }

    // Presents the screen, lets its opening finish and returns its view. The view must exist by
    // then, and the reference is valid only as long as the screen is.
    template <class View>
    View& Open(std::unique_ptr<ViewController> screen) {
        wireframe.PresentViewController(std::move(screen));
        Run(60);
        return *world.FindFirst<View>();
    }
    // Chooses the tab before the workshop is presented, so that it opens there directly.
    std::unique_ptr<WorkshopViewController> WorkshopAt(const char* tab) {
        auto workshop = factory.CreateWorkshopViewController();
        workshop->SetInitialTab(tab);
        return workshop;
    }
    // Leaves a tab and returns to it, which hides its view and shows it again. It has no such
    // effect for the customization tab, which serves as the other one.
    void LookAtAnotherTabThan(const char* tab) {
        WorkshopView& workshop = *world.FindFirst<WorkshopView>();
        workshop.ChangeTab(WorkshopView::TabCustomization);
        Run(60);
        workshop.ChangeTab(tab);
        Run(60);
    }
    /// Clicks on a button of the topmost screen.
    void Click(std::string_view button) { Stratolance::Click(*wireframe.TopMostViewController()->View(), button); }

    int64_t now = 1'709'251'200;
};

TEST_F(WorkshopTest, SellsAnAircraftOnceThePlayerCanPay) {
    configs.Constants().SetDefault({{"MinSoftValueToConfirmPurchase", 0}});  // All purchases ask for confirmation.
    auto& store = Open<AircraftStoreView>(factory.CreateWorkshopViewController());
    // Raises the event of the second card with the id "titan", so the test doesn't depend on which
    // aircraft that card shows.
    store.scrollView->Content()->Owner().Child(1).Get<AircraftItem>()->ItemSelected("titan");
    Run(5);
    Click("purchaseButton");
    EXPECT_THAT(client.Routes(), IsEmpty());
    Click("leftButtonComponent");  // Declines to open the shop.

    // Adds exactly the price, so the balance of zero below shows that the aircraft was paid for
    // once.
    caches.player->AddSoftCurrency(configs.Aircrafts().GetAircraftById("titan")->purchaseInfo.soft, "test");
    Click("purchaseButton");
    // The click has only opened the question. Nothing may be sent before the player confirms.
    EXPECT_THAT(client.Routes(), IsEmpty());
    Click("rightButtonComponent");
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.purchaseHandler.purchaseAircraft"));
    // The coins are taken as soon as the request is sent, before the server has replied.
    EXPECT_EQ(caches.player->SoftCurrency(), 0);
    protos::PurchaseAircraftResponse reply;
    reply.mutable_new_aircraft()->set_aircraft_id("titan");
    // The aircraft can be used only after this reply, which names it as owned.
    client.Answer(reply);
    Run(60);

    Click("useButton");
    EXPECT_EQ(caches.aircrafts->SelectedAircraftId(), "titan");
}

/// The shop was opened from the workshop, or from one of its tabs.
TEST_F(WorkshopTest, ShowsTheAircraftThatWasSelectedInTheShopAbove) {
    auto workshop = factory.CreateWorkshopViewController();
    WorkshopViewController& screen = *workshop;
    Open<AircraftStoreView>(std::move(workshop));
    // Adds and selects an aircraft directly in the cache, as happens when one is bought and chosen
    // in the shop above.
    const auto fly = [&](const char* id) {
        MetagameAircraft aircraft;
        aircraft.id = aircraft.aircraftId = id;
        aircraft.upgrades = AircraftData::DefaultAircraftUpgrades();
        caches.aircrafts->AddOwnedAircraft(aircraft);
        caches.aircrafts->SetSelectedAircraft(id);
        Run(60);
    };
    // All tabs stay attached to the workshop, so the visible one is found by its enabled view.
    // Returns null if none is visible.
    const auto shownTab = [&]() -> ViewController* {
        for (auto& tab : screen.AttachedViewControllers()) {
            if (tab->View()->IsActiveAndEnabled()) return tab.get();
        }
        return nullptr;
    };

    screen.ShowPaintJobs();
    Run(60);
    ASSERT_TRUE(shownTab());
    // Here the tab presents the shop, not the workshop itself. The workshop still counts as
    // presenting, which is why the shop is reached through the topmost controller below.
    shownTab()->PresentViewController(factory.CreateStoreViewController());
    fly("titan");
    ASSERT_TRUE(screen.IsPresentingViewController()) << "the shop stays open, because the player may want to buy more";
    screen.TopPresentedViewController().DismissViewController();
    Run(60);
    // The workshop must return to the same tab and to its paint jobs, although the aircraft has
    // changed meanwhile.
    const auto* looks = dynamic_cast<CustomizationViewController*>(shownTab());
    ASSERT_TRUE(looks);
    EXPECT_TRUE(looks->ShowsPaintJobs());

    screen.View()->ChangeTab(WorkshopView::TabUpgrades);
    Run(60);
    // The second case: the workshop presents the shop itself, so it can also dismiss it directly.
    screen.PresentViewController(factory.CreateStoreViewController());
    fly("delta");
    screen.DismissPresentedViewController();
    Run(60);
    // Checks for a visible tab first, so that a missing one fails the assertion instead of
    // crashing.
    auto* upgrades = shownTab() ? dynamic_cast<UpgradeStoreView*>(shownTab()->View()) : nullptr;
    ASSERT_TRUE(upgrades);
    EXPECT_EQ(upgrades->aircraftNameText->GetText(),
              Engine::ToUpper(configs.Aircrafts().GetAircraftById("delta")->GetNameLocalized()));
}

TEST_F(WorkshopTest, ShowsTheProgressOfADelivery) {
    auto& status = Engine::MakeView<DeliveryStatusView>();
    MetagamePendingDelivery delivery;
    delivery.itemId = "dart:cockpit:2";
    delivery.createdAt = Engine::DateTime::FromUnixSeconds(now);
    delivery.readyAt = Engine::DateTime::FromUnixSeconds(now + 3600);
    int claimable = 0;
    auto told = status.OnDeliveryClaimable.Subscribe([&] { ++claimable; });
    const auto share = [&] { return status.Owner().GetInChildren<Engine::Slider>()->Value(); };
    status.Setup(&delivery);
    // 36 of 3600 seconds have passed, which is the share of 0.01 expected below.
    now += 36;
    Run(2);
    EXPECT_NEAR(share(), 0.01f, 1e-3f);
    delivery.readyAt = Engine::DateTime::FromUnixSeconds(now + 600);  // The player has shortened the delivery.
    status.Setup(&delivery);
    Run(5);
    EXPECT_LT(share(), 0.05f);  // The progress bar moves gradually instead of jumping.
    Run(150);
    EXPECT_NEAR(share(), 0.0566f, 1e-3f);
    // Now 636 seconds have passed since the start, which is more than the shortened 600.
    now += 600;
    Run(5);
    // Told once, although several frames have run since the delivery became ready.
    EXPECT_EQ(claimable, 1);
}

TEST_F(WorkshopTest, DeliversOneUpgradeAtATime) {
    caches.player->AddSoftCurrency(5000, "test");
    auto& store = Open<UpgradeStoreView>(WorkshopAt(WorkshopView::TabUpgrades));
    // The diamonds make a faster delivery affordable, so an unwanted second click would really
    // send another request.
    caches.player->AddHardCurrency(100, "test");
    store.parts[0]->actionButton->Click();
    store.parts[0]->actionButton->Click();  // After the first click, the same button would pay for a faster delivery.
    Run(30);
    ASSERT_EQ(client.requests.size(), 1u);
    client.Answer(protos::ClaimAircraftUpgradeResponse());
    // The id joins the aircraft, the part and the new level. The delivery exists only once the
    // request has been answered.
    EXPECT_TRUE(caches.pendingDeliveries->GetById("dart:cockpit:2"));
    // Another part can't be ordered while one is on its way, so this click must send nothing.
    store.parts[1]->actionButton->Click();
    Run(60);
    EXPECT_THAT(client.Routes(), IsEmpty());  // A popup explains why.
    Click("oneButtonComponent");

    now += 3600;
    Run(120);
    // The hour is over, so the same button now collects the upgrade, which takes a request of its
    // own.
    store.parts[0]->actionButton->Click();
    Run(5);
    ASSERT_EQ(client.requests.size(), 1u);
    client.Answer(protos::ClaimAircraftUpgradeResponse());
    Run(5);
    // The level rises with the collection, not with the order.
    EXPECT_EQ(caches.aircrafts->SelectedAircraft()->upgrades.at("cockpit"), 2);
}

TEST_F(WorkshopTest, CountsDownToAnUpgradeAfterALookAtAnotherTab) {
    auto& store = Open<UpgradeStoreView>(WorkshopAt(WorkshopView::TabUpgrades));
    caches.pendingDeliveries->CreateDelivery("dart:cockpit:2", ItemType::AircraftUpgrade, 3600);
    LookAtAnotherTabThan(WorkshopView::TabUpgrades);
    // Read after the return to the tab, because the countdown must go on running in a view that
    // was hidden and shown again.
    const std::string before = store.parts[0]->actionButton->Caption();
    now += 60;
    Run(5);
    EXPECT_NE(store.parts[0]->actionButton->Caption(), before);
}

TEST_F(WorkshopTest, ShowsThePartThatIsBeingDeliveredOnce) {
    auto& store = Open<UpgradeStoreView>(WorkshopAt(WorkshopView::TabUpgrades));
    // The highlight tells which part is selected. Part 0 is the cockpit, which is the one being
    // delivered.
    const auto isSelected = [&](size_t part) { return store.parts[part]->selectedImage->Owner().ActiveSelf(); };
    caches.pendingDeliveries->CreateDelivery("dart:cockpit:2", ItemType::AircraftUpgrade, 3600);
    // Selects a different part first, so that a highlight on the cockpit can only come from the
    // delivery.
    store.parts[1]->selectButton->Click();
    LookAtAnotherTabThan(WorkshopView::TabUpgrades);
    EXPECT_TRUE(isSelected(0));
    // From the second return on, the player's own selection is kept. Otherwise each look at
    // another tab would undo it for the whole delivery.
    store.parts[1]->selectButton->Click();
    LookAtAnotherTabThan(WorkshopView::TabUpgrades);
    EXPECT_TRUE(isSelected(1));
}

TEST_F(WorkshopTest, DeliversImmediatelyInTheNewEconomy) {
    // The new configuration has to be in place before the workshop opens and reads it.
    configs.SetupAuthenticationConfigs(ContentConfiguration().ClientConfig("new-economy"));
    configs.SetupNewEconomyParameters();
    caches.player->AddSoftCurrency(5000, "test");
    auto& store = Open<UpgradeStoreView>(WorkshopAt(WorkshopView::TabUpgrades));
    store.parts[0]->actionButton->Click();
    // The upgrade applies with the click itself: no delivery is created and the server hasn't
    // answered yet.
    EXPECT_EQ(caches.aircrafts->SelectedAircraft()->upgrades.at("cockpit"), 2);
    EXPECT_FALSE(caches.pendingDeliveries->HasPendingDelivery());
    Run(30);
    store.parts[0]->actionButton->Click();  // Has no effect until the server has confirmed.
    EXPECT_EQ(client.requests.size(), 1u);
}

TEST_F(WorkshopTest, CountsDownToTheReleaseOfAnAircraft) {
    auto& card = Engine::MakeView<AircraftItem>();
    card.Owner().SetActive(true);
    const auto shown = [&] {
        for (Engine::Text* each : card.Owner().GetAllInChildren<Engine::Text>()) {
            if (each->GetText().find("2 hours") != std::string::npos) return true;
        }
        return false;
    };
    // 7200 seconds are two hours, so the card shows "2 hours" at once, without a frame in between.
    card.SetLockedUntil(Engine::DateTime::FromUnixSeconds(now + 7200));
    EXPECT_TRUE(shown());
    now += 7200;
    Run(60);
    EXPECT_FALSE(shown());
}

TEST_F(WorkshopTest, ShowsNewlyReleasedAircraftWhileItIsOpen) {
    configs.SetupAuthenticationConfigs(ContentConfiguration().ClientConfig("new-economy"));
    configs.SetupNewEconomyParameters();
    protos::AuthenticateResponse login;
    // The server was created just now. Its age decides which aircraft are released, so the list
    // starts with fewer than it can hold.
    login.mutable_server_data()->set_creation_timestamp_unix(now);
    caches.player->UpdateCache(login);
    Open<AircraftStoreView>(WorkshopAt(WorkshopView::TabAircrafts));
    // The list must go on updating itself after its tab was hidden and shown again.
    LookAtAnotherTabThan(WorkshopView::TabAircrafts);
    const auto listed = [&] { return world.FindAll<AircraftItem>().size(); };
    const size_t before = listed();
    // 25 days of 86400 seconds pass while the tab is open, enough for at least one more release.
    now += 25 * 86400;
    Run(120);
    EXPECT_GT(listed(), before);
}

TEST_F(WorkshopTest, ExplainsAnAttributeWhileItIsPressed) {
    auto& store = Open<AircraftStoreView>(factory.CreateWorkshopViewController());
    auto& bars = *store.attributesPanel->attributes;
    // The search includes inactive objects, because the bubble is hidden until a button is
    // pressed.
    auto& bubble = *bars.Owner().GetInChildren<InfoBubbleView>(true);
    const auto press = Engine::PointerData();
    auto& armor = *bars.Owner().GetInChildren<AircraftAttribute>()->infoButton;
    // Down and up are sent separately instead of as one click, since the bubble is to show only
    // while the button is held.
    armor.OnPointerDown(press);
    Run(2);
    EXPECT_TRUE(bubble.IsActiveAndEnabled());
    armor.OnPointerUp(press);
    Run(2);
    EXPECT_FALSE(bubble.IsActiveAndEnabled());
}

}  // namespace
