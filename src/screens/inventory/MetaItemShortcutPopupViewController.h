#pragma once

#include "data/items/LootboxQuality.h"
#include "screens/common/TimerCountdownView.h"
#include "screens/common/TopBarViewController.h"
#include "screens/inventory/LoadoutSlotView.h"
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

class MetaItemShortcutPopupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop;
    Engine::Ref<Engine::Image> deliveryImage;
    Engine::Ref<Engine::Text> deliveryText;
    Engine::Ref<TimerCountdownView> deliveryTimer;
    Engine::Ref<Engine::RectTransform> itemListContainer;
    Engine::Ref<MetaItemCellView> itemCellPrefab;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
};

/// Shortens a running delivery: the unlocking of a box or an aircraft's upgrade, by the items that the player has for it.
/// It closes once nothing is left to shorten. Set it up before it is presented.
class MetaItemShortcutPopupViewController final : public ViewControllerImplementation<MetaItemShortcutPopupView>,
                                                  private ScreenServices {
public:
    explicit MetaItemShortcutPopupViewController(const ScreenServices& services) : ScreenServices(services) {}

    /// The box that is being unlocked.
    void SetupWithChest(LootboxQuality quality);
    /// The upgrade that the aircraft waits for.
    void SetupWithUpgrade(const std::string& aircraftId);

private:
    void Present() override;
    void Back() override { CloseView(); }
    void CloseView();
    void BuildItems();
    void RefreshItems();
    void RefreshDelivery();
    void HandleActivation(const std::string& itemId);

    const char* metaItemType = "";
    std::string deliveryId;
    std::vector<MetaItemCellView*> itemViewList;
    bool closing = false;
};

}  // namespace Stratolance
