/*
 * Translates the contents of the caches, the chat and the news into the simple values that badges
 * are computed from. The constructor subscribes to these sources and passes each change on through
 * OnChanged, with the Source that it belongs to. Badges then call the getters, which read the
 * current data anew and keep no copy, so there is no state here that could become stale.
 */
#include "metagame/facts/MetagameBadgeFacts.h"

#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/chat/ChatClient.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardsCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/news/MailboxWrapper.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/quests/MetagameQuestsCache.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "metagame/store/MetagameStoreCache.h"

namespace Stratolance {

// In the body, caches, news and chat are the parameters and not the const members of the same
// names, which is why observers can be added to them.
MetagameBadgeFacts::MetagameBadgeFacts(MetagameCacheCollection& caches, MailboxWrapper& news, ChatClient& chat)
    : caches(caches), news(news), chat(chat) {
    Watch(*caches.player, Source::Player);
    Watch(*caches.aircrafts, Source::Aircrafts);
    Watch(*caches.pendingDeliveries, Source::PendingDeliveries);
    Watch(*caches.store, Source::Store);
    // Purchasable items count as part of the store, so two caches report the same Source.
    Watch(*caches.purchasableItems, Source::Store);
    // Seeing an offer has an event of its own, which the cache observer above doesn't subscribe
    // to.
    observers += caches.purchasableItems->OnOffersSeenUpdate.Subscribe([this] { OnChanged(Source::Store); });
    Watch(*caches.dailyLoginRewards, Source::DailyLoginRewards);
    Watch(*caches.lootboxes, Source::Lootboxes);
    Watch(*caches.clan, Source::Clan);
    Watch(*caches.quests, Source::Quests);
    Watch(*caches.inbox, Source::Inbox);
    Watch(*caches.battlePass, Source::BattlePass);
    Watch(*caches.militaryContracts, Source::MilitaryContracts);
    observers += chat.UnreadCountChanged.Subscribe([this](auto, int) { OnChanged(Source::Chat); });
    observers += news.OnMailboxUpdated.Subscribe([this] { OnChanged(Source::News); });
}
template <class Cache>
void MetagameBadgeFacts::Watch(Cache& cache, Source source) {
    // The callback captures this, so the subscriptions in observers must not outlive the object.
    observers += cache.AddCacheObserverCallback([this, source](auto&) { OnChanged(source); }, true);
}

int MetagameBadgeFacts::UnreadChatMessages() const {
    return chat.GetUnreadMessagesCount();
}
int MetagameBadgeFacts::UnreadChatMessages(ChatTopic topic) const {
    // The cast keeps the numeric value, so both ChatTopic types must number their topics alike.
    return chat.GetUnreadMessagesCountByTopic(Stratolance::ChatTopic(topic));
}
int MetagameBadgeFacts::UnreadNews() const {
    return news.UnreadCount();
}

const IPlayerState& MetagameBadgeFacts::Player() const {
    return *caches.playerState;
}
bool MetagameBadgeFacts::CanPurchase(const PurchaseInfo& price) const {
    return caches.player->CanPurchase(price);
}
int64_t MetagameBadgeFacts::GetCurrencyBalance(std::string_view currencyId) const {
    return caches.player->GetCurrencyBalance(currencyId);
}
bool MetagameBadgeFacts::HasCompletedOnboardingStep(std::string_view step) const {
    return caches.player->HasCompletedOnboardingStep(step);
}

std::optional<IBadgeFacts::OwnedAircraft> MetagameBadgeFacts::SelectedAircraft() const {
    const MetagameAircraft* aircraft = caches.aircrafts->SelectedAircraft();
    if (!aircraft) return std::nullopt;
    OwnedAircraft result{aircraft->aircraftId, aircraft->upgrades, aircraft->starFragments, {}};
    auto delivery = caches.pendingDeliveries->GetAircraftPendingDelivery(aircraft->aircraftId);
    // Three cases can be told apart: without a delivery the field keeps its empty initial value, a
    // delivery that is still running gives false, and a finished one gives true.
    if (delivery) result.deliveryClaimable = delivery->isClaimable;
    return result;
}

bool MetagameBadgeFacts::HasFullMilitaryContract() const {
    return caches.militaryContracts->HasFullContract();
}
int MetagameBadgeFacts::ClaimableBattlePassRewards() const {
    return caches.battlePass->GetTotalAvailableClaimsCount(true);
}

std::vector<std::string> MetagameBadgeFacts::Offers() const {
    std::vector<std::string> ids;
    const StoreItems* shop = caches.purchasableItems->StoreItems();
    // The store's items can be absent, which counts as no offers.
    if (!shop) return ids;
    for (auto& [id, offer] : shop->offers) ids.push_back(id);
    return ids;
}

IBadgeFacts::DailyRewards MetagameBadgeFacts::ClaimableDailyRewards() const {
    const MetagameDailyLoginRewardsCache& calendars = *caches.dailyLoginRewards;
    // The fields are filled by position, so this order must match their declaration in
    // DailyRewards: daily, monthly, event, premium.
    return {calendars.GetClaimableRewardsCount(), calendars.GetClaimableMonthlyRewardsCount(),
            calendars.GetClaimableEventRewardsCount(), calendars.GetClaimablePremiumRewardsCount()};
}

bool MetagameBadgeFacts::HasUnclaimedFreeItem() const {
    auto& freeItem = caches.store->FreeItem();
    // False both when there is no free item and when it has been claimed.
    return freeItem && !freeItem->claimed;
}

std::vector<IBadgeFacts::Lootbox> MetagameBadgeFacts::Lootboxes() const {
    std::vector<Lootbox> lootboxes;
    for (const OwnedLootbox& lootbox : caches.lootboxes->Lootboxes()) {
        // A delivery is looked up by the lootbox's own id. Without one the lootbox hasn't been
        // started. For example, three lootboxes of which one has no delivery, one a running
        // delivery and one a claimable delivery give Closed, Unlocking and Claimable, in the order
        // of the cache.
        auto delivery = caches.pendingDeliveries->GetById(lootbox.id);
        lootboxes.push_back(!delivery               ? Lootbox::Closed
                            : delivery->isClaimable ? Lootbox::Claimable
                                                    : Lootbox::Unlocking);
    }
    return lootboxes;
}

std::vector<IBadgeFacts::Task> MetagameBadgeFacts::Quests() const {
    std::vector<Task> tasks;
    for (const MetagameQuest& quest : caches.quests->Quests()) tasks.push_back({quest.IsComplete(), quest.isClaimed});
    return tasks;
}
std::vector<IBadgeFacts::Message> MetagameBadgeFacts::InboxMessages() const {
    std::vector<Message> messages;
    for (const MetagameInbox& one : caches.inbox->InboxMessages()) {
        // IsClaimable stays true after the claim, so a message whose reward is still waiting is
        // one with the first flag set and the second not set.
        messages.push_back({one.createdAt, one.IsClaimable(), one.IsClaimed()});
    }
    return messages;
}

std::optional<IBadgeFacts::ClanMembership> MetagameBadgeFacts::Clan() const {
    // Must come first: the clan is read only if the player has one.
    if (!caches.clan->HasClan()) return std::nullopt;
    const MetagameClan& clan = caches.clan->PlayerClan();
    const MetagameClanMember* self = clan.GetMemberByPlayerId(caches.player->PlayerId());
    // The player can be absent from the member list, and then counts as role index 0.
    return ClanMembership{self ? self->roleIndex : 0, int(clan.membersApplications.size())};
}

bool MetagameBadgeFacts::HasParty() const {
    return caches.party->HasParty();
}

}  // namespace Stratolance
