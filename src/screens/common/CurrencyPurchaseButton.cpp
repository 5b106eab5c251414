/*
 * Shows a price on a soft and a hard currency button and passes a click on to the handler from the
 * last Setup. The buttons are subscribed once on creation and look up the handler at click time,
 * so Setup can replace it freely.
 */
#include "screens/common/CurrencyPurchaseButton.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/economy/Price.h"

namespace Stratolance {

const Engine::RegisterComponents<CurrencyPurchaseButton> registered;

void CurrencyPurchaseButton::Describe(Engine::Fields& fields) {
    fields("softButton", softButton)("hardButton", hardButton);
}

void CurrencyPurchaseButton::OnCreate() {
    softButton->OnClick.Add([this] { Purchase(CurrencyType::Soft); });
    hardButton->OnClick.Add([this] { Purchase(CurrencyType::Hard); });
}

void CurrencyPurchaseButton::Purchase(const char* currency) {
    // Clicks before the first Setup do nothing; calling an empty std::function would throw.
    if (onPurchase) onPurchase(currency);
}

void CurrencyPurchaseButton::Setup(const Price& price, PurchaseHandler handler, SetupOptions newOptions) {
    onPurchase = std::move(handler);
    options = std::move(newOptions);
    // Must come after the options are stored, because Show reads them.
    SetPrice(price);
}

void CurrencyPurchaseButton::SetPrice(const Price& price) {
    Show(*softButton, CurrencyType::Soft, price.soft);
    Show(*hardButton, CurrencyType::Hard, price.hard);
}

void CurrencyPurchaseButton::Show(Engine::Button& button, const char* currency, int64_t price) {
    // A price of 0 hides its button unless showWhenCostIsZero is set.
    if (options.showOneButtonPerCurrency) button.Owner().SetActive(price >= 1 || options.showWhenCostIsZero);
    const std::string title = options.buttonTitle.empty() ? "" : options.buttonTitle + "  ";
    button.SetCaption(title + TextUtils::GetCurrencyIcon(currency) + " " + FormatUtils::FormatInteger(price));
}

void CurrencyPurchaseButton::SetBlocked(bool blocked) {
    softButton->SetInteractable(!blocked);
    hardButton->SetInteractable(!blocked);
}

}  // namespace Stratolance
