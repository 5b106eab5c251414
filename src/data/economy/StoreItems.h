#pragma once

#include <memory>
#include <string>
#include <vector>

#include "data/economy/PurchasableData.h"

namespace protos {
class DeliverResult;
}

namespace Harrowen::Store::Models {
struct Product;
struct StoreSection;
}  // namespace Harrowen::Store::Models

namespace Stratolance {

enum class StoreDeliveryType {
    Unknown,
    Currency,
    Consumable,
    Lootbox,
    Aircraft,
    PaintJob,
    PiggyBank,
    DivAduzPass,
    PremiumCalendar,
    BattlePass
};

/// One item that a purchase in the store brought.
struct StoreDeliveredItem {
    /// The server's word for the kind.
    std::string deliverType;
    std::string itemId;
    Stratolance::Reward reward;
    StoreDeliveryType type = StoreDeliveryType::Unknown;

    static StoreDeliveredItem BuildStoreDeliveredItem(const protos::DeliverResult& result);
    /// By the word that the text contains.
    static StoreDeliveryType ParseType(std::string_view deliveryType);
    bool IsOfType(StoreDeliveryType kind) const { return type == kind; }
};

/// What the server says about a section of the shop.
struct StoreSectionMetadata {
    std::string sectionId;
    bool enabled = false;

    StoreSectionMetadata() = default;
    /// From JSON text, which may be empty. Throws Engine::JsonError for other text.
    explicit StoreSectionMetadata(std::string_view metadata);
    void Describe(Engine::Fields& fields);
};

/// The shop's catalogue.
struct StoreItems {
    template <class T>
    using ById = Engine::OrderedMap<std::string, T>;
    using StoreProduct = std::shared_ptr<const Harrowen::Store::Models::Product>;

    /// Sold for real money; offers lie apart.
    ById<StoreProduct> iaps, offers;
    ById<Product> directPurchases;
    /// In the server's order.
    std::vector<std::shared_ptr<const Harrowen::Store::Models::StoreSection>> storeSections;
    Stratolance::Limits limits;
};

}  // namespace Stratolance
