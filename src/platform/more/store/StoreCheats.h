/*
 * Forwards four subscription actions to the store service through a StoreHandler and writes a
 * debug line before each. Subscribe starts from a SKU, while the other three need the transaction
 * id of an existing subscription. The log tells that an action was requested, not that it worked;
 * the result is in the returned Confirmation, so callers should await it.
 */
#pragma once

#include "platform/core/logging/PlatformLogger.h"
#include "platform/more/store/StoreHandler.h"

namespace Harrowen::Platform::Store {

/// Simulates subscriptions without payment, for games in development. The service of a released game refuses them.
class StoreCheats {
public:
    StoreCheats(StoreHandler handler, const PlatformLogger& logger) : handler(std::move(handler)), logger(logger) {}

    StoreHandler::Confirmation Subscribe(const std::string& sku) const {
        logger.LogDebug("Subscribing " + sku + " on server.");
        return handler.Subscribe(sku);
    }
    StoreHandler::Confirmation RenewSubscription(const std::string& transactionId) const {
        logger.LogDebug("Renewing subscription " + transactionId + " on server.");
        return handler.RenewSubscription(transactionId);
    }
    StoreHandler::Confirmation EndSubscription(const std::string& transactionId) const {
        logger.LogDebug("Ending subscription " + transactionId + " on server.");
        return handler.EndSubscription(transactionId);
    }
    StoreHandler::Confirmation RestoreSubscription(const std::string& transactionId) const {
        logger.LogDebug("Restoring subscription " + transactionId + " on server.");
        return handler.RestoreSubscription(transactionId);
    }

private:
    // Held by value, so this object doesn't depend on the lifetime of the caller's handler. Being
    // const, it also rules out assignment of StoreCheats.
    const StoreHandler handler;
    const PlatformLogger logger;
};

}  // namespace Harrowen::Platform::Store
