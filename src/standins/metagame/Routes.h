#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>

#include "libs/quenza/QuenzaServer.h"
#include "standins/metagame/Request.h"

namespace Stratolance::Local {

/// What the server answers, by route. Each feature has a file in handlers/ that adds its routes.
class Routes {
public:
    Routes();

    /// For players who have logged in. A route's name goes without its first word: "aircraftHandler.selectAircraft".
    template <class Args, class Reply>
    void Add(const char* route, Reply (*handle)(Request&, const Args&)) {
        AddForStrangers(route, handle);
        forPlayers.insert(route);
    }
    /// The handler itself looks who asks.
    template <class Args, class Reply>
    void AddForStrangers(const char* route, Reply (*handle)(Request&, const Args&)) {
        routes[route] = [handle](Request& request, const Quenza::QuenzaServerRequest& sent) {
            const auto args = sent.Argument<Args>();
            if (!args) throw Refusal(Codes::BadRequest, "The argument of " + sent.route + " can't be read");
            return sent.Encode(handle(request, *args));
        };
    }

    /// The reply's body. Throws a Refusal for what can't be done. A route that nobody added reads as empty, except
    /// where players would believe that they bought something.
    std::string Answer(Request& request, const Quenza::QuenzaServerRequest& sent) const;

private:
    std::map<std::string_view, std::function<std::string(Request&, const Quenza::QuenzaServerRequest&)>> routes;
    std::set<std::string_view> forPlayers;
};

/// Refuses an unknown player and a token that isn't his.
Account& CheckIdentity(Request& request, const std::string& playerId, const std::string& token);
/// For one more device of the player's.
std::string AddDevice(Request& request, const std::string& playerId);

// One for each file in handlers/
void AddAccountRecoveryRoutes(Routes& routes);
void AddAdsRoutes(Routes& routes);
void AddAuthenticationRoutes(Routes& routes);
void AddConfigurationRoutes(Routes& routes);
void AddPlayerRoutes(Routes& routes);
void AddProfileRoutes(Routes& routes);
void AddAircraftRoutes(Routes& routes);
void AddLootboxRoutes(Routes& routes);
void AddCosmeticRoutes(Routes& routes);
void AddItemRoutes(Routes& routes);
void AddStoreRoutes(Routes& routes);
void AddDailyRewardRoutes(Routes& routes);
void AddPiggyBankRoutes(Routes& routes);
void AddMatchmakingRoutes(Routes& routes);
void AddPartyRoutes(Routes& routes);
void AddLeaderboardRoutes(Routes& routes);
void AddClanRoutes(Routes& routes);
void AddClanWarRoutes(Routes& routes);
void AddQuestRoutes(Routes& routes);
void AddInboxRoutes(Routes& routes);
void AddBattlePassRoutes(Routes& routes);
void AddContractRoutes(Routes& routes);
void AddCupRoutes(Routes& routes);
void AddArmsRaceRoutes(Routes& routes);
void AddConquestRoutes(Routes& routes);
void AddArenaRoutes(Routes& routes);

}  // namespace Stratolance::Local
