/*
 * Tests the loadout popup by pressing its slots and buttons and comparing the missile loadout in
 * the consumables cache. The fixture empties the loadouts and puts five items in stock, so each
 * test decides what is equipped before it opens the popup. A popup comes from the factory, is told
 * which slot to show and is then moved into the wireframe; a reference taken before the move keeps
 * it reachable. Frames run after opening and after each choice, before the results are read.
 */
#include <gmock/gmock.h>

#include "data/GameCollections.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "screens/ScreenTest.h"
#include "screens/inventory/LoadoutViewController.h"

using namespace Stratolance;
using testing::ElementsAre;

namespace {

class LoadoutTest : public ScreenTest {
protected:
    LoadoutTest() {
        // ElementsAre compares the whole missile loadout, so anything equipped beforehand would
        // shift or lengthen the expected lists.
        caches.consumables->ClearLoadouts();
        for (const char* id :
             {"missile_fast_1", "missile_strong_1", "missile_tracking_1", "missile_rapid_fire_1", "flare_1"}) {
            caches.consumables->Add(id, 4);
        }
    }
    const auto& Missiles() const { return caches.consumables->MissileLoadout(); }
};

TEST_F(LoadoutTest, FillsOneSlotAfterAnother) {
    caches.consumables->AddToLoadout(ConsumableType::Missile, "missile_strong_1", 0);
    auto made = factory.CreateLoadoutViewController();
    LoadoutViewController& popup = *made;
    popup.ShowMissiles(2);  // The second slot is the first free one.
    wireframe.PresentViewController(std::move(made));
    Run(40);
    LoadoutPopupView& view = *popup.View();
    const auto choose = [&](const std::string& id) {
        popup.Slots().GetItemView(id)->OnSlotClicked();
        view.selectButton->Click();
        Run(3);
    };
    choose("missile_fast_1");
    choose("missile_rapid_fire_1");
    EXPECT_THAT(Missiles(), ElementsAre("missile_strong_1", "missile_fast_1", "missile_rapid_fire_1"));
    EXPECT_FALSE(view.selectButton->Owner().ActiveSelf());  // The missile is equipped already.
    // Three missiles are equipped by now. This choice replaces the one chosen last,
    // missile_rapid_fire_1 at index 2, and doesn't add a fourth.
    choose("missile_tracking_1");
    EXPECT_THAT(Missiles(), ElementsAre("missile_strong_1", "missile_fast_1", "missile_tracking_1"));

    // Tapping a slot selects its item.
    view.missileLoadout->OnSlotClicked(0);
    EXPECT_EQ(popup.ConsumableId(), "missile_strong_1");
    view.countermeasureLoadout->OnSlotClicked(0);
    EXPECT_EQ(popup.ConsumableType(), ConsumableType::Countermeasure);

    // After a missile is removed, the next one moves into its slot. A new missile is added at the end.
    view.missileLoadout->OnSlotClicked(1);
    view.missileLoadout->OnSlotRemoveClicked(1);
    EXPECT_THAT(Missiles(), ElementsAre("missile_strong_1", "missile_tracking_1"));
    choose("missile_rapid_fire_1");
    EXPECT_THAT(Missiles(), ElementsAre("missile_strong_1", "missile_tracking_1", "missile_rapid_fire_1"));
}

TEST_F(LoadoutTest, TheEquippedItemIsInSight) {
    std::string last;
    for (const Consumable* item : collections.consumables.GetConsumableListByType(ConsumableType::Missile)) {
        caches.consumables->Add(item->id, 1);
        // After the loop this holds the final missile in the order of the collection.
        last = item->id;
    }
    caches.consumables->AddToLoadout(ConsumableType::Missile, last, 0);
    auto made = factory.CreateLoadoutViewController();
    LoadoutViewController& popup = *made;
    popup.ShowMissiles(0);
    wireframe.PresentViewController(std::move(made));
    Run(40);
    const auto window = popup.View()->grid->Viewport().WorldCorners();
    const auto tile = popup.Slots().GetItemView(last)->Owner().Get<Engine::RectTransform>()->WorldCorners();
    // The two checks bound the tile from both ends, so a tile that the viewport shows only in part
    // fails too.
    EXPECT_GE(tile[0].y, window[0].y);
    EXPECT_LE(tile[2].y, window[2].y);
}

}  // namespace
