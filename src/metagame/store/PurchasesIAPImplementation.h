#pragma once

#include <set>

#include "platform/services/purchases/Purchases.h"
#include "store/purchases/IIap.h"

namespace Stratolance {

/// Sells the store's products through the purchases service of the studio's platform SDK. Initialize also creates the
/// SDK's instance, because the service must know the products from the start.
class PurchasesIAPImplementation final : public Engine::Object, public Harrowen::Store::IIap {
public:
    using IapPayload = Harrowen::Store::IapPayload;

    void Initialize(std::vector<std::string> consumableSkus, std::shared_ptr<IapPayload> payload,
                    std::vector<std::string> subscriptionSkus) override;
    void SetProducts(const std::vector<std::string>& consumableSkus,
                     const std::vector<std::string>& subscriptionSkus) override;
    bool Initialized() const override { return initialized; }
    bool CanMakePayments() const override { return Initialized(); }
    void SetPayload(const IapPayload& entries) override;

    void Buy(const std::string& sku, const std::string& placement, int quantity, const IapPayload& parameters) override;
    void BuySubscription(const std::string& sku, const std::string& placement,
                         const std::vector<std::string>& replacedSkus, const IapPayload& parameters) override;
    /// Does nothing, because the platform consumes purchases itself.
    void ConsumeItem(const std::string&) override {}

    std::optional<std::string> GetItemPrice(const std::string& sku) const override;
    float GetItemPriceNumerical(const std::string& sku) const override;
    std::vector<Harrowen::Store::ProductInfo> GetProductsList() const override;
    void UpdateProducts() override;
    void UpdateItems() override;

    bool IsPayingUser() const override;
    void MarkAsPayingUser() override;

private:
    void SubscribeToPurchases();
    void LoadProducts();
    Engine::Task<> RequestProducts(std::vector<Harrowen::Platform::ProductConfiguration> sold);
    Engine::Task<> Purchase(Harrowen::Platform::PurchaseParams params, int quantity, bool subscription,
                            std::string replacedSku);
    Engine::Task<> Restore();
    Harrowen::Platform::PurchaseParams ParamsOf(const std::string& sku, const std::string& placement,
                                                const IapPayload& parameters) const;
    const Harrowen::Platform::Product* FindProduct(const std::string& sku) const;

    std::shared_ptr<IapPayload> payload = std::make_shared<IapPayload>();
    bool initialized = false;
    std::vector<Harrowen::Platform::Product> products;
    /// Ids of the orders that were already reported, because the platform may report a purchase in a popup twice.
    std::set<std::string> reportedOrders;
    Engine::Subscription platformBuilt;
    Engine::Subscriptions subscriptions;
};

/// Holds the game's only connection to the phone's store.
class StoreIapGetter {
public:
    static Harrowen::Store::IIap& GetIap();
};

}  // namespace Stratolance
