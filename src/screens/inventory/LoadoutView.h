#pragma once

#include "data/items/ConsumablesData.h"
#include "engine/ui/Canvas.h"
#include "screens/inventory/LoadoutSlotView.h"

namespace Stratolance {

class MetagameConsumablesCache;
struct ScreenServices;

/// A row of places for what the player takes along of one kind.
class LoadoutView final : public Engine::Component {
public:
    // With the place, from 0
    Engine::Event<size_t> OnSlotClicked, OnSlotRemoveClicked;

    const std::vector<Engine::Ref<LoadoutSlotView>>& Slots() const { return slots; }
    void SetTitle(const std::string& text) { titleText->SetText(text); }
    void SetAlpha(float value) { canvasGroup->SetAlpha(value); }
    /// Out of sight are those that the kind hasn't.
    void SetSlotCount(size_t count);
    void DeselectAll() { SelectSlot({}); }
    void EmptyAll();
    /// Which can then be emptied.
    void SelectSlot(std::optional<size_t> index);
    /// What the player takes into matches of that kind.
    void ShowLoadout(ConsumableType type, const ScreenServices& services);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicks.Clear(); }

private:
    Engine::Ref<Engine::CanvasGroup> canvasGroup;
    Engine::Ref<Engine::Text> titleText;
    std::vector<Engine::Ref<LoadoutSlotView>> slots;
    Engine::Subscriptions clicks;
};

/// Of the name of several: "missiles".
const char* TitleKeyOf(ConsumableType type);

/// Puts an item into a place of its loadout, in which one kind of item, of whatever tier, stands but once. One that is
/// in the loadout already changes places with what is there; an empty place then changes nothing.
void EquipConsumable(MetagameConsumablesCache& consumables, const Consumable& item, size_t index);

}  // namespace Stratolance
