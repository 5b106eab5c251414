/*
 * Runs a ClansHandler against an HTTP server on the local machine and checks both the requests it
 * sends and what it makes of the answers. The server notes each call as method and path, keeps the
 * last JSON body, and replies with the answer set for that route or else with a common one. A test
 * sets the answers, starts a call, awaits it through Get or FailureOf, and then compares the
 * notes. The handler remembers the rules that Initialize loads, so a test that depends on them has
 * to call Initialize before it reads a clan.
 */
#include "platform/more/clans/ClansHandler.h"

#include <gmock/gmock.h>

#include "engine/net/HttpListener.h"
#include "platform/core/Support.h"
#include "platform/more/clans/ClanBuilder.h"
#include "platform/more/clans/ClanError.h"
#include "support/Await.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Clans;

namespace {

struct ClansHandlerTest : testing::Test {
    Engine::World world;
    // Keyed by method and path as noted in asked, for example "GET /games/G:live". A route without
    // an entry gets the common answer below.
    std::map<std::string, Engine::HttpAnswer> answers;
    Engine::HttpAnswer answer{.body = R"({"success": true})"};
    std::vector<std::string> asked;
    Engine::Json body;
    // The members that this function uses are declared above the server, so they exist before the
    // first call can arrive and outlive the server.
    Engine::HttpListener server{"127.0.0.1", 0, [this](const Engine::HttpCall& call) {
                                    asked.push_back(call.method + " " + call.path);
                                    // A request without a body leaves the previous one in place,
                                    // so compare body right after the call that sent it.
                                    if (!call.body.empty()) body = Engine::ParseJson(call.body);
                                    const auto own = answers.find(asked.back());
                                    return own == answers.end() ? answer : own->second;
                                }};
    PlatformLogger logger = Support::QuietLogger();
    // Hosts() reads the server's port, so the network has to be declared after the server. With a
    // single attempt, a failing answer reaches the test without repeated requests that would upset
    // the notes.
    PlatformNetworking network{Hosts(), logger, {.ExponentialBackoffMaxAttempts = 1}};
    ClansHandler handler{network, "G:live"};

    PlatformServiceHosts Hosts() const {
        PlatformServiceHosts hosts;
        hosts.ClansHost = hosts.ClanRecommendationHost = "http://127.0.0.1:" + std::to_string(server.Port());
        return hosts;
    }
    template <class T>
    T Get(const Engine::Task<Result<T>>& task, Support::Place place = Support::Place::current()) {
        return Support::Await(world, task, place).Value();
    }
    template <class T>
    std::string FailureOf(const Engine::Task<Result<T>>& task, Support::Place place = Support::Place::current()) {
        // Success becomes an empty text, so one comparison covers both outcomes. A failure reads
        // as name and message, such as "ClanNotFound: Clan was not FOUND".
        const Result<T> result = Support::Await(world, task, place);
        return result.IsSuccessful() ? "" : ErrorOf(result.Exception()).what();
    }
};

}  // namespace

