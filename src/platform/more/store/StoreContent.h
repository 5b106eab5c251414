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
    void Describe(Engine::Fields& fields) { fields("itemInfoId", ItemInfoId)("customFields", CustomFields); }
};

/// What a product gives, or what a purchase brought.
struct Content {
    std::optional<ContentIdentification> Identification;
    CurrencyAmounts Currencies;
    std::vector<Item> Items;
    void Describe(Engine::Fields& fields) { fields("currencies", Currencies)("items", Items); }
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
    void Describe(Engine::Fields& fields) { fields("currencies", Currencies)("sku", Sku); }
};

struct ProductSku {
    /// The reference price as text.
    std::string Price;
    /// To show while the billing tells none.
    std::string Fallback;
    float ReferencePrice = 0;
    bool IsNonConsumable = false;
    void Describe(Engine::Fields& fields) {
        fields("fallbackPrice", Fallback)("referencePrice", ReferencePrice)("nonConsumable", IsNonConsumable);
    }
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
    /// What the store service tells of it. The rest follows from the whole catalogue, or from the billing.
    void Describe(Engine::Fields& fields);
};

struct Section {
    std::string Id;
    Store::Metadata Metadata;
    void Describe(Engine::Fields& fields) { fields("id", Id)("metadata", Metadata); }
};

/// What one unit of a currency is worth in real money.
struct RefundConversion {
    std::string CurrencyType;
    float RealMoneyValue = 0;
    void Describe(Engine::Fields& fields) { fields("currency", CurrencyType)("realMoneyValue", RealMoneyValue); }
};

struct StoreContent {
    /// By SKU.
    Engine::OrderedMap<std::string, ProductSku> ProductSkus;
    std::vector<Section> Sections;
    std::vector<Product> Products;
    Store::RefundConversion RefundConversion;

    /// Null for an unknown id.
    const Product* Find(std::string_view productId) const;
    /// As the store service sends it. Throws Engine::JsonError when it lacks what a store needs, such as a price.
    static StoreContent Read(const Engine::Json& wire);
};

struct Order {
    std::string Id, ProductId;
    bool IsClaimed = false;
    void Describe(Engine::Fields& fields) { fields("id", Id)("productId", ProductId)("claimed", IsClaimed); }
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

    /// As the store service sends them: orders of neither kind are left out.
    static PendingOrders Read(const Engine::Json& wire);
};

}  // namespace Harrowen::Platform::Store
