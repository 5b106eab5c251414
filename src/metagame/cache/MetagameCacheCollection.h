#pragma once

#include "engine/base/Owned.h"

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

/// Everything that the client knows about the player's account, for example `caches.player->Name()`. Filled at the
/// login and kept until the game restarts. Include the header of each cache that you use.
class MetagameCacheCollection {
public:
    MetagameCacheCollection(const RemoteConfigCollection& configs, const GameCollections& collections,
                            TickSystem& ticks);
    ~MetagameCacheCollection();

    const Engine::Owned<MetagamePlayerCache> player;
    const Engine::Owned<MetagameEnergyCache> energy;
    const Engine::Owned<MetagameAircraftsCache> aircrafts;
    const Engine::Owned<MetagamePendingDeliveriesCache> pendingDeliveries;
    const Engine::Owned<MetagameConsumablesCache> consumables;
    const Engine::Owned<MetagameStoreCache> store;
    const Engine::Owned<MetagamePurchasableItemsCache> purchasableItems;
    const Engine::Owned<MetagameDailyLoginRewardsCache> dailyLoginRewards;
    const Engine::Owned<MetagameLootboxCache> lootboxes;
    const Engine::Owned<MetagameDecalsCache> decals;
    const Engine::Owned<MetagamePaintJobsCache> paintJobs;
    const Engine::Owned<MetagameClanCache> clan;
    const Engine::Owned<MetagameIAPPiggyBankCache> iapPiggyBank;
    const Engine::Owned<MetagameMatchParamsCache> matchParams;
    const Engine::Owned<MetagameInboxCache> inbox;
    const Engine::Owned<MetagameLeaderboardsCache> leaderboards;
    const Engine::Owned<MetagameQuestsCache> quests;
    const Engine::Owned<MetagamePartyCache> party;
    const Engine::Owned<MetagameClanWarsCache> clanWars;
    const Engine::Owned<MetagameBattlePassCache> battlePass;
    const Engine::Owned<MetagameMilitaryContractsCache> militaryContracts;
    const Engine::Owned<MetagameStratoCupCache> stratoCup;
    const Engine::Owned<MetagameStratoConquestCache> stratoConquest;
    const Engine::Owned<MetagameArmsRaceCache> armsRace;
    const Engine::Owned<MetagameArenaCache> arena;
    const Engine::Owned<MetagameTogglesCache> featureToggles;

    /// The player's data in the form that the configuration's rules need, as in `aircraft.IsLocked(ranks,
    /// *caches.playerState)`.
    const Engine::Owned<IPlayerState> playerState;

    // The login calls the following functions with its answer.

    void HookPlayerCreated(const protos::CreateAccountResponse& reply);
    /// Fills the caches at the first login. After a reconnection, the caches may hold changes that the server hasn't
    /// received yet. So it then only takes over the chat ban, and notes the server's balances for DifferFromLogin.
    void HookPlayerData(const protos::AuthenticateResponse& reply);

    /// True if the player's coins, diamonds or experience aren't those that the server named at the latest login. After
    /// a reconnection, this means that the player has played on another device, unless requests are waiting.
    bool DifferFromLogin() const;

private:
    struct Savings {
        int64_t soft = 0, hard = 0, xp = 0;
        bool operator==(const Savings&) const = default;
    };
    template <class Reply>
    void UpdateCaches(const Reply& reply);

    bool loaded = false;
    /// What the player had at the latest login.
    Savings atLogin;
};

}  // namespace Stratolance
