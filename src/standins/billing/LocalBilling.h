#pragma once

#include "engine/device/Device.h"
#include "engine/world/Ref.h"
#include "libs/settings/ModuleData.h"
#include "store/fakes/ReceiptVerifier.h"

namespace Stratolance {

/// What this machine's store sells, and to which metagame server it reports when the game brings none of its own.
struct LocalBillingData : Dravo::ModuleData<LocalBillingData> {
    struct Product {
        std::string name;
        double price = 0;
        /// Of a subscription.
        int days = 0;
        /// Of a currency.
        int amount = 0;
        void Describe(Engine::Fields& fields) { fields("name", name)("price", price)("days", days)("amount", amount); }
    };
    std::string currency = "USD", sign = "$";
    /// By SKU.
    Engine::OrderedMap<std::string, Product> products;
    std::string serverUrl, serverKey;

    void Describe(Engine::Fields& fields) {
        fields("currency", currency)("sign", sign)("products", products)("serverUrl", serverUrl);
        fields("serverKey", serverKey);
    }
};

/// Stands in for a phone's store: asks the player, takes no money, and remembers what was "paid" until the metagame
/// server knows it and the game has heard of it, whatever ends in between.
class LocalBilling : public Engine::Object {
public:
    /// An empty address takes the configured one. Without either the device can't sell.
    explicit LocalBilling(Harrowen::Store::Fakes::ReceiptVerifier server);
    /// For a server that says only after the login whether it sells.
    enum ServerKnown { Later };
    explicit LocalBilling(ServerKnown) : LocalBilling(Harrowen::Store::Fakes::ReceiptVerifier{}, true) {}
    /// It does. A configured one counts more.
    void SellFor(Harrowen::Store::Fakes::ReceiptVerifier server);

    /// One payment.
    struct Receipt {
        std::string id, sku;
        Harrowen::Store::IapPayload payload;
        int64_t expiration = 0;  // Unix milliseconds, for subscriptions
        bool registered = false, finished = false;
        /// By the server of this run.
        bool refused = false;
        /// The player wants no more of the subscription after this payment.
        bool renewalEnded = false;

        void Describe(Engine::Fields& fields) {
            fields("id", id)("sku", sku)("payload", payload)("expiration", expiration)("registered", registered);
            fields("finished", finished)("renewalEnded", renewalEnded);
        }
    };

private:
    LocalBilling(Harrowen::Store::Fakes::ReceiptVerifier server, bool waitsForServer);
    Engine::Json OnCall(std::string_view method, const std::vector<Engine::Json>& arguments);
    void Start(const Engine::Json& skus);
    Engine::Task<> Buy(std::string sku);
    /// Subscriptions renew themselves: each period is a payment of its own.
    void Renew();
    /// Null when none is there to end.
    const Receipt* FindRenewing() const;
    /// The store's page of subscriptions.
    Engine::Task<> ShowSubscription();
    /// What was paid earlier.
    void DeliverRest();
    /// Until the server knows it, and then tells the game.
    Engine::Task<> Deliver(std::string id, bool buyerWaits);
    void Finish(const std::string& sku);
    void Restore() const;
    std::string GetProductsList() const;

    void TakePayload(const Engine::Json& entries);

    Receipt* Find(const std::string& id);
    /// Of the player who is there now: several may share the device.
    bool IsOwn(const Receipt& receipt) const;
    /// A subscription of his.
    bool IsRunning(const Receipt& receipt) const;
    bool IsOwned(const std::string& sku) const;
    void Save() const;
    static void Tell(const char* method, const std::string& text);

    Harrowen::Store::Fakes::ReceiptVerifier server;
    bool gameListens = false;
    Harrowen::Store::IapPayload payload;
    std::vector<std::string> sold;
    std::vector<Receipt> receipts;
};

}  // namespace Stratolance
