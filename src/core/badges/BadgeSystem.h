#pragma once

#include <map>

#include "core/badges/BadgeFacts.h"
#include "libs/singletons/SingleInstance.h"

namespace Stratolance {

class RemoteConfigCollection;

/// What a badge on a button or a tab counts; 0 hides it.
enum class BadgeType {
    None,
    StoreOffers,  // not seen yet
    StoreItems,   // a free item
    BetterAircraftAvailable,
    UpgradeAvailable,  // parts of the selected aircraft, or its delivery
    LootboxAvailable,  // to be opened, while none is being opened
    TotalUnseenChatMessages,
    GlobalUnseenChatMessages,
    RegionalUnseenChatMessages,
    ClanUnseenChatMessages,
    QuestsClaimable,
    NewQuests,      // since the player looked yesterday or before
    ClanAvailable,  // the player may join one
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

/// A component that shows a badge. It registers before its first frame and deregisters when it is destroyed.
class IBadgeView {
public:
    virtual ~IBadgeView() = default;
    virtual BadgeType Type() const = 0;
    virtual void SetBadgeNumber(int amount) = 0;
};

/// Keeps the number of each badge up to date and tells it to the views of its type.
class BadgeSystem final : public Dravo::AutoCreateManager<BadgeSystem> {
public:
    /// At each start of the game. Forgets the views and numbers of the one before.
    static void Initialize(IBadgeFacts& facts, const RemoteConfigCollection& configs);

    /// A view that registers before the player's first battle stays empty.
    static void Register(IBadgeView& badge);
    static void Deregister(IBadgeView& badge);

    int GetBadgeNumber(BadgeType type) const;

private:
    void Update(IBadgeFacts::Source source);
    void UpdateDict(BadgeType type, int value);
    /// None leaves the badge as it is.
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
