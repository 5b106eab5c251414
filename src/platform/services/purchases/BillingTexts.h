#pragma once

#include <string_view>

#include "platform/core/logging/PlatformLogger.h"
#include "platform/services/purchases/PurchaseTypes.h"

/// Reads the texts that the device's billing service sends. Their fields are separated by ";" and their records by "|".
/// Malformed records are logged and left out.
namespace Harrowen::Platform::BillingTexts {

using ProductTypes = Engine::OrderedMap<std::string, ProductType>;

/// Reads "name;SKU;price;currency;value|…". Leaves out SKUs that productTypes doesn't contain.
std::vector<Product> ParseProductList(const PlatformLogger& logger, std::string_view text,
                                      const ProductTypes& productTypes);
std::vector<std::string> ParseNotLoadedSkus(std::string_view text);
/// Reads "SKU;order;expiration". The expiration is in Unix milliseconds, or 0 if there is none. The Flexion store sends
/// "SKU;order;number;document;signature" instead.
std::optional<Purchase> ParsePurchase(const PlatformLogger& logger, std::string_view text,
                                      StoreType store = StoreType::Native);
/// Reads "USER_CANCELED;message". The error can also be given as a number.
PurchaseError ParseError(std::string_view text);

}  // namespace Harrowen::Platform::BillingTexts
