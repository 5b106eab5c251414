#include "platform/more/wallet/Wallet.h"

namespace Harrowen::Platform {
namespace {

using BalanceReply = WalletReply<WalletBalance>;

WalletError NotInitialized(const std::string& reason) {
    return {WalletErrorType::NotInitialized, reason};
}

}  // namespace

Wallet::Wallet(PlatformNetworking networking, std::weak_ptr<IAnalytics> analytics, const PlatformLogger& logger)
    : logger(logger.Extend("[Wallet]")),
      provider(std::make_shared<WalletProvider>(std::move(networking), std::move(analytics), this->logger)),
      charger(std::make_shared<CurrencyCharger>(provider)),
      converter(std::make_shared<CurrencyConverter>(provider, std::nullopt)),
      giver(std::make_shared<CurrencyGiver>(provider)) {}

Engine::Task<> Wallet::Initialize(WalletOptions options) {
    if (isInitialized || isInitializing) {
        logger.LogError("Ignoring request to initialize Wallet because it was already requested before");
        co_return;
    }
    isInitializing = true;
    const auto reply = co_await provider->Initialize();
    isInitializing = false;
    isInitialized = !reply.error;
    if (isInitialized) {
        logger.LogInfo("Wallet service was successfully initialized");
        // If the player has changed since the answer arrived, the cache is empty.
        if (provider->Cache().Balance().Currencies.empty()) co_await provider->RequestWalletBalance();
    } else {
        logger.LogError("Failed to initialize the Wallet service because the Wallet content could not be fetched: " +
                        reply.error->ToString());
    }
    if (options.Initialized) options.Initialized(isInitialized ? this : nullptr, reply.error);
}

Wallet::Answer<WalletBalance> Wallet::GetWalletBalance(bool useCacheIfAvailable) const {
    if (!isInitialized) {
        co_return BalanceReply{
            {}, NotInitialized("failed getting wallet balance because wallet SDK has not been initialized yet.")};
    }
    if (useCacheIfAvailable) co_return BalanceReply{provider->Cache().Balance(), {}};
    co_return co_await provider->RequestWalletBalance();
}

Wallet::Answer<CurrencyConversionChart> Wallet::GetConversionRates(bool useCacheIfAvailable) const {
    using ChartReply = WalletReply<CurrencyConversionChart>;
    if (!isInitialized) {
        co_return ChartReply{{},
                             NotInitialized("failed getting wallet currency conversion rates because wallet SDK has "
                                            "not been initialized yet.")};
    }
    if (useCacheIfAvailable) co_return ChartReply{provider->Cache().Conversions(), {}};
    co_return co_await provider->RequestCurrencyRates();
}

WalletReply<WalletBalance> Wallet::AddFunds(const TransactionParams& transaction) {
    if (isInitialized) return provider->AddFunds(transaction);
    return {{}, NotInitialized("failed adding funds to wallet because wallet has not been initialized yet.")};
}

Wallet::Answer<WalletBalance> Wallet::CheatFunds(TransactionParams transaction) {
    if (!isInitialized) {
        co_return BalanceReply{
            {}, NotInitialized("failed adding funds to wallet because wallet has not been initialized yet.")};
    }
    co_return co_await provider->AddFundsWithService(std::move(transaction));
}

Wallet::Answer<WalletBalance> Wallet::DeductFunds(TransactionParams transaction, WalletUpdatePolicy policy) {
    if (!isInitialized) {
        co_return BalanceReply{
            {}, NotInitialized("failed deducting funds from wallet because wallet has not been initialized yet.")};
    }
    co_return co_await provider->DeductFunds(std::move(transaction), policy);
}

WalletReply<CurrencyAmounts> Wallet::GetConversionCosts(const std::string& destination, int64_t amount) const {
    if (isInitialized) return provider->GetConversionCosts(destination, amount);
    return {{},
            NotInitialized("failed getting wallet conversion costs because wallet SDK has not been initialized yet.")};
}

Wallet::Answer<WalletBalance> Wallet::ConvertFunds(std::string source, std::string destination,
                                                   int64_t destinationAmount, std::string reason,
                                                   WalletUpdatePolicy policy) {
    if (!isInitialized) {
        co_return BalanceReply{
            {}, NotInitialized("failed converting wallet funds because wallet SDK has not been initialized yet.")};
    }
    if (source == destination) {
        co_return BalanceReply{{},
                               WalletError{WalletErrorType::UnknownConversionRate,
                                           "failed converting wallet funds because the source and destination currency "
                                           "types are equal and must be different."}};
    }
    co_return co_await provider->ConvertFunds(std::move(source), std::move(destination), destinationAmount,
                                              std::move(reason), policy);
}

}  // namespace Harrowen::Platform
