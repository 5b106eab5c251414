#pragma once

#include <memory>
#include <string>
#include <vector>

#include "data/KnownNames.h"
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

/// An item that the player got from a purchase in the store.
struct StoreDeliveredItem {
    /// Type of the item as the server writes it. See ParseType.
    std::string deliverType;
    std::string itemId;
    Stratolance::Reward reward;
    StoreDeliveryType type = StoreDeliveryType::Unknown;

    static StoreDeliveredItem BuildStoreDeliveredItem(const protos::DeliverResult& result);
    /// Finds the type whose name is contained in the server's text.
    static StoreDeliveryType ParseType(std::string_view deliveryType);
    /// Returns the names that ParseType looks for.
    static KnownNames TypeNames();
    bool IsOfType(StoreDeliveryType kind) const { return type == kind; }
};

/// Additional data of a section of the store.
struct StoreSectionMetadata {
    std::string sectionId;
    bool enabled = false;

    StoreSectionMetadata() = default;
    /// Parses JSON text, which may be empty. Throws Engine::JsonError if it is invalid.
    explicit StoreSectionMetadata(std::string_view metadata);
    void Describe(Engine::Fields& fields);
    /// Ids of the sections that the shop can show.
    static KnownNames Ids();
};

/// The store's catalogue.
struct StoreItems {
    template <class T>
    using ById = Engine::OrderedMap<std::string, T>;
    using StoreProduct = std::shared_ptr<const Harrowen::Store::Models::Product>;

    /// Real-money products by id: ordinary ones, and offers.
    ById<StoreProduct> iaps, offers;
    ById<Product> directPurchases;
    /// Sections of the store, in the server's order.
    std::vector<std::shared_ptr<const Harrowen::Store::Models::StoreSection>> storeSections;
    Stratolance::Limits limits;
};

}  // namespace Stratolance
