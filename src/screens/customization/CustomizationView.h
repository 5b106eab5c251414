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

    // The item that the player looks at
    Engine::Ref<Engine::Text> nameText, rarityText;
    /// Of a decal.
    Engine::Ref<DivAduzTimeView> duration;
    Engine::Ref<AircraftAttributeBars> attributes;
    Engine::Ref<Engine::Button> purchaseButton, useButton, removeButton, storeButton, battlePassButton;

    // What the aircraft wears
    Engine::Ref<Engine::Entity> selectedItemsRegion;
    Engine::Ref<CustomizationSlotView> selectedSlotPrefab;

    // All that there is
    Engine::Ref<ScrollViewSelection> decalScrollView, paintJobsScrollView;
    Engine::Ref<CustomizationItem> itemPrefab;

    void ShowDecals() { ShowTab(true); }
    void ShowPaintJobs() { ShowTab(false); }

    struct Actions {
        /// He may want one, or another one.
        bool get = true;
        bool soldOut = false, use = false, remove = false;
    };
    /// What the player can do. The price is that at his tier; some items are had elsewhere.
    void ShowActions(const CosmeticConfig& item, int playerTier, const Actions& actions);

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    std::vector<std::string> OnboardingSteps() const override {
        return {"IntroduceDecalsStep", "IntroducePaintJobsStep"};
    }
    void Describe(Engine::Fields& fields) override;

private:
    void ShowTab(bool decals);
};

}  // namespace Stratolance
