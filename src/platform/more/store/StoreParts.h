#pragma once

#include "platform/core/logging/PlatformLogger.h"
#include "platform/more/store/StoreAnalytics.h"
#include "platform/more/store/StoreCache.h"
#include "platform/more/store/StoreHandler.h"
#include "platform/services/purchases/Purchases.h"

namespace Harrowen::Platform::Store {

/// Objects that the store's providers share. Their owner must destroy the providers first.
struct StoreParts {
    const StoreHandler Handler;
    const StoreAnalytics Analytics;
    const PlatformLogger Logger;
    /// The billing service. The store starts it with the products in the catalogue.
    const std::shared_ptr<Platform::Purchases> Purchases;
    const std::string TenantId;
    const bool IsAndroid = false;
    /// All adapters are set; missing ones have been replaced by those in NullAdapters.h.
    StoreOptions Options;
    StoreCache Cache;
};

template <class Value>
using StoreAnswer = StoreHandler::Answer<Value>;

}  // namespace Harrowen::Platform::Store
