#pragma once

#include "platform/api/ServiceOptions.h"
#include "platform/more/store/StoreAdapters.h"
#include "platform/more/store/StoreErrors.h"

namespace Harrowen::Platform::Store {

/// Where in the game a purchase began.
struct AnalyticsPlacement {
    std::string Value;

    static const AnalyticsPlacement StoreListing, PiggyBank, PopupPersonalOffer, PopupRollingOffer,
        OptimisticPurchaseCharging, AdapterCurrencyConversion;
};
inline const AnalyticsPlacement AnalyticsPlacement::StoreListing{"StoreListing"};
inline const AnalyticsPlacement AnalyticsPlacement::PiggyBank{"PiggyBank"};
inline const AnalyticsPlacement AnalyticsPlacement::PopupPersonalOffer{"PopupPersonalOffer"};
inline const AnalyticsPlacement AnalyticsPlacement::PopupRollingOffer{"PopupRollingOffer"};
inline const AnalyticsPlacement AnalyticsPlacement::OptimisticPurchaseCharging{"OptimisticPurchaseCharging"};
inline const AnalyticsPlacement AnalyticsPlacement::AdapterCurrencyConversion{"AdapterCurrencyConversion"};

struct PurchaseParams {
    std::string ProductId;
    std::optional<Store::AnalyticsPlacement> AnalyticsPlacement;
    /// The store service gets it with the purchase.
    Engine::OrderedMap<std::string, std::string> CustomMetadata;

    /// As analytics get it.
    std::string Placement() const { return AnalyticsPlacement ? AnalyticsPlacement->Value : std::string(); }
};

template <class Value>
using StoreReply = Reply<Value, Utilities::Error>;

/// Sells what the maker's store service lists, for the game's currencies and for real money. Until it is initialized
/// everything fails with NotInitialized.
class IStore {
public:
    virtual ~IStore() = default;
    virtual bool IsInitialized() const = 0;

    virtual Engine::Task<StoreReply<StoreContent>> RequestStoreContent() = 0;
    /// As last requested.
    virtual const StoreContent& GetStoreContent() const = 0;
    virtual Engine::Task<StoreReply<std::vector<Order>>> RequestPendingOrders() = 0;
    /// As last requested for this player.
    virtual std::vector<Order> GetPendingOrders() const = 0;
    /// Delivers what was paid for with real money, and tells which orders those were.
    virtual Engine::Task<StoreReply<std::vector<Order>>> ClaimPendingOrders() = 0;

    /// After a failure Errors::WasPaid tells whether it comes later.
    virtual Engine::Task<StoreReply<Content>> Buy(PurchaseParams params) = 0;
    /// An offer from outside the catalogue.
    virtual Engine::Task<StoreReply<Content>> Buy(Product offer, PurchaseParams params) = 0;
};

}  // namespace Harrowen::Platform::Store
