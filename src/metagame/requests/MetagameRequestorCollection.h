#pragma once

#include <memory>

#include "engine/base/Event.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Harrowen::AccountRecovery {
class LoginController;
}
namespace Harrowen::Authentication {
class MetagameAuthenticationClient;
struct Player;
}  // namespace Harrowen::Authentication
namespace Harrowen::Configuration {
class MetagameConfigurationClient;
}
namespace protos {
class AuthenticateArgs;
class CreateAccountArgs;
}  // namespace protos

namespace Stratolance {

class MatchmakingRegion;
class MetagameAdsRequestor;
class MetagameAircraftRequestor;
class MetagameArenaRequestor;
class MetagameArmsRaceRequestor;
class MetagameBattlePassRequestor;
class MetagameClanRequestor;
class MetagameClanWarsRequestor;
class MetagameConsumableRequestor;
class MetagameDailyLoginRewardRequestor;
class MetagameDecalRequestor;
class MetagameDeliveryRequestor;
class MetagameDivAduzRequestor;
class MetagameEnergyRequestor;
class MetagameFreeItemRequestor;
class MetagameIAPPiggyBankRequestor;
class MetagameInboxRequestor;
class MetagameLeaderboardRequestor;
class MetagameLeagueRequestor;
class MetagameLocalMatchRequestor;
class MetagameLootboxRequestor;
class MetagameMatchmakingRequestor;
class MetagameMetaItemRequestor;
class MetagameMilitaryContractsRequestor;
class MetagamePaintJobRequestor;
class MetagamePartyRequestor;
class MetagamePlayerRequestor;
class MetagamePurchaseRequestor;
class MetagameQuestsRequestor;
class MetagameReportsRequestor;
class MetagameStoreRequestor;
class MetagameStratoConquestRequestor;
class MetagameStratoCupRequestor;

/// Everything that can be asked of the server: requestors.aircraft->SelectAircraft(id). Made with the first connection;
/// lives as long as one run of the game. Include the header of the requestor that you use.
class MetagameRequestorCollection {
public:
    MetagameRequestorCollection(IMetagameClient& client, IMetagameRequestHandler& requestHandler,
                                MetagameCacheCollection& caches, RemoteConfigCollection& configs,
                                const GameCollections& collections, TickSystem& ticks);
    ~MetagameRequestorCollection();

    const std::unique_ptr<MetagameRewardApplier> rewardApplier;
    const MetagameServices services;

    const std::unique_ptr<MetagamePlayerRequestor> player;
    const std::unique_ptr<MetagameAircraftRequestor> aircraft;
    const std::unique_ptr<MetagameMatchmakingRequestor> matchmaking;
    const std::unique_ptr<MatchmakingRegion> matchmakingRegion;
    const std::unique_ptr<MetagameLocalMatchRequestor> localMatch;
    const std::unique_ptr<MetagamePurchaseRequestor> purchase;
    const std::unique_ptr<MetagameEnergyRequestor> energy;
    const std::unique_ptr<MetagameDeliveryRequestor> delivery;
    const std::unique_ptr<MetagameConsumableRequestor> consumable;
    const std::unique_ptr<MetagameLootboxRequestor> lootbox;
    const std::unique_ptr<MetagameDecalRequestor> decal;
    const std::unique_ptr<MetagamePaintJobRequestor> paintJob;
    const std::unique_ptr<MetagameStoreRequestor> store;
    const std::unique_ptr<MetagameFreeItemRequestor> freeItem;
    const std::unique_ptr<MetagameDailyLoginRewardRequestor> dailyLoginReward;
    const std::unique_ptr<MetagameMetaItemRequestor> metaItems;
    const std::unique_ptr<MetagameIAPPiggyBankRequestor> iapPiggyBank;
    const std::unique_ptr<MetagameDivAduzRequestor> divAduz;
    const std::unique_ptr<MetagameAdsRequestor> ads;
    const std::unique_ptr<MetagameInboxRequestor> inbox;
    const std::unique_ptr<MetagameLeaderboardRequestor> leaderboard;
    const std::unique_ptr<MetagameLeagueRequestor> leagues;
    const std::unique_ptr<MetagameQuestsRequestor> quests;
    const std::unique_ptr<MetagameClanRequestor> clan;
    const std::unique_ptr<MetagamePartyRequestor> party;
    const std::unique_ptr<MetagameClanWarsRequestor> clanWars;
    const std::unique_ptr<MetagameBattlePassRequestor> battlePass;
    const std::unique_ptr<MetagameMilitaryContractsRequestor> militaryContracts;
    const std::unique_ptr<MetagameReportsRequestor> reports;
    const std::unique_ptr<MetagameStratoCupRequestor> stratoCup;
    const std::unique_ptr<MetagameStratoConquestRequestor> stratoConquest;
    const std::unique_ptr<MetagameArmsRaceRequestor> armsRace;
    const std::unique_ptr<MetagameArenaRequestor> arena;

    /// Fills the caches and the configuration.
    const std::unique_ptr<Harrowen::Authentication::MetagameAuthenticationClient> authentication;
    const std::unique_ptr<Harrowen::Configuration::MetagameConfigurationClient> configuration;
    /// Ties the account to others that the player has.
    const std::unique_ptr<Harrowen::AccountRecovery::LoginController> accountSync;

    // To be raised whenever the connection breaks or the server throws the player out, and when he is logged in again

    Engine::Event<> OnDisconnect, OnReconnect;

private:
    protos::CreateAccountArgs HookArgCreate();
    protos::AuthenticateArgs HookArgAuthenticate(const Harrowen::Authentication::Player& player);

    Engine::Subscription pendingPurchases;
};

}  // namespace Stratolance
