/*
 * Runs the report client against an HTTP listener on this machine, so a test sees the path and
 * body that arrive and the result that comes back. A test sets up the answer, sends a report and
 * waits for it with Support::Await. Only after that wait are the recorded path and body compared.
 */
#include "platform/services/userreport/UserReport.h"

#include <gmock/gmock.h>

#include "engine/net/HttpListener.h"
#include "support/Await.h"

using namespace Harrowen::Platform;

namespace {

/// A fake service that always returns the same answer and records the last request.
struct UserReportTest : testing::Test {
    Engine::World world;
    Engine::HttpAnswer answer{.body = R"({"report_id": "r1"})"};
    std::string path, body;
    // Port 0 lets the system pick a free port. The listener's callback uses answer, path and body,
    // so they stay declared above it and outlive it.
    Engine::HttpListener service{"127.0.0.1", 0, [this](const Engine::HttpCall& call) {
                                     path = call.path;
                                     body = call.body;
                                     return answer;
                                 }};
    PlatformLogger logger{PlatformThreading(), {}, [] { return LogIdentity(); }};
    // Members are built in the order of declaration, and Hosts() asks the listener for its port,
    // so service has to come before network.
    PlatformNetworking network{Hosts(), logger, {.ExponentialBackoffMaxAttempts = 1}};
    UserReport reports{network, logger, {"game:staging", "DE"}};

    PlatformServiceHosts Hosts() const {
        PlatformServiceHosts hosts;
        hosts.UserReportHost = "http://127.0.0.1:" + std::to_string(service.Port());
        return hosts;
    }
    // Changes the status alone, so a body set by the test stays in place for the next call.
    std::string FailureWith(int status) {
        answer.status = status;
        const auto sent = reports.SendPlayerReport({}, "you", "You");
        const auto result = Support::Await(world, sent);
        if (result.IsSuccessful()) return "none";
        try {
            std::rethrow_exception(result.Exception());
        } catch (const std::exception& error) {
            return error.what();
        }
    }
};

}  // namespace

TEST_F(UserReportTest, SendsWhoReportedWhom) {
    network.SetPlatformHeader(PlatformHeaders::PlayerId, "me");
    const ReportComplaint complaint{{ReportReason::Spam, ReportReason::HateSpeech}, "all day", std::nullopt};
    const auto sent = reports.SendChatMessageReport(complaint, "you", "m7", "buy!", 12);
    const auto result = Support::Await(world, sent);
    ASSERT_TRUE(result.IsSuccessful());
    EXPECT_EQ(result.Value().ReportId, "r1");
    EXPECT_EQ(path, "/user-report/chat-message");
    EXPECT_EQ(body,
              R"({"account_id":"me","reason":["Spam","HateSpeech"],"tenant_id":"game:staging","message":"all day",)"
              R"("email":null,"reported_account_id":"you","message_id":"m7","chat_message":"buy!",)"
              R"("message_timestamp":"12","country":"DE"})");
}

TEST_F(UserReportTest, ReportsWhyAReportFailed) {
    EXPECT_EQ(FailureWith(401), "unauthorized");
    EXPECT_EQ(FailureWith(500), "internal server error");
    EXPECT_EQ(FailureWith(201), "unexpected error: 201");
    // With status 200 an unreadable body still counts as success, whereas 201 above is an error.
    answer.body = "nothing to read";
    EXPECT_EQ(FailureWith(200), "none");
}
