#pragma once

#include "analytics/AnalyticsManager.h"
#include "engine/base/Event.h"
#include "metagame/requests/SharedAnswers.h"

namespace protos {
class Rewards;
}

namespace Stratolance {

struct Aircraft;
struct OwnedLootbox;
struct Product;
struct PurchaseInfo;
struct Reward;

/// Purchases with the game's own currencies. Check that the player can pay before you start a purchase. Purchases fail
/// with "QV-PURC-000" if the id isn't configured. If the server's answer contains a price, the player pays that price.
class MetagamePurchaseRequestor final : public MetagameRequestor {
public:
    explicit MetagamePurchaseRequestor(const MetagameServices& services);

    // The following purchases are paid when the server has accepted them. They fail with "QV-CURR-000" if the player
    // can't pay.

    void DirectPurchase(const std::string& productId, OnSuccess<> success = {}, OnFailure failure = {});
    void PurchaseLootbox(const std::string& qualityId, OnSuccess<protos::Rewards> success = {}, OnFailure failure = {});
    /// Opens the lootbox without waiting for its delivery. The cost is in hard currency.
    void PurchaseLootboxInstantOpen(const std::string& lootboxId, int64_t cost, OnSuccess<protos::Rewards> success = {},
                                    OnFailure failure = {});
    /// Fails with the reason as the error code if the server rejects the name.
    void PurchaseNameChange(const std::string& name, int64_t cost, OnSuccess<> success = {}, OnFailure failure = {});

    // The following purchases are paid before the request is sent.

    void PurchaseAircraft(const Aircraft& aircraft, OnSuccess<> success = {}, OnFailure failure = {});
    /// Only pays for the upgrade. The caller must start the delivery, whose duration is then corrected by the server's
    /// answer.
    void PurchaseAircraftUpgrade(const std::string& upgradeId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Pays to end the delivery of an upgrade at once. The cost is in hard currency, and is refunded if the server
    /// refuses.
    void PurchaseAircraftUpgradeSkipDeliveryTime(const std::string& upgradeId, int64_t cost, OnSuccess<> success = {},
                                                 OnFailure failure = {});
    /// Buys the aircraft's next star. Costs shards of the aircraft, and generic shards of its rarity if those aren't
    /// enough. Fails with "Insufficient currency" if the player can't pay.
    void PurchaseStarTierUpgrade(const Aircraft& aircraft, OnSuccess<> success = {}, OnFailure failure = {});
    /// Buys the paint job for the selected aircraft.
    void PurchasePaintJob(const std::string& paintJobId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Adds the decal to the inventory.
    void PurchaseDecal(const std::string& decalId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Upgrades several items of one kind. The currency is "hard" or "soft".
    void PurchaseItemUpgrade(const std::string& itemId, int amount, const std::string& currencyType,
                             OnSuccess<> success = {}, OnFailure failure = {});

    /// Returns the remaining time of the lootbox's delivery. If the delivery hasn't started, returns its configured
    /// duration, for which members of the ace club also pay when they open the lootbox at once.
    Engine::TimeSpan GetRemainingTimeForLootbox(const OwnedLootbox& lootbox) const;

    /// Makes the server search for earlier purchases whose items the player has lost. OnRestorePurchasesFinish is
    /// raised at the end.
    void WillRestorePurchases(OnSuccess<> success = {}, OnFailure failure = {});
    /// Raised when the server has finished restoring purchases.
    Engine::Event<> OnRestorePurchasesFinish;

private:
    AnalyticsPayment PayHard(int64_t price, std::string_view reason);
    AnalyticsPayment PaySoft(int64_t price, std::string_view reason);
    /// Subtracts the price for the player's tier from the player's balance of its currency.
    AnalyticsPayment Pay(const PurchaseInfo& price, std::string_view reason);
    /// Pass the player's tier when the server handled the order, which decides on the price and the items. The player
    /// may have reached the next one since then.
    void ReceiveProduct(const Product& product, int tier);
    /// Corrects a payment that was made in advance if the server's answer names another price.
    template <class Reply>
    void Settle(AnalyticsPayment& payment, const Reply& reply, std::string_view reason);

    SharedAnswers<> aircraftOrders, paintJobOrders;

    Engine::Subscription restorePurchasesFinished;
};

}  // namespace Stratolance
