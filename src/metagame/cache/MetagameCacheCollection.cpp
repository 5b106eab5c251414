/*
 * Builds the caches of the player's account and fills them from the server's answers.
 * HookPlayerCreated and HookPlayerData share UpdateCaches, which fills the player cache first
 * because later steps read from it; a login then adds deliveries, paint jobs and the clan. Both
 * hooks set `loaded`, after which a login leaves the caches alone apart from the chat ban.
 * Balances take a separate path: HookPlayerData notes them in `atLogin`, and DifferFromLogin
 * compares them with the player cache.
 */
#include "metagame/cache/MetagameCacheCollection.h"

#include "core/preferences/EnvPlayerPrefs.h"
#include "data/GameCollections.h"
#include "libs/installation/PlayerProfile.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardsCache.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/facts/MetagamePlayerState.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/matchmaking/MetagameMatchParamsCache.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/piggybank/MetagameIAPPiggyBankCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/player/MetagameTogglesCache.h"
#include "metagame/quests/MetagameQuestsCache.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "metagame/store/MetagameStoreCache.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/create_account.pb.h"

namespace Stratolance {

// Members are built in the order of their declaration in the header, not of this list. `player`
// has to stay first, because several other caches receive a reference to it. `stratoCup` gets the
// whole collection while the members declared after it don't exist yet, so its constructor must
// not use those. `playerState` is declared last and finds all caches built.
MetagameCacheCollection::MetagameCacheCollection(const RemoteConfigCollection& configs,
                                                 const GameCollections& collections, TickSystem& ticks)
    : player(new MetagamePlayerCache(configs, ticks)),
      energy(new MetagameEnergyCache(configs, ticks, *player)),
      aircrafts(new MetagameAircraftsCache()),
      pendingDeliveries(new MetagamePendingDeliveriesCache(ticks)),
      consumables(new MetagameConsumablesCache()),
      store(new MetagameStoreCache()),
      purchasableItems(new MetagamePurchasableItemsCache()),
      dailyLoginRewards(new MetagameDailyLoginRewardsCache()),
      lootboxes(new MetagameLootboxCache(configs)),
      decals(new MetagameDecalsCache(configs, ticks)),
      paintJobs(new MetagamePaintJobsCache()),
      clan(new MetagameClanCache()),
      iapPiggyBank(new MetagameIAPPiggyBankCache()),
      matchParams(new MetagameMatchParamsCache(configs)),
      inbox(new MetagameInboxCache()),
      leaderboards(new MetagameLeaderboardsCache(configs, collections.flags)),
      quests(new MetagameQuestsCache(configs)),
      party(new MetagamePartyCache()),
      clanWars(new MetagameClanWarsCache(configs)),
      battlePass(new MetagameBattlePassCache()),
      militaryContracts(new MetagameMilitaryContractsCache(configs, *player)),
      stratoCup(new MetagameStratoCupCache(configs, *this)),
      stratoConquest(new MetagameStratoConquestCache(configs, *player)),
      armsRace(new MetagameArmsRaceCache(configs)),
      arena(new MetagameArenaCache(*player)),
      featureToggles(new MetagameTogglesCache()),
      playerState(new MetagamePlayerState(*this)) {}
// Defined here because the header only forward-declares the cache classes, and deleting them needs
// their full definitions.
MetagameCacheCollection::~MetagameCacheCollection() = default;

/// Updates the caches that are filled both for a new account and at a login.
template <class Reply>
void MetagameCacheCollection::UpdateCaches(const Reply& reply) {
    // Has to come first: the player's id, the maximum energy and the onboarding progress below are
    // all read from this cache.
    player->UpdateCache(reply);
    EnvPlayerPrefs::BelongTo(player->PlayerId());
    consumables->RestoreLoadouts();
    energy->UpdateCache(reply.player_energy());  // needs the player cache, which the maximum depends on
    aircrafts->UpdateCache(reply.aircrafts());
    consumables->UpdateCache(reply.consumables());
    store->UpdateCache(reply.free_item());
    lootboxes->UpdateCache(reply.lootboxes());
    decals->UpdateCache(reply.decals());
    featureToggles->UpdateCache(reply.feature_toggles());
    matchParams->Restore(player->HasCompletedOnboardingStep("SecondBattleStep"));
    Dravo::PlayerProfile::SetPlayerId(player->PlayerId());
}

// Fills only the shared part. Deliveries, paint jobs and the clan keep the state that their
// constructors gave them.
void MetagameCacheCollection::HookPlayerCreated(const protos::CreateAccountResponse& reply) {
    UpdateCaches(reply);
    loaded = true;  // so that a reconnection doesn't overwrite changes that the server hasn't received yet
}

void MetagameCacheCollection::HookPlayerData(const protos::AuthenticateResponse& reply) {
    // Stands before the check of `loaded`, so that a reconnection renews the balances too. If the
    // cache holds 500 coins and the server now names 700, the cache keeps 500 and DifferFromLogin
    // returns true.
    atLogin = {reply.player_soft_currency(), reply.player_hard_currency(), reply.player_xp()};
    // The server closes the connection when it bans a player from the chat or lifts the ban, so that the game logs in
    // again and learns about it.
    if (loaded) return player->UpdateChatBan(reply);
    UpdateCaches(reply);
    pendingDeliveries->UpdateCache(reply.pending_deliveries());
    paintJobs->UpdateCache(reply.paint_jobs());
    clan->UpdateCache(reply.clan());
    // Set last: if an update above throws, the next login fills everything again.
    loaded = true;
}

bool MetagameCacheCollection::DifferFromLogin() const {
    // One differing value is enough. With 500 coins, 20 diamonds and 90 experience at the login,
    // earning 1 experience makes this true.
    return atLogin != Savings{player->SoftCurrency(), player->HardCurrency(), player->XP()};
}

}  // namespace Stratolance
