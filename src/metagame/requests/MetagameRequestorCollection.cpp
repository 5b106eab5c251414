/*
 * Builds the requestors on one shared set of services and connects them to the events that concern
 * several of them: a lost connection, a purchase that completes late, a new tier and the login.
 * The constructor does all the wiring, and the events then arrive through the callbacks that it
 * has registered. For the login, argument hooks fill in what the client sends, and further hooks
 * pass the result to the caches, the configuration, the leagues and the store. Downloaded
 * configuration documents take a similar path to their owners.
 */
#include "metagame/requests/MetagameRequestorCollection.h"

#include "data/GameCollections.h"
#include "data/RemoteConfigLoader.h"
#include "data/game/InfoUtils.h"
#include "metagame/ads/MetagameAdsRequestor.h"
#include "metagame/aircraft/MetagameAircraftRequestor.h"
#include "metagame/arena/MetagameArenaRequestor.h"
#include "metagame/armsrace/MetagameArmsRaceRequestor.h"
#include "metagame/battlepass/MetagameBattlePassRequestor.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/clans/MetagameClanRequestor.h"
#include "metagame/clanwars/MetagameClanWarsRequestor.h"
#include "metagame/conquest/MetagameStratoConquestRequestor.h"
#include "metagame/consumables/MetagameConsumableRequestor.h"
#include "metagame/consumables/MetagameMetaItemRequestor.h"
#include "metagame/contracts/MetagameMilitaryContractsRequestor.h"
#include "metagame/cup/MetagameStratoCupRequestor.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardRequestor.h"
#include "metagame/decals/MetagameDecalRequestor.h"
#include "metagame/deliveries/MetagameDeliveryRequestor.h"
#include "metagame/energy/MetagameEnergyRequestor.h"
#include "metagame/events/MetagameCalendar.h"
#include "metagame/inbox/MetagameInboxRequestor.h"
#include "metagame/leaderboards/MetagameLeaderboardRequestor.h"
#include "metagame/leagues/MetagameLeagueRequestor.h"
#include "metagame/lootboxes/MetagameLootboxRequestor.h"
#include "metagame/matchmaking/MatchmakingRegion.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/paintjobs/MetagamePaintJobRequestor.h"
#include "metagame/party/MetagamePartyRequestor.h"
#include "metagame/piggybank/MetagameIAPPiggyBankCache.h"
#include "metagame/piggybank/MetagameIAPPiggyBankRequestor.h"
#include "metagame/platform/PlatformSetup.h"
#include "metagame/player/MetagameDivAduzRequestor.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/player/MetagamePlayerRequestor.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/quests/MetagameQuestsRequestor.h"
#include "metagame/reports/MetagameReportsRequestor.h"
#include "metagame/requests/AuthFile.h"
#include "metagame/rewards/MetagameRewardApplier.h"
#include "metagame/store/MetagameFreeItemRequestor.h"
#include "metagame/store/MetagameStoreRequestor.h"
#include "metagame/store/PurchasesIAPImplementation.h"
#include "platform/services/metagameconnection/authentication/MetagameAuthenticationClient.h"
#include "platform/services/metagameconnection/configuration/MetagameConfigurationClient.h"
#include "platform/services/metagameconnection/recovery/LoginController.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/create_account.pb.h"
#include "protocol/economy/iap_piggy_bank.pb.h"
#include "protocol/platform/store/authenticate_or_create_hook_response.pb.h"

