#pragma once

#include "screens/common/TopBarViewController.h"
#include "screens/customization/CustomizationUtils.h"
#include "screens/customization/CustomizationView.h"
#include "screens/hangar/scene/HangarJet.h"

namespace Stratolance {

class CustomizationViewController;
struct Aircraft;

/// One half of the customization screen: a list of things that the aircraft can wear. The one in front is tried on and
/// described; the screen's buttons then buy it, put it on or take it off.
class CustomizationActions : protected ScreenServices {
public:
    /// The key of an item's name is its id behind the prefix.
    CustomizationActions(CustomizationViewController& screen, const ScreenServices& services, const Aircraft& aircraft,
                         const char* namePrefix);
    virtual ~CustomizationActions() = default;

    /// Makes the cards.
    void SetupItemsList();
    /// It comes to the front.
    void HandleTabClick();
    void OnCacheUpdated();
    /// Nothing happens for one that isn't among them.
    void BringToFront(const std::string& id);

    virtual void Purchase() = 0;
    /// Puts it on, or tells why not.
    virtual void Select() = 0;
    /// Takes it off.
    virtual void Unselect() = 0;
    /// Something that the aircraft wears.
    virtual void HandleSlotRemoved(size_t slot) { (void)slot; }
    void HandleSlotClicked(size_t slot);

protected:
    virtual ScrollViewSelection& List() const = 0;
    struct Look {
        /// Null for an unknown item.
        const ConsumableDisplayInfo* info = nullptr;
        std::string picture;
    };
    virtual Look LookOf(const std::string& id) const = 0;
    virtual CustomizationItem::State StateOf(const CosmeticConfig& item) const = 0;
    virtual size_t SlotCount() const = 0;
    /// By their ids.
    virtual std::vector<std::string> WornItems() const = 0;
    /// What the aircraft looks like with it, and what its buttons do.
    virtual void SetupItem(const CosmeticConfig& item) = 0;

    void ShowItem();
    /// The aircraft's attributes, and what would change.
    void ShowAttributes(const UpgradeIncrement& change, bool isLoss);
    bool IsOnOffer(const CosmeticConfig& item) const;
    const CosmeticConfig& Current() const { return *items[currentIndex]; }
    std::string NameOf(const CosmeticConfig& item) const;

    CustomizationViewController& screen;
    CustomizationView& view;
    const Aircraft& aircraft;
    /// In the order of the cards.
    std::vector<const CosmeticConfig*> items;

private:
    void ItemSelected(size_t index);
    void ItemLiveOpsExpired();
    void RefreshCardsState();
    void SetupSelectedItems();
    /// All that it wears adds up.
    UpgradeIncrement GetAttributeMultiplierBonus() const;

    const char* namePrefix;
    std::vector<CustomizationItem*> cards;
    size_t currentIndex = 0;
    /// It has been in front.
    bool setup = false;
    Engine::Subscriptions cardClicks;
};

/// Decals last for a while, and an aircraft wears several.
class DecalActions final : public CustomizationActions {
public:
    DecalActions(CustomizationViewController& screen, const ScreenServices& services, const Aircraft& aircraft);

    void Purchase() override;
    void Select() override;
    void Unselect() override;
    void HandleSlotRemoved(size_t slot) override;

private:
    ScrollViewSelection& List() const override { return *view.decalScrollView; }
    Look LookOf(const std::string& id) const override;
    CustomizationItem::State StateOf(const CosmeticConfig& item) const override;
    size_t SlotCount() const override;
    std::vector<std::string> WornItems() const override;
    void SetupItem(const CosmeticConfig& item) override;
    AircraftPaint PaintWith(const std::string& decalId) const;
    bool IsSoldOut(const CosmeticConfig& item) const;
    void Swap(const std::string& decalId);
    /// One from the inventory begins to run out.
    void ConfirmActivation(const std::string& decalId, int64_t seconds);
    void ProposeActivation(const std::string& decalId);
};

/// The player buys each paint job for one aircraft, which wears one at a time.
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
    void SetupItem(const CosmeticConfig& item) override;
    bool HasEnoughStars() const;

    /// A purchase waits for the server's answer.
    bool buying = false;
};

}  // namespace Stratolance
