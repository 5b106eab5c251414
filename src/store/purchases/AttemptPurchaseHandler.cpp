/*
 * Wraps a purchase in analytics and, if currency is missing, in an attempt to obtain it.
 * BuyProduct calls AcquireCurrencies, which tries Convert first and BuyMoney second, and the
 * purchase itself follows only if that left no error. The error in TopUp steers this path: one
 * particular error leads from converting to buying, and any other ends the attempt. Convert and
 * BuyMoney wait for a hook to call back, so a hook that never does leaves the purchase unfinished.
 */
#include "store/purchases/AttemptPurchaseHandler.h"

#include "engine/base/Uuid.h"
#include "libs/analytics/Analytics.h"
#include "libs/logging/Logger.h"
#include "protocol/platform/analytics/buy_product_attempted.pb.h"
#include "protocol/platform/analytics/buy_product_failed.pb.h"
#include "protocol/platform/analytics/buy_product_succeeded.pb.h"
#include "store/purchases/PurchaseErrors.h"

namespace Harrowen::Store {
namespace {

// Fills the fields that all three analytics events share. The same purchaseId in each lets an
// attempt be matched with its result.
template <class Event>
Event AttemptEvent(const std::string& purchaseId, const std::string& productId, const std::string& placement) {
    Event event;
    event.set_purchase_id(purchaseId);
    event.set_product_id(productId);
    event.set_placement(placement);
    return event;
}

// Convert starts this without waiting for it. An exception from the conversion therefore ends in
// the log and doesn't become the result of the purchase.
Engine::Task<> ReportFailedConversion(Engine::Task<> conversion) {
    try {
        co_await conversion;
    } catch (const std::exception& error) {
        Logging::Logger::GetLogger()->LogError(error, "Currency conversion request failed.");
    }
}

}  // namespace

Engine::Task<PurchaseReply> AttemptPurchaseHandler::BuyProduct(std::string productId, std::string placement) {
    using namespace catalog::modules::store;
    const auto product = storeProvider.GetProduct(productId);
    // Returns before the first event is sent, so an unknown product doesn't count as an attempt.
    if (!product) co_return PurchaseReply{{}, ErrorBuilder::ProductNotFound(productId)};
    const std::string purchaseId = Engine::NewUuid();
    Dravo::Analytics::SendEvent(AttemptEvent<BuyProductAttempted>(purchaseId, productId, placement));

    TopUp topUp;
    if (!product->IsIap() && !wallet.HasEnoughCurrency(product->price.currencies)) {
        topUp = co_await AcquireCurrencies(product->price.currencies);
    }
    // Starts with the error from the top-up. If there is one, Buy is skipped, and the same error
    // goes to the failure event and to the caller.
    PurchaseReply reply{{}, topUp.error};
    if (!topUp.error) reply = co_await purchaseHandler.Buy(productId, placement);

    if (reply.error) {
        auto event = AttemptEvent<BuyProductFailed>(purchaseId, productId, placement);
        event.set_reason(reply.error->msg);
        Dravo::Analytics::SendEvent(event);
    } else {
        auto event = AttemptEvent<BuyProductSucceeded>(purchaseId, productId, placement);
        event.set_order_id("not_implemented");
        event.set_converted_currencies(topUp.convertedCurrencies);
        event.set_suplimentary_iap_product_id(topUp.suplimentaryIapProductId);
        Dravo::Analytics::SendEvent(event);
    }
    co_return reply;
}

// Looks only at the types of currency, not at the amounts. Whether the player can afford the
// conversion is checked in Convert.
bool AttemptPurchaseHandler::CanConvertTo(const IWallet::Currencies& missing) const {
    std::vector<std::string> types;
    for (auto& currency : missing) types.push_back(currency.type);
    return wallet.ExistsConversionsTo(types);
}

Engine::Task<AttemptPurchaseHandler::TopUp> AttemptPurchaseHandler::AcquireCurrencies(IWallet::Currencies price) {
    const IWallet::Currencies missing = wallet.MissingCurrencies(price);
    // Starts as a failed conversion, so that the purchase of money is also offered when no
    // conversion exists. A player who declines a conversion gets a different error and isn't asked
    // for money.
    TopUp topUp{.error = ErrorBuilder::FailedToConvertCurrencies()};
    if (CanConvertTo(missing)) topUp = co_await Convert(missing);
    if (topUp.error == ErrorBuilder::FailedToConvertCurrencies()) topUp = co_await BuyMoney(price);
    co_return topUp;
}

Engine::Task<AttemptPurchaseHandler::TopUp> AttemptPurchaseHandler::Convert(IWallet::Currencies missing) {
    const IWallet::Currencies costs = wallet.GetConversionCosts(missing);
    const std::vector<ConversionPair> pairs = wallet.GetConversionPairs(missing);
    // The callbacks hold copies of this source that share its task, so the hook may answer at once
    // or long after it has returned.
    Engine::TaskSource<bool> answer;
    hooks.ConversionConfirmationHook(pairs, [answer] { answer.Complete(true); }, [answer] { answer.Complete(false); });
    const bool accepted = co_await answer.GetTask();
    // The balance is checked after the answer, because it may change while the player decides. If
    // it is too low, the error makes AcquireCurrencies go on to BuyMoney.
    if (accepted && wallet.HasEnoughCurrency(costs)) {
        ReportFailedConversion(wallet.ConvertCurrencies(pairs));
        co_return TopUp{.convertedCurrencies = true};
    }
    TopUp declined{.error = accepted ? ErrorBuilder::FailedToConvertCurrencies()
                                     : ErrorBuilder::PlayerDeclinedCurrencyConversion()};
    Logging::Logger::GetLogger()->LogError("{0}", declined.error->msg);
    co_return declined;
}

Engine::Task<AttemptPurchaseHandler::TopUp> AttemptPurchaseHandler::BuyMoney(IWallet::Currencies price) {
    IWallet::Currencies missing = wallet.MissingCurrencies(price);
    // Asks for the currency that pays for the conversion, if there is one. For example, if the
    // missing coins cost 5 gems and the player has 2, the hook is asked for 3 gems.
    if (CanConvertTo(missing)) missing = wallet.MissingCurrencies(wallet.GetConversionCosts(missing));
    Engine::TaskSource<std::string> answer;
    // An empty id stands for a refusal, so the reason given by the hook is dropped.
    hooks.CallIapToAcquireCurrencyHook(
        missing, [answer](const std::string& productId) { answer.Complete(productId); },
        [answer](const std::string&) { answer.Complete(std::string()); });
    const std::string productId = co_await answer.GetTask();
    if (productId.empty()) co_return TopUp{.error = ErrorBuilder::PlayerDeclinedIAPPurchase()};
    const PurchaseReply bought = co_await purchaseHandler.Buy(productId, {});
    co_return TopUp{.suplimentaryIapProductId = productId, .error = bought.error};
}

}  // namespace Harrowen::Store