namespace Stratolance {

using Harrowen::AccountRecovery::LoginController;
using Harrowen::Authentication::MetagameAuthenticationClient;
using Harrowen::Configuration::MetagameConfigurationClient;
using Harrowen::MetagameBase::Hook;

namespace {

/// Returns a provider that signs in through the platform. Empty if the device has no such service.
Harrowen::AccountRecovery::LoginProvider GooglePlayGamesOfDevice() {
    if (!PlatformSetup::HasGooglePlayGames()) return {};
    // Hands over the platform's login function without calling it here.
    return Harrowen::AccountRecovery::GooglePlayGamesProvider(PlatformSetup::LoginWithGooglePlayGames);
}

}  // namespace

// C++ initialises members in the order of their declaration, not of this list. The class must
// therefore declare rewardApplier before services, services before the requestors, and matchmaking
// before matchmakingRegion, because each is used to build the next. The services hold references,
// so the objects passed in must outlive this one.
MetagameRequestorCollection::MetagameRequestorCollection(IMetagameClient& client,
                                                         IMetagameRequestHandler& requestHandler,
                                                         MetagameCacheCollection& caches,
                                                         RemoteConfigCollection& configs,
                                                         const GameCollections& collections, TickSystem& ticks)
    : rewardApplier(new MetagameRewardApplier(caches, configs)),
      services{client, requestHandler, caches, *rewardApplier, configs, collections, ticks},
      player(new MetagamePlayerRequestor(services)),
      aircraft(new MetagameAircraftRequestor(services)),
      matchmaking(new MetagameMatchmakingRequestor(services)),
      matchmakingRegion(new MatchmakingRegion(caches, *matchmaking)),
      localMatch(new MetagameLocalMatchRequestor(services)),
      purchase(new MetagamePurchaseRequestor(services)),
      energy(new MetagameEnergyRequestor(services)),
      delivery(new MetagameDeliveryRequestor(services)),
      consumable(new MetagameConsumableRequestor(services)),
      lootbox(new MetagameLootboxRequestor(services)),
      decal(new MetagameDecalRequestor(services)),
      paintJob(new MetagamePaintJobRequestor(services)),
      store(new MetagameStoreRequestor(services, StoreIapGetter::GetIap())),
      freeItem(new MetagameFreeItemRequestor(services)),
      dailyLoginReward(new MetagameDailyLoginRewardRequestor(services)),
      metaItems(new MetagameMetaItemRequestor(services)),
      iapPiggyBank(new MetagameIAPPiggyBankRequestor(services)),
      divAduz(new MetagameDivAduzRequestor(services)),
      ads(new MetagameAdsRequestor(services)),
      inbox(new MetagameInboxRequestor(services)),
      leaderboard(new MetagameLeaderboardRequestor(services)),
      leagues(new MetagameLeagueRequestor(services)),
      quests(new MetagameQuestsRequestor(services)),
      clan(new MetagameClanRequestor(services)),
      party(new MetagamePartyRequestor(services)),
      clanWars(new MetagameClanWarsRequestor(services)),
      battlePass(new MetagameBattlePassRequestor(services)),
      militaryContracts(new MetagameMilitaryContractsRequestor(services)),
      reports(new MetagameReportsRequestor(services)),
      stratoCup(new MetagameStratoCupRequestor(services)),
      stratoConquest(new MetagameStratoConquestRequestor(services)),
      armsRace(new MetagameArmsRaceRequestor(services)),
      arena(new MetagameArenaRequestor(services)),
      calendar(new MetagameCalendar(services)),
      authentication(new MetagameAuthenticationClient(client, AuthFile::GetAuthFilePersistency())),
      configuration(new MetagameConfigurationClient(client, AuthFile::GetConfigFilePersistency())),
      accountSync(new LoginController(requestHandler, LoginController::DefaultProviders(GooglePlayGamesOfDevice()))) {
    // A broken connection doesn't end the party at once. Whether it is lost is decided after the
    // reconnect, so a short interruption needn't cost the player the party.
    OnDisconnect.Add([this] { party->AwaitParty(); });
    OnReconnect.Add([this] {
        party->LosePartyUnlessConfirmed();
        quests->GetAnew();
    });
    PlatformSetup::SetPurchaseCheck([this](std::string sku) { return store->CanBuy(std::move(sku)); });
    // Nobody waits for these purchases any more, so their products would stay on sale.
    pendingPurchases =
        store->PendingPurchaseSucceeded.Subscribe([this, &caches](const std::vector<StoreDeliveredItem>& items) {
            // If the contents can't be read, an item of unknown type lets the next screen say that they arrive later.
            caches.player->AddDeliveredItems(items.empty() ? std::vector{StoreDeliveredItem()} : items);
            // Looks at the real items, not at the placeholder that the cache gets. If the contents
            // can't be read, the list is empty and this returns false for each type, so neither
            // battle passes nor piggy bank are fetched below.
            const auto has = [&items](StoreDeliveryType type) {
                return std::ranges::any_of(items, [type](auto& item) { return item.IsOfType(type); });
            };
            if (has(StoreDeliveryType::BattlePass)) battlePass->RefreshBattlePasses(true);
            if (has(StoreDeliveryType::PiggyBank)) {
                // Until the server has answered, there is nothing to buy.
                caches.iapPiggyBank->UpdateCache(protos::IAPPiggyBank());
                // Must come after the reset above, which could otherwise wipe out the answer.
                iapPiggyBank->Get();
            }
            // Doesn't depend on the item types, so the store is also updated if the contents
            // couldn't be read.
            store->GetStoreContent(true);
        });
    // The server has chosen the rewards of calendars and battle passes for the former tier.
    tierChanges = caches.player->AddCacheObserverCallback(
        [this, tier = 0](const MetagamePlayerCache& now) mutable {
            // The callback keeps the last tier between calls, and stores the new one even if it
            // returns early. If the login brings tier 3, before is 0 and nothing is fetched.
            // Another change of the player at tier 3 gives 3 and 3, and again nothing happens. At
            // tier 4, before is 3, so both lists are fetched again.
            const int before = std::exchange(tier, now.Tier());
            if (before == 0 || before == tier) return;  // the first tier comes with the login
            dailyLoginReward->GetActiveTracks();
            battlePass->RefreshBattlePasses(true);
        },
        true);
    // A new account and an existing login send different messages, so each has its own hook for
    // the arguments.
    authentication->createArgHooks.Add(Hook::To<&MetagameRequestorCollection::HookArgCreate>(*this));
    authentication->authenticateArgHooks.Add(Hook::To<&MetagameRequestorCollection::HookArgAuthenticate>(*this));
    authentication->createHooks.Add(Hook::To<&MetagameCacheCollection::HookPlayerCreated>(caches));
    authentication->createHooks.Add(Hook::To<&RemoteConfigCollection::HookPlayerCreated>(configs));
    // Only the login of an existing player has a hook for the leagues. It is added ahead of the
    // one for the caches, so keep this order unless neither depends on what the other changes.
    authentication->authenticateHooks.Add(Hook::To<&MetagameLeagueRequestor::HookPlayerData>(*leagues));
    authentication->authenticateHooks.Add(Hook::To<&MetagameCacheCollection::HookPlayerData>(caches));
    authentication->authenticateHooks.Add(Hook::To<&RemoteConfigCollection::HookPlayerData>(configs));
    // The provider needs the result of either kind of login. The loop compiles only while both
    // hook lists have the same type, because the braces hold plain pointers to them.
    for (auto* hooks : {&authentication->createHooks, &authentication->authenticateHooks}) {
        hooks->Add(Hook::To<&Harrowen::Store::StoreProvider::OnAuthenticateOrCreate>(store->Provider()));
    }
    using DailyRewards = std::vector<Harrowen::DailyLoginRewards::DailyLoginRewardsConfig>;
    // Inside this callback, `configs` is the list that has just arrived and hides the
    // constructor's parameter of the same name.
    configuration->AddConfig<DailyRewards>("dailyLoginRewards", [this](DailyRewards configs) {
        dailyLoginReward->Configs().UpdateConfig(std::move(configs));
    });
    // The captured reference leads to the caller's collection, not to the parameter, so it stays
    // valid after the constructor has returned, as long as that collection exists. The loader is a
    // temporary that lives for one document.
    configuration->AddConfig<MetagameConfigs>(
        RemoteConfigLoader::MetagameConfigField,
        [&configs](MetagameConfigs document) { RemoteConfigLoader(configs).LoadMetagameConfigs(std::move(document)); });
}
MetagameRequestorCollection::~MetagameRequestorCollection() {
    // The check captures this object but is held by PlatformSetup, so it would otherwise call
    // CanBuy on a destroyed collection. Destroy an old collection before creating the next one, or
    // this line removes the check that the new one has set.
    PlatformSetup::SetPurchaseCheck({});
}

protos::CreateAccountArgs MetagameRequestorCollection::HookArgCreate() {
    protos::CreateAccountArgs args;
    args.set_platform(InfoUtils::GetPlatform());
    args.set_version(InfoUtils::GetClientVersion());
    // Takes the region, and is set only for a new account: the arguments for a later login leave
    // it out.
    args.set_locale(InfoUtils::GetRegion());
    return args;
}
// Ignores the player, because these arguments only describe the client. They are built for each
// login, so the version is current after an update of the game.
protos::AuthenticateArgs MetagameRequestorCollection::HookArgAuthenticate(const Harrowen::Authentication::Player&) {
    protos::AuthenticateArgs args;
    args.set_platform(InfoUtils::GetPlatform());
    args.set_version(InfoUtils::GetClientVersion());
    return args;
}

}  // namespace Stratolance
