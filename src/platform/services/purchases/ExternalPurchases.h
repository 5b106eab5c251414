#pragma once

#include "engine/base/Event.h"
#include "engine/world/Ref.h"
#include "engine/world/Task.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/services/purchases/PurchaseTypes.h"
#include "platform/services/purchases/PurchasesAnalytics.h"
#include "platform/services/purchases/PurchasesData.h"

namespace Harrowen::Platform {

/// Sells through a web checkout, which creates a page for each purchase. The player pays there, and a link then
/// notifies the game of the result, perhaps in a later run. Anybody can fake such a link, so the game's server must
/// check the payment.
class ExternalPurchases : public Engine::Object {
public:
    /// Handles payment links from now on, including the one that started the program.
    void Initialize();

    /// Completes when the page is open in the browser, before anything is paid. Only one purchase at a time.
    Engine::Task<PurchasesReply<Purchase>> Buy(PurchaseParams params, PurchaseMetadata customMetadata);

    /// Raised when a link reports a payment, but only once per transaction and run of the game.
    Engine::Event<const Purchase&> PaymentOk;
    /// Call this if nobody has handled a payment that PaymentOk reported. The event is then raised again if the same
    /// link is received once more, for example after the platform has restarted.
    static void ForgetReport(const Purchase& payment);

protected:
    ExternalPurchases(StoreType store, const PurchasesIdentity& identity, PurchasesAnalytics& analytics,
                      const PlatformLogger& logger, const std::optional<PlatformNetworking>& networking)
        : store(store),
          identity(identity),
          analytics(analytics),
          logger(logger.Extend("[Purchases " + Name() + "]")),
          networking(networking) {}

    /// Data from which a checkout page is created.
    struct CheckoutRequest {
        /// Empty if the service generates it.
        std::string transactionId;
        const PurchaseParams& params;
        const PurchaseMetadata& customMetadata;
    };
    /// Returns the request in the service's format.
    virtual Engine::Json Write(const CheckoutRequest& request) const;

    const StoreType store;
    const PurchasesIdentity& identity;
    PurchasesAnalytics& analytics;
    const PlatformLogger logger;
    /// Connection to the service that creates the pages. Empty if there is none.
    const std::optional<PlatformNetworking>& networking;
    /// If false, the game generates the transaction id.
    bool serviceMakesTransactionId = false;

private:
    using BuySource = Engine::TaskSource<PurchasesReply<Purchase>>;
    Engine::Task<> OpenCheckout(std::string transactionId, PurchaseParams params, PurchaseMetadata customMetadata,
                                BuySource buying);
    Engine::Task<PlatformResponse> RequestPage(std::string body) const;
    std::string Name() const { return std::string(Engine::EnumName(store)); }
    /// Returns the store's name as it is used in URLs.
    std::string PathName() const;
    void OnDeeplink(const std::string& url);
    void FailOpenCheckout(const PurchaseError& error, const std::string& transactionId);

    bool isInitialized = false;
    /// The purchase whose page was requested but isn't open yet. Unset if there is none.
    std::optional<BuySource> current;
    Engine::Subscription links;
};

class StripePurchases final : public ExternalPurchases {
public:
    StripePurchases(const PurchasesIdentity& identity, PurchasesAnalytics& analytics, const PlatformLogger& logger,
                    const std::optional<PlatformNetworking>& networking)
        : ExternalPurchases(StoreType::Stripe, identity, analytics, logger, networking) {}

private:
    Engine::Json Write(const CheckoutRequest& request) const override;
};

class AghanimPurchases final : public ExternalPurchases {
public:
    AghanimPurchases(const PurchasesIdentity& identity, PurchasesAnalytics& analytics, const PlatformLogger& logger,
                     const std::optional<PlatformNetworking>& networking)
        : ExternalPurchases(StoreType::Aghanim, identity, analytics, logger, networking) {
        serviceMakesTransactionId = true;
    }
};

}  // namespace Harrowen::Platform
