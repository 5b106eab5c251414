/*
 * Answers the questions of analytics by reading the caches at the time of the call, and stores
 * nothing itself. Most answers come from the player cache, those about the party from the party
 * cache.
 */
#include "metagame/facts/MetagameAnalyticsFacts.h"

#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/player/MetagamePlayerCache.h"

namespace Stratolance {

const IPlayerState& MetagameAnalyticsFacts::Player() const {
    // Returns a reference to the shared object in the cache collection, not a snapshot, so its
    // answers change along with the caches.
    return *caches.playerState;
}
std::string MetagameAnalyticsFacts::PlayerId() const {
    return caches.player->PlayerId();
}
std::string MetagameAnalyticsFacts::ClanId() const {
    // Analytics gets an empty text for a player without a clan.
    return caches.player->HasClan() ? caches.player->ClanId() : "";
}
int MetagameAnalyticsFacts::LeagueIndex() const {
    return caches.player->LeagueIndex();
}
int MetagameAnalyticsFacts::TotalBattles() const {
    return caches.player->TotalBattles();
}
std::string MetagameAnalyticsFacts::PartyId() const {
    return caches.party->PartyId();
}
int MetagameAnalyticsFacts::PartySize() const {
    return caches.party->PartySize();
}
int64_t MetagameAnalyticsFacts::HardCurrency() const {
    return caches.player->HardCurrency();
}
int64_t MetagameAnalyticsFacts::SoftCurrency() const {
    return caches.player->SoftCurrency();
}
int64_t MetagameAnalyticsFacts::GetCurrencyBalance(std::string_view currencyId) const {
    return caches.player->GetCurrencyBalance(currencyId);
}

}  // namespace Stratolance
