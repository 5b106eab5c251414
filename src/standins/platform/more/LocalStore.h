#pragma once

#include "platform/more/store/StoreContent.h"
#include "standins/platform/more/LocalWallet.h"

namespace Stratolance {

/// Sells products for the wallets' currencies, and for real money: it doesn't check payments, but accepts those that
/// are reported with the right key. Products are read from "store.json" in the folder; without it, a few default ones
/// are sold. Purchases are in the same database as the wallets, so one transaction changes both. The remaining supply
/// of a product is computed from them.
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

    // Payments reported by the billing service
    bool IsFromBilling(const Engine::HttpCall& call) const;
    Engine::HttpAnswer TakeNotification(const Engine::Json& request);
    Engine::HttpAnswer TakeReceipt(const Engine::Json& body);
    Engine::HttpAnswer NotePayment(const Engine::Json& payload, const std::string& sku, const std::string& payment);

    /// Returns null if there is no such product. The offer's id is empty for products of the catalogue.
    const Product* Find(const std::string& productId, const std::string& offerId) const;
    int64_t CountSold(const std::string& player, const std::string& productId);
    /// Returns why the player can't buy the product now. Null if they can.
    const char* ReasonNotToSell(const std::string& player, const Product& product);
    void NotePurchase(const std::string& player, const Product& product, const std::string& payment);

    struct Config {
        std::string billingKey;
        /// The catalogue, in the JSON form that the game receives.
        Engine::Json storeContent;
        /// Products that are sold only as part of an offer from another service. "offerId" is the offer's id, if it has
        /// one.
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
