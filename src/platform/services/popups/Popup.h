#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Json.h"

namespace Harrowen::Platform::Popups {

using Texts = Engine::OrderedMap<std::string, std::string>;

/// A picture on a popup's page.
struct PopupImage {
    /// File name of the picture. May begin with "resources/".
    std::string key;
    std::string url;
    /// Name of the picture's placeholder in the page, without the double braces.
    std::string templateKey;

    void Describe(Engine::Fields& fields) { fields("key", key)("url", url)("templateKey", templateKey); }
};

struct Price {
    /// Product id in the device's store.
    std::string SKU;
    /// Price in the game's own currencies.
    Engine::OrderedMap<std::string, int64_t> Currencies;

    void Describe(Engine::Fields& fields) { fields("sku", SKU)("currencies", Currencies); }
};

struct PopupReward {
    std::string Id;
    int Quantity = 0;
    std::string Category, ContentType;

    void Describe(Engine::Fields& fields) {
        fields("id", Id)("quantity", Quantity)("category", Category)("contentType", ContentType);
    }
};

/// A product that a popup sells.
struct PopupProduct {
    std::string Id, Type;
    int Supply = 0;
    /// Unlimited if 0 or less.
    int InitialSupply = 0;
    Popups::Price Price;
    std::vector<PopupReward> Rewards;
    std::string Source;
    Texts Metadata;

    void Describe(Engine::Fields& fields) {
        fields("id", Id)("type", Type)("supply", Supply)("initialSupply", InitialSupply)("price", Price);
        fields("rewards", Rewards)("source", Source)("metadata", Metadata);
    }
};

/// A popup as the service sends it.
struct Popup {
    static constexpr const char* PopupCategoryAnnouncements = "CATEGORY_ANNOUNCEMENTS";
    static constexpr const char* PopupCategoryPersonalOffers = "CATEGORY_PERSONAL_OFFER";
    static constexpr const char* PopupCategoryDecoyOffers = "CATEGORY_DECOY_OFFER";
    static constexpr const char* PopupCategoryRollingOffers = "CATEGORY_ROLLING_OFFER";

    std::string Identifier, OfferIdentifier;
    /// Hash of the page. Shows whether the page has changed.
    std::string HashHtml;
    std::string Html;
    std::vector<PopupImage> Images;
    /// One of the categories above. May be empty for an announcement.
    std::string Category;
    std::string Metadata;
    std::vector<PopupProduct> Products;
    std::string PlayerState;
    /// Empty if there is no limit.
    std::string StartDate, EndDate;
    /// Time during which the player can't close the popup.
    int CloseBlockTimeInSeconds = 0;

    void Describe(Engine::Fields& fields) {
        fields("id", Identifier)("offerId", OfferIdentifier)("hashHtml", HashHtml)("html", Html)("images", Images);
        fields("category", Category)("metadata", Metadata)("offers", Products)("playerState", PlayerState);
        fields("startDate", StartDate)("endDate", EndDate)("closeBlockTimeInSeconds", CloseBlockTimeInSeconds);
    }
    /// Compares only the ids, because the page of a popup may change.
    friend bool operator==(const Popup& a, const Popup& b) { return a.Identifier == b.Identifier; }
};

/// An error of a popup or an offer, as it is reported to the game. The codes resemble HTTP statuses.
struct PopupOffersError {
    int ErrorCode = 0;
    std::string ErrorMessage;

    std::string ToString() const { return std::to_string(ErrorCode) + ": " + ErrorMessage; }
};

}  // namespace Harrowen::Platform::Popups
