#pragma once

#include "platform/core/logging/PlatformLogger.h"
#include "platform/more/store/StoreAnalytics.h"
#include "platform/more/store/StoreCache.h"
#include "platform/more/store/StoreHandler.h"
#include "platform/services/purchases/Purchases.h"

namespace Harrowen::Platform::Store {

/// What the store's providers share. Whoever has them owns it, and ends them first.
struct StoreParts {
    const StoreHandler Handler;
    const StoreAnalytics Analytics;
    const PlatformLogger Logger;
    /// The billing, which the store starts with what the catalogue sells.
    const std::shared_ptr<Platform::Purchases> Purchases;
    const std::string TenantId;
    const bool IsAndroid = false;
    /// With an adapter for everything.
    StoreOptions Options;
    StoreCache Cache;
};

template <class Value>
using StoreAnswer = StoreHandler::Answer<Value>;

}  // namespace Harrowen::Platform::Store
