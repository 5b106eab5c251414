#pragma once

#include "platform/more/store/StoreContent.h"
#include "standins/platform/more/LocalWallet.h"

namespace Stratolance {

/// Sells for the wallets' currencies, and for real money that nobody pays: it believes whoever reports payments with
/// the right key. What it sells stands in "store.json" of the folder; without that file there are a few things.
/// Purchases are kept with the wallets, so that both change or neither. What is left of a product follows from them.
class LocalStore final : public LocalService {
public:
    LocalStore(const std::filesystem::path& folder, LocalWallet& wallets);
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    using Product = Harrowen::Platform::Store::Product;

    Engine::HttpAnswer Route(const ServiceCall& call);
    Engine::Json Catalogue(const std::string& player);
    Engine::HttpAnswer PendingOrders(const std::string& player);
    Engine::HttpAnswer Buy(const ServiceCall& call);
    Engine::HttpAnswer IntendToBuy(const ServiceCall& call);
    Engine::HttpAnswer Claim(const ServiceCall& call);
    Engine::HttpAnswer ChangeSubscription(const ServiceCall& call);

    // Reports of payments
    bool IsFromBilling(const Engine::HttpCall& call) const;
    Engine::HttpAnswer TakeNotification(const Engine::Json& request);
    Engine::HttpAnswer TakeReceipt(const Engine::Json& body);
    Engine::HttpAnswer NotePayment(const Engine::Json& payload, const std::string& sku, const std::string& payment);

    /// Null for an unknown one. An offer has an id; the catalogue's products have none.
    const Product* Find(const std::string& productId, const std::string& offerId) const;
    int64_t CountSold(const std::string& player, const std::string& productId);
    /// Why the player can't have it now; null when he can.
    const char* ReasonNotToSell(const std::string& player, const Product& product);
    void NotePurchase(const std::string& player, const Product& product, const std::string& payment);

    struct Config {
        std::string billingKey;
        /// As the game gets it.
        Engine::Json storeContent;
        /// Products with the "offerId" of an offer from outside.
        std::vector<Engine::Json> offers;
        void Describe(Engine::Fields& fields) {
            fields("billingKey", billingKey)("storeContent", storeContent)("offers", offers);
        }
    };
    static Config ReadConfig(const std::filesystem::path& folder);

    const Config config;
    std::vector<Product> products;
    LocalWallet& wallets;
    Database& database;
};

}  // namespace Stratolance
