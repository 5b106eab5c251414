/*
 * Plays through the workshop's customization tab, where decals and paint jobs are bought, put on
 * and taken off. The requests go to a client that the test controls: client.Routes() shows what
 * was sent, and client.Answer() supplies the response. A route is gone from that list once it is
 * answered, so each check names just the newest request. Results are read from the caches and from
 * the buttons of the view, usually after Run has given the screens time to follow.
 */
#include <gmock/gmock.h>

#include "art/JetModel.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/economy/PurchasableData.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Layout.h"
#include "engine/ui/MakeView.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/quests/MetagameQuestsCache.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/purchase_paint_job.pb.h"
#include "protocol/economy/quest.pb.h"
#include "screens/ScreenTest.h"
#include "screens/customization/CustomizationViewController.h"
#include "screens/hangar/scene/HangarJet.h"
#include "screens/workshop/WorkshopViewController.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// A player who owns a dart and a titan, and flies the dart.
class CustomizationTest : public ScreenTest {
protected:
    CustomizationTest() {
        // The clock stands still at 1,709,251,200, which is before the quests' expiry at
        // 2,000,000,000.
        world.Time().SetWallClock([] { return Engine::DateTime::FromUnixSeconds(1'709'251'200); });
        protos::GetQuestsResponse quests;  // These quests never expire, so the game doesn't fetch others.
        quests.add_active_quests()->set_expires_at(2'000'000'000);
        caches.quests->UpdateCache(quests);
        // The order matters: each pass selects its aircraft, so the dart, being last, is the one
        // that stays selected.
        for (const char* id : {"titan", "dart"}) {
            MetagameAircraft aircraft;
            aircraft.id = aircraft.aircraftId = id;
            aircraft.upgrades = AircraftData::DefaultAircraftUpgrades();
            caches.aircrafts->AddOwnedAircraft(aircraft);
            caches.aircrafts->SetSelectedAircraft(id);
        }
        caches.player->AddSoftCurrency(100'000, "test");
        caches.player->UpdatePlayerHardCurrency(1000);
    }
    // Sets the tab before the workshop is presented, so the customization view exists when it is
    // searched for. The reference belongs to the presented screen.
    CustomizationView& Open() {
        auto workshop = factory.CreateWorkshopViewController();
        workshop->SetInitialTab(WorkshopView::TabCustomization);
        wireframe.PresentViewController(std::move(workshop));
        Run(60);
        return *world.FindFirst<CustomizationView>();
    }
    // Selects the card directly instead of clicking on it. FAIL leaves only this function, so the
    // test itself goes on after a missing card.
    static void Choose(ScrollViewSelection& list, const std::string& id) {
        for (auto* card : list.Content()->Owner().GetAllInChildren<CustomizationItem>(true)) {
            if (card->ItemId() == id) return card->ItemSelected(id);
        }
        FAIL() << "there is no card of " << id;
    }
    /// Clicks on a button of the topmost screen.
    void Click(std::string_view button) { Stratolance::Click(*wireframe.TopMostViewController()->View(), button); }
    std::vector<std::string> Worn(const char* aircraft) { return caches.decals->GetSelectedAndActiveDecals(aircraft); }
};

TEST_F(CustomizationTest, ADecalIsBoughtAttachedMovedAndRemoved) {
    CustomizationView& view = Open();
    Choose(*view.decalScrollView, "bullseye");
    EXPECT_FALSE(view.useButton->Owner().ActiveSelf());
    // No translations are loaded here, so the text is the bare key.
    EXPECT_EQ(view.duration->Owner().GetInChildren<Engine::Text>()->GetText(), "duration");
    Click("purchaseButton");
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.purchaseHandler.purchaseDecal"));
    client.Answer(protos::Response());
    // Leaves time for the question whether to attach the new decal, which the next click answers.
    Run(60);
    Click("rightButtonComponent");  // Confirms that the decal should be attached.
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.decalHandler.selectDecal"));
    client.Answer(protos::Response());
    EXPECT_THAT(Worn("dart"), ElementsAre("bullseye"));
    // Attaching uses up the one decal that was bought, so the stock is back at 0.
    EXPECT_EQ(caches.consumables->GetAmount("bullseye"), 0);
    Run(5);
    EXPECT_TRUE(view.removeButton->Owner().ActiveSelf());

    caches.aircrafts->SetSelectedAircraft("titan");
    Run(5);
    // Presents a plain workshop and then another one on the customization tab. The view is looked
    // up anew, and the rest of the test uses this one.
    CustomizationView& other = [&]() -> CustomizationView& {
        wireframe.PresentViewController(factory.CreateWorkshopViewController());
        return Open();
    }();
    Choose(*other.decalScrollView, "bullseye");
    Click("useButton");
    // The click alone changes nothing, since the decal is still worn by the dart and the move
    // needs a confirmation.
    EXPECT_THAT(Worn("titan"), IsEmpty());
    Click("rightButtonComponent");  // Confirms that the decal should be moved from the other aircraft.
    // The move shows in the cache before the server has answered. The removal below is checked in
    // the same way.
    EXPECT_THAT(Worn("titan"), ElementsAre("bullseye"));
    EXPECT_THAT(Worn("dart"), IsEmpty());
    client.Answer(protos::Response());
    Run(5);
    Click("removeButton");
    EXPECT_THAT(Worn("titan"), IsEmpty());
}

TEST_F(CustomizationTest, AnAircraftWithoutAFreeSlotRefusesAnotherDecal) {
    // Fills every slot of the dart: with a limit of 3 it wears old_0, old_1 and old_2.
    for (int i = 0; i < configs.Decals().MaxEquipped(); ++i) {
        caches.decals->AddDecal({"old_" + std::to_string(i), "dart", 1000});
        caches.decals->SelectDecal("old_" + std::to_string(i), "dart");
    }
    // One decal is in stock, so it could be used at once if there were a free slot.
    caches.consumables->Add("bullseye", 1);
    CustomizationView& view = Open();
    Choose(*view.decalScrollView, "bullseye");
    Click("useButton");
    // The refusal is decided locally: no request goes out, and a message with a single button
    // appears.
    EXPECT_THAT(client.Routes(), IsEmpty());
    Click("oneButtonComponent");
    EXPECT_EQ(caches.consumables->GetAmount("bullseye"), 1);
}

TEST_F(CustomizationTest, ACardShowsItsPictureStockAndTimeBesideEachOther) {
    constexpr std::string_view Parts[] = {"itemImage", "amountText", "remainingTimeRegion", "liveOpsPanel"};
    auto& card = Engine::MakeView<CustomizationItem>();
    card.Owner().SetActive(true);
    const Engine::DateTime end = AppDateTime::UtcNow().AddDays(3);
    // One state has an expiry time and the other the end of a live event, both beside the same
    // amount. Each is expected to show three of the four parts.
    for (const CustomizationItem::State& state :
         {CustomizationItem::State{.amount = "×12", .expirationTime = end}, {.amount = "×12", .liveOpsEnd = end}}) {
        card.Refresh(state);
        Engine::LayOutNow(card.Owner());
        auto parts = card.Owner().GetAllInChildren<Engine::RectTransform>();
        // Drops the rectangles of other names, such as parents, which overlap their children by
        // design.
        std::erase_if(parts, [&](auto* part) { return !std::ranges::count(Parts, part->Owner().Name()); });
        EXPECT_EQ(parts.size(), 3u);
        for (const auto* one : parts) {
            for (const auto* other : parts) {
                const auto a = one->WorldCorners(), b = other->WorldCorners();
                // Corners 0 and 2 are opposite, so they give the range on both axes. Two parts are
                // apart if one ends before the other begins on either axis. Touching is allowed: 0
                // to 10 and 10 to 20 pass, while 0 to 10 and 9 to 20 fail unless the other axis
                // separates them.
                const bool isApart = a[2].x <= b[0].x || b[2].x <= a[0].x || a[2].y <= b[0].y || b[2].y <= a[0].y;
                EXPECT_TRUE(one == other || isApart) << one->Owner().Name() << " and " << other->Owner().Name();
            }
        }
    }
}

TEST_F(CustomizationTest, ADecalIsSoldOutToPlayersWhoHaveTheMost) {
    // Exactly the limit is enough to block the purchase: with a limit of 5, the player who owns 5
    // can't buy a sixth.
    caches.consumables->Add("bullseye", configs.Purchasables().Limits().consumables.at("Decal"));
    CustomizationView& view = Open();
    Choose(*view.decalScrollView, "bullseye");
    EXPECT_FALSE(view.purchaseButton->Interactable());
}

TEST_F(CustomizationTest, APaintJobIsBoughtOnceAndRemoved) {
    CustomizationView& view = Open();
    Click("paintJobsTab");
    Choose(*view.paintJobsScrollView, "desert_digital");
    // Looks for the sign right behind a ">", where a markup tag in the text ends. The texts are
    // read at each call, so the same check serves before and after the purchase.
    const auto shows = [&](const char* sign) {
        return std::ranges::any_of(view.attributes->Owner().GetAllInChildren<AircraftAttribute>(), [&](auto* one) {
            return one->baselineText->GetText().find(sign) != std::string::npos;
        });
    };
    EXPECT_TRUE(shows(">+")) << "what it would bring";
    for (auto* card : view.paintJobsScrollView->Content()->Owner().GetAllInChildren<CustomizationItem>()) {
        EXPECT_NE(card->ItemId(), "titan_hazard");  // This paint job belongs to another aircraft.
    }
    // The second click comes before the world runs again and must not lead to a second request.
    view.purchaseButton->Click();
    view.purchaseButton->Click();
    Run(40);
    // Nothing has been sent if a confirmation is still open, so it is accepted here.
    if (client.Routes().empty()) Click("rightButtonComponent");
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.purchaseHandler.purchasePaintJob"));
    protos::PurchasePaintJobResponse bought;
    // The answer names the paint job, its aircraft and that it is selected. The cache check below
    // depends on all three.
    bought.mutable_paint_job()->set_id("desert_digital");
    bought.mutable_paint_job()->set_aircraft_id("dart");
    bought.mutable_paint_job()->set_selected(true);
    client.Answer(bought);
    Run(5);
    ASSERT_TRUE(caches.paintJobs->GetSelectedPaintJobForAircraft("dart"));
    EXPECT_FALSE(view.purchaseButton->Owner().ActiveSelf());
    EXPECT_TRUE(shows(">-")) << "what taking it off would cost";
    view.removeButton->Click();
    Run(2);
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.paintJobHandler.unselect"));
    client.Answer(protos::Response());
    Run(2);
    EXPECT_FALSE(caches.paintJobs->GetSelectedPaintJobForAircraft("dart"));
}

TEST_F(CustomizationTest, AircraftWithTheSameModelKeepTheirOwnPaint) {
    // Gives the dart the titan's model in a changed copy of the table. The copy is put in place
    // before the scene loads, so the jet is built from it.
    Engine::Json catalogue = ContentConfiguration().Table("aircraftdata");
    catalogue["dart"]["PrefabIdentifier"] = "titan";
    configs.Aircrafts().SetDefault(catalogue);
    MetagamePaintJob gold;
    gold.id = "golden_bands";
    gold.aircraftId = "dart";
    gold.selected = true;
    caches.paintJobs->Add(gold);
    world.GetScenes().Load("HangarScene");
    Run(3);
    const HangarJet& jet = *world.FindFirst<HangarJet>();
    // Recognises the paint by its smoothness, which must equal the value that the golden paint job
    // sets on the material.
    const auto isGolden = [&] {
        const auto& skin = *jet.Owner().GetInChildren<Engine::MeshRenderer>()->SharedMaterials().front();
        return skin.GetFloat("_Smoothness") ==
               collections.paintJobs.GetPaintJobById(gold.id)->MaterialOverrides().smoothness;
    };
    const auto fly = [&](const char* id) {
        caches.aircrafts->SetSelectedAircraft(id);
        Run(60);
    };
    Open();
    WorkshopView& workshop = *world.FindFirst<WorkshopView>();
    fly("titan");
    EXPECT_FALSE(isGolden());
    fly("dart");
    EXPECT_TRUE(isGolden());
    // Proves that the dart really flies with the titan's model, so the difference in paint can't
    // come from the model.
    EXPECT_EQ(jet.Length(), Art::JetRecipe::For("titan").length);

    // The first tab remains behind the second one until the player flies another aircraft.
    workshop.ChangeTab(WorkshopView::TabUpgrades);
    Run(60);
    // The customization tab is now behind the upgrades, yet the gold must still come off for the
    // titan.
    fly("titan");
    EXPECT_FALSE(isGolden());
}

TEST_F(CustomizationTest, DescribesTheBonuses) {
    // Without a bonus the label is empty, and with one both forms are equal. Two bonuses are
    // joined by a space or, if the second argument is true, by a line break. An increase of 0.05
    // reads as +5%.
    const struct {
        UpgradeIncrement bonus;
        const char *line, *lines;
    } cases[] = {
        {{}, "", ""},
        {{.durabilityIncrease = 0.1f}, "+10% aircraftAttributeArmor", "+10% aircraftAttributeArmor"},
        {{.attackIncrease = 0.05f, .speedIncrease = 0.1f},
         "+5% aircraftAttributeFirepowerShort +10% aircraftAttributeThrustShort",
         "+5% aircraftAttributeFirepowerShort\n+10% aircraftAttributeThrustShort"},
    };
    for (auto& one : cases) {
        EXPECT_EQ(CustomizationUtils::BuildDecalBonusLabel(one.bonus), one.line);
        EXPECT_EQ(CustomizationUtils::BuildDecalBonusLabel(one.bonus, true), one.lines);
    }
}

TEST_F(CustomizationTest, ATabWithoutItemsHasNoButtons) {
    // Must happen before the tab opens, so that it finds no paint jobs at all.
    configs.PaintJobs().SetDefault(Engine::Json::object());
    CustomizationView& view = Open();
    // A chosen decal gives the buttons something to show, which must not survive the change to the
    // empty tab.
    Choose(*view.decalScrollView, "bullseye");
    Click("paintJobsTab");
    for (auto& button :
         {view.purchaseButton, view.storeButton, view.battlePassButton, view.useButton, view.removeButton}) {
        EXPECT_FALSE(button->Owner().ActiveSelf()) << button->Owner().Name();
    }
}

}  // namespace
