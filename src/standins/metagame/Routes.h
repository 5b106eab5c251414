#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>

#include "libs/quenza/QuenzaServer.h"
#include "standins/metagame/Request.h"

namespace Stratolance::Local {

/// Calls the handler of each request by its route. Every feature has a file in handlers/, which adds its routes.
class Routes {
public:
    Routes();

    /// Adds a route for players who have logged in. Leave out the first word: "metagame.aircraftHandler.selectAircraft"
    /// is "aircraftHandler.selectAircraft" here.
    template <class Args, class Reply>
    void Add(const char* route, Reply (*handle)(Request&, const Args&)) {
        AddForStrangers(route, handle);
        forPlayers.insert(route);
    }
    /// Adds a route that needs no login. The handler has to check the sender itself.
    template <class Args, class Reply>
    void AddForStrangers(const char* route, Reply (*handle)(Request&, const Args&)) {
        routes[route] = [handle](Request& request, const Quenza::QuenzaServerRequest& sent) {
            auto args = sent.Argument<Args>();
            if (!args) throw Refusal(Codes::BadRequest, "The argument of " + sent.route + " can't be read");
            // Nothing checks unknown fields, but they would be stored and sent to others together with the known ones.
            args->DiscardUnknownFields();
            return sent.Encode(handle(request, *args));
        };
    }

    /// Returns the body of the reply. Throws a Refusal if the handler refuses the request. Unknown routes get an empty
    /// reply. Unknown routes for purchases are refused instead, because the player would otherwise believe that they
    /// bought something.
    std::string Answer(Request& request, const Quenza::QuenzaServerRequest& sent) const;

private:
    std::map<std::string_view, std::function<std::string(Request&, const Quenza::QuenzaServerRequest&)>> routes;
    std::set<std::string_view> forPlayers;
};

/// Returns the account with this id and token. Throws a Refusal if they don't match, or if the account was deleted or
/// banned.
Account& CheckIdentity(Request& request, const std::string& playerId, const std::string& token);
/// Returns a new login token, with which the player can use another device.
std::string AddDevice(Request& request, const std::string& playerId);

// Each of these is in a file of handlers/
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

/// Adds routes with which players can change their own accounts and log in as anybody. For test servers only.
void AddTesterRoutes(Routes& routes);
// The features' parts of AddTesterRoutes
void AddClanWarTests(Routes& routes);
void AddLeagueTests(Routes& routes);
void AddPiggyBankTests(Routes& routes);
void AddQuestTests(Routes& routes);

}  // namespace Stratolance::Local
