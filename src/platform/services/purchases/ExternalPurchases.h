#pragma once

#include "engine/base/Event.h"
#include "engine/world/Ref.h"
#include "engine/world/Task.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/services/purchases/PurchaseTypes.h"
#include "platform/services/purchases/PurchasesAnalytics.h"
#include "platform/services/purchases/PurchasesData.h"

namespace Harrowen::Platform {

/// Sells through a page that one of the web checkouts makes for each purchase. The player pays there, and a link tells
/// the game how it went, maybe in a later run. Anybody can make such a link: it is only a reason to ask the server.
class ExternalPurchases : public Engine::Object {
public:
    /// Listens for links from now on, and takes the one that started the program.
    void Initialize();

    /// Ends when the page is open in the browser, before anything is paid. One at a time.
    Engine::Task<PurchasesReply<Purchase>> Buy(PurchaseParams params, PurchaseMetadata customMetadata);

    /// A link says that a purchase was paid. Once for each transaction in a run of the game.
    Engine::Event<const Purchase&> PaymentOk;
    /// Nobody has heard of it: the next one to listen may, by the link that started the program.
    static void ForgetReport(const Purchase& payment);

protected:
    ExternalPurchases(StoreType store, const PurchasesIdentity& identity, PurchasesAnalytics& analytics,
                      const PlatformLogger& logger, const std::optional<PlatformNetworking>& networking)
        : store(store),
          identity(identity),
          analytics(analytics),
          logger(logger.Extend("[Purchases " + Name() + "]")),
          networking(networking) {}

    /// What all checkouts ask for.
    struct CheckoutRequest {
        /// Empty when the service makes it.
        std::string transactionId;
        const PurchaseParams& params;
        const PurchaseMetadata& customMetadata;
    };
    /// In the words of the service.
    virtual Engine::Json Write(const CheckoutRequest& request) const;

    const StoreType store;
    const PurchasesIdentity& identity;
    PurchasesAnalytics& analytics;
    const PlatformLogger logger;
    /// To the services that make the pages.
    const std::optional<PlatformNetworking>& networking;
    /// Otherwise the game does.
    bool serviceMakesTransactionId = false;

private:
    using BuySource = Engine::TaskSource<PurchasesReply<Purchase>>;
    Engine::Task<> OpenCheckout(std::string transactionId, PurchaseParams params, PurchaseMetadata customMetadata,
                                BuySource buying);
    Engine::Task<PlatformResponse> RequestPage(std::string body) const;
    std::string Name() const { return std::string(Engine::EnumName(store)); }
    /// As it stands in addresses.
    std::string PathName() const;
    void OnDeeplink(const std::string& url);
    void FailOpenCheckout(const PurchaseError& error, const std::string& transactionId);

    bool isInitialized = false;
    /// A page that was asked for and isn't there yet.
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
