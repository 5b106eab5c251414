#pragma once

#include "screens/common/StarTierView.h"
#include "screens/common/TimerCountdownView.h"
#include "screens/common/TopBar.h"
#include "screens/inventory/InventorySlots.h"
#include "screens/inventory/LoadoutView.h"
#include "ui/framework/tabs/Tab.h"

namespace Stratolance {

struct MetagamePendingDelivery;

/// Shows a tab for each kind of item, the grid of the open tab, the selected item's details and the loadouts.
class InventoryView final : public TopBarView {
public:
    Engine::Event<ConsumableType> OnTabChanged;

    Engine::Ref<Engine::ScrollArea> grid;
    Engine::Ref<LoadoutSlotView> slotPrefab;
    Engine::Ref<CustomizationSlotView> customizationSlotPrefab;
    Engine::Ref<ShardCurrencyView> shardCurrencyPrefab;
    Engine::Ref<Engine::Toggle> showUnownedItemsToggle;
    Engine::Ref<Engine::Button> infoButton, getInStoreButton, seeInHangarButton, currencyUpgradesButton,
        activateItemButton, upgradeItemButton;
    Engine::Ref<LoadoutView> missileLoadout, enhancementLoadout, countermeasureLoadout, decalLoadout;
    Engine::Ref<StarTierView> starTierView;

    /// Selects the first tab with this kind of item and raises OnTabChanged. Does nothing if there is no such tab.
    void ForceTab(ConsumableType type);
    void EnableTabButton(ConsumableType type, bool enabled);
    void SetEmptyTextVisibility(bool visible) { emptyText->Owner().SetActive(visible); }

    // The selected item

    /// Shows the item's details, or none if it is null.
    void DisplayConsumable(const Consumable* consumable, int amount);
    void DisplayShardCurrencyInfo(const ShardCurrencyViewModel& shards, const std::string& background);
    void OverrideDescription(const std::string& text) { itemDescriptionText->SetText(text); }
    void SetTierText(const char* key, int tier);
    void SetStatsText(const std::string& text) { statsText->SetText(text); }
    void SetLoadoutTipText(const std::string& text) { loadoutTipText->SetText(text); }
    /// Shows which aircraft wears the selected decal, and when the decal expires.
    void DisplayEquippedOnPanel(const std::string& equippedOn, Engine::DateTime expiresAt);
    void HideEquippedOnPanel() { equippedOnPanel->SetActive(false); }
    /// Shows the delivery that the selected item would shorten, or the effect that it has now, with the time left.
    void DisplayEffect(const std::string& description, Engine::DateTime until);
    void HideEffect() { effectPanel->SetActive(false); }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    void ShowItem(const std::string& picture, const std::string& background, const std::string& name,
                  const std::string& description, const std::string& amount);

    std::vector<Engine::Ref<Tab>> tabs;
    Engine::Ref<Engine::Entity> equippedOnPanel, effectPanel;
    Engine::Ref<Engine::Image> itemImage, itemBackground, itemNameBgImage;
    Engine::Ref<Engine::Text> emptyText, itemNameText, itemDescriptionText, itemAmountText, tierText, statsText,
        loadoutTipText, equippedOnText, effectText;
    Engine::Ref<TimerCountdownView> equippedOnClock, effectTimer;
};

}  // namespace Stratolance
