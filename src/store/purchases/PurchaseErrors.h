/*
 * Builds the errors with which the store's own code turns down a purchase, each made of a code
 * kept as text, an English message and an empty third field. The codes follow HTTP, with 402 when
 * the balance is too low to spend and 404 for an unknown product. Four of the errors share 400, so
 * a caller can tell those apart only by their message. The functions are inline because several
 * source files include this header.
 */
#pragma once

#include "platform/services/metagameconnection/IMetagameRequestHandler.h"

namespace Harrowen::Store {

using MetagameBase::IMetagameRequestHandler;
using MetagameBase::MetagameError;
using MetagameBase::MetagameReply;

/// Errors for purchases that the client refuses itself, without a request to the server.
namespace ErrorBuilder {

inline MetagameError ConcurrentIapPurchaseNotAllowed() {
    return {"400",
            "An IAP is already processing in background. You must wait for that to finish before starting a new IAP.",
            {}};
}
inline MetagameError UnsufficientCurrencies() {
    return {"402", "Not enough currencies to make this purchase.", {}};
}
inline MetagameError FailedToConvertCurrencies() {
    return {"400", "The player doesn't have enough hard currency to complete the purchase.", {}};
}
inline MetagameError PlayerDeclinedCurrencyConversion() {
    return {"400", "The player doesn't have the required soft currency and declined to convert from hard", {}};
}
inline MetagameError PlayerDeclinedIAPPurchase() {
    return {"400",
            "The player doesn't have the required soft or hard currency to complete the purchase and also declined the "
            "IAP request.",
            {}};
}
inline MetagameError ProductNotFound(const std::string& productId) {
    return {"404", "Product id not found " + productId + ".", {}};
}

}  // namespace ErrorBuilder
}  // namespace Harrowen::Store
