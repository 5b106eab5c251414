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
    /// Change the balance here, then at the wallet service.
    SyncCacheWithService,
    /// Here only: what the service tells next replaces it.
    CacheOnly
};

struct TransactionParams {
    /// Where in the game it happens: the reason that the service and the analytics get.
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

/// As it was at one moment.
struct WalletBalance {
    /// By currency type.
    Engine::OrderedMap<std::string, WalletCurrency> Currencies;

    /// 0 for a currency that it lacks.
    int64_t AmountOf(const std::string& type) const {
        const WalletCurrency* currency = Currencies.Find(type);
        return currency ? currency->Amount : 0;
    }
    void Describe(Engine::Fields& fields) { fields("currencies", Currencies); }
};

}  // namespace Harrowen::Platform
