#pragma once

#include <set>

#include "platform/services/purchases/Purchases.h"
#include "store/purchases/IIap.h"

namespace Stratolance {

/// The store's billing, as the platform's purchases service does it. The platform begins to sell when this is told
/// what.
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
    /// The platform does it by itself.
    void ConsumeItem(const std::string&) override {}

    std::optional<std::string> GetItemPrice(const std::string& sku) const override;
    float GetItemPriceNumerical(const std::string& sku) const override;
    std::vector<Harrowen::Store::ProductInfo> GetProductsList() const override;
    void UpdateProducts() override;
    void UpdateItems() override;

    bool IsPayingUser() const override;
    void MarkAsPayingUser() override;

private:
    void HearPurchases();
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
    /// Those that nobody here waited for. A popup's purchase may come once more, with its offer.
    std::set<std::string> heardOrders;
    Engine::Subscription platformBuilt;
    Engine::Subscriptions subscriptions;
};

/// The billing of this run of the game.
class StoreIapGetter {
public:
    static Harrowen::Store::IIap& GetIap();
};

}  // namespace Stratolance
