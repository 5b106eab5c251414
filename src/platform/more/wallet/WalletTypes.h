#pragma once

#include <functional>
#include <stdexcept>

#include "engine/base/Describe.h"
#include "platform/api/Currency.h"
#include "platform/api/Reply.h"
#include "platform/api/ServiceOptions.h"

namespace Harrowen::Platform {

class Wallet;

enum class WalletErrorType {
    UnknownCurrencyType,
    InvalidCurrencyAmount,
    NotInitialized,
    InsufficientFunds,
    UnknownConversionRate,
    NetworkResponseError
};

struct WalletError {
    WalletErrorType Error = WalletErrorType::NetworkResponseError;
    std::string Reason;

    std::string ToString() const { return std::string(Engine::EnumName(Error)) + ": " + Reason; }
};

template <class Value>
using WalletReply = Reply<Value, WalletError>;

enum class WalletUpdatePolicy {
    /// Changes the balance in the cache and on the wallet service.
    SyncCacheWithService,
    /// Changes only the cache. The next balance from the service replaces it.
    CacheOnly
};

struct TransactionParams {
    /// Place in the game where the transaction happens. The service and the analytics store it as the reason.
    std::string TransactionLocation;
    CurrencyAmounts Currencies;
};

struct CurrencyMetadata {
    Engine::OrderedMap<std::string, std::string> PropertyMap;
    void Describe(Engine::Fields& fields) { fields("propertyMap", PropertyMap); }
};

struct WalletCurrency {
    std::string Type;
    int64_t Amount = 0;
    Engine::OrderedMap<std::string, CurrencyMetadata> Metadata;
    void Describe(Engine::Fields& fields) { fields("type", Type)("amount", Amount)("metadata", Metadata); }
};

/// The player's currencies at one moment.
struct WalletBalance {
    /// Currencies by type.
    Engine::OrderedMap<std::string, WalletCurrency> Currencies;

    /// Returns 0 if the balance doesn't contain the currency.
    int64_t AmountOf(const std::string& type) const {
        const WalletCurrency* currency = Currencies.Find(type);
        return currency ? currency->Amount : 0;
    }
    void Describe(Engine::Fields& fields) { fields("currencies", Currencies); }
};

}  // namespace Harrowen::Platform
