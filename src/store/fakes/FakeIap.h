#pragma once

#include "store/fakes/ReceiptVerifier.h"
#include "store/purchases/IIap.h"

namespace Harrowen::Store::Fakes {

/// Replaces the billing service in test builds. All prices are placeholders. The player confirms each purchase in a
/// dialog, and the payment is then reported to the metagame server.
class FakeIap final : public Engine::Object, public IIap {
public:
    static constexpr const char* PlaceholderPrice = "$X.XX";

    explicit FakeIap(ReceiptVerifier verifier);

    /// Also throws std::invalid_argument if the payload contains an empty value.
    void Initialize(std::vector<std::string> consumableSkus, std::shared_ptr<IapPayload> newPayload,
                    std::vector<std::string> subscriptionSkus) override;
    void SetProducts(const std::vector<std::string>& consumableSkus,
                     const std::vector<std::string>& subscriptionSkus) override;
    bool Initialized() const override { return initialized; }
    bool CanMakePayments() const override { return false; }
    void SetPayload(const IapPayload& newPayload) override;

    void Buy(const std::string& sku, const std::string& placement, int quantity, const IapPayload& parameters) override;
    void BuySubscription(const std::string& sku, const std::string& placement,
                         const std::vector<std::string>& replacedSkus, const IapPayload& parameters) override;
    void ConsumeItem(const std::string&) override {}

    // These functions change a subscription. They report the change to the server first, then raise
    // SubscriptionUpdateEvent.

    Engine::Task<> RenewSubscription(std::string sku, std::string transactionId);
    Engine::Task<> CancelSubscription(std::string sku, std::string transactionId);
    /// Moves a subscription to another account. Raises no event.
    Engine::Task<> RestoreSubscription(std::string sku, std::string transactionId, std::string newAccountId);

    std::optional<std::string> GetItemPrice(const std::string&) const override { return PlaceholderPrice; }
    float GetItemPriceNumerical(const std::string&) const override { return 0; }
    std::vector<ProductInfo> GetProductsList() const override;
    /// Raises ProductsUpdateEvent in the next frame.
    void UpdateProducts() override;
    void UpdateItems() override {}

    bool IsPayingUser() const override { return isPayingUser; }
    void MarkAsPayingUser() override { isPayingUser = true; }

private:
    Engine::Task<> AskAndReport(Transaction transaction);
    Engine::Task<> ReportSubscription(std::string sku, std::string transactionId);
    Engine::Task<> ChangeSubscription(std::string sku, std::string transactionId, Engine::DateTime expiration);

    ReceiptVerifier verifier;
    std::shared_ptr<IapPayload> payload = std::make_shared<IapPayload>();
    std::vector<std::string> productSkus;
    bool initialized = false, isPayingUser = false;
    Engine::Subscription focusChanged;
};

}  // namespace Harrowen::Store::Fakes
