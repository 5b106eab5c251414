#pragma once

#include <string_view>

#include "platform/core/logging/PlatformLogger.h"
#include "platform/services/purchases/PurchaseTypes.h"

/// The texts in which the device's billing speaks: fields between ";", records between "|". One that makes no sense is
/// logged and left out.
namespace Harrowen::Platform::BillingTexts {

using ProductTypes = Engine::OrderedMap<std::string, ProductType>;

/// "name;SKU;price;currency;value|…", of the SKUs in the table.
std::vector<Product> ParseProductList(const PlatformLogger& logger, std::string_view text,
                                      const ProductTypes& productTypes);
std::vector<std::string> ParseNotLoadedSkus(std::string_view text);
/// "SKU;order;expiration", the last in Unix milliseconds, 0 for none; from Flexion
/// "SKU;order;number;document;signature".
std::optional<Purchase> ParsePurchase(const PlatformLogger& logger, std::string_view text,
                                      StoreType store = StoreType::Native);
/// "USER_CANCELED;message", or a number for the name.
PurchaseError ParseError(std::string_view text);

}  // namespace Harrowen::Platform::BillingTexts
