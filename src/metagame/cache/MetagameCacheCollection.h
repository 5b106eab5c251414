#pragma once

#include <memory>

namespace protos {
class AuthenticateResponse;
class CreateAccountResponse;
}  // namespace protos

namespace Stratolance {

class GameCollections;
class IPlayerState;
class MetagameAircraftsCache;
class MetagameArenaCache;
class MetagameArmsRaceCache;
class MetagameBattlePassCache;
class MetagameClanCache;
class MetagameClanWarsCache;
class MetagameConsumablesCache;
class MetagameDailyLoginRewardsCache;
class MetagameDecalsCache;
class MetagameEnergyCache;
class MetagameIAPPiggyBankCache;
class MetagameInboxCache;
class MetagameLeaderboardsCache;
class MetagameLootboxCache;
class MetagameMatchParamsCache;
class MetagameMilitaryContractsCache;
class MetagamePaintJobsCache;
class MetagamePartyCache;
class MetagamePendingDeliveriesCache;
class MetagamePlayerCache;
class MetagamePurchasableItemsCache;
class MetagameQuestsCache;
class MetagameStoreCache;
class MetagameStratoConquestCache;
class MetagameStratoCupCache;
class MetagameTogglesCache;
class RemoteConfigCollection;
class TickSystem;

/// Everything that the client knows of the player's account: caches.player->Name(). The login fills it; lives as long
/// as one run of the game. Include the header of the cache that you use.
class MetagameCacheCollection {
public:
    MetagameCacheCollection(const RemoteConfigCollection& configs, const GameCollections& collections,
                            TickSystem& ticks);
    ~MetagameCacheCollection();

    const std::unique_ptr<MetagamePlayerCache> player;
    const std::unique_ptr<MetagameEnergyCache> energy;
    const std::unique_ptr<MetagameAircraftsCache> aircrafts;
    const std::unique_ptr<MetagamePendingDeliveriesCache> pendingDeliveries;
    const std::unique_ptr<MetagameConsumablesCache> consumables;
    const std::unique_ptr<MetagameStoreCache> store;
    const std::unique_ptr<MetagamePurchasableItemsCache> purchasableItems;
    const std::unique_ptr<MetagameDailyLoginRewardsCache> dailyLoginRewards;
    const std::unique_ptr<MetagameLootboxCache> lootboxes;
    const std::unique_ptr<MetagameDecalsCache> decals;
    const std::unique_ptr<MetagamePaintJobsCache> paintJobs;
    const std::unique_ptr<MetagameClanCache> clan;
    const std::unique_ptr<MetagameIAPPiggyBankCache> iapPiggyBank;
    const std::unique_ptr<MetagameMatchParamsCache> matchParams;
    const std::unique_ptr<MetagameInboxCache> inbox;
    const std::unique_ptr<MetagameLeaderboardsCache> leaderboards;
    const std::unique_ptr<MetagameQuestsCache> quests;
    const std::unique_ptr<MetagamePartyCache> party;
    const std::unique_ptr<MetagameClanWarsCache> clanWars;
    const std::unique_ptr<MetagameBattlePassCache> battlePass;
    const std::unique_ptr<MetagameMilitaryContractsCache> militaryContracts;
    const std::unique_ptr<MetagameStratoCupCache> stratoCup;
    const std::unique_ptr<MetagameStratoConquestCache> stratoConquest;
    const std::unique_ptr<MetagameArmsRaceCache> armsRace;
    const std::unique_ptr<MetagameArenaCache> arena;
    const std::unique_ptr<MetagameTogglesCache> featureToggles;

    /// What the configuration's rules ask about the player: aircraft.IsLocked(ranks, *caches.playerState).
    const std::unique_ptr<IPlayerState> playerState;

    // The login's hooks

    void HookPlayerCreated(const protos::CreateAccountResponse& reply);
    /// Only the first time: after a reconnection the caches are ahead of the server.
    void HookPlayerData(const protos::AuthenticateResponse& reply);

private:
    template <class Reply>
    void UpdateCaches(const Reply& reply);

    bool loaded = false;
};

}  // namespace Stratolance
