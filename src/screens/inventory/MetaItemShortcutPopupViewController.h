#pragma once

#include "data/items/LootboxQuality.h"
#include "screens/common/ClickCooldown.h"
#include "screens/common/DeliveryStatusView.h"
#include "screens/common/TopBarViewController.h"
#include "screens/inventory/LoadoutSlotView.h"
#include "screens/store/ads/AdPlacements.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

/// List row for an item that shortens the wait for a lootbox or an upgrade. Shows how many the player has.
class MetaItemCellView final : public Engine::Component {
public:
    Engine::Event<const std::string&> OnActivate;

    void SetupWithItem(const Consumable& consumable, int amount);
    const std::string& ItemId() const { return itemId; }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    Engine::Ref<Engine::CanvasGroup> canvasGroup;
    Engine::Ref<LoadoutSlotView> itemView;
    Engine::Ref<Engine::Text> itemNameText, itemDescriptionText;
    Engine::Ref<Engine::Button> activateButton;
    std::string itemId;
};

/// Row that offers to watch a video instead of using an item.
class AdItemCellView final : public Engine::Component {
public:
    Engine::Event<> OnActivate;

    /// amount: number of videos that the player can still watch for this delivery. minutesToSkip: minutes saved by
    /// each.
    void SetupAdItem(int amount, int minutesToSkip);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    Engine::Ref<Engine::Text> amountText, itemNameText, itemDescriptionText;
    Engine::Ref<Engine::Button> activateButton;
};

class MetaItemShortcutPopupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop;
    Engine::Ref<Engine::Text> deliveryText;
    Engine::Ref<DeliveryStatusView> deliveryStatusView;
    Engine::Ref<Engine::RectTransform> itemListContainer;
    Engine::Ref<MetaItemCellView> itemCellPrefab;
    Engine::Ref<AdItemCellView> adItemCellPrefab;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
};

/// Lets the player shorten a running delivery: the unlocking of a lootbox, or an upgrade of an aircraft. The player
/// uses up items for it or, for a lootbox, watches videos. Closes once the delivery is ready. Call one of the Setup
/// functions before presenting it.
class MetaItemShortcutPopupViewController final : public ViewControllerImplementation<MetaItemShortcutPopupView>,
                                                  private ScreenServices {
public:
    explicit MetaItemShortcutPopupViewController(const ScreenServices& services) : ScreenServices(services) {
        FadeOutSeconds = UsualFadeOut;
    }

    /// Prepares the popup for the lootbox that is being unlocked. `quality` is that lootbox's quality.
    void SetupWithChest(LootboxQuality quality);
    /// Prepares the popup for the aircraft's running upgrade.
    void SetupWithUpgrade(const std::string& aircraftId);

private:
    void Present() override;
    void Back() override;
    void BuildItems();
    void RefreshItems();
    void RefreshDelivery();
    void HandleActivation(const std::string& itemId);

    // Skipping time with videos

    void RefreshAdItem();
    void BuildAdItem();
    /// Reason why no video is offered, for analytics. Empty if one is offered.
    const char* ReasonToHideAds() const;
    void SkipTimeWithAds(std::function<void()> onFailure);
    void HandleAdActivation();

    std::string_view metaItemType;
    std::string deliveryId, deliveryPicture, lootboxQuality;
    std::vector<MetaItemCellView*> itemViewList;
    Engine::Ref<AdItemCellView> adItem;
    std::unique_ptr<AdPlacement> placement;
    /// True while a video is shown. The popup can't be closed then.
    bool watching = false;
    ClickCooldown cooldown;
};

}  // namespace Stratolance
