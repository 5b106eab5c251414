#pragma once

#include "data/aircraft/AircraftAttributes.h"
#include "screens/common/DivAduzTimeView.h"
#include "screens/customization/CustomizationItem.h"
#include "screens/inventory/LoadoutSlotView.h"
#include "screens/workshop/AircraftAttributesPanel.h"
#include "ui/framework/AttachableViewController.h"
#include "ui/framework/scroll/ScrollViewSelection.h"
#include "ui/framework/tabs/Tab.h"

namespace Stratolance {

struct CosmeticConfig;

class CustomizationView final : public AttachableView {
public:
    Engine::Ref<Tab> decalsTab, paintJobsTab;

    // Details of the selected item
    Engine::Ref<Engine::Text> nameText, rarityText;
    /// How long a decal lasts. Hidden for paint jobs.
    Engine::Ref<DivAduzTimeView> duration;
    Engine::Ref<AircraftAttributeBars> attributes;
    Engine::Ref<Engine::Button> purchaseButton, useButton, removeButton, storeButton, battlePassButton;

    // Items that the aircraft wears
    Engine::Ref<Engine::Entity> selectedItemsRegion;
    Engine::Ref<CustomizationSlotView> selectedSlotPrefab;

    // All items that the player can choose
    Engine::Ref<ScrollViewSelection> decalScrollView, paintJobsScrollView;
    Engine::Ref<CustomizationItem> itemPrefab;

    void ShowDecals() { ShowTab(true); }
    void ShowPaintJobs() { ShowTab(false); }

    struct Actions {
        /// True if the player can acquire the item: they don't own it, or can own more than one.
        bool get = true;
        bool soldOut = false, use = false, remove = false;
    };
    /// Shows a button for each possible action. Items that aren't sold here have a button that leads to the shop or the
    /// battle pass instead.
    void ShowActions(const CosmeticConfig& item, int playerTier, const Actions& actions);
    /// Hides all buttons for the selected item. Call it if there is none.
    void HideActions();

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    std::vector<std::string> OnboardingSteps() const override {
        return {"IntroduceDecalsStep", "IntroducePaintJobsStep"};
    }
    void Describe(Engine::Fields& fields) override;

private:
    void ShowTab(bool decals);
};

}  // namespace Stratolance
