#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/EnumNames.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "platform/api/Reply.h"

namespace Harrowen::Platform {

/// In this order for the analytics, which get the numbers.
enum class PurchaseErrorType {
    AlreadyInitialized,
    NotInitialized,
    FailedToInitialize,
    ProductsRetrievalFailed,
    UserCanceled,
    ProductNotLoaded,
    PaymentFailed,
    CheckoutUrlRequestFailed,
    PurchasePending,
    ProductAlreadyOwned,
    PurchaseRestoreFailed,
    ReceiptValidationFailed,
    InvalidReceipt,
    /// The store may still report the payment, or there was none.
    NoAnswer
};

struct PurchaseError {
    PurchaseErrorType error = PurchaseErrorType::PaymentFailed;
    std::string reason;

    std::string ToString() const { return std::string(Engine::EnumName(error)) + ": " + reason; }
    bool operator==(const PurchaseError&) const = default;
};

template <class Value>
using PurchasesReply = Reply<Value, PurchaseError>;

/// Who sells. Flexion stands behind the device's billing too.
enum class StoreType { Native, Stripe, Aghanim, Flexion };

enum class ProductType { ConsumableInAppPurchase, NonConsumableInAppPurchase, Subscription };

struct ProductConfiguration {
    std::string sku;
    Platform::ProductType productType = ProductType::ConsumableInAppPurchase;
};

/// A product as the store sells it.
struct Product {
    std::string sku, name;
    /// For the player, with the currency.
    std::string price;
    float priceValue = 0;
    std::string currencyCode;
    Platform::ProductType productType = ProductType::ConsumableInAppPurchase;

    void Describe(Engine::Fields& fields) {
        fields("Sku", sku)("Name", name)("Price", price)("PriceValue", priceValue)("CurrencyCode", currencyCode);
        fields("ProductType", productType);
    }
};

struct LoadedProducts {
    std::vector<Product> products;
    /// SKUs that the store doesn't sell.
    std::vector<std::string> unavailableProducts;
};

/// What whoever checks a purchase gets with it.
using PurchaseMetadata = Engine::OrderedMap<std::string, std::string>;

struct PurchaseParams {
    std::string sku;
    /// Where in the game it began.
    std::string purchaseLocation;
    PurchaseMetadata customMetadata;
    /// Empty for the SKU.
    std::string productId;
    std::string offerId;
    /// One of the web checkouts instead of the device's store.
    StoreType store = StoreType::Native;
    /// Shown by a web checkout.
    std::string customDescription;

    const std::string& ProductId() const { return productId.empty() ? sku : productId; }
};

/// What an offer of the live-ops service brings.
struct Offer {
    struct Currency {
        std::string rewardCategory;
        int64_t quantity = 0;
    };
    struct Item {
        std::string contentId, rewardCategory;
        int64_t quantity = 0;
    };
    std::string id, rawMetadata;
    std::string productId, productRawMetadata;
    std::vector<Currency> currencies;
    std::vector<Item> items;
};

struct Purchase {
    std::string sku;
    /// The store's.
    std::string orderId;
    std::optional<Engine::DateTime> expirationDate;
    Platform::StoreType storeType = StoreType::Native;
    /// Added by the live-ops service.
    std::optional<Platform::Offer> offer;
    // Flexion's proof
    std::string purchaseJson, signature;
};

struct PurchasesOptions {
    std::vector<ProductConfiguration> productConfigs;
    /// Goes with every purchase. Whoever keeps the map can change it later.
    std::shared_ptr<PurchaseMetadata> customMetadata = std::make_shared<PurchaseMetadata>();
    std::vector<StoreType> supportedStores = {StoreType::Native};
    /// Once the store has told its products, or why it sells nothing.
    std::function<void(const std::optional<PurchaseError>& error)> PurchasesInitialized;

    bool Supports(StoreType store) const {
        return std::find(supportedStores.begin(), supportedStores.end(), store) != supportedStores.end();
    }
};

}  // namespace Harrowen::Platform
