/*
 * Gathers the objects that talk to the metagame server into one owner, so that the rest of the
 * game reaches them through a single reference. The constructor receives the client, the request
 * handler, the caches, the configuration and the tick system, and the members share them through
 * `services`. Feature code then calls a requestor, which sends its request and updates the caches.
 * The login, the configuration download and the account links stand beside the requestors, and two
 * events tell listeners about the state of the connection. The order of the members matters,
 * because C++ constructs them from top to bottom and destroys them from bottom to top.
 */
#pragma once

#include "engine/base/Event.h"
#include "engine/base/Owned.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Harrowen::AccountRecovery {
// These types are only declared, which is enough for the members and signatures below. Code that
// includes this header therefore doesn't depend on the headers of the login, the configuration or
// the individual requestors.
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
class MetagameCalendar;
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

/// All requests to the metagame server, for example `requestors.aircraft->SelectAircraft(id)`. Created with the first
/// connection and kept until the game restarts. Include the header of each requestor that you use.
class MetagameRequestorCollection {
public:
    // The arguments are references and aren't owned here. The reward applier keeps its references
    // to the caches and the configuration, and the free item requestor registers itself with a
    // tick system, so these objects must live at least as long as the collection.
    MetagameRequestorCollection(IMetagameClient& client, IMetagameRequestHandler& requestHandler,
                                MetagameCacheCollection& caches, RemoteConfigCollection& configs,
                                const GameCollections& collections, TickSystem& ticks);
    // Only declared here, because the requestors are incomplete types in this header and their
    // destructors can't be called from it. Defining it inline would force every user to include
    // all the requestors' headers.
    ~MetagameRequestorCollection();

    // Must stay above `services`, and `services` above the requestors. Requestors such as
    // `freeItem` and `store` take the services in their constructors and reach the reward applier
    // through them, so both have to exist first.
    const Engine::Owned<MetagameRewardApplier> rewardApplier;
    const MetagameServices services;

    // The `const` applies to the owning member and not to the requestor. A requestor can't be
    // replaced after construction, but its functions that change state can still be called through
    // it.
    const Engine::Owned<MetagamePlayerRequestor> player;
    const Engine::Owned<MetagameAircraftRequestor> aircraft;
    const Engine::Owned<MetagameMatchmakingRequestor> matchmaking;
    const Engine::Owned<MatchmakingRegion> matchmakingRegion;
    const Engine::Owned<MetagameLocalMatchRequestor> localMatch;
    const Engine::Owned<MetagamePurchaseRequestor> purchase;
    const Engine::Owned<MetagameEnergyRequestor> energy;
    const Engine::Owned<MetagameDeliveryRequestor> delivery;
    const Engine::Owned<MetagameConsumableRequestor> consumable;
    const Engine::Owned<MetagameLootboxRequestor> lootbox;
    const Engine::Owned<MetagameDecalRequestor> decal;
    const Engine::Owned<MetagamePaintJobRequestor> paintJob;
    const Engine::Owned<MetagameStoreRequestor> store;
    const Engine::Owned<MetagameFreeItemRequestor> freeItem;
    const Engine::Owned<MetagameDailyLoginRewardRequestor> dailyLoginReward;
    const Engine::Owned<MetagameMetaItemRequestor> metaItems;
    const Engine::Owned<MetagameIAPPiggyBankRequestor> iapPiggyBank;
    const Engine::Owned<MetagameDivAduzRequestor> divAduz;
    const Engine::Owned<MetagameAdsRequestor> ads;
    const Engine::Owned<MetagameInboxRequestor> inbox;
    const Engine::Owned<MetagameLeaderboardRequestor> leaderboard;
    const Engine::Owned<MetagameLeagueRequestor> leagues;
    const Engine::Owned<MetagameQuestsRequestor> quests;
    const Engine::Owned<MetagameClanRequestor> clan;
    const Engine::Owned<MetagamePartyRequestor> party;
    const Engine::Owned<MetagameClanWarsRequestor> clanWars;
    const Engine::Owned<MetagameBattlePassRequestor> battlePass;
    const Engine::Owned<MetagameMilitaryContractsRequestor> militaryContracts;
    const Engine::Owned<MetagameReportsRequestor> reports;
    const Engine::Owned<MetagameStratoCupRequestor> stratoCup;
    const Engine::Owned<MetagameStratoConquestRequestor> stratoConquest;
    const Engine::Owned<MetagameArmsRaceRequestor> armsRace;
    const Engine::Owned<MetagameArenaRequestor> arena;
    const Engine::Owned<MetagameCalendar> calendar;

    /// The login and the download of the configuration. Their answers fill the caches and the configuration.
    const Engine::Owned<Harrowen::Authentication::MetagameAuthenticationClient> authentication;
    const Engine::Owned<Harrowen::Configuration::MetagameConfigurationClient> configuration;
    /// Links the account to sign-in providers, so that the player can log in to it on other devices.
    const Engine::Owned<Harrowen::AccountRecovery::LoginController> accountSync;

    // ConnectionLoss calls OnDisconnect when the connection is lost or the server logs the player out, and OnReconnect
    // when they are logged in again.

    Engine::Event<> OnDisconnect, OnReconnect;

private:
    protos::CreateAccountArgs HookArgCreate();
    protos::AuthenticateArgs HookArgAuthenticate(const Harrowen::Authentication::Player& player);

    // Declared last, and so destroyed first: the subscriptions are gone before the events and
    // requestors above are destroyed. A new member that a subscription's callback uses belongs
    // above this line.
    Engine::Subscription pendingPurchases, tierChanges;
};

}  // namespace Stratolance
