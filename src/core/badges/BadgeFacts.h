#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/aircraft/AircraftData.h"
#include "engine/base/Event.h"
#include "engine/world/Ref.h"

namespace Stratolance {

/// What badges are worked out from. The metagame's caches, the chat and the news mailbox answer it.
class IBadgeFacts : public Engine::Object {
public:
    enum class Source {
        Player,
        Aircrafts,
        PendingDeliveries,
        Store,  // also the offers, and which of them the player has seen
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
    /// Something of that kind may have changed.
    Engine::Event<Source> OnChanged;

    // The player

    virtual const IPlayerState& Player() const = 0;
    virtual bool CanPurchase(const PurchaseInfo& price) const = 0;
    virtual int64_t GetCurrencyBalance(std::string_view currencyId) const = 0;
    virtual bool HasCompletedOnboardingStep(std::string_view step) const = 0;

    struct OwnedAircraft {
        std::string aircraftId;
        AircraftLevels upgrades;
        int starFragments = 0;
        /// Of the upgrade that is on its way, if there is one.
        std::optional<bool> deliveryClaimable;
    };
    /// None while no aircraft is selected.
    virtual std::optional<OwnedAircraft> SelectedAircraft() const = 0;

    // What waits for him

    /// Ids of the offers; none until the store has sent them.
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
    /// How many can be claimed.
    virtual DailyRewards ClaimableDailyRewards() const = 0;
    virtual bool HasFullMilitaryContract() const = 0;
    /// Over all battle passes, paint jobs included.
    virtual int ClaimableBattlePassRewards() const = 0;

    // Others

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