TEST_F(ClansHandlerTest, SendsRequestsToTheRightRoutes) {
    const auto check = [&](const auto& task, const std::string& route) {
        EXPECT_EQ(FailureOf(task), "");
        // Taking the notes also empties them. Each check therefore sees just its own request, and
        // fails if the handler sent a second one.
        EXPECT_EQ(std::exchange(asked, {}), std::vector<std::string>{route});
    };
    const std::string clan = "POST /games/G:live/clans/C";
    check(handler.JoinClan("me", "C", "Member", "hi"), clan + "/memberships/application");
    EXPECT_EQ(Engine::JsonText(body), R"({"level":"Member","playerPublicID":"me","message":"hi"})");
    check(handler.ManageMember(MemberAction::Remove, "me", "C", "you"), clan + "/memberships/delete");
    // The requesting player is passed before the clan and the affected player after it, so "me"
    // has to end up as the requestor and "you" as the player.
    EXPECT_EQ(Engine::JsonText(body), R"({"playerPublicID":"you","requestorPublicID":"me"})");
    check(handler.ManageMember(MemberAction::Promote, "me", "C", "you"), clan + "/memberships/promote");
    check(handler.ManageMember(MemberAction::Demote, "me", "C", "you"), clan + "/memberships/demote");
    check(handler.ManageMember(MemberAction::Approve, "me", "C", "you"), clan + "/memberships/application/approve");
    check(handler.ManageMember(MemberAction::Deny, "me", "C", "you"), clan + "/memberships/application/deny");
    check(handler.TransferOwnership("you", "C"), clan + "/transfer-ownership");
    // The slash in the search text must not add a segment to the path.
    check(handler.SearchClans("a/b"), "GET /games/G:live/clans/search");
    check(handler.UpdateClan("me", ClanBuilder("X").Build("C")), "PUT /games/G:live/clans/C");
    // Such ids would leave a segment of the path blank or point one level up, so they have to fail
    // before a request is made. The notes were emptied by the last check and must still be empty
    // after the loop.
    for (const char* id : {"", ".."}) {
        EXPECT_EQ(FailureOf(handler.GetClanById(id)), "Forbidden: Clan has invalid identifier");
        EXPECT_EQ(FailureOf(handler.LeaveClan("me", id)), "Forbidden: Clan has invalid identifier");
    }
    EXPECT_TRUE(asked.empty());
}

TEST_F(ClansHandlerTest, ReadsTheRulesAndThePlayer) {
    answers["GET /games/G:live"].body =
        R"({"success": true, "maxMembers": 30, "cooldownAfterDeny": 3600, "membershipLevels": {"Elder": 2}})";
    // Initialize has to succeed with the player from the GET answer even though a PUT for the same
    // player fails.
    answers["PUT /games/G:live/players/me"] = {.status = 500, .body = ""};
    answers["GET /games/G:live/players/me"].body = R"({"success": true, "publicID": "me"})";
    EXPECT_EQ(Get(handler.Initialize("me")).PublicID, "me");
    EXPECT_EQ(handler.Config().CooldownAfterDenyInSeconds, 3600);

    // No route is set for clan "C", so this common answer serves both the clan and its membership
    // requests below.
    answer.body = R"({"success": true, "publicId": "C", "allowApplication": true, "owner": {"publicID": "o"},
        "roster": [{"level": "Elder", "player": {"publicID": "a", "approver": {"name": "O"}}},
                   {"level": "Odd", "player": {"publicID": "b"}}],
        "memberships": {"pendingApplications": [{"message": "hi", "player": {"publicID": "x"}}]}})";
    const Clan clan = Get(handler.GetClanById("C"));
    EXPECT_EQ(clan.Id, "C");
    // The clan's JSON has no limit of its own; 30 comes from the rules of the game that Initialize
    // loaded.
    EXPECT_EQ(clan.MaxMembers, 30);
    // Applications are allowed but autoJoin is absent, which makes the clan private. With both set
    // to true it is public, as the test of recommendations shows.
    EXPECT_EQ(clan.PrivacySettings, PrivacySettings::Private);
    // The owner isn't part of "roster" in the JSON but is put in front of it: one owner and two
    // members make three.
    ASSERT_EQ(clan.Roster.size(), 3u);
    EXPECT_EQ(clan.Roster[0].MembershipLevelTitle, "Owner");
    // "Elder" is looked up in membershipLevels and gives 2. "Odd" isn't listed there, so that
    // member gets level 0 instead of causing an error.
    EXPECT_EQ(clan.Roster[1].MembershipLevel, 2);
    EXPECT_EQ(clan.Roster[1].ApproverName, "O");
    EXPECT_EQ(clan.Roster[2].MembershipLevel, 0);
    const auto requests = Get(handler.GetClanMembershipRequests("C"));
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0].ClanID, "C");
    EXPECT_EQ(requests[0].MemberID, "x");
}

