/*
 * Fills the tiles that the inventory and loadout screens show: plain items, decals and paint jobs,
 * and shard currencies. The three classes build on each other, so they share the pictures, the
 * amount text and the button events set up at the base. Each way of filling a tile ends up in
 * SetFilled, which switches between the empty and the filled look.
 */
#include "screens/inventory/LoadoutSlotView.h"

#include "core/utilities/FormatUtils.h"
#include "data/items/ConsumableCollection.h"

namespace Stratolance {

const Engine::RegisterComponents<LoadoutSlotView, CustomizationSlotView, ShardCurrencyView> registered;

void LoadoutSlotView::Describe(Engine::Fields& fields) {
    fields("groupEmpty", groupEmpty)("groupSelected", groupSelected)("active", active);
    fields("itemBackground", itemBackground)("itemImage", itemImage)("amountText", amountText);
    fields("removeButton", removeButton)("selectButton", selectButton)("equippedIconPanel", equippedIconPanel);
    fields("activeIconPanel", activeIconPanel)("amountTextPanel", amountTextPanel)("maxAmountColor", maxAmountColor);
    fields("tierBadge", tierBadge)("tierText", tierText)("collectMotion", collectMotion);
}

void LoadoutSlotView::OnCreate() {
    selectButton->OnClick.Add([this] { OnSlotClicked(); });
    removeButton->OnClick.Add([this] { OnRemoveClicked(); });
}

// The active state of groupSelected doubles as the memory of whether the slot is filled:
// ShowRemove reads it back and calls this again to update the button.
void LoadoutSlotView::SetFilled(bool filled) {
    groupEmpty->SetActive(!filled);
    groupSelected->SetActive(filled);
    removeButton->Owner().SetActive(filled && removable);
}

// Only the look changes. The last item's picture and texts stay in the hidden group until the slot
// is filled again.
void LoadoutSlotView::SetEmpty() {
    SetFilled(false);
}

std::string LoadoutSlotView::FormatAmount(int amount, const std::string& prefix) {
    return prefix + (amount < 0 ? "∞" : std::to_string(amount));
}

void LoadoutSlotView::SetConsumable(const Consumable& consumable, int amount, int maxAmount,
                                    const std::string& amountPrefix) {
    const ConsumableDisplayInfo& info = *consumable.consumableDisplayInfo;
    if (const std::string background = info.Background(); !background.empty()) itemBackground->SetPicture(background);
    itemImage->SetPicture(info.Icon());
    // Negative amounts pass through std::min unchanged and so still become "∞". With 7 owned and a
    // maximum of 4, the text is "4" in maxAmountColor; with 2 owned, it is "2" in white.
    amountText->SetText(FormatAmount(std::min(amount, maxAmount), amountPrefix));
    constexpr Engine::Color NoneLeft{0.94f, 0.34f, 0.25f, 1};
    amountText->SetColor(amount == 0 ? NoneLeft : amount >= maxAmount ? maxAmountColor : Engine::Color::White);
    tierText->SetText(FormatUtils::DecimalToRoman(consumable.tier));
    tierBadge->SetActive(consumable.tier > 0);
    SetFilled(true);
}

void CustomizationSlotView::Describe(Engine::Fields& fields) {
    LoadoutSlotView::Describe(fields);
    fields("aircraftNamePanel", aircraftNamePanel)("aircraftNameText", aircraftNameText);
}

void CustomizationSlotView::SetItem(const ConsumableDisplayInfo& info, const std::string& picture,
                                    const std::string& aircraftName) {
    if (const std::string background = info.Background(); !background.empty()) itemBackground->SetPicture(background);
    itemImage->SetPicture(picture);
    SetAmountVisibility(false);
    SetAircraftName(true, aircraftName);
    SetFilled(true);
}

void CustomizationSlotView::SetAircraftName(bool showPanel, const std::string& text) {
    aircraftNamePanel->SetActive(showPanel);
    aircraftNameText->SetText(text.empty() ? "-" : text);
}

void ShardCurrencyView::Setup(const ShardCurrencyViewModel& shards, const std::string& background) {
    // ViewModel() dereferences this optional, so Setup has to run before it is called.
    viewModel = shards;
    itemBackground->SetPicture(background);
    SetFilled(true);
    amountText->SetText(FormatUtils::FormatInteger(shards.amount));
    itemImage->SetPicture(shards.icon);
    SetAircraftName(false, "");
}

}  // namespace Stratolance
