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

/// Everything that is bought with the game's own currencies. Screens ask first whether the player can pay. For ids that
/// nothing is configured for they fail with "QV-PURC-000". Where the server names what it took, that counts.
class MetagamePurchaseRequestor final : public MetagameRequestor {
public:
    explicit MetagamePurchaseRequestor(const MetagameServices& services);

    // Paid once the server agrees. They fail with "QV-CURR-000" when the player can't pay.

    void DirectPurchase(const std::string& productId, OnSuccess<> success = {}, OnFailure failure = {});
    void PurchaseLootbox(const std::string& qualityId, OnSuccess<protos::Rewards> success = {}, OnFailure failure = {});
    /// Doesn't wait for its delivery. The cost is in hard currency.
    void PurchaseLootboxInstantOpen(const std::string& lootboxId, int64_t cost, OnSuccess<protos::Rewards> success = {},
                                    OnFailure failure = {});
    /// A name that the server doesn't accept is a failure with the reason as its code.
    void PurchaseNameChange(const std::string& name, int64_t cost, OnSuccess<> success = {}, OnFailure failure = {});

    // Paid at once

    void PurchaseAircraft(const Aircraft& aircraft, OnSuccess<> success = {}, OnFailure failure = {});
    /// Only pays: the caller starts the delivery, which then lasts as long as the server says.
    void PurchaseAircraftUpgrade(const std::string& upgradeId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Ends its delivery. The cost is in hard currency, and comes back when the server refuses.
    void PurchaseAircraftUpgradeSkipDeliveryTime(const std::string& upgradeId, int64_t cost, OnSuccess<> success = {},
                                                 OnFailure failure = {});
    /// The next star, for the aircraft's own shards and, where they don't last, those of its rarity. Fails with
    /// "Insufficient currency" when the player can't pay.
    void PurchaseStarTierUpgrade(const Aircraft& aircraft, OnSuccess<> success = {}, OnFailure failure = {});
    /// For the selected aircraft.
    void PurchasePaintJob(const std::string& paintJobId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Into the inventory.
    void PurchaseDecal(const std::string& decalId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Turns so many items into their successors. The currency is "hard" or "soft".
    void PurchaseItemUpgrade(const std::string& itemId, int amount, const std::string& currencyType,
                             OnSuccess<> success = {}, OnFailure failure = {});

    /// What is left of its delivery, or the whole of one that hasn't begun.
    Engine::TimeSpan GetRemainingTimeForLootbox(const OwnedLootbox& lootbox) const;

    /// Asks for the purchases of earlier days.
    void WillRestorePurchases(OnSuccess<> success = {}, OnFailure failure = {});
    /// The server has looked for them all.
    Engine::Event<> OnRestorePurchasesFinish;

private:
    AnalyticsPayment PayHard(int64_t price, std::string_view reason);
    AnalyticsPayment PaySoft(int64_t price, std::string_view reason);
    /// At the player's tier.
    AnalyticsPayment Pay(const PurchaseInfo& price, std::string_view reason);
    void ReceiveProduct(const Product& product);
    /// The server's word, for what was paid at once.
    template <class Reply>
    void Settle(AnalyticsPayment& payment, const Reply& reply, std::string_view reason);

    SharedAnswers<> aircraftOrders, paintJobOrders;

    Engine::Subscription restorePurchasesFinished;
};

}  // namespace Stratolance
