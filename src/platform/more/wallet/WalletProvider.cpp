/*
 * Keeps the cached balance in step with the wallet service and refuses changes that the cache
 * already rules out. A change is checked completely before anything is modified. Adding and
 * deducting then update the cache at once, while a conversion on the service leaves it alone until
 * the answer arrives. Apart from Initialize, requests that return a balance note the player and
 * the purchase count first, and the answer reaches Adopt only if IsCurrent still accepts that
 * moment. Operations that change funds enter through Cache(), which drops the balance of a
 * previous player.
 */
#include "platform/more/wallet/WalletProvider.h"

#include <algorithm>

namespace Harrowen::Platform {
namespace {

using BalanceReply = WalletReply<WalletBalance>;

WalletError ErrorOfService(const std::string& what, const Utilities::Error& error) {
    return {WalletErrorType::NetworkResponseError, what + ": " + error.Message};
}

/// Calls a function that checks the cache, and turns its exceptions into errors.
template <class Ask>
std::optional<WalletError> RefusalOf(Ask ask, const std::string& what,
                                     const std::string& unknown = " (unknown currency): ") {
    try {
        // The function's own refusal, or null, is passed on unchanged. Only the two exceptions of
        // the cache are translated; others reach the caller.
        return ask();
    } catch (const NonExistingCurrencyException& error) {
        return WalletError{WalletErrorType::UnknownCurrencyType, what + unknown + error.what()};
    } catch (const InvalidCurrencyAmountException& error) {
        return WalletError{WalletErrorType::InvalidCurrencyAmount,
                           what + " (invalid currency amount): " + error.what()};
    }
}

/// Returns why the amounts can't be added. Null if they can.
std::optional<WalletError> RefusalOfFunds(const WalletCache& cache, const CurrencyAmounts& currencies) {
    for (const auto& [type, amount] : currencies) {
        // Not every compiler lets [&] capture structured bindings, so both are captured as named
        // references.
        const auto ask = [&, &type = type, &amount = amount]() -> std::optional<WalletError> {
            cache.CheckEarning(type, amount);
            return std::nullopt;
        };
        if (auto refusal = RefusalOf(ask, "failed adding funds for currency " + type)) return refusal;
    }
    return std::nullopt;
}

// Looks at all amounts before DeductFunds spends the first one. With 100 gold and 5 gems, a price
// of 30 gold and 10 gems is refused while the gold is still untouched.
std::optional<WalletError> RefusalOfDeduction(const WalletCache& cache, const CurrencyAmounts& currencies) {
    for (const auto& [type, amount] : currencies) {
        const std::string what = "failed deducting funds for currency ";
        const auto ask = [&, &type = type, &amount = amount]() -> std::optional<WalletError> {
            if (cache.CanSpendCurrency(type, amount)) return std::nullopt;
            return WalletError{WalletErrorType::InsufficientFunds,
                               what + "(" + type + ", " + std::to_string(amount) + "): insufficient funds (cache)"};
        };
        if (auto refusal = RefusalOf(ask, what + type)) return refusal;
    }
    return std::nullopt;
}

}  // namespace

WalletCache& WalletProvider::Cache() {
    if (owner && *owner != handler.PlayerId()) {
        // Clear the owner before SetBalance, which raises Changed. A listener that calls Cache()
        // then finds no owner and doesn't clear the balance again. The conversion rates stay, as
        // only the balance belongs to a player.
        owner.reset();
        cache.SetBalance({});
    }
    return cache;
}

void WalletProvider::Adopt(WalletBalance balance) {
    // The service's balance may not include these deductions yet. Without this, the player would briefly see the spent
    // amount again.
    for (const CurrencyAmounts& deduction : deductionsUnderWay) {
        for (const auto& [type, amount] : deduction) {
            WalletCurrency* currency = balance.Currencies.Find(type);
            // If the service sends 100 while a deduction of 30 is under way, 70 is cached. A
            // balance of 20 becomes 0, not -10, and a debt such as -5 stays as it is, so this
            // correction never puts a player into debt.
            if (currency && currency->Amount > 0) currency->Amount = std::max<int64_t>(currency->Amount - amount, 0);
        }
    }
    // Set the owner before SetBalance raises Changed. Otherwise a listener that calls Cache()
    // after a change of player would see the old owner and clear the new balance.
    owner = handler.PlayerId();
    cache.SetBalance(std::move(balance));
}

// Doesn't wait for the requested balance: the caller gets the error at once, and the cache is
// corrected when the answer arrives.
WalletReply<WalletBalance> WalletProvider::AfterFailure(const std::string& what, const Utilities::Error& error) {
    RequestWalletBalance();  // the player may have spent the money on another device
    return {{}, ErrorOfService(what, error)};
}

std::shared_ptr<void> WalletProvider::DuringPurchase() {
    // This count only grows, so a purchase that both started and ended while a request was under
    // way is still noticed: the request noted 3, and now it is 4.
    ++purchases;
    ++purchasesUnderWay;
    // A shared_ptr calls its deleter even if it holds null, so the deleter runs when the last copy
    // is released. If purchases overlap, only the end of the last one requests the balance.
    return std::shared_ptr<void>(nullptr, [self = Engine::Ref<WalletProvider>(this)](void*) {
        if (self && --self->purchasesUnderWay == 0) self->RequestWalletBalance();
    });
}

WalletProvider::Answer<WalletBalance> WalletProvider::Initialize() {
    logger.LogDebug("Initializing wallet from the backend service");
    Reply<WalletInitializationData, Utilities::Error> reply;
    std::string player;
    // An answer for the previous player is dropped, whether it succeeded or failed.
    do {  // repeat it if another player has logged in, because nothing else initializes the wallet for them
        player = handler.PlayerId();
        reply = co_await handler.Initialize();
    } while (handler.PlayerId() != player);
    if (reply.error) {
        const bool isMissing = reply.error->Metadata.at("statusCode") == "404";
        co_return BalanceReply{
            {},
            ErrorOfService(std::string("failed initializing wallet from backend service. ") +
                               (isMissing ? "Please configure your game in the wallet service (backend) because a "
                                            "wallet config could not be found for your game"
                                          : "Please, check your internet connection, required for initializing the "
                                            "Wallet"),
                           *reply.error)};
    }
    // Set the rates before the balance, so that listeners notified of the new balance already find
    // the matching rates.
    cache.SetConversions(CurrencyConversionChart(reply->WalletConfig.ConversionRates));
    // Adopted without IsCurrent, so the first balance is stored even while a purchase is running.
    // The reply below carries the service's balance without the corrections that Adopt makes.
    Adopt(reply->WalletBalance);
    co_return BalanceReply{reply->WalletBalance, {}};
}

WalletProvider::Answer<WalletBalance> WalletProvider::RequestWalletBalance() {
    Cache();  // clears the balance of a previous player
    // Must be noted before the wait; afterwards it would always match the current state.
    const Moment before = Now();
    const auto reply = co_await handler.GetWalletBalance();
    if (reply.error) {
        co_return BalanceReply{{}, ErrorOfService("failed requesting the wallet balance", *reply.error)};
    }
    if (IsCurrent(before)) Adopt(*reply);
    // The caller gets the service's balance even if it was too old to be cached.
    co_return BalanceReply{*reply, {}};
}

WalletProvider::Answer<CurrencyConversionChart> WalletProvider::RequestCurrencyRates() {
    using ChartReply = WalletReply<CurrencyConversionChart>;
    const auto reply = co_await handler.GetConversionRates();
    if (reply.error) {
        co_return ChartReply{{}, ErrorOfService("failed requesting the currency rates", *reply.error)};
    }
    cache.SetConversions(CurrencyConversionChart(*reply));
    co_return ChartReply{cache.Conversions(), {}};
}

// Adding and deducting

WalletReply<WalletBalance> WalletProvider::AddFunds(const TransactionParams& transaction) {
    logger.LogDebug("Adding currency funds (client only).");
    // Checking all amounts first means that EarnCurrency can't fail halfway and leave only some of
    // them added.
    if (auto refusal = RefusalOfFunds(Cache(), transaction.Currencies)) return {{}, refusal};
    for (const auto& [type, amount] : transaction.Currencies) cache.EarnCurrency(type, amount);
    return {cache.Balance(), {}};
}

WalletProvider::Answer<WalletBalance> WalletProvider::AddFundsWithService(TransactionParams transaction) {
    logger.LogDebug("Adding currency funds with update policy SyncCacheWithService.");
    // The cache shows the funds before the service has confirmed them. If the cache refuses them,
    // no request is sent.
    const BalanceReply added = AddFunds(transaction);
    if (added.error) co_return added;
    const Moment before = Now();
    const auto reply = co_await handler.AddFunds(transaction);
    // The funds stay in the cache until the balance requested here replaces them.
    if (reply.error) co_return AfterFailure("failed adding funds", *reply.error);
    if (IsCurrent(before)) Adopt(*reply);
    co_return BalanceReply{*reply, {}};
}

// The transaction is taken by value because it is still needed after the wait, when the caller's
// object may be gone.
WalletProvider::Answer<WalletBalance> WalletProvider::DeductFunds(TransactionParams transaction,
                                                                  WalletUpdatePolicy policy) {
    logger.LogDebug("Deducting currency funds with update policy " + std::string(Engine::EnumName(policy)) + ".");
    if (auto refusal = RefusalOfDeduction(Cache(), transaction.Currencies)) co_return BalanceReply{{}, refusal};
    for (const auto& [type, amount] : transaction.Currencies) cache.SpendCurrency(type, amount);
    // Under any other policy the change stays on this device: no request is sent and no analytics
    // event reported.
    if (policy != WalletUpdatePolicy::SyncCacheWithService) co_return BalanceReply{cache.Balance(), {}};

    // While this entry exists, Adopt subtracts the amounts from each balance it stores. The
    // iterator stays valid when other deductions are added or removed meanwhile, because this is a
    // std::list.
    const auto underWay = deductionsUnderWay.insert(deductionsUnderWay.end(), transaction.Currencies);
    const Moment before = Now();
    const auto reply = co_await handler.DeductFunds(transaction);
    // Remove the entry before the answer is used, on success and on failure. The new balance
    // already contains the deduction, so Adopt would subtract it twice; after a failure, the
    // requested balance must be shown in full.
    deductionsUnderWay.erase(underWay);
    if (reply.error) co_return AfterFailure("failed deducting funds", *reply.error);
    if (IsCurrent(before)) Adopt(*reply);
    // Reported only once the service has confirmed the deduction, with one event per currency.
    // Each balance comes from the answer, so it is the one after the whole transaction.
    for (const auto& [type, amount] : transaction.Currencies) {
        analytics.SpendCurrency({type, amount}, reply->AmountOf(type), transaction.TransactionLocation);
    }
    co_return BalanceReply{*reply, {}};
}

// Converting

WalletReply<CurrencyAmounts> WalletProvider::GetConversionCosts(const std::string& destination, int64_t amount) const {
    const std::string what = "failed get conversion cost for currency " + destination;
    CurrencyAmounts costs;
    const auto ask = [&]() -> std::optional<WalletError> {
        // Called only for its exception, which reports an unknown destination.
        cache.Currency(destination);
        if (amount < 0) return WalletError{WalletErrorType::InvalidCurrencyAmount, what + " (invalid amount)"};
        for (const auto& [source, rates] : cache.Conversions().Rates()) {
            // Sources without a price for this destination are left out. If none remains, the
            // result is an error, not an empty list.
            if (const auto price = cache.Conversions().GetPriceForAmount(source, destination, amount)) {
                costs[source] = *price;
            }
        }
        if (!costs.empty()) return std::nullopt;
        return WalletError{WalletErrorType::UnknownConversionRate, what + ": unknown conversion rate"};
    };
    if (auto refusal = RefusalOf(ask, what)) return {{}, refusal};
    return {costs, {}};
}

WalletProvider::Answer<WalletBalance> WalletProvider::ConvertFunds(std::string source, std::string destination,
                                                                   int64_t destinationAmount, std::string reason,
                                                                   WalletUpdatePolicy policy) {
    const std::string what = "failed converting funds for currency (" + source + ", " + destination + ")";
    // The price isn't known yet, so the source amount starts at 0 and is filled in during the
    // check.
    ConversionPair conversion{{source, 0}, {destination, destinationAmount}};
    const auto ask = [&]() -> std::optional<WalletError> {
        // Called for its exception if the source is unknown, and to drop a previous player's
        // balance before the checks below use `cache` directly.
        Cache().Currency(source);
        // Also refuses an amount that would overflow the destination, so that the player doesn't
        // pay for something that can't be added.
        cache.CheckEarning(destination, destinationAmount);
        const auto price = cache.Conversions().GetPriceForAmount(source, destination, destinationAmount);
        if (!price) return WalletError{WalletErrorType::UnknownConversionRate, what + ": unknown conversion rate"};
        // Kept for later: the same price is deducted from the cache and reported to analytics.
        conversion.Source.Amount = *price;
        if (cache.CanSpendCurrency(source, *price)) return std::nullopt;
        return WalletError{WalletErrorType::InsufficientFunds, what + ": insufficient funds (cache)"};
    };
    if (auto refusal = RefusalOf(ask, what, ": ")) co_return BalanceReply{{}, refusal};

    if (policy != WalletUpdatePolicy::SyncCacheWithService) {
        // Can't fail here: the checks above have covered both steps, and nothing is awaited in
        // between.
        cache.SpendCurrency(source, conversion.Source.Amount);
        cache.EarnCurrency(destination, destinationAmount);
        co_return BalanceReply{cache.Balance(), {}};
    }
    logger.LogDebug("Converting " + source + " currencies to get " + std::to_string(destinationAmount) + " " +
                    destination + " on server.");
    const Moment before = Now();
    const auto reply = co_await handler.ConvertFunds(source, destination, destinationAmount, reason);
    if (reply.error) co_return AfterFailure("failed converting funds", *reply.error);
    // Must come before the cache is updated, because the event reports the balances before the
    // conversion.
    analytics.ConvertCurrency(conversion, cache.Balance().AmountOf(source), cache.Balance().AmountOf(destination),
                              reason);
    logger.LogDebug("Currencies converted successfully on server.");
    if (IsCurrent(before)) {
        Adopt(*reply);
    } else if (before.player == handler.PlayerId()) {
        cache.SpendCurrency(source, conversion.Source.Amount);
        cache.EarnCurrency(destination, destinationAmount);
    }
    co_return BalanceReply{*reply, {}};
}

}  // namespace Harrowen::Platform
