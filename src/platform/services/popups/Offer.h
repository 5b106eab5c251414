#pragma once

#include "platform/services/popups/Popup.h"

namespace Harrowen::Platform::Popups {

struct Item {
    std::string ItemInfoId, Type;
    int Quantity = 0;
    Texts CustomFields;

    void Describe(Engine::Fields& fields) {
        fields("itemInfoId", ItemInfoId)("type", Type)("quantity", Quantity)("customFields", CustomFields);
    }
};

/// What the buyer receives.
struct Content {
    Engine::OrderedMap<std::string, int64_t> Currencies;
    std::vector<Item> Items;

    void Describe(Engine::Fields& fields) { fields("currencies", Currencies)("items", Items); }
};

struct Product {
    std::string Id;
    std::vector<std::string> Sections;
    std::string Type, RawMetadata;
    int Supply = 0;
    /// Unlimited if 0 or less.
    int InitialSupply = 0;
    Popups::Price Price, OriginalPrice;
    Popups::Content Content;
    std::string Source;
    Texts Metadata;

    void Describe(Engine::Fields& fields) {
        fields("id", Id)("sections", Sections)("type", Type)("rawMetadata", RawMetadata)("supply", Supply);
        fields("initialSupply", InitialSupply)("price", Price)("originalPrice", OriginalPrice)("content", Content);
        fields("source", Source)("metadata", Metadata);
    }
};

/// Pictures that belong to an offer.
struct AssetBundle {
    std::string Type, Address;
    Texts AssetMap;

    void Describe(Engine::Fields& fields) { fields("type", Type)("address", Address)("assetMap", AssetMap); }
};

/// Describes one way of presenting an offer to the player.
struct Delivery {
    std::string Type;
    std::vector<std::string> Sections, ProductIds;
    Popups::AssetBundle AssetBundle;
    Texts Attributes;

    void Describe(Engine::Fields& fields) {
        fields("type", Type)("sections", Sections)("productIds", ProductIds)("assetBundle", AssetBundle);
        fields("attributes", Attributes);
    }
};

/// An offer as the live-ops service sends it. Don't confuse it with Platform::Offer, which describes an offer that the
/// player has bought.
struct Offer {
    std::string Id;
    std::vector<Product> Products;
    std::vector<Delivery> Deliveries;
    bool Enabled = false;
    Engine::DateTime StartDate, EndDate;
    std::string RawMetadata, Source;

    void Describe(Engine::Fields& fields) {
        fields("id", Id)("products", Products)("deliveries", Deliveries)("enabled", Enabled)("startDate", StartDate);
        fields("endDate", EndDate)("rawMetadata", RawMetadata)("source", Source);
    }
    friend bool operator==(const Offer& a, const Offer& b) { return a.Id == b.Id; }
};

}  // namespace Harrowen::Platform::Popups
