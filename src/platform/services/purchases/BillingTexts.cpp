/*
 * Splits the billing's texts into products, purchases and errors. Each parser that reads fields by
 * index first checks how many there are, and integers are converted strictly, so that trailing
 * characters make them unreadable. A bad product record costs just that record, while a bad
 * purchase gives nullopt and an unknown error name falls back to PaymentFailed. Nothing is kept
 * between calls, so their order doesn't matter.
 */
#include "platform/services/purchases/BillingTexts.h"

#include <charconv>

#include "engine/base/Format.h"
#include "engine/base/Text.h"

namespace Harrowen::Platform::BillingTexts {
namespace {

void ReportUnreadable(const PlatformLogger& logger, std::string_view what, std::string_view text) {
    logger.LogWarning(Engine::Format("The billing's {0} can't be read: {1}", what, text));
}

// The whole text must be a number: "12" gives 12, but "", "12x", " 12" and values beyond int64_t
// give nullopt.
std::optional<int64_t> ReadNumber(std::string_view text) {
    int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

/// Reads a price such as "1,299.00". Returns 0 if it isn't a number.
float ReadPrice(std::string text) {
    // from_chars stops at a comma and rejects a leading plus, so they must go first: "+1,299.00"
    // becomes "1299.00" and gives 1299.
    std::erase_if(text, [](char c) { return c == ',' || c == ' ' || c == '+'; });
    float value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() ? value : 0;
}

}  // namespace

std::vector<Product> ParseProductList(const PlatformLogger& logger, std::string_view text,
                                      const ProductTypes& productTypes) {
    std::vector<Product> products;
    for (auto& record : Engine::Split(text, "|")) {
        const auto fields = Engine::Split(record, ";");
        // The count is checked first, so fields[1] to fields[4] exist below. Too few fields and an
        // unknown SKU both end in the same warning.
        const ProductType* type = fields.size() < 5 ? nullptr : productTypes.Find(fields[1]);
        if (!type) {
            ReportUnreadable(logger, "product", record);
            continue;
        }
        // The name comes before the SKU in the text. A value that can't be read leaves priceValue
        // at 0, but the product is kept with its formatted price.
        products.push_back({.sku = fields[1],
                            .name = fields[0],
                            .price = fields[2],
                            .priceValue = ReadPrice(fields[4]),
                            .currencyCode = fields[3],
                            .productType = *type});
    }
    return products;
}

std::vector<std::string> ParseNotLoadedSkus(std::string_view text) {
    return text.empty() ? std::vector<std::string>() : Engine::Split(text, "|");
}

std::optional<Purchase> ParsePurchase(const PlatformLogger& logger, std::string_view text, StoreType store) {
    const bool flexion = store == StoreType::Flexion;
    const auto fields = Engine::Split(text, ";");
    // The third field must be a number in both formats, although the value is used just for the
    // expiration of non-Flexion purchases.
    const auto expiration = fields.size() < (flexion ? 5u : 3u) ? std::nullopt : ReadNumber(fields[2]);
    if (!expiration) {
        ReportUnreadable(logger, "purchase", text);
        return std::nullopt;
    }
    Purchase purchase{.sku = fields[0], .orderId = fields[1]};
    if (flexion) {
        purchase.purchaseJson = fields[3];
        purchase.signature = fields[4];
    } else if (*expiration > 0) {
        purchase.expirationDate = Engine::DateTime::FromUnixMilliseconds(*expiration);
    }
    return purchase;
}

PurchaseError ParseError(std::string_view text) {
    using enum PurchaseErrorType;
    // The billing sends either the name or its index in this list
    static constexpr std::pair<std::string_view, PurchaseErrorType> results[] = {
        {"SUCCESS", PaymentFailed},
        {"SKU_INVALID", PaymentFailed},
        {"FAILED", PaymentFailed},
        {"RECEIPT_FAILED_TO_VALIDATE", ReceiptValidationFailed},
        {"PRODUCT_ALREADY_OWNED", PaymentFailed},
        {"RECEIPT_INVALID", InvalidReceipt},
        {"USER_CANCELED", UserCanceled},
        {"PURCHASE_PENDING", PurchasePending},
        {"PRODUCT_NOT_LOADED", ProductNotLoaded}};
    // Without a ";", the whole text serves as both result and reason. "USER_CANCELED;Closed" gives
    // "USER_CANCELED" and "Closed".
    const size_t end = text.find(';');
    const std::string_view result = text.substr(0, end);
    PurchaseError error{PaymentFailed, std::string(end == text.npos ? text : text.substr(end + 1))};
    int64_t number = 0;
    for (auto& [name, type] : results) {
        // A name never parses as a number, so it can't match an index by accident. "6" matches the
        // seventh entry and gives UserCanceled.
        if (Engine::EqualIgnoringCase(name, result) || ReadNumber(result) == number++) error.error = type;
    }
    return error;
}

}  // namespace Harrowen::Platform::BillingTexts
