#pragma once

#include "data/items/LootboxQuality.h"
#include "screens/common/ClickCooldown.h"
#include "screens/common/DeliveryStatusView.h"
#include "screens/common/TopBarViewController.h"
#include "screens/inventory/LoadoutSlotView.h"
#include "screens/store/ads/AdPlacements.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

/// An item that the player may use here, and how many he has.
class MetaItemCellView final : public Engine::Component {
public:
    Engine::Event<const std::string&> OnActivate;

    void SetupWithItem(const Consumable& consumable, int amount);
    const std::string& ItemId() const { return itemId; }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { click = {}; }

private:
    Engine::Ref<Engine::CanvasGroup> canvasGroup;
    Engine::Ref<LoadoutSlotView> itemView;
    Engine::Ref<Engine::Text> itemNameText, itemDescriptionText;
    Engine::Ref<Engine::Button> activateButton;
    std::string itemId;
    Engine::Subscription click;
};

/// The offer to watch a video instead.
class AdItemCellView final : public Engine::Component {
public:
    Engine::Event<> OnActivate;

    /// amount: how many may still be watched.
    void SetupAdItem(int amount, int minutesToSkip);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { click = {}; }

private:
    Engine::Ref<Engine::Text> amountText, itemNameText, itemDescriptionText;
    Engine::Ref<Engine::Button> activateButton;
    Engine::Subscription click;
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

/// Shortens a running delivery: the unlocking of a box or an aircraft's upgrade, by the items that the player has for
/// it, and for a box by videos too. It closes once nothing is left to shorten. Set it up before it is presented.
class MetaItemShortcutPopupViewController final : public ViewControllerImplementation<MetaItemShortcutPopupView>,
                                                  private ScreenServices {
public:
    explicit MetaItemShortcutPopupViewController(const ScreenServices& services) : ScreenServices(services) {
        FadeOutSeconds = UsualFadeOut;
    }

    /// The box that is being unlocked.
    void SetupWithChest(LootboxQuality quality);
    /// The upgrade that the aircraft waits for.
    void SetupWithUpgrade(const std::string& aircraftId);

private:
    void Present() override;
    void Back() override;
    void BuildItems();
    void RefreshItems();
    void RefreshDelivery();
    void HandleActivation(const std::string& itemId);

    // The video

    void RefreshAdItem();
    void BuildAdItem();
    /// Empty when it can be offered.
    const char* ReasonToHideAds() const;
    void SkipTimeWithAds(std::function<void()> onFailure);
    void HandleAdActivation();

    std::string_view metaItemType;
    std::string deliveryId, deliveryPicture, lootboxQuality;
    std::vector<MetaItemCellView*> itemViewList;
    Engine::Ref<AdItemCellView> adItem;
    std::unique_ptr<AdPlacement> placement;
    /// A video is shown, which has to end before the popup does.
    bool watching = false;
    ClickCooldown cooldown;
};

}  // namespace Stratolance
