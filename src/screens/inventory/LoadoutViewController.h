#pragma once

#include "screens/common/TopBarViewController.h"
#include "screens/inventory/InventorySlots.h"
#include "screens/inventory/LoadoutView.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/widgets/Bubbles.h"

namespace Stratolance {

class LoadoutPopupView final : public RegularView {
public:
    /// State of the selected item: whether it can be equipped or already is.
    enum class Availability { Unavailable, Available, Selected };

    Engine::Ref<Engine::Button> backdrop, closeButton, selectButton;
    Engine::Ref<LoadoutView> missileLoadout, enhancementLoadout, countermeasureLoadout;
    Engine::Ref<Engine::ScrollArea> grid;
    Engine::Ref<LoadoutSlotView> slotPrefab;
    /// Onboarding hints, one for each kind of item.
    Engine::Ref<OnboardingBubble> missilePopup, enhancementPopup, countermeasurePopup;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;

    void SetTitle(const std::string& text) { titleText->SetText(text); }
    /// Shows the item's details, or none if it is null.
    void DisplayConsumable(const Consumable* consumable, const RemoteConfigCollection& configs);
    void SetAvailability(Availability availability);

private:
    Engine::Ref<Engine::Text> titleText, itemNameText, itemDescriptionText, tierText, statsText;
    Engine::Ref<Engine::Entity> selected;
};

/// Popup in which the player fills the slots of their loadouts, beginning with a given slot.
///     auto popup = factory.CreateLoadoutViewController();
///     popup->ShowMissiles(slotIndex);
///     PresentViewController(std::move(popup));
class LoadoutViewController final : public ViewControllerImplementation<LoadoutPopupView>, private ScreenServices {
public:
    explicit LoadoutViewController(const ScreenServices& services);

    void ShowMissiles(size_t slotIndex) { ShowItems(ConsumableType::Missile, slotIndex); }
    void ShowCountermeasures(size_t slotIndex) { ShowItems(ConsumableType::Countermeasure, slotIndex); }
    void ShowEnhancements(size_t slotIndex) { ShowItems(ConsumableType::Enhancement, slotIndex); }

    /// Raised after another item or another kind of item was selected.
    Engine::Event<> OnViewUpdated;
    const InventorySlots& Slots() const { return inventorySlots; }
    Stratolance::ConsumableType ConsumableType() const { return consumableType; }
    const std::string& ConsumableId() const { return consumableId; }

private:
    using Type = Stratolance::ConsumableType;

    void Present() override;
    void ShowItems(Type type, size_t slotIndex);
    void SetupGrid(Type type);
    /// Selects an item and shows its details. Null if the grid is empty.
    void SelectInventorySlot(const Consumable* consumable);
    /// Scrolls the grid until the selected item is visible.
    void ScrollToItem();
    void SelectLoadoutSlot(size_t slotIndex);
    void HandleSelectClicked();
    void HandleConsumablesCacheUpdated();
    void ResetAvailability();
    std::array<std::pair<LoadoutView*, Type>, 3> Panels() const;

    InventorySlots inventorySlots;
    Type consumableType = Type::None;
    std::string consumableId;
    /// Index of the slot that the selected item will fill.
    size_t loadoutSlotIndex = 0;
};

}  // namespace Stratolance
