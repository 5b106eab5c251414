/*
 * Builds the table of metagame routes and answers each request from it. The constructor lets every
 * feature register its handlers, and Answer finds one by the route name without its first word,
 * then returns the encoded reply. The table keeps views of the names rather than copies, so the
 * names have to outlive it, as string literals do.
 */
#include "standins/metagame/Routes.h"

#include "engine/base/Log.h"

namespace Stratolance::Local {

Routes::Routes() {
    AddAccountRecoveryRoutes(*this);
    AddAdsRoutes(*this);
    AddAuthenticationRoutes(*this);
    AddConfigurationRoutes(*this);
    AddPlayerRoutes(*this);
    AddProfileRoutes(*this);
    AddAircraftRoutes(*this);
    AddLootboxRoutes(*this);
    AddCosmeticRoutes(*this);
    AddItemRoutes(*this);
    AddStoreRoutes(*this);
    AddDailyRewardRoutes(*this);
    AddPiggyBankRoutes(*this);
    AddMatchmakingRoutes(*this);
    AddPartyRoutes(*this);
    AddLeaderboardRoutes(*this);
    AddClanRoutes(*this);
    AddClanWarRoutes(*this);
    AddQuestRoutes(*this);
    AddInboxRoutes(*this);
    AddBattlePassRoutes(*this);
    AddContractRoutes(*this);
    AddCupRoutes(*this);
    AddArmsRaceRoutes(*this);
    AddConquestRoutes(*this);
    AddArenaRoutes(*this);
}

std::string Routes::Answer(Request& request, const Quenza::QuenzaServerRequest& sent) const {
    // Without a dot, find returns npos, and npos + 1 is 0, so the whole route is the name.
    const std::string_view name = std::string_view(sent.route).substr(sent.route.find('.') + 1);
    const auto route = routes.find(name);
    // Called only for its login check. Unknown routes need a login too, so strangers can't get the
    // empty answers below.
    if (route == routes.end() || forPlayers.contains(name)) request.Player();
    if (route != routes.end()) return route->second(request, sent);
    const auto names = [&](std::string_view word) { return name.find(word) != std::string_view::npos; };
    if (names("purchase") || names("buy") || names("storeHandler") || names("CheatsHandler")) {
        throw Refusal(Codes::BadRequest, "There is no route " + sent.route);
    }
    Engine::Log(Engine::LogLevel::Warning,
                "[LocalServer] " + sent.route.substr(0, 100) + " is unknown and gets an empty answer");
    // An empty object is valid JSON, while an empty body is a valid protobuf message with default
    // values.
    return sent.json ? "{}" : "";
}

}  // namespace Stratolance::Local
