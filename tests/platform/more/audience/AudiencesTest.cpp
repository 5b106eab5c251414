/*
 * Runs Audiences against a local HTTP server and checks both directions: the request it sends and
 * how it reads the reply. The handler returns whatever answer holds at that moment and keeps the
 * latest call in asked, so answer must be set before each Fetch and asked is read after it.
 */
#include "platform/more/audience/Audiences.h"

#include <gmock/gmock.h>

#include "engine/net/HttpListener.h"
#include "platform/core/Support.h"
#include "support/Await.h"

using namespace Harrowen::Platform;

TEST(AudiencesTest, FetchesThePlayersAudiences) {
    Engine::World world;
    Engine::HttpAnswer answer;
    Engine::HttpCall asked;
    // The handler refers to answer and asked, so both are declared before the server and outlive
    // it. Port 0 lets the system pick a free port, which Port() then reports.
    Engine::HttpListener server{"127.0.0.1", 0, [&](const Engine::HttpCall& call) {
                                    asked = call;
                                    return answer;
                                }};
    PlatformServiceHosts hosts;
    hosts.AudienceHost = "http://127.0.0.1:" + std::to_string(server.Port());
    const PlatformNetworking network(hosts, Support::QuietLogger(), {.ExponentialBackoffMaxAttempts = 1});
    const Audiences audiences(network, {"game:staging", "me", "token"});

    // Neither status nor body suffices alone: 201 fails despite valid JSON, and 200 fails because
    // its body isn't JSON. Of these cases only 401 has a text of its own.
    struct Case {
        Engine::HttpAnswer answer;
        int status;
        const char* message;
    } cases[] = {
        {{.status = 401, .body = "{}"}, 401, "unauthorized access: "},
        {{.status = 503, .body = "busy"}, 503, "unknown error: raw data: busy; error message: "},
        {{.status = 201, .body = "{}"}, 201, "unknown error: raw data: {}; error message: "},
        {{.status = 200, .body = "<html>"}, 200, "unknown error: raw data: <html>; error message: "},
    };
    for (const Case& one : cases) {
        answer = one.answer;
        const auto fetching = audiences.Fetch({});
        const auto& result = Support::Await(world, fetching);
        ASSERT_FALSE(result.IsSuccessful());
        try {
            // This call never returns normally, so a failure of another type leaves the try block
            // and fails the test.
            std::rethrow_exception(result.Exception());
        } catch (const AudienceException& error) {
            EXPECT_EQ(error.StatusCode, one.status);
            EXPECT_THAT(error.what(), testing::StartsWith(one.message));
        }
    }

    answer = {.body = R"({"segments": [{"id": 7, "is_default": true}]})"};
    const auto fetching = audiences.Fetch({{"level", 3}});
    const auto& found = Support::Await(world, fetching).Value();
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].Id, 7);
    EXPECT_TRUE(found[0].IsDefault);
    EXPECT_EQ(asked.path, "/api/v1/segments/evaluate");
    EXPECT_EQ(asked.Header("Authorization"), "keypair token");
    EXPECT_EQ(asked.body, R"({"tenant_id":"game:staging","player_id":"me","attributes":{"level":3}})");
}
