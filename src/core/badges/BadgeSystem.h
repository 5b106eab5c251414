#pragma once

#include <map>

#include "core/badges/BadgeFacts.h"
#include "libs/singletons/SingleInstance.h"

namespace Stratolance {

class RemoteConfigCollection;

/// Kinds of badges on buttons and tabs. Each shows a number and is hidden at 0.
enum class BadgeType {
    None,
    StoreOffers,  // offers that the player hasn't seen yet
    StoreItems,   // a free item can be claimed
    BetterAircraftAvailable,
    UpgradeAvailable,  // affordable upgrades for parts of the selected aircraft, or 1 if its upgrade has been delivered
    LootboxAvailable,  // closed boxes, if no other box is being opened or ready to claim
    TotalUnseenChatMessages,
    GlobalUnseenChatMessages,
    RegionalUnseenChatMessages,
    ClanUnseenChatMessages,
    QuestsClaimable,
    NewQuests,      // the player hasn't opened the quests today
    ClanAvailable,  // the player has no clan, and a rank high enough to join one
    LootboxClaimable,
    ClanRequestsPending,
    NewInbox,
    CollectableInboxPending,
    UnreadNews,
    PartyUnseenChatMessages,
    DailyLoginRewardClaimable,
    MonthlyRewardClaimable,
    EventRewardClaimable,
    AccountSettingsNotVisited,
    AppUpdateAvailable,
    PremiumRewardClaimable,
    MilitaryContractIsFull,
    BattlePassClaimAvailable,
    StarTierUpgradeAvailable,
};

/// A component that shows a badge. It registers with BadgeSystem before its first frame and deregisters when it is
/// destroyed.
class IBadgeView {
public:
    virtual ~IBadgeView() = default;
    virtual BadgeType Type() const = 0;
    virtual void SetBadgeNumber(int amount) = 0;
};

/// Computes the number of each badge whenever the player's data changes, and passes it to the views of that type.
class BadgeSystem final : public Dravo::AutoCreateManager<BadgeSystem> {
public:
    /// Call it at each start of the game. Removes the views and numbers of the previous run.
    static void Initialize(IBadgeFacts& facts, const RemoteConfigCollection& configs);

    /// The view gets its current number and later changes. Before the player's first battle it gets 0 and isn't
    /// registered.
    static void Register(IBadgeView& badge);
    static void Deregister(IBadgeView& badge);

    int GetBadgeNumber(BadgeType type) const;

private:
    void Update(IBadgeFacts::Source source);
    void UpdateDict(BadgeType type, int value);
    /// Null if the number can't be computed yet; the badge then keeps its old one.
    std::optional<int> Count(BadgeType type) const;
    int CountBetterAircrafts() const;
    std::optional<int> CountUpgrades() const;
    std::optional<int> CountStarTierUpgrades() const;

    Engine::Ref<IBadgeFacts> facts;
    const RemoteConfigCollection* configs = nullptr;
    Engine::Subscription changes;
    std::vector<Engine::Ref<IBadgeView>> registeredBadges;
    std::map<BadgeType, int> badgeValues;
};

}  // namespace Stratolance
