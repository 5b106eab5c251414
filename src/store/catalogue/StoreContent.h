#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Time.h"

namespace google::protobuf {
template <class Message>
class RepeatedPtrField;
}
namespace protos::v1 {
class Content;
class Order;
class StoreContent;
}  // namespace protos::v1

namespace Harrowen::Store {

/// An amount of one of the game's currencies: "hard", "soft" or the id of another one.
struct Currency {
    std::string type;
    int64_t amount = 0;
    bool operator==(const Currency&) const = default;
};

/// An exchange of an amount of one currency for an amount of another.
struct ConversionPair {
    Currency source, target;
    bool operator==(const ConversionPair&) const = default;
};

/// The store's catalogue, as the metagame server sends it. These objects aren't changed after they are created.
namespace Models {

struct Price {
    std::vector<Currency> currencies;
    /// The billing service's id of the product. Empty if it isn't a real-money product.
    std::string sku;
};

struct Item {
    std::string id;
    /// JSON text that only the game reads.
    std::string metadata;
};

struct Content {
    std::vector<Currency> currencies;
    std::vector<Item> items;
};

/// Product types that the server defines. The game adds others, such as "subscription".
namespace ProductType {
constexpr const char* Static = "static";
constexpr const char* Dynamic = "dynamic";
}  // namespace ProductType

struct Product {
    std::string id, type;
    Models::Price price;
    /// The server's text for the price of a real-money product. The game shows only what the billing service reports.
    std::optional<std::string> fallbackPrice;
    Models::Content content;
    /// JSON text that only the game reads.
    std::string metadata;
    bool isSubscription = false;
    bool isSupplyLimited = false;
    int initialSupply = 0, supply = 0;
    /// If true, the product is only available from availabilityStart to availabilityEnd. A date that the server didn't
    /// send is DateTime::MinValue.
    bool isTimeLimited = false;
    Engine::DateTime availabilityStart, availabilityEnd;
    float discountRatio = 0;

    /// Returns true for a real-money product.
    bool IsIap() const { return !price.sku.empty(); }
};

struct StoreSection {
    /// JSON text that only the game reads.
    std::string metadata;
};

struct StoreContent {
    // Sections and products, in the order in which the server sent them.
    std::vector<std::shared_ptr<const StoreSection>> sections;
    std::vector<std::shared_ptr<const Product>> products;
    // SKUs that the billing service sells. Each is listed once.
    std::vector<std::string> consumableSkus, subscriptionSkus;

    // These functions return null if there is no such product.

    std::shared_ptr<const Product> GetProduct(std::string_view productId) const;
    std::shared_ptr<const Product> GetProductWithSku(std::string_view sku) const;
};

/// A real-money purchase that is paid, but not claimed yet.
struct IapOrder {
    std::string productId;
    Models::Content content;
    /// Ids of the payment and the product in the billing service.
    std::string transactionId, sku;
};

/// A product that the server has chosen for this player.
struct DynamicOffer {
    std::string productId, modelId, recommendationId;
};

StoreContent ToModel(const protos::v1::StoreContent& message);
Content ToModel(const protos::v1::Content& message);
/// Returns the unclaimed orders of real-money purchases. Other orders don't need to be claimed.
std::vector<IapOrder> ToModel(const google::protobuf::RepeatedPtrField<protos::v1::Order>& orders);

}  // namespace Models
}  // namespace Harrowen::Store
