#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/aircraft/AircraftData.h"
#include "engine/base/Event.h"
#include "engine/world/Ref.h"

namespace Stratolance {

/// The state of the player's account that badges are computed from. It is collected from the metagame's caches, the
/// chat and the news.
class IBadgeFacts : public Engine::Object {
public:
    enum class Source {
        Player,
        Aircrafts,
        PendingDeliveries,
        Store,  // also offers, and which of them the player has seen
        Lootboxes,
        Clan,
        Quests,
        Inbox,
        DailyLoginRewards,
        MilitaryContracts,
        BattlePass,
        News,
        Chat,
        Count
    };
    /// Raised when data from this source may have changed.
    Engine::Event<Source> OnChanged;

    // The player's account

    virtual const IPlayerState& Player() const = 0;
    virtual bool CanPurchase(const PurchaseInfo& price) const = 0;
    virtual int64_t GetCurrencyBalance(std::string_view currencyId) const = 0;
    virtual bool HasCompletedOnboardingStep(std::string_view step) const = 0;

    struct OwnedAircraft {
        std::string aircraftId;
        AircraftLevels upgrades;
        int starFragments = 0;
        /// True if the aircraft's upgrade has been delivered and can be claimed. Null if no upgrade is on its way.
        std::optional<bool> deliveryClaimable;
    };
    /// Null if no aircraft is selected.
    virtual std::optional<OwnedAircraft> SelectedAircraft() const = 0;

    // Things that the player can claim or look at

    /// Ids of the current offers. Empty until the store has sent them.
    virtual std::vector<std::string> Offers() const = 0;
    virtual bool HasUnclaimedFreeItem() const = 0;

    enum class Lootbox { Closed, Unlocking, Claimable };
    virtual std::vector<Lootbox> Lootboxes() const = 0;

    struct Task {
        bool complete, claimed;
    };
    virtual std::vector<Task> Quests() const = 0;

    struct Message {
        Engine::DateTime createdAt;
        bool claimable, claimed;
    };
    virtual std::vector<Message> InboxMessages() const = 0;

    struct DailyRewards {
        int all = 0, monthly = 0, event = 0, premium = 0;
    };
    /// Number of daily rewards that can be claimed now, by kind.
    virtual DailyRewards ClaimableDailyRewards() const = 0;
    virtual bool HasFullMilitaryContract() const = 0;
    /// Number of rewards that can be claimed in all battle passes, including paint jobs.
    virtual int ClaimableBattlePassRewards() const = 0;

    // Clan, party, chat and news

    struct ClanMembership {
        int roleIndex = 0;
        int applications = 0;
    };
    virtual std::optional<ClanMembership> Clan() const = 0;
    virtual bool HasParty() const = 0;

    enum class ChatTopic { Global, Regional, Clan, Party };
    virtual int UnreadChatMessages() const = 0;
    virtual int UnreadChatMessages(ChatTopic topic) const = 0;
    virtual int UnreadNews() const = 0;
};

}  // namespace Stratolance
