/*
 * Shows the popup that sells a premium lane, and runs the payment. Present fills the view from the
 * cache and starts ShowPrice, which keeps polling on its own until the store has its prices. The
 * buying flag ties the controller's methods together: while a payment runs, it stops both a second
 * purchase and Back. A failed payment leaves the popup open for another try; a successful one
 * raises OnPurchaseSuccessful and then closes it.
 */
#include "screens/battlepass/BattlePassPopupViewController.h"

#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/ConstantsData.h"
#include "engine/device/Device.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "screens/common/WebLinks.h"
#include "screens/store/BuyForMoney.h"
#include "store/catalogue/StoreContent.h"

namespace Stratolance {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<BattlePassPopupView> registered;
static constexpr const char* BattlePassPlacement = "battlepass";
static constexpr uint32_t BattlePassPurchaseFailedSound = AudioEvents::PurchaseFailed;

void BattlePassPopupView::Describe(Engine::Fields& fields) {
    fields("closeButton", closeButton)("backdrop", backdrop)("titleText", titleText);
    fields("battlePassTimeLeftText", battlePassTimeLeftText)("battlePassPriceText", battlePassPriceText);
    fields("buyBattlePassDetailsText", buyBattlePassDetailsText)("purchaseButtonHolder", purchaseButtonHolder);
    fields("purchaseButton", purchaseButton)("inputBlocker", inputBlocker)("eulaButton", eulaButton);
    fields("privacyButton", privacyButton);
}

void BattlePassPopupView::OnCreate() {
    purchaseButton->OnClick.Add([this] { PurchaseAction(); });
    eulaButton->OnClick.Add([this] { OnEULAClicked(); });
    privacyButton->OnClick.Add([this] { OnPrivacyClicked(); });
}

void BattlePassPopupView::Setup(const std::vector<const MetagameBattlePass*>& passes,
                                const MetagameBattlePass& selected) {
    titleText->SetText(selected.localizedLongName);
    battlePassExpirationTime = selected.endDate;
    purchaseButtonHolder->SetActive(!selected.paidForPremium);
    // The label and the icon stay the same while the popup is open, so they are built once.
    // OnFixedStep only appends the time that is left.
    resetText = LocalizationManager::GetLocalizedString("resets_in") + " " +
                TextUtils::GetIconMeshWithColor(TextUtils::IconClock, battlePassTimeLeftText->GetColor());
    SetupDetails(passes, selected);
    // Runs one step by hand, so that the countdown and the button are right before the first
    // regular step.
    OnFixedStep();
}

void BattlePassPopupView::SetupDetails(const std::vector<const MetagameBattlePass*>& passes,
                                       const MetagameBattlePass& selected) {
    std::string others;
    for (const MetagameBattlePass* pass : passes) {
        // Compares addresses, so selected must be the very object that passes points to; a copy
        // would be listed as well. With passes A, B and C and B selected, the text is "A, C".
        if (pass != &selected) others += (others.empty() ? "" : ", ") + pass->localizedLongName;
    }
    buyBattlePassDetailsText->Owner().SetActive(!others.empty());
    buyBattlePassDetailsText->SetText(
        LocalizationManager::GetLocalizedString("buyBattlePassDetails", selected.localizedLongName, others));
}

void BattlePassPopupView::OnFixedStep() {
    const Engine::TimeSpan left = battlePassExpirationTime - AppDateTime::UtcNow();
    // A default TimeSpan is zero, so a negative rest means that the pass has ended.
    const bool expired = left < Engine::TimeSpan();
    battlePassTimeLeftText->SetText(expired ? CapitalText("expired")
                                            : resetText + " " + FormatUtils::TimeSpanShort(left));
    // Evaluated on each step, because the pass can end while the popup is open.
    purchaseButton->SetInteractable(!expired);
}

void BattlePassPopupViewController::Present() {
    subscriptions += view->PurchaseAction.Subscribe([this] { OnPurchase(); });
    CloseOnClick({view->closeButton, view->backdrop});
    subscriptions += view->OnEULAClicked.Subscribe([this] { OpenDocument(configs.Constants().TermsOfService()); });
    subscriptions += view->OnPrivacyClicked.Subscribe([this] { OpenDocument(configs.Constants().PrivacyPolicy()); });
    view->SetInputBlockerVisible(false);
    view->SetPrice("");
    const MetagameBattlePass* pass = caches.battlePass->GetBattlePassById(battlePassId);
    if (!pass) return;
    view->Setup(caches.battlePass->SortedBattlePasses(), *pass);
    // Not awaited: Present returns while the price is still being fetched, and the label stays
    // blank until then.
    ShowPrice(pass->premiumProductId);
}

// Takes the id by value, because the coroutine outlives the call and the pass that holds the
// string may be replaced in the cache meanwhile.
Engine::Task<> BattlePassPopupViewController::ShowPrice(std::string productId) {
    MetagameStoreRequestor& store = *requestors->store;
    if (co_await store.GetStoreContent()) co_return;
    // The store may load its prices later, so check until it has.
    while (true) {
        // Looked up again in each round, as the product may appear later. Without a product, the
        // price stays blank.
        const auto product = caches.purchasableItems->GetIapProduct(productId);
        view->SetPrice(product ? store.PriceOf(*product) : "");
        // Tested after the label is set, so the last round is one that has already shown the
        // loaded price.
        if (store.PricesLoaded()) co_return;
        co_await Engine::Delay(Engine::TimeSpan::FromSeconds(0.2));
    }
}

void BattlePassPopupViewController::Back() {
    if (!buying) Close();
}

void BattlePassPopupViewController::OnPurchase() {
    // Looks the pass up again instead of relying on what Present saw. Since then it may have
    // ended, been paid for or left the cache, and in these cases the click does nothing.
    const MetagameBattlePass* pass = caches.battlePass->GetBattlePassById(battlePassId);
    const bool sold = pass && !pass->paidForPremium && pass->endDate > AppDateTime::UtcNow();
    if (sold && !buying) HandleIap(pass->premiumProductId);
}

Engine::Task<> BattlePassPopupViewController::HandleIap(std::string productId) {
    FeedbackManager::PlayGeneralButton();
    // Set before the wait, so that OnPurchase and Back see it for as long as the payment runs.
    buying = true;
    view->SetInputBlockerVisible(true);
    const StorePurchase purchase = co_await BuyForMoney(*requestors->store, this, productId, BattlePassPlacement);
    // Cleared before the result is examined, so that after a failure the player can buy again or
    // leave.
    buying = false;
    if (purchase.error) {
        view->SetInputBlockerVisible(false);
        // A declined payment ends quietly, without sound or message, and the popup stays open.
        if (purchase.WasDeclined()) co_return;
        AudioManager::SendAudioEvent(BattlePassPurchaseFailedSound);
        co_return TellPurchaseResult(*this, factory, purchase.FailureKey());
    }
    // Raised before Close, while the popup still exists. The items belong to this coroutine's
    // local purchase, so a subscriber must copy what it wants to keep.
    OnPurchaseSuccessful(battlePassId, purchase.deliveredItems);
    Close();
}

void BattlePassPopupViewController::OpenDocument(const std::string& address) {
    FeedbackManager::PlayGeneralButton();
    // Without an address, the click only makes its sound.
    if (!address.empty()) Engine::Device::Current().OpenUrl(InPlayersLanguage(address));
}

}  // namespace Stratolance
