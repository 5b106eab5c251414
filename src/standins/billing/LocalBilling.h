#pragma once

#include "engine/device/Device.h"
#include "engine/world/Ref.h"
#include "standins/billing/LocalBillingData.h"
#include "store/fakes/ReceiptVerifier.h"

namespace Stratolance {

/// Replaces a phone's store. It asks the player to confirm a purchase, but takes no money. Each receipt is stored until
/// the metagame server has registered it and the game has finished the purchase, even if either is restarted in
/// between. Create it before the platform.
class LocalBilling : public Engine::Object {
public:
    /// Asks the player a yes-or-no question. Returns true if they agree. Complete the task even if the player can't
    /// answer any more: until then, a purchase waits, and World::OnFocus reports that the game has no focus.
    using Question = std::function<Engine::Task<bool>(std::string title, std::string message)>;
    /// If the server's address is empty, the one in LocalBillingData is used. If that is empty too, the device has no
    /// store. Without a question of your own, a dialog appears, which needs a window.
    explicit LocalBilling(Harrowen::Store::Fakes::ReceiptVerifier server, Question ask = {});
    /// Selects the constructor for a server whose address is known only after the login. Purchases fail until SellFor
    /// is called.
    enum ServerKnown { Later };
    explicit LocalBilling(ServerKnown) : LocalBilling(Harrowen::Store::Fakes::ReceiptVerifier{}, {}, true) {}
    /// Starts to sell for this server. Does nothing if LocalBillingData already names a server.
    void SellFor(Harrowen::Store::Fakes::ReceiptVerifier server);

    /// One payment.
    struct Receipt {
        std::string id, sku;
        Harrowen::Store::IapPayload payload;
        int64_t expiration = 0;  // Unix milliseconds, for subscriptions
        bool isRegistered = false, finished = false;
        /// The current server refused this receipt. That isn't stored, because the player may return to the server that
        /// accepts it.
        bool refused = false;
        /// The player has cancelled the subscription: it ends after this period.
        bool renewalEnded = false;

        void Describe(Engine::Fields& fields) {
            fields("id", id)("sku", sku)("payload", payload)("expiration", expiration)("registered", isRegistered);
            fields("finished", finished)("renewalEnded", renewalEnded);
        }
    };

private:
    LocalBilling(Harrowen::Store::Fakes::ReceiptVerifier server, Question ask, bool waitsForServer);
    Engine::Json OnCall(std::string_view method, const std::vector<Engine::Json>& arguments);
    void Start(const Engine::Json& skus);
    Engine::Task<> Buy(std::string sku);
    /// Renews subscriptions that are about to end. Each period is a receipt of its own. Returns the new receipts' ids.
    std::vector<std::string> Renew();
    /// Renews and delivers subscriptions once an hour, for games that stay open for days.
    Engine::Task<> KeepRenewing();
    /// True if the same player bought the subscription again later. Only the later receipt is renewed, or they would
    /// pay twice.
    bool IsReplaced(const Receipt& receipt) const;
    /// Returns a subscription of the player that will be renewed. Null if there is none.
    const Receipt* FindRenewing() const;
    /// Shows the running subscription and lets the player cancel it.
    Engine::Task<> ShowSubscription();
    /// Delivers all receipts that aren't finished, including those from earlier runs.
    void DeliverUnfinished();
    /// Reports a receipt to the server, retries until it is registered, and then notifies the game. If buyerWaits is
    /// true, also notifies the game if this takes long or fails.
    Engine::Task<> Deliver(std::string id, bool buyerWaits);
    void Finish(const std::string& sku);
    void Restore() const;
    std::string GetProductsList() const;

    void ReadPayload(const Engine::Json& entries);

    Receipt* Find(const std::string& id);
    /// True if the current player made this purchase. Several players may share a device.
    bool IsOwn(const Receipt& receipt) const;
    /// True if it is a subscription of the current player that hasn't ended.
    bool IsRunning(const Receipt& receipt) const;
    bool IsOwned(const std::string& sku) const;
    void Save() const;
    static void SendToGame(const char* method, const std::string& text);

    Harrowen::Store::Fakes::ReceiptVerifier server;
    const Question ask;
    bool gameListens = false;
    Harrowen::Store::IapPayload payload;
    /// SKUs that the game asked for last, as a list, and those of them that are sold here.
    Engine::Json requested;
    std::vector<std::string> sold;
    std::vector<Receipt> receipts;
};

}  // namespace Stratolance
