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

/// An amount of the game's own money: "hard", "soft" or the id of another currency.
struct Currency {
    std::string type;
    int64_t amount = 0;
    bool operator==(const Currency&) const = default;
};

/// One currency given for another.
struct ConversionPair {
    Currency source, target;
    bool operator==(const ConversionPair&) const = default;
};

/// The store as the metagame server has it. Once made, these are only read.
namespace Models {

struct Price {
    std::vector<Currency> currencies;
    /// By which the billing knows the product; empty for what isn't sold for real money.
    std::string sku;
};

struct Item {
    std::string id;
    /// JSON text for the game.
    std::string metadata;
};

struct Content {
    std::vector<Currency> currencies;
    std::vector<Item> items;
};

/// The server's words for kinds of products. The game knows others, such as "subscription".
namespace ProductType {
constexpr const char* Static = "static";
constexpr const char* Dynamic = "dynamic";
}  // namespace ProductType

struct Product {
    std::string id, type;
    Models::Price price;
    /// To show while the billing tells none.
    std::optional<std::string> fallbackPrice;
    Models::Content content;
    /// JSON text for the game.
    std::string metadata;
    bool isSubscription = false;
    bool isSupplyLimited = false;
    int initialSupply = 0, supply = 0;
    /// From its start to its end, each the smallest date when the server didn't tell it.
    bool isTimeLimited = false;
    Engine::DateTime availabilityStart, availabilityEnd;
    float discountRatio = 0;

    /// Whether it is sold for real money.
    bool IsIap() const { return !price.sku.empty(); }
};

struct StoreSection {
    /// JSON text for the game.
    std::string metadata;
};

struct StoreContent {
    // In the server's order
    std::vector<std::shared_ptr<const StoreSection>> sections;
    std::vector<std::shared_ptr<const Product>> products;
    // What the billing sells, each once
    std::vector<std::string> consumableSkus, subscriptionSkus;

    /// Null for an unknown id.
    std::shared_ptr<const Product> GetProduct(std::string_view productId) const;
};

/// What was paid with real money and waits to be claimed.
struct IapOrder {
    std::string productId;
    Models::Content content;
    /// The billing's.
    std::string transactionId, sku;
};

/// A product that the server picked for this player.
struct DynamicOffer {
    std::string productId, modelId, recommendationId;
};

StoreContent ToModel(const protos::v1::StoreContent& message);
Content ToModel(const protos::v1::Content& message);
/// Orders that were paid with the game's own money need no claim and are left out.
std::vector<IapOrder> ToModel(const google::protobuf::RepeatedPtrField<protos::v1::Order>& orders);

}  // namespace Models
}  // namespace Harrowen::Store
