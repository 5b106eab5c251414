#pragma once

#include "screens/common/TopBarViewController.h"
#include "screens/customization/CustomizationUtils.h"
#include "screens/customization/CustomizationView.h"
#include "screens/hangar/scene/HangarJet.h"

namespace Stratolance {

class CustomizationViewController;
struct Aircraft;

/// Base class of the two halves of the customization screen: decals and paint jobs. Lists the items that the aircraft
/// can wear and previews the selected one. The screen's buttons buy it, put it on or take it off.
class CustomizationActions : protected ScreenServices {
public:
    /// The localization key of an item's name is namePrefix followed by the item's id.
    CustomizationActions(CustomizationViewController& screen, const ScreenServices& services, const Aircraft& aircraft,
                         const char* namePrefix);
    virtual ~CustomizationActions() = default;

    /// Creates a card for each item.
    void SetupItemsList();
    /// Updates the list when the player opens the tab. The first time, selects an item that the aircraft wears.
    void HandleTabClick();
    void OnCacheUpdated();
    /// Selects the item and scrolls to it. Does nothing if the item isn't in the list.
    void BringToFront(const std::string& id);

    virtual void Purchase() = 0;
    /// Puts the selected item on the aircraft, or tells the player why that isn't possible.
    virtual void Select() = 0;
    /// Takes the selected item off the aircraft.
    virtual void Unselect() = 0;
    /// Takes off the item in this slot.
    virtual void HandleSlotRemoved(size_t slot) { (void)slot; }
    /// Selects the slot's item. Does nothing if the slot is empty.
    virtual void HandleSlotClicked(size_t slot) { (void)slot; }

protected:
    virtual ScrollViewSelection& List() const = 0;
    struct Look {
        /// Null if this version of the game doesn't know the item.
        const ConsumableDisplayInfo* info = nullptr;
        std::string picture;
    };
    virtual Look LookOf(const std::string& id) const = 0;
    virtual CustomizationItem::State StateOf(const CosmeticConfig& item) const = 0;
    virtual size_t SlotCount() const = 0;
    /// Returns the ids of the items that the aircraft wears.
    virtual std::vector<std::string> WornItems() const = 0;
    /// Previews the item on the aircraft, shows its details and updates the buttons.
    virtual void SetupItem(const CosmeticConfig& item) = 0;

    void ShowItem();
    /// Shows the aircraft's attributes and how they change if the player puts the item on. If the aircraft wears it,
    /// shows what taking it off would cost.
    void ShowAttributes(const UpgradeIncrement& change, bool isWorn);
    bool IsOnOffer(const CosmeticConfig& item) const;
    const CosmeticConfig& Current() const { return *items[currentIndex]; }
    std::string NameOf(const CosmeticConfig& item) const;

    CustomizationViewController& screen;
    CustomizationView& view;
    const Aircraft& aircraft;
    /// All items of the list, in the same order as their cards.
    std::vector<const CosmeticConfig*> items;

private:
    void ItemSelected(size_t index);
    void ItemLiveOpsExpired();
    void RefreshCardsState();
    void SetupSelectedItems();

    const char* namePrefix;
    std::vector<CustomizationItem*> cards;
    size_t currentIndex = 0;
    /// True once the player has opened the tab.
    bool setup = false;
    Engine::Subscriptions cardClicks;
};

/// Lists and equips decals. They expire after a while, and an aircraft can wear several.
class DecalActions final : public CustomizationActions {
public:
    DecalActions(CustomizationViewController& screen, const ScreenServices& services, const Aircraft& aircraft);

    void Purchase() override;
    void Select() override;
    void Unselect() override;
    void HandleSlotClicked(size_t slot) override;
    void HandleSlotRemoved(size_t slot) override;

private:
    ScrollViewSelection& List() const override { return *view.decalScrollView; }
    Look LookOf(const std::string& id) const override;
    CustomizationItem::State StateOf(const CosmeticConfig& item) const override;
    size_t SlotCount() const override;
    std::vector<std::string> WornItems() const override;
    /// Returns true if the player has the item and the aircraft doesn't wear it.
    bool CanUse(const CosmeticConfig& item) const;
    void SetupItem(const CosmeticConfig& item) override;
    AircraftPaint PaintWith(const std::string& decalId) const;
    bool IsSoldOut(const CosmeticConfig& item) const;
    void Swap(const std::string& decalId);
    /// Asks the player whether to use a decal from their stock. Tells them when it will expire.
    void ConfirmActivation(const DecalConfig& decal);
    void ProposeActivation(const std::string& decalId);
};

/// Lists and equips paint jobs. Each is bought for a single aircraft, which wears one at a time.
class PaintJobActions final : public CustomizationActions {
public:
    PaintJobActions(CustomizationViewController& screen, const ScreenServices& services, const Aircraft& aircraft);

    void Purchase() override;
    void Select() override;
    void Unselect() override;

private:
    ScrollViewSelection& List() const override { return *view.paintJobsScrollView; }
    Look LookOf(const std::string& id) const override;
    CustomizationItem::State StateOf(const CosmeticConfig& item) const override;
    size_t SlotCount() const override { return 1; }
    std::vector<std::string> WornItems() const override;
    /// Returns true if the player has the item and the aircraft doesn't wear it.
    bool CanUse(const CosmeticConfig& item) const;
    void SetupItem(const CosmeticConfig& item) override;
    /// Returns the name of the only aircraft that gets a bought paint job.
    std::string AircraftName() const;
    bool HasEnoughStars() const;

    /// True while a purchase waits for the server's answer.
    bool buying = false;
};

}  // namespace Stratolance
