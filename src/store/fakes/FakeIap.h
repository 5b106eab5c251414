#pragma once

#include "store/fakes/ReceiptVerifier.h"
#include "store/purchases/IIap.h"

namespace Harrowen::Store::Fakes {

/// Sells without a store, for test builds: every price is a placeholder, the player is asked, and the metagame server
/// learns of the purchase as if it had been paid.
class FakeIap final : public Engine::Object, public IIap {
public:
    static constexpr const char* PlaceholderPrice = "$X.XX";

    explicit FakeIap(ReceiptVerifier verifier);

    /// Throws std::invalid_argument for a payload with an empty value, too.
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

    // What a subscription goes through; the server learns of it first

    Engine::Task<> RenewSubscription(std::string sku, std::string transactionId);
    Engine::Task<> CancelSubscription(std::string sku, std::string transactionId);
    /// To another account.
    Engine::Task<> RestoreSubscription(std::string sku, std::string transactionId, std::string newAccountId);

    std::optional<std::string> GetItemPrice(const std::string&) const override { return PlaceholderPrice; }
    float GetItemPriceNumerical(const std::string&) const override { return 0; }
    std::vector<ProductInfo> GetProductsList() const override;
    /// In the next frame.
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
