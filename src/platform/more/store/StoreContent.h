#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Time.h"
#include "platform/api/Currency.h"

/// Data types of the platform's store, for games whose catalogue is on the store service.
namespace Harrowen::Platform::Store {

using Metadata = Engine::OrderedMap<std::string, Engine::Json>;

/// Ids of the order and of the payment to which a delivery belongs.
struct ContentIdentification {
    std::string OrderIdentifier, TransactionIdentifier;
};

struct Item {
    std::string ItemInfoId;
    Metadata CustomFields;
    void Describe(Engine::Fields& fields) { fields("itemInfoId", ItemInfoId)("customFields", CustomFields); }
};

/// The items and currencies that a product contains or that a purchase delivered.
struct Content {
    std::optional<ContentIdentification> Identification;
    CurrencyAmounts Currencies;
    std::vector<Item> Items;
    void Describe(Engine::Fields& fields) { fields("currencies", Currencies)("items", Items); }
};

/// The price in the player's currency, from the billing service.
struct LocalizedPrice {
    std::string Sku, FormattedPrice;
    float PriceValue = 0;
    std::string CurrencyCode;
};

/// Amounts of the game's currencies, or the product's SKU if it is sold for real money.
struct Price {
    CurrencyAmounts Currencies;
    std::string Sku;
    void Describe(Engine::Fields& fields) { fields("currencies", Currencies)("sku", Sku); }
};

struct ProductSku {
    /// ReferencePrice as text, in the number format of the player's language. If the game doesn't load texts with
    /// LocalizationManager, that is the device's language.
    std::string Price;
    /// Price to show until the billing service has sent the localized price.
    std::string Fallback;
    double ReferencePrice = 0;
    bool IsNonConsumable = false;
    void Describe(Engine::Fields& fields) {
        fields("fallbackPrice", Fallback)("referencePrice", ReferencePrice)("nonConsumable", IsNonConsumable);
    }
};

struct Product {
    std::string Id;
    /// Set only for offers that aren't in the catalogue.
    std::string OfferId, Source;
    std::vector<std::string> SectionIds;
    std::string Type;
    Store::Price Price;
    /// Null until the billing service has sent it.
    std::optional<Store::LocalizedPrice> LocalizedPrice;
    std::string FallbackPrice;
    Store::Content Content;
    Store::Metadata Metadata;
    bool IsSubscription = false;
    bool IsSupplyLimited = false;
    int InitialSupply = 0, Supply = 0;
    bool IsTimeLimited = false;
    Engine::DateTime AvailabilityStart, AvailabilityEnd;

    /// True if the product is sold for real money.
    bool IsIap() const { return !Price.Sku.empty(); }
    /// Describes only the fields that the store service sends. The other fields are filled in later.
    void Describe(Engine::Fields& fields);
};

struct Section {
    std::string Id;
    Store::Metadata Metadata;
    void Describe(Engine::Fields& fields) { fields("id", Id)("metadata", Metadata); }
};

/// Value of one unit of a currency in real money.
struct RefundConversion {
    std::string CurrencyType;
    double RealMoneyValue = 0;
    void Describe(Engine::Fields& fields) { fields("currency", CurrencyType)("realMoneyValue", RealMoneyValue); }
};

struct StoreContent {
    /// SKUs by name.
    Engine::OrderedMap<std::string, ProductSku> ProductSkus;
    std::vector<Section> Sections;
    std::vector<Product> Products;
    Store::RefundConversion RefundConversion;

    /// Null if the id is unknown.
    const Product* Find(std::string_view productId) const;
    /// Reads the store service's JSON. Throws Engine::JsonError if a required part, such as a price, is missing.
    static StoreContent Read(const Engine::Json& wire);
};

struct Order {
    std::string Id, ProductId;
    bool IsClaimed = false;
    void Describe(Engine::Fields& fields) { fields("id", Id)("productId", ProductId)("claimed", IsClaimed); }
};

/// An order that was paid for with real money.
struct IapOrder : Order {
    /// Ids of the billing service.
    std::string TransactionId, Sku;
    std::optional<Store::Content> Content;
};

/// An order that the game's own server created.
struct MetagameOrder : Order {};

/// Orders that were paid for but not delivered yet.
struct PendingOrders {
    std::vector<IapOrder> IapOrders;
    std::vector<MetagameOrder> MetagameOrders;

    /// Reads the store service's JSON. Skips orders of other kinds.
    static PendingOrders Read(const Engine::Json& wire);
};

}  // namespace Harrowen::Platform::Store
