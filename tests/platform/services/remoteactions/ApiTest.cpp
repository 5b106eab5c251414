/*
 * Lets the rules client talk to a small HTTP server on this machine and checks when it asks,
 * retries, gives up or reports. The server notes each request in calls and sends whatever answer
 * holds at that moment, while both callbacks of the client write to events. Tests change answer
 * between requests and run the world until the lists show the result.
 */
#include "platform/services/remoteactions/Api.h"

#include <gmock/gmock.h>

#include "engine/net/HttpListener.h"
#include "support/Await.h"
#include "support/LogLines.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::RemoteActions;

namespace {

struct RulesApiTest : testing::Test {
    Engine::World world;
    Engine::HttpAnswer answer{.body = R"({"triggers": [{"id": 1, "event_name": "ScreenDisplayed",
        "rules": [{"id": 2, "criteria": [{"id": 3}], "action": {"id": 4}}]}], "actions": [{"id": 4}]})"};
    std::vector<std::string> calls;
    Engine::HttpListener service{"127.0.0.1", 0, [this](const Engine::HttpCall& call) {
                                     calls.push_back(call.path + "?" + std::string(call.Query("player_id")));
                                     return answer;
                                 }};
    PlatformLogger logger{PlatformThreading(), {}, [] { return LogIdentity(); }};
    std::vector<std::string> events;
    // Declared last because ApiAt needs the port and the logger from above. It is therefore also
    // destroyed first, before the list that its callbacks write to.
    std::unique_ptr<Api> api = ApiAt("http://127.0.0.1:" + std::to_string(service.Port()) + "/");

    std::unique_ptr<Api> ApiAt(const std::string& url) {
        PlatformServiceHosts hosts;
        hosts.RemoteActionsHost = url;
        const PlatformNetworking network(hosts, logger, {.ExponentialBackoffMaxAttempts = 1});
        return std::make_unique<Api>(
            network, logger, Api::Player{"game", "me"},
            [this](const ApiConfig& rules) { events.push_back(rules.triggers.at(0).event_name); },
            [this](const RemoteActionsApiError& error) { events.push_back(std::to_string(error.StatusCode)); });
    }
    void WaitForEvents(size_t count, Support::Place place = Support::Place::current()) {
        Support::RunUntil(world, [&] { return events.size() == count; }, place);
    }
};

}  // namespace

TEST_F(RulesApiTest, RetriesUntilTheRulesArrive) {
    answer.status = 503;
    api->GetRules();
    api->GetRules();
    Support::RunUntil(world, [&] { return calls.size() == 3; });
    api->Pause();
    Support::RunUntil(world, [&] { return calls.size() >= 3; });
    world.RunFor(1);
    answer.status = 200;
    api->Resume();
    // A 503 must not be reported: with one in events, this wait would end at once and the next
    // line would find "503".
    WaitForEvents(1);
    EXPECT_EQ(events.back(), "ScreenDisplayed");
    // The first part of Player ends up in the path. The second is the value of player_id, which
    // the handler puts behind the question mark.
    EXPECT_EQ(calls.back(), "/api/v1/tenants/game/rules?me");

    for (const char* unusable : {"nonsense", "{}"}) {
        answer.body = unusable;
        const size_t before = events.size();
        api->GetRules();
        WaitForEvents(before + 1);
        // An answer that can't be used is reported as an error although its status is 200.
        EXPECT_EQ(events.back(), "200") << unusable;
    }
}

TEST_F(RulesApiTest, StopsRequestingAfterARefusal) {
    answer.status = 404;
    api->GetRules();
    WaitForEvents(1);
    EXPECT_EQ(events.back(), "404");
    api->GetRules();
    world.RunFor(1);
    EXPECT_EQ(calls.size(), 1u);
}

TEST_F(RulesApiTest, DoesNotRetryWithAnInvalidAddress) {
    api = ApiAt("127.0.0.1:" + std::to_string(service.Port()));
    Support::LogLines& lines = Support::LogLines::Of(world);
    api->GetRules();
    WaitForEvents(1);
    api->GetRules();
    world.RunFor(5);
    EXPECT_EQ(events.size(), 1u);
    EXPECT_THAT(lines.Take(), testing::ElementsAre(testing::HasSubstr("RemoteActionsHost")));
}

TEST_F(RulesApiTest, DoesNothingWithoutTheService) {
    api = ApiAt("");
    api->GetRules();
    world.RunFor(1);
    EXPECT_TRUE(events.empty());
}
