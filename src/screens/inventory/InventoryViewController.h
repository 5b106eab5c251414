#pragma once

#include "screens/common/TopBarViewController.h"
#include "screens/inventory/InventoryView.h"

namespace Stratolance {

struct MetaItemConfig;

/// Screen with everything that the player owns, one kind of item at a time. The player equips, uses and upgrades items
/// here.
class InventoryViewController final : public TopBarViewControllerImplementation<InventoryView> {
public:
    explicit InventoryViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "inventory") {}

    void ForceTabSelection(ConsumableType type) { view->ForceTab(type); }
    /// Sets whether items that the player doesn't own are listed too. The choice is saved.
    void SetShowUnownedItems(bool value);

private:
    void Present() override;

    // Updating the view

    void HandleTabChanged(ConsumableType type);
    void UpdateGrid();
    void AddItems();
    void AddDecals();
    void AddPaintJobs();
    void UpdateCurrenciesGrid();
    /// Selects an item of the grid, or the first one if the item isn't there.
    void SelectItem(const Consumable* consumable, std::string aircraftId = {});
    void HandleShardCurrencyClicked(ShardCurrencyView& slot);
    /// Name of the background picture for the shard's rarity.
    std::string BackgroundOf(const Shard& shard) const;
    void SelectItemInLoadout();
    void SetupExclusiveViews();
    void SetupDeliveryViews(const Consumable& item);
    void UpdateUpgradeItemButton();
    void SetupLoadouts();
    std::string ShortAircraftName(std::string_view aircraftId) const;

    // Buttons that open other screens

    void HandleStoreButtonClicked();
    void ShowPaintJobOnJet();
    void HandleUpgradeItemClicked();

    // What the player does with the selected item

    void SubscribeLoadout(LoadoutView& panel, ConsumableType type);
    void HandleSlotClicked(ConsumableType type, size_t index);
    void HandleDecalSlotClicked(size_t index);
    void HandleDecalSlotRemoveClicked(size_t index);
    void RemoveDecal(const std::string& decalId, std::function<void()> whenRemoved);
    void HandleActivateButtonClicked();
    void HandleConfirmItemUsage(const Consumable& item, const MetaItemConfig& metaItem);
    std::vector<std::string> GetDecalLoadout() const;

    InventorySlots inventorySlots;
    ConsumableType consumableType = ConsumableType::None;
    const Consumable* currentSelectedItem = nullptr;
    /// Aircraft that the selected paint job is for. Empty for other items.
    std::string paintedAircraftId;
    Engine::Ref<ShardCurrencyView> currentSelectedShardCurrency;
    bool showUnownedItems = false;
};

}  // namespace Stratolance
