/*
 * Declares the source of data for the badges. It combines getters, which badges call when they
 * need a value, with subscriptions, which tell them when to ask again.
 */
#pragma once

#include "core/badges/BadgeFacts.h"

namespace Stratolance {

class ChatClient;
class MailboxWrapper;
class MetagameCacheCollection;

/// Provides the player's data from the caches to the badges, and notifies them when a cache changes.
class MetagameBadgeFacts final : public IBadgeFacts {
public:
    // Takes the sources as mutable because it adds observers to them. Afterwards they are reached
    // only through the const members.
    MetagameBadgeFacts(MetagameCacheCollection& caches, MailboxWrapper& news, ChatClient& chat);

    const IPlayerState& Player() const override;
    bool CanPurchase(const PurchaseInfo& price) const override;
    int64_t GetCurrencyBalance(std::string_view currencyId) const override;
    bool HasCompletedOnboardingStep(std::string_view step) const override;
    std::optional<OwnedAircraft> SelectedAircraft() const override;

    std::vector<std::string> Offers() const override;
    bool HasUnclaimedFreeItem() const override;
    std::vector<Lootbox> Lootboxes() const override;
    std::vector<Task> Quests() const override;
    std::vector<Message> InboxMessages() const override;
    DailyRewards ClaimableDailyRewards() const override;
    bool HasFullMilitaryContract() const override;
    int ClaimableBattlePassRewards() const override;

    std::optional<ClanMembership> Clan() const override;
    bool HasParty() const override;
    int UnreadChatMessages() const override;
    int UnreadChatMessages(ChatTopic topic) const override;
    int UnreadNews() const override;

private:
    // The body is in the .cpp file, so the template can be used only there.
    template <class Cache>
    void Watch(Cache& cache, Source source);

    // This and the next two are references to objects owned elsewhere, which must outlive this
    // one.
    const MetagameCacheCollection& caches;
    const MailboxWrapper& news;
    const ChatClient& chat;
    // Holds the subscriptions made in the constructor, whose callbacks point back to this object.
    Engine::Subscriptions observers;
};

}  // namespace Stratolance
