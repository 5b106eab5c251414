/*
 * Draws the inventory screen and reports tab changes, but leaves it to its listener to decide what
 * is selected or allowed. Describe ties the widgets to their members, and the other methods use
 * them without a check, so they must be set by then. Tab clicks and calls from code both go
 * through ForceTab, which marks the tab and raises OnTabChanged. Consumables, shards and an empty
 * selection all pass through ShowItem, so each replaces the texts of the one before.
 */
#include "screens/inventory/InventoryView.h"

#include "core/utilities/FormatUtils.h"
#include "data/ParseEnum.h"
#include "data/cosmetics/PaintJob.h"
#include "data/items/ConsumableCollection.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

const Engine::RegisterComponents<InventoryView> registered;

using Dravo::LocalizationManager;

void InventoryView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("tabs", tabs)("grid", grid)("slotPrefab", slotPrefab)("customizationSlotPrefab", customizationSlotPrefab);
    fields("shardCurrencyPrefab", shardCurrencyPrefab)("emptyText", emptyText)("infoButton", infoButton);
    fields("showUnownedItemsToggle", showUnownedItemsToggle)("itemImage", itemImage)("itemBackground", itemBackground);
    fields("itemNameText", itemNameText)("itemNameBgImage", itemNameBgImage)("itemAmountText", itemAmountText);
    fields("itemDescriptionText", itemDescriptionText)("tierText", tierText)("statsText", statsText);
    fields("starTierView", starTierView)("loadoutTipText", loadoutTipText);
    fields("equippedOnPanel", equippedOnPanel)("equippedOnText", equippedOnText)("equippedOnClock", equippedOnClock);
    fields("effectPanel", effectPanel)("effectText", effectText)("effectTimer", effectTimer);
    fields("getInStoreButton", getInStoreButton)("seeInHangarButton", seeInHangarButton);
    fields("currencyUpgradesButton", currencyUpgradesButton)("activateItemButton", activateItemButton);
    fields("upgradeItemButton", upgradeItemButton)("missileLoadout", missileLoadout);
    fields("enhancementLoadout", enhancementLoadout)("countermeasureLoadout", countermeasureLoadout);
    fields("decalLoadout", decalLoadout);
}

/// A tab's id is the name of the ConsumableType that it shows.
static ConsumableType TypeOf(const Tab& tab) {
    // An id that names no type counts as None instead of failing.
    return ParseEnum<ConsumableType>(tab.TabId()).value_or(ConsumableType::None);
}

void InventoryView::OnCreate() {
    for (auto& tab : tabs) tab->OnClick.Add([this](Tab& clicked) { ForceTab(TypeOf(clicked)); });
}

void InventoryView::ForceTab(ConsumableType type) {
    const auto found = std::ranges::find_if(tabs, [&](auto& tab) { return TypeOf(*tab) == type; });
    if (found == tabs.end()) return;
    // The tabs are marked before the event is raised, so that listeners find the new state. The
    // event also comes if the tab was already open, so a listener has to ignore repeats itself.
    for (auto& tab : tabs) tab->SetIsSelected(tab == *found);
    OnTabChanged(type);
}

void InventoryView::EnableTabButton(ConsumableType type, bool enabled) {
    // This covers every tab of the type, while ForceTab picks the first. Hiding the open tab
    // doesn't select another one.
    for (auto& tab : tabs) {
        if (TypeOf(*tab) == type) tab->Owner().SetActive(enabled);
    }
}

void InventoryView::ShowItem(const std::string& picture, const std::string& background, const std::string& name,
                             const std::string& description, const std::string& amount) {
    // An empty picture hides the image together with its background.
    itemImage->Owner().SetActive(!picture.empty());
    itemImage->SetPicture(picture);
    itemBackground->Owner().SetActive(!picture.empty());
    // An item without a background of its own keeps the picture that was set before.
    if (!background.empty()) itemBackground->SetPicture(background);
    itemNameText->SetText(name);
    itemDescriptionText->SetText(description);
    itemAmountText->SetText(amount);
}

void InventoryView::DisplayConsumable(const Consumable* consumable, int amount) {
    if (!consumable) {
        // ShowItem doesn't touch this color, so without this line the rarity color of the last
        // item would remain.
        itemNameBgImage->SetColor(Engine::Color::Clear);
        return ShowItem("", "", "", "", "");
    }
    const ConsumableDisplayInfo& info = *consumable->consumableDisplayInfo;
    itemNameBgImage->SetColor(info.RarityColor());
    // The cast gives null for anything but a paint job. Paint jobs show their thumbnail instead of
    // an icon.
    const auto* paintJob = dynamic_cast<const Stratolance::PaintJob*>(&info);
    ShowItem(paintJob ? paintJob->ThumbnailReference() : info.Icon(), info.Background(),
             info.GetNameLocalized(Dravo::LocalizationPreprocess::AllUpperCase), info.GetDescriptionLocalized(),
             LocalizationManager::GetLocalizedString("ownedAmount", LoadoutSlotView::FormatAmount(amount, "")));
}

void InventoryView::DisplayShardCurrencyInfo(const ShardCurrencyViewModel& shards, const std::string& background) {
    itemNameBgImage->SetColor(shards.shard.rarityColor);
    ShowItem(shards.icon, background, shards.DisplayFullName(), shards.Description(),
             LocalizationManager::GetLocalizedString("ownedAmount", FormatUtils::FormatInteger(shards.amount)));
}

void InventoryView::SetTierText(const char* key, int tier) {
    // SetupExclusiveViews passes 0 when nothing is selected, which clears the text.
    tierText->SetText(tier > 0 ? LocalizationManager::GetLocalizedString(key, tier) : "");
}

void InventoryView::DisplayEquippedOnPanel(const std::string& equippedOn, Engine::DateTime expiresAt) {
    equippedOnPanel->SetActive(true);
    equippedOnText->SetText(LocalizationManager::GetLocalizedString("equippedOn", equippedOn));
    equippedOnClock->SetupWithTimer(expiresAt, {});
}

// Deliveries and running effects share one panel, so a later call replaces the earlier text and
// timer.
void InventoryView::DisplayEffect(const std::string& description, Engine::DateTime until) {
    effectPanel->SetActive(true);
    effectText->SetText(description);
    effectTimer->SetupWithTimer(until, {});
}

}  // namespace Stratolance
