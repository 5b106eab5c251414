/*
 * Declares a popup view with its buttons and offer cell, and the controller that wires them up and
 * closes the popup when the offer has run out.
 */
#pragma once

#include "screens/common/TopBarViewController.h"
#include "screens/offers/OfferCellView.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class FirstPurchaseBonusPopupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, goToStoreButton, backdrop;
    Engine::Ref<FirstPurchaseOfferCellView> innerView;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
};

/// Popup that shows new players the bonus for their first purchase, and leads to the shop.
class FirstPurchaseBonusPopupViewController final : public ViewControllerImplementation<FirstPurchaseBonusPopupView>,
                                                    private ScreenServices {
public:
    // The private base keeps the services, so that the controller can pass itself on where
    // ScreenServices are expected.
    explicit FirstPurchaseBonusPopupViewController(const ScreenServices& services) : ScreenServices(services) {}

private:
    void Present() override;
    Engine::Routine KeepTime();
};

}  // namespace Stratolance
