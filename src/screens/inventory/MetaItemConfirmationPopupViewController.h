/*
 * Declares a popup that shows one item and asks the player to accept or decline its use; the view
 * holds the widgets, the controller fills them and keeps the callback.
 */
#pragma once

#include <functional>

#include "screens/inventory/LoadoutSlotView.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {

class MetaItemConfirmationPopupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop, cancelButton, confirmButton;
    Engine::Ref<LoadoutSlotView> itemSlot;
    Engine::Ref<Engine::Text> itemNameText, itemDescriptionText;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
};

/// Asks the player to confirm that they want to use up an item.
class MetaItemConfirmationPopupViewController final
    : public ViewControllerImplementation<MetaItemConfirmationPopupView> {
public:
    MetaItemConfirmationPopupViewController() { FadeOutSeconds = UsualFadeOut; }

    // Call this before presenting. onConfirm must be callable; it runs only through the confirm
    // button, so dismissing the popup drops it unused.
    void SetupWithItem(const Consumable& consumable, std::function<void()> onConfirm);

private:
    void Present() override;
    void ConfirmUsage();

    std::function<void()> OnConfirmAction;
};

}  // namespace Stratolance
