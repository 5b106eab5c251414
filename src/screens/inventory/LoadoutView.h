#pragma once

#include "data/items/ConsumablesData.h"
#include "engine/ui/Canvas.h"
#include "screens/inventory/LoadoutSlotView.h"

namespace Stratolance {

class MetagameConsumablesCache;
struct ScreenServices;

/// A row of slots with the equipped items of one kind.
class LoadoutView final : public Engine::Component {
public:
    // Raised with the slot's index, starting at 0.
    Engine::Event<size_t> OnSlotClicked, OnSlotRemoveClicked;

    const std::vector<Engine::Ref<LoadoutSlotView>>& Slots() const { return slots; }
    void SetTitle(const std::string& text) { titleText->SetText(text); }
    void SetAlpha(float value) { canvasGroup->SetAlpha(value); }
    /// Sets how many slots are visible.
    void SetSlotCount(size_t count);
    void DeselectAll() { SelectSlot({}); }
    void EmptyAll();
    /// Highlights one slot and gives it a remove button. Without an index, no slot is selected.
    void SelectSlot(std::optional<size_t> index);
    /// Fills the slots with the items of this kind that the player takes into matches.
    void ShowLoadout(ConsumableType type, const ScreenServices& services);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    Engine::Ref<Engine::CanvasGroup> canvasGroup;
    Engine::Ref<Engine::Text> titleText;
    std::vector<Engine::Ref<LoadoutSlotView>> slots;
};

/// Localization key of the kind's plural name, such as "missiles".
const char* TitleKeyOf(ConsumableType type);

/// Puts an item into a slot of its loadout, replacing the same item of another tier. If the item is in the loadout
/// already, it swaps places with the slot's item; nothing happens if the slot is empty.
void EquipConsumable(MetagameConsumablesCache& consumables, const Consumable& item, size_t index);

}  // namespace Stratolance
