#pragma once

#include "screens/common/TopBarViewController.h"
#include "screens/inventory/InventoryView.h"

namespace Stratolance {

struct MetaItemConfig;

/// What the player owns, one kind at a time. From here he equips it, uses it, improves it and gets more of it.
class InventoryViewController final : public TopBarViewControllerImplementation<InventoryView> {
public:
    explicit InventoryViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "inventory") {}

    void ForceTabSelection(ConsumableType type) { view->ForceTab(type); }
    /// Kept for the next time.
    void SetShowUnownedItems(bool value);

private:
    void Present() override;

    // What is shown

    void HandleTabChanged(ConsumableType type);
    void UpdateGrid();
    void AddItems();
    void AddDecals();
    void AddPaintJobs();
    void UpdateCurrenciesGrid();
    /// Null for none. One that isn't in the grid gives way to the first that is.
    void SelectItem(const Consumable* consumable, std::string aircraftId = {});
    void HandleShardCurrencyClicked(ShardCurrencyView& slot);
    /// The name of a picture, by its rarity.
    std::string BackgroundOf(const Shard& shard) const;
    void SelectItemInLoadout();
    void SetupExclusiveViews();
    void SetupDeliveryViews(const Consumable& item);
    void UpdateUpgradeItemButton();
    void SetupLoadouts();
    std::string ShortAircraftName(std::string_view aircraftId) const;

    // What leads on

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
    /// That the selected paint job is for. Empty for other items.
    std::string paintedAircraftId;
    Engine::Ref<ShardCurrencyView> currentSelectedShardCurrency;
    bool showUnownedItems = false;
};

}  // namespace Stratolance
