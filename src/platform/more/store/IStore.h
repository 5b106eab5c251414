#pragma once

#include "platform/api/ServiceOptions.h"
#include "platform/more/store/StoreAdapters.h"
#include "platform/more/store/StoreErrors.h"

namespace Harrowen::Platform::Store {

/// Place in the game where a purchase started.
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
    /// Sent to the store service with the purchase.
    Engine::OrderedMap<std::string, std::string> CustomMetadata;

    /// Name of the place for analytics. Empty if it is unknown.
    std::string Placement() const { return AnalyticsPlacement ? AnalyticsPlacement->Value : std::string(); }
};

template <class Value>
using StoreReply = Reply<Value, Utilities::Error>;

/// Sells the products in the catalogue of the studio's store service, for the game's currencies or real money. Until
/// the store has been initialized, all requests fail with NotInitialized, and GetStoreContent and GetPendingOrders
/// return nothing.
class IStore {
public:
    virtual ~IStore() = default;
    virtual bool IsInitialized() const = 0;

    virtual Engine::Task<StoreReply<StoreContent>> RequestStoreContent() = 0;
    /// Returns the result of the last successful RequestStoreContent. Call it again once the store has been
    /// initialized: a reference from before stays empty.
    virtual const StoreContent& GetStoreContent() const = 0;
    virtual Engine::Task<StoreReply<std::vector<Order>>> RequestPendingOrders() = 0;
    /// Returns the result of the last successful RequestPendingOrders. Empty if that was for another player.
    virtual std::vector<Order> GetPendingOrders() const = 0;
    /// Delivers the orders that were paid for with real money, and returns them.
    virtual Engine::Task<StoreReply<std::vector<Order>>> ClaimPendingOrders() = 0;

    /// If a purchase fails, check Errors::WasPaid: the player may have paid already and get the product later.
    ///
    /// Don't offer a product while it is sold out (IsSupplyLimited, Supply below 1) or not available (IsTimeLimited,
    /// AvailabilityStart, AvailabilityEnd). If it costs game currency, the player would get it for nothing.
    virtual Engine::Task<StoreReply<Content>> Buy(PurchaseParams params) = 0;
    /// Buys an offer that isn't in the catalogue.
    virtual Engine::Task<StoreReply<Content>> Buy(Product offer, PurchaseParams params) = 0;
};

}  // namespace Harrowen::Platform::Store
