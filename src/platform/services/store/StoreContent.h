#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Time.h"
#include "platform/api/Currency.h"

/// The store of the maker's platform, for games that keep their catalogue there.
namespace Harrowen::Platform::Store {

using Metadata = Engine::OrderedMap<std::string, Engine::Json>;

/// Which order and which of the billing's transactions a delivery belongs to.
struct ContentIdentification {
    std::string OrderIdentifier, TransactionIdentifier;
};

struct Item {
    std::string ItemInfoId;
    Metadata CustomFields;
};

/// What a product gives, or what a purchase brought.
struct Content {
    std::optional<ContentIdentification> Identification;
    CurrencyAmounts Currencies;
    std::vector<Item> Items;
};

/// As the billing sells it here, in the player's currency.
struct LocalizedPrice {
    std::string Sku, FormattedPrice;
    float PriceValue = 0;
    std::string CurrencyCode;
};

/// Amounts of the game's currencies, or what the billing knows the product by.
struct Price {
    CurrencyAmounts Currencies;
    std::string Sku;
};

struct ProductSku {
    /// The reference price as text.
    std::string Price;
    /// To show while the billing tells none.
    std::string Fallback;
    double ReferencePrice = 0;
    bool IsNonConsumable = false;
};

struct Product {
    std::string Id;
    /// Only of offers from outside the catalogue.
    std::string OfferId, Source;
    std::vector<std::string> SectionIds;
    std::string Type;
    Store::Price Price;
    /// None until the billing has told it.
    std::optional<Store::LocalizedPrice> LocalizedPrice;
    std::string FallbackPrice;
    Store::Content Content;
    Store::Metadata Metadata;
    bool IsSubscription = false;
    bool IsSupplyLimited = false;
    int InitialSupply = 0, Supply = 0;
    bool IsTimeLimited = false;
    Engine::DateTime AvailabilityStart, AvailabilityEnd;

    /// Whether it is sold for real money.
    bool IsIap() const { return !Price.Sku.empty(); }
};

struct Section {
    std::string Id;
    Store::Metadata Metadata;
};

/// What one unit of a currency is worth in real money.
struct RefundConversion {
    std::string CurrencyType;
    double RealMoneyValue = 0;
};

struct StoreContent {
    /// By SKU.
    Engine::OrderedMap<std::string, ProductSku> ProductSkus;
    std::vector<Section> Sections;
    std::vector<Product> Products;
    Store::RefundConversion RefundConversion;
};

struct Order {
    std::string Id, ProductId;
    bool IsClaimed = false;
};

/// Paid with real money.
struct IapOrder : Order {
    /// The billing's.
    std::string TransactionId, Sku;
    std::optional<Store::Content> Content;
};

/// Made by the game's own server.
struct MetagameOrder : Order {};

/// Paid, but not yet delivered.
struct PendingOrders {
    std::vector<IapOrder> IapOrders;
    std::vector<MetagameOrder> MetagameOrders;
};

}  // namespace Harrowen::Platform::Store
