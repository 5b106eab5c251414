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

/// Analytics receive the numbers, so don't change the order.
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
    /// The store hasn't answered. It may still report the payment later.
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

/// The shop that receives the payment. Native and Flexion both use the device's billing service; the others are web
/// checkouts.
enum class StoreType { Native, Stripe, Aghanim, Flexion };

enum class ProductType { ConsumableInAppPurchase, NonConsumableInAppPurchase, Subscription };

struct ProductConfiguration {
    std::string sku;
    Platform::ProductType productType = ProductType::ConsumableInAppPurchase;
};

/// A product as the store sells it.
struct Product {
    std::string sku, name;
    /// Price with its currency, formatted for the player.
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

/// Additional data about a purchase for the service that validates it.
using PurchaseMetadata = Engine::OrderedMap<std::string, std::string>;

struct PurchaseParams {
    std::string sku;
    /// Place in the game where the purchase began.
    std::string purchaseLocation;
    PurchaseMetadata customMetadata;
    /// Empty if it equals the SKU.
    std::string productId;
    std::string offerId;
    /// Set this to Stripe or Aghanim to use a web checkout instead of the device's store.
    StoreType store = StoreType::Native;
    /// Text that a web checkout shows to the player.
    std::string customDescription;

    const std::string& ProductId() const { return productId.empty() ? sku : productId; }
};

/// The live-ops offer through which a product was bought, with what the player receives.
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
    /// Order id that the store has assigned.
    std::string orderId;
    std::optional<Engine::DateTime> expirationDate;
    Platform::StoreType storeType = StoreType::Native;
    /// Set if the product was sold as part of an offer.
    std::optional<Platform::Offer> offer;
    // Receipt of a purchase through Flexion
    std::string purchaseJson, signature;
};

struct PurchasesOptions {
    std::vector<ProductConfiguration> productConfigs;
    /// Sent with every purchase. The game can keep the pointer and change the map later.
    std::shared_ptr<PurchaseMetadata> customMetadata = std::make_shared<PurchaseMetadata>();
    std::vector<StoreType> supportedStores = {StoreType::Native};
    /// Called when the initialization has ended. The error is empty if products can be bought.
    std::function<void(const std::optional<PurchaseError>& error)> PurchasesInitialized;

    bool Supports(StoreType store) const {
        return std::find(supportedStores.begin(), supportedStores.end(), store) != supportedStores.end();
    }
};

}  // namespace Harrowen::Platform
