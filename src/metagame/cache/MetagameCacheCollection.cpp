#include "metagame/cache/MetagameCacheCollection.h"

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

MetagameCacheCollection::MetagameCacheCollection(const RemoteConfigCollection& configs,
                                                 const GameCollections& collections, TickSystem& ticks)
    : player(std::make_unique<MetagamePlayerCache>(configs, ticks)),
      energy(std::make_unique<MetagameEnergyCache>(configs, ticks, *player)),
      aircrafts(std::make_unique<MetagameAircraftsCache>()),
      pendingDeliveries(std::make_unique<MetagamePendingDeliveriesCache>(ticks)),
      consumables(std::make_unique<MetagameConsumablesCache>()),
      store(std::make_unique<MetagameStoreCache>()),
      purchasableItems(std::make_unique<MetagamePurchasableItemsCache>()),
      dailyLoginRewards(std::make_unique<MetagameDailyLoginRewardsCache>()),
      lootboxes(std::make_unique<MetagameLootboxCache>(configs)),
      decals(std::make_unique<MetagameDecalsCache>(configs, ticks)),
      paintJobs(std::make_unique<MetagamePaintJobsCache>()),
      clan(std::make_unique<MetagameClanCache>()),
      iapPiggyBank(std::make_unique<MetagameIAPPiggyBankCache>()),
      matchParams(std::make_unique<MetagameMatchParamsCache>(configs)),
      inbox(std::make_unique<MetagameInboxCache>()),
      leaderboards(std::make_unique<MetagameLeaderboardsCache>(configs, collections.flags)),
      quests(std::make_unique<MetagameQuestsCache>(configs)),
      party(std::make_unique<MetagamePartyCache>()),
      clanWars(std::make_unique<MetagameClanWarsCache>(configs)),
      battlePass(std::make_unique<MetagameBattlePassCache>()),
      militaryContracts(std::make_unique<MetagameMilitaryContractsCache>(configs, *player)),
      stratoCup(std::make_unique<MetagameStratoCupCache>(configs, *this)),
      stratoConquest(std::make_unique<MetagameStratoConquestCache>(configs, *player)),
      armsRace(std::make_unique<MetagameArmsRaceCache>(configs)),
      arena(std::make_unique<MetagameArenaCache>(*player)),
      featureToggles(std::make_unique<MetagameTogglesCache>()),
      playerState(std::make_unique<MetagamePlayerState>(*this)) {}
MetagameCacheCollection::~MetagameCacheCollection() = default;

/// What both replies bring.
template <class Reply>
void MetagameCacheCollection::UpdateCaches(const Reply& reply) {
    player->UpdateCache(reply);
    energy->UpdateCache(reply.player_energy());  // the maximum depends on the player
    aircrafts->UpdateCache(reply.aircrafts());
    consumables->UpdateCache(reply.consumables());
    store->UpdateCache(reply.free_item());
    lootboxes->UpdateCache(reply.lootboxes());
    decals->UpdateCache(reply.decals());
    featureToggles->UpdateCache(reply.feature_toggles());
    matchParams->Restore(player->HasCompletedOnboardingStep("SecondBattleStep"));
    Dravo::PlayerProfile::SetPlayerId(player->PlayerId());
}

void MetagameCacheCollection::HookPlayerCreated(const protos::CreateAccountResponse& reply) {
    UpdateCaches(reply);
    loaded = true;  // as for players who log in: what they do before a reconnection reaches the server after it
}

void MetagameCacheCollection::HookPlayerData(const protos::AuthenticateResponse& reply) {
    if (loaded) return;
    UpdateCaches(reply);
    pendingDeliveries->UpdateCache(reply.pending_deliveries());
    paintJobs->UpdateCache(reply.paint_jobs());
    clan->UpdateCache(reply.clan());
    loaded = true;
}

}  // namespace Stratolance
