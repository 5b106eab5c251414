/*
 * Fills a confirmation popup with one item's picture, name and description, and runs the caller's
 * callback once the player confirms. SetupWithItem has to run before the confirm button can be
 * used, because it stores the callback that ConfirmUsage calls.
 */
#include "screens/inventory/MetaItemConfirmationPopupViewController.h"

#include "data/items/ConsumableCollection.h"

namespace Stratolance {

const Engine::RegisterComponents<MetaItemConfirmationPopupView> registered;

void MetaItemConfirmationPopupView::Describe(Engine::Fields& fields) {
    RegularView::Describe(fields);
    fields("closeButton", closeButton)("backdrop", backdrop)("cancelButton", cancelButton);
    fields("confirmButton", confirmButton)("itemSlot", itemSlot)("itemNameText", itemNameText);
    fields("itemDescriptionText", itemDescriptionText);
}

void MetaItemConfirmationPopupViewController::SetupWithItem(const Consumable& consumable,
                                                            std::function<void()> onConfirm) {
    LoadoutSlotView& slot = *view->itemSlot;
    slot.SetConsumable(consumable, 0);
    // The amount of 0 passed above is only a filler: hiding the label keeps it from reaching the
    // player.
    slot.SetAmountVisibility(false);
    slot.MakePicture();
    view->itemNameText->SetText(consumable.consumableDisplayInfo->GetNameLocalized());
    view->itemDescriptionText->SetText(consumable.consumableDisplayInfo->GetDescriptionLocalized());
    OnConfirmAction = std::move(onConfirm);
}

void MetaItemConfirmationPopupViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop, view->cancelButton});
    subscriptions += view->confirmButton->OnClick.Subscribe([this] { ConfirmUsage(); });
}

void MetaItemConfirmationPopupViewController::ConfirmUsage() {
    // A second click while the popup is closing ends here, so one confirmation can't use the item
    // twice.
    if (IsClosing()) return;
    Close();
    OnConfirmAction();
}

}  // namespace Stratolance
