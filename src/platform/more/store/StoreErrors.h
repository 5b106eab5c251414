#pragma once

#include "platform/api/Error.h"

/// Errors of the store. They are compared by code and message, so an error with added metadata still equals these.
namespace Harrowen::Platform::Store::Errors {

using Utilities::Error;

inline const Error NotInitialized{"NotInitialized", "Store is not initialized yet"};
inline const Error AlreadyInitialized{"AlreadyInitialized", "Store is already initialized"};
inline const Error InsufficientCurrencies{"InsufficientCurrencies",
                                          "Player has insufficient currencies to complete the purchase"};
inline const Error CurrencyConversionFailed{"CurrencyConversionFailed", "Currency conversion has failed"};
inline const Error CurrencyConversionDeclined{"CurrencyConversionDeclined", "Currency conversion was declined"};
inline const Error UnrecognizedSource{"UnrecognizedSource", "Purchase source is not supported"};
/// The player has too little currency, and CallIapToAcquireCurrencyHook is missing or returned no product to buy.
inline const Error PurchaseDeclined{"PurchaseDeclined", "Purchase was declined by the player"};
inline const Error ProductNotFound{"ProductNotFound", "Product was not found"};
inline const Error ProductSupplyLimitReached{"ProductSupplyLimitReached",
                                             "Product reached its supply limit and can not be purchased again"};
inline const Error SubscriptionsNotSupported{"SubscriptionsNotSupported", "Subscriptions are not supported yet"};
inline const Error ConcurrentIapPurchaseNotAllowed{"ConcurrentIapPurchaseNotAllowed",
                                                   "Another IAP is being processed, concurrent IAPs are not allowed"};
inline const Error PurchaseFailed{"PurchaseFailed", "Purchase has failed"};

/// Name of a metadata entry. It is set if the phone's store hasn't confirmed the payment yet.
inline constexpr const char* Unconfirmed = "Unconfirmed";

/// True if the player has paid with real money although the purchase failed, or if the phone's store hasn't answered,
/// so that they may have paid. They already have what they paid for or get it from ClaimPendingOrders, so don't ask
/// them to pay again.
inline bool WasPaid(const Error& error) {
    return error.Metadata.contains("TransactionID") || error.Metadata.contains(Unconfirmed);
}

}  // namespace Harrowen::Platform::Store::Errors
