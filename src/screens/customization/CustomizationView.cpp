/*
 * Applies the state of the customization screen to its widgets: which tab is open, and which
 * buttons the selected item gets. The caller decides what the player may do and passes it as
 * flags; the item's own data then picks the matching way to get it.
 */
#include "screens/customization/CustomizationView.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/cosmetics/CosmeticConfig.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"
#include "ui/framework/overlays/KeyNavigation.h"

namespace Stratolance {

const Engine::RegisterComponents<CustomizationView> registered;

void CustomizationView::Describe(Engine::Fields& fields) {
    // Adds the fields of the base view, which the list below doesn't repeat.
    AttachableView::Describe(fields);
    fields("decalsTab", decalsTab)("paintJobsTab", paintJobsTab)("nameText", nameText)("rarityText", rarityText);
    fields("duration", duration)("attributes", attributes)("purchaseButton", purchaseButton);
    fields("useButton", useButton)("removeButton", removeButton)("storeButton", storeButton);
    fields("battlePassButton", battlePassButton)("selectedItemsRegion", selectedItemsRegion);
    fields("selectedSlotPrefab", selectedSlotPrefab)("decalScrollView", decalScrollView);
    fields("paintJobsScrollView", paintJobsScrollView)("itemPrefab", itemPrefab);
}

// Both lists follow the same flag, so exactly one is active after the call.
void CustomizationView::ShowTab(bool decals) {
    decalsTab->SetIsSelected(decals);
    paintJobsTab->SetIsSelected(!decals);
    decalScrollView->Owner().SetActive(decals);
    paintJobsScrollView->Owner().SetActive(!decals);
}

void CustomizationView::ShowActions(const CosmeticConfig& item, int playerTier, const Actions& actions) {
    const int64_t price = item.purchaseInfo.Value(playerTier);
    // A sold out item keeps its button, but it can't be pressed.
    purchaseButton->SetInteractable(!actions.soldOut);
    TakesPayment::Set(*purchaseButton, price > 0);
    // Sold out wins over the price: a sold out item with price 0 shows soldOut, not free. A price
    // of 500 shows the currency icon and the number.
    purchaseButton->SetCaption(actions.soldOut ? CapitalText("soldOut")
                               : price == 0    ? CapitalText("free")
                                            : TextUtils::GetCurrencyIcon(item.purchaseInfo.RichTextIconName()) + " " +
                                                  FormatUtils::FormatInteger(price));
    // Without actions.get, this button and the next two are all hidden, whatever the item's flags
    // say.
    purchaseButton->Owner().SetActive(actions.get && item.IsPurchaseable());
    storeButton->Owner().SetActive(actions.get && item.availableOnlyByOffer);
    battlePassButton->Owner().SetActive(actions.get && item.availableOnlyInBattlePass);
    useButton->Owner().SetActive(actions.use);
    removeButton->Owner().SetActive(actions.remove);
}

void CustomizationView::HideActions() {
    // Must name every button that ShowActions can turn on, or one would stay visible when the list
    // has no items.
    for (auto& button : {purchaseButton, storeButton, battlePassButton, useButton, removeButton}) {
        button->Owner().SetActive(false);
    }
}

}  // namespace Stratolance