TEST_F(ClansHandlerTest, LeavesAsOwnerOrAsMember) {
    // LeaveClan chooses its route by this list of owned clans: "mine" is on it and is left as
    // owner, "other" isn't and is left by removing the player's own membership. The result is true
    // just for the owner's route.
    answers["GET /games/G:live/players/me"].body = R"({"success": true, "clans": {"owned": [{"publicID": "mine"}]}})";
    EXPECT_TRUE(Get(handler.LeaveClan("me", "mine")));
    EXPECT_EQ(asked.back(), "POST /games/G:live/clans/mine/leave");
    EXPECT_FALSE(Get(handler.LeaveClan("me", "other")));
    EXPECT_EQ(asked.back(), "POST /games/G:live/clans/other/memberships/delete");
    EXPECT_EQ(Engine::JsonText(body), R"({"playerPublicID":"me","requestorPublicID":"me"})");
}

TEST_F(ClansHandlerTest, ReportsErrorsByName) {
    const std::string notFound = R"({"success": false, "reason": "Clan was not FOUND"})";
    const std::string noIndex = R"({"reason": "text index required"})";
    // The status and the text decide the name together. The same text gives InvalidInputData at
    // 400 and ClanNotFound at 404, the missing index means AppNotFound at 500 but not at 503, and
    // a 401 ignores the body. A 200 whose success is false still counts as a failure.
    const struct {
        int status;
        std::string body, failure;
    } cases[] = {
        {401, notFound, "Forbidden: Unauthorized request to Clans service"},
        {400, notFound, "InvalidInputData: Clan was not FOUND"},
        {404, notFound, "ClanNotFound: Clan was not FOUND"},
        {500, noIndex, "AppNotFound: text index required"},
        {503, noIndex, "ServerError: text index required"},
        {500, "", "ServerError: Unknown reason"},
        {500, "<html>", "ServerError: Deserialization exception for request to Clans service"},
        {200, notFound, "ServerError: An unknown error happened when making a request"},
    };
    for (const auto& one : cases) {
        answer = {.status = one.status, .body = one.body};
        EXPECT_EQ(FailureOf(handler.GetClanById("C")), one.failure);
    }
    // The recommendation route explains errors under "description" instead of "reason", and its
    // 404 refers to the game, not to a clan.
    answer = {.status = 404, .body = R"({"description": "no such game"})"};
    EXPECT_EQ(FailureOf(handler.GetClanRecommendation({})), "AppNotFound: no such game");
}

TEST_F(ClansHandlerTest, FetchesRecommendations) {
    // Optional texts arrive as a pair of Valid and String. Where Valid is false the text is
    // ignored, so the region is empty despite the "x".
    answer.body = R"({"clans": [{"publicID": "C", "region": {"Valid": false, "String": "x"},
        "description": {"Valid": true, "String": "nice"}, "allowApplication": true, "autoJoin": true}]})";
    // The empty first field is left out of the request, and the negative number doesn't reach the
    // service: the numbers sent are 0 and 20.
    const auto clans = Get(handler.GetClanRecommendation({"", "calm", -3}));
    EXPECT_EQ(asked.back(), "POST /clans/games/G:live/recommend");
    EXPECT_EQ(Engine::JsonText(body), R"({"clanMaxPlayers":0,"description":"calm","size":20})");
    ASSERT_EQ(clans.size(), 1u);
    EXPECT_EQ(clans[0].Region, "");
    EXPECT_EQ(clans[0].Description, "nice");
    EXPECT_EQ(clans[0].PrivacySettings, PrivacySettings::Public);

    answer.body = "nonsense";  // An invalid answer isn't treated as an empty list of clans.
    EXPECT_NE(FailureOf(handler.GetClanRecommendation({})), "");
}
