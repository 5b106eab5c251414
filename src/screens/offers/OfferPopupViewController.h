#pragma once

#include "libs/assets/AddressableAssetHandle.h"
#include "screens/common/TopBarViewController.h"
#include "screens/offers/OfferCellView.h"
#include "screens/rewards/RewardDeliveryPresenter.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

struct StorePurchase;

class OfferPopupView final : public RegularView {
public:
    static constexpr float StartDelay = 0.16f;

    Engine::Ref<Engine::Button> backgroundButton;
    Engine::Event<> OnLeftClicked, OnRightClicked;

    /// Null until an offer is shown.
    Stratolance::OfferCellView* OfferCellView() const { return offerCellView.Get(); }
    void SetInputBlockerVisible(bool isBlocking) { inputBlocker->Owner().SetActive(isBlocking); }
    /// Replaces the current offer with a new instance of the template.
    void HandleInstantiatedObject(const Engine::EntityTemplate& offerTemplate);
    void SetArrowButtonsVisibility(bool isVisible);

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    Engine::Ref<Engine::Image> inputBlocker;
    Engine::Ref<Engine::RectTransform> contentContainer;
    Engine::Ref<Engine::Button> buttonLeft, buttonRight;
    /// Arrows on the two buttons, for their animations.
    Engine::Ref<Engine::Image> arrowLeft, arrowRight;
    Engine::Ref<Stratolance::OfferCellView> offerCellView;
};

/// Popup with one offer in full size, which the player can buy here. Arrow buttons lead to the other offers. Call Setup
/// before presenting it.
class OfferPopupViewController final : public ViewControllerImplementation<OfferPopupView>, private ScreenServices {
public:
    using StoreProduct = std::shared_ptr<const Harrowen::Store::Models::Product>;
    static constexpr const char* OfferPopupPlacement = "offerpopup";

    explicit OfferPopupViewController(const ScreenServices& services) : ScreenServices(services) {}

    Engine::Task<> Setup(StoreProduct newProduct, bool enableCarrousel);

private:
    void Present() override;
    void UpdateNextAndPreviousProducts(bool enableCarrousel);
    void ShowNeighbour(const StoreProduct& neighbour);
    void ShowOffer(const Engine::EntityTemplate& offerTemplate);
    Engine::Routine WaitAndDismiss();
    Engine::Routine KeepTime();
    void ShowChanges();

    Engine::Task<> HandleIap(StoreProduct bought);
    void HandleIapError(const StorePurchase& purchase);
    Engine::Task<> HandleIapCompleted(std::vector<StoreDeliveredItem> itemsDelivered);

    bool isBuying = false;
    /// product is the offer requested last, which may still be loading. shownProduct is the visible one, which the
    /// player can buy.
    StoreProduct product, shownProduct, nextProduct, previousProduct;
    AddressableAssetHandle<Engine::EntityTemplate> popupHandle;
    Engine::Subscriptions cellClicks;
    RewardDeliveryPresenter deliveryPresenter{*this, *this};
};

}  // namespace Stratolance
