#include "platform/more/store/StoreService.h"

#include "platform/more/store/NullAdapters.h"

namespace Harrowen::Platform::Store {
namespace {

/// Name of the only service whose offers are accepted.
constexpr const char* OffersSource = "DorizazezereZirur";

void FillIn(StoreOptions& options, const PlatformLogger& logger) {
    if (!options.Charger) options.Charger = std::make_shared<NullCharger>(logger);
    if (!options.CurrencyConverter) options.CurrencyConverter = std::make_shared<NullCurrencyConverter>();
    if (!options.ContentGiver) options.ContentGiver = std::make_shared<NullContentGiver>(logger);
    if (!options.ConversionConfirmationHook) {
        options.ConversionConfirmationHook = std::make_shared<NullConversionConfirmationHook>();
    }
    if (!options.CallIapToAcquireCurrencyHook) {
        options.CallIapToAcquireCurrencyHook = std::make_shared<NullCallIapToAcquireCurrencyHook>();
    }
}

template <class Value>
Engine::Task<StoreReply<Value>> Fail(Utilities::Error error) {
    co_return StoreReply<Value>{{}, std::move(error)};
}

/// Turns exceptions into failed replies. The store may be destroyed before the answer arrives, and the game's adapters
/// may throw.
template <class Value>
Engine::Task<StoreReply<Value>> Guard(Engine::Task<StoreReply<Value>> asked) {
    try {
        co_return co_await asked;
    } catch (const Engine::TaskCancelled&) {
        co_return StoreReply<Value>{{}, Errors::NotInitialized};
    } catch (const std::exception& error) {
        co_return StoreReply<Value>{{}, Errors::PurchaseFailed.WithMetadata({{"error", error.what()}})};
    }
}

std::vector<Order> Flatten(const PendingOrders& pending) {
    std::vector<Order> orders(pending.IapOrders.begin(), pending.IapOrders.end());
    orders.insert(orders.end(), pending.MetagameOrders.begin(), pending.MetagameOrders.end());
    return orders;
}

}  // namespace

StoreService::StoreService(StoreParts parts) : store(std::move(parts)) {
    FillIn(store.Options, store.Logger);
}

// Initialization

Engine::Task<> StoreService::Initialize() {
    if (isInitialized || isInitializing) {
        store.Logger.LogError("Ignoring request to initialize Store because it was already requested before");
        co_return;
    }
    isInitializing = true;
    std::optional<Utilities::Error> error;
    try {
        error = co_await Open();
    } catch (const std::exception& failure) {  // the game's analytics or adapters may throw
        error = Errors::NotInitialized.WithMetadata({{"error", failure.what()}});
        store.Logger.LogError("Failed to initialize the Store service: " + error->ToString());
    }
    isInitializing = false;
    if (std::exchange(mustUpdate, false)) InitializeOrUpdate();
    if (store.Options.StoreInitialized) store.Options.StoreInitialized(error ? nullptr : this, error);
}

Engine::Task<std::optional<Utilities::Error>> StoreService::Open() {
    std::string player;
    StoreReply<StoreContent> reply;
    do {
        player = store.Handler.PlayerId();
        reply = co_await catalogue.RequestInitializationData();
    } while (store.Handler.PlayerId() != player);
    if (reply.error) {
        store.Logger.LogError(
            "Failed to initialize the Store service because the Store content could not be fetched: " +
            reply.error->ToString());
        co_return reply.error;
    }

    PurchasesOptions options;
    options.productConfigs = ProductsForBilling(*reply);
    const std::optional<PurchaseError> billingError =
        co_await store.Purchases->Initialize(std::move(options), {"store"});
    isInitialized = true;  // even without the billing service, products for the game's currencies can be bought
    if (billingError) {
        store.Logger.LogError("Purchases initialization failed. Error=" + billingError->ToString());
        store.Logger.LogError("Failed to initialize the Store service because Purchases initialization failed.");
        co_return Utilities::Error{"PurchasesInitFailureOnStore:" + std::string(Engine::EnumName(billingError->error)),
                                   billingError->reason};
    }
    catalogue.UpdateLocalizedPrices();
    store.Logger.LogInfo("Purchases initialization succeeded.");
    store.Logger.LogInfo("Store service was successfully initialized");
    co_return std::nullopt;
}

void StoreService::InitializeOrUpdate() {
    if (isInitialized) {
        RequestStoreContent();
    } else if (isInitializing) {
        mustUpdate = true;
    } else {
        Initialize();
    }
}

bool StoreService::AssertInitialized() const {
    if (isInitialized) return true;
    store.Logger.LogError(isInitializing
                              ? "You're trying to access a Store feature but the Store is initializing"
                              : "You're trying to access a Store feature but the Store is not initialized yet.");
    return false;
}

// Catalogue and orders

Engine::Task<StoreReply<StoreContent>> StoreService::RequestStoreContent() {
    if (!AssertInitialized()) return Fail<StoreContent>(Errors::NotInitialized);
    return Guard(catalogue.RequestStoreContent());
}

const StoreContent& StoreService::GetStoreContent() const {
    static const StoreContent nothing;
    return AssertInitialized() ? store.Cache.StoreContent : nothing;
}

Engine::Task<StoreReply<std::vector<Order>>> StoreService::RequestPendingOrders() {
    if (!AssertInitialized()) return Fail<std::vector<Order>>(Errors::NotInitialized);
    return Guard(AskForPendingOrders());
}

StoreAnswer<std::vector<Order>> StoreService::AskForPendingOrders() {
    const auto pending = co_await catalogue.RequestPendingOrders();
    if (pending.error) co_return StoreReply<std::vector<Order>>{{}, pending.error};
    co_return StoreReply<std::vector<Order>>{Flatten(*pending), {}};
}

std::vector<Order> StoreService::GetPendingOrders() const {
    if (!AssertInitialized() || store.Cache.PendingOrdersPlayer != store.Handler.PlayerId()) return {};
    return Flatten(store.Cache.PendingOrders);
}

Engine::Task<StoreReply<std::vector<Order>>> StoreService::ClaimPendingOrders() {
    if (!AssertInitialized()) return Fail<std::vector<Order>>(Errors::NotInitialized);
    return Guard(ClaimAll());
}

StoreAnswer<std::vector<Order>> StoreService::ClaimAll() {
    const std::string player = store.Handler.PlayerId();
    const auto pending = co_await catalogue.RequestPendingOrders();
    if (pending.error) co_return StoreReply<std::vector<Order>>{{}, pending.error};
    if (store.Handler.PlayerId() != player) {
        co_return StoreReply<std::vector<Order>>{
            {}, Utilities::Error{StoreHandler::ErrorCode, StoreHandler::AnotherPlayer}};
    }
    std::vector<std::pair<Order, StoreAnswer<Content>>> started;
    for (const IapOrder& order : pending->IapOrders) {
        if (!order.IsClaimed) started.emplace_back(order, claims.ClaimProductOrder(order, true));
    }
    StoreReply<std::vector<Order>> claimed{std::vector<Order>(), {}};
    for (const auto& [order, claim] : started) {
        const auto reply = co_await claim;
        if (reply) {
            claimed.value->push_back(order);
        } else if (!claimed.error) {
            claimed.error = reply.error;
        }
    }
    if (claimed.error) claimed.value.reset();
    co_return claimed;
}

// Buying

Engine::Task<StoreReply<Content>> StoreService::Buy(PurchaseParams params) {
    if (!AssertInitialized()) return Fail<Content>(Errors::NotInitialized);
    return Guard(attempts.BuyProduct(std::move(params)));
}

Engine::Task<StoreReply<Content>> StoreService::Buy(Product offer, PurchaseParams params) {
    if (!AssertInitialized()) return Fail<Content>(Errors::NotInitialized);
    if (offer.Source != OffersSource) {
        store.Logger.LogError(
            "The product source is unsupported. The Store only accepts offers from Dorizazezere Zirur "
            "(DorizazezereZirur).");
        return Fail<Content>(Errors::UnrecognizedSource);
    }
    if (params.ProductId != offer.Id) {
        store.Logger.LogWarning(
            "The offer product identifier does not match the product identifier from purchase parameters. The product "
            "identifier from purchase parameters will be ignored.");
    }
    return Guard(attempts.BuyProduct(std::move(offer), std::move(params)));
}

}  // namespace Harrowen::Platform::Store
