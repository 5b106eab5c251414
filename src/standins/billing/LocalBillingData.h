#pragma once

#include "engine/base/Format.h"
#include "libs/settings/ModuleData.h"

namespace Stratolance {

/// Settings of the local store that replaces a phone's. Purchases are reported to serverUrl, unless LocalBilling gets
/// another server.
struct LocalBillingData : Dravo::ModuleData<LocalBillingData> {
    struct Product {
        /// Localization key of the product's name.
        std::string name;
        /// Localization key of a word that the name contains, such as the kind of battle pass. Empty if there is none.
        std::string kind;
        double price = 0;
        /// Length of a subscription. 0 for other products.
        int days = 0;
        /// Length of a pass that doesn't renew itself. 0 for other products.
        int passDays = 0;
        /// Amount of currency. 0 for other products.
        int amount = 0;
        void Describe(Engine::Fields& fields) {
            fields("name", name)("kind", kind)("price", price)("days", days)("passDays", passDays)("amount", amount);
        }
    };
    std::string currency = "USD", sign = "$";
    /// Products by SKU.
    Engine::OrderedMap<std::string, Product> products;
    std::string serverUrl, serverKey;

    /// Returns the price as players read it, such as "$4.99".
    std::string PriceText(const Product& product) const { return sign + Engine::Format("{0:0.00}", product.price); }

    void Describe(Engine::Fields& fields) {
        fields("currency", currency)("sign", sign)("products", products)("serverUrl", serverUrl);
        fields("serverKey", serverKey);
    }
};

}  // namespace Stratolance
