/*
 * Runs the friends client against an HTTP listener on the local machine and checks both what is
 * sent and how answers are read. The listener writes a request into one string and replies with
 * the answer held by the fixture, so a test sets the answer first, awaits the task, and then looks
 * at the string. The login is completed in the fixture's constructor, so requests need not wait
 * for it.
 */
#include "platform/more/friends/FriendsAPI.h"

#include <gmock/gmock.h>

#include "engine/net/HttpListener.h"
#include "platform/core/Support.h"
#include "support/Await.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Friends;

namespace {

struct FriendsAPITest : testing::Test {
    Engine::World world;
    Engine::HttpAnswer answer;
    std::string asked;
    // Port 0 lets the system choose a free port. Hosts() reads that port while network is being
    // initialised, so the listener must stay declared before network.
    Engine::HttpListener server{"127.0.0.1", 0, [this](const Engine::HttpCall& call) {
                                    asked =
                                        call.method + " " + call.path + std::string(call.Query("cursor")) + call.body;
                                    return answer;
                                }};
    PlatformLogger logger = Support::QuietLogger();
    PlatformNetworking network{Hosts(), logger, {.ExponentialBackoffMaxAttempts = 1}};
    Engine::TaskSource<> login;
    FriendsAPI api{network, logger, login.GetTask()};

    FriendsAPITest() { login.Complete(); }
    PlatformServiceHosts Hosts() const {
        PlatformServiceHosts hosts;
        hosts.FriendsHost = "http://127.0.0.1:" + std::to_string(server.Port());
        return hosts;
    }
    // Turns the outcome into text: success gives an empty string, a failure gives the message of
    // its exception.
    template <class T>
    std::string FailureOf(const Engine::Task<Result<T>>& task, Support::Place place = Support::Place::current()) {
        const Result<T> result = Support::Await(world, task, place);
        if (result.IsSuccessful()) return {};
        try {
            std::rethrow_exception(result.Exception());
        } catch (const std::exception& error) {
            return error.what();
        }
    }
};

}  // namespace

TEST_F(FriendsAPITest, SendsRequestsToTheRightRoutes) {
    const auto check = [&](const auto& task, const std::string& route) {
        EXPECT_EQ(FailureOf(task), "");
        // Emptying the text keeps this request from being mistaken for that of the next check.
        EXPECT_EQ(std::exchange(asked, ""), route);
    };
    const std::string you = R"({"destinationAccountId":"you"})";
    check(api.CreateToken(), "POST /api/v1/invites/token");
    check(api.ClaimToken("t"), R"(POST /api/v1/invites/token/claim{"token":"t"})");
    check(api.CreateRelationshipInvite("you"), "POST /api/v1/invites/create" + you);
    check(api.AcceptRelationshipInvite("you"), "POST /api/v1/invites/accept" + you);
    check(api.CancelRelationshipInvite("you"), "POST /api/v1/invites/cancel" + you);
    check(api.RejectRelationshipInvite("you"), "POST /api/v1/invites/reject" + you);
    check(api.DestroyFriendRelationship("you"), "POST /api/v1/friends/destroy" + you);
    check(api.CreateBlockRelationship("you"), "POST /api/v1/blocks/create" + you);
    check(api.DestroyBlockRelationship("you"), "POST /api/v1/blocks/destroy" + you);
    check(api.ListAllRelationships(), "GET /api/v1/relationships");
    // The cursor is already percent-encoded: %26 arrives as & after one decoding, whereas encoding
    // it again would deliver a%26b. It follows the path directly because the listener joins the
    // two without a separator.
    check(api.ListAllRelationships("a%26b"), "GET /api/v1/relationshipsa&b");
    // A cursor with line breaks fails before a request goes out, so the text emptied by the last
    // check stays empty.
    EXPECT_NE(FailureOf(api.ListAllRelationships("a\r\nb")), "");
    EXPECT_EQ(asked, "");
}

TEST_F(FriendsAPITest, ReadsRelationshipsPageByPage) {
    // The null friend keeps its place as a default Friend, which makes three items, and the absent
    // list of blocks is read as an empty one.
    answer.body = R"({"friends": [{"accountId": "f", "since": "2026-05-01T10:00:00Z"}, null, {"accountId": "g"}],
        "outgoingInvites": [{"accountId": "out"}], "incomingInvites": [{"accountId": "in"}], "nextCursor": "c"})";
    const auto asked = api.ListAllRelationships();
    const Paginated<Relationships> page = Support::Await(world, asked).Value();
    ASSERT_EQ(page.Items.Friends.size(), 3u);
    EXPECT_EQ(page.Items.Friends[0], (Friend{"f", *Engine::DateTime::Parse("2026-05-01T10:00:00Z")}));
    EXPECT_EQ(page.Items.Friends[1], Friend());
    EXPECT_EQ(page.Items.Outgoing, (std::vector<Invite>{{"out"}}));
    EXPECT_EQ(page.Items.Incoming, (std::vector<Invite>{{"in"}}));
    EXPECT_TRUE(page.Items.Blocks.empty());
    EXPECT_EQ(page.NextCursor, "c");
}

TEST_F(FriendsAPITest, TreatsOnlyStatus200AsSuccess) {
    const std::pair<int, const char*> cases[] = {
        {200, ""}, {204, "unexpected error: 204"}, {401, "unauthorized"}, {412, "precondition failed"}};
    for (const auto& [status, failure] : cases) {
        // The body is no JSON on purpose: with status 200 both calls still succeed, so they don't
        // depend on it. Even 204 counts as a failure.
        answer = {.status = status, .body = "no JSON"};
        EXPECT_EQ(FailureOf(api.DestroyFriendRelationship("you")), failure);
        EXPECT_EQ(FailureOf(api.AcceptRelationshipInvite("you")), failure);
    }
}
