/*
 * Checks what a report sends to the server and how its refusal reaches the caller. A setting can
 * hand player reports to the platform instead, and then no request goes out.
 */
#include "data/game/PlayerReportData.h"
#include "metagame/Support.h"
#include "metagame/clans/MetagameClan.h"
#include "metagame/reports/MetagameReportsRequestor.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

TEST_F(MetagameTest, ReportsContainWhatThePlayerSaw) {
    ReportInfo message;
    message.reportType = ReportInfo::ReportType::Chat;
    message.playerId = "p1";
    message.playerName = "Bad \"Boy\"";
    message.messageId = "m1";
    message.messageText = "Hi";
    message.messageTimestamp = 123;
    message.reportOption = ReportOption::Doxxing;
    requestors.reports->CreateReport(message, "He told where I live", "me@example.org", success, failure);
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.reportsHandler.createReport"));
    const auto& args = client.Argument<protos::CreateReportArgs>();
    // For a chat report the message is the reported entity. The player appears only in the
    // metadata, where quotes in the name must be escaped to keep the JSON valid.
    EXPECT_EQ(args.reported_entity_id(), "m1");
    EXPECT_EQ(args.entity_type(), protos::EntityType::ChatMessageEntity);
    EXPECT_EQ(args.reason(), protos::Reason::Other);
    EXPECT_EQ(args.metadata(),
              R"({"PlayerName":"Bad \"Boy\"","PlayerId":"p1","MessageText":"Hi","MessageTimestamp":123})");
    client.Refuse("QV-500");
    RunFrame();
    EXPECT_THAT(failures, ElementsAre("QV-500"));
    // A refused report calls the failure callback but doesn't restart the game.
    EXPECT_EQ(app.restarts, 0);
}

TEST_F(MetagameTest, PlatformReportsRequireThePlatform) {
    Configure(configs.PlayerReportData(), R"({"ShouldUsePlatformReportModule": true})");
    // With the platform module switched on, the server must not get the report, and the player
    // must not be told that it succeeded.
    requestors.reports->CreateReport(ReportInfo::CreatePlayerReportInfo("p1", "Rival"), "Text", "", success, failure);
    RunFrame();
    EXPECT_THAT(client.Routes(), IsEmpty());
    EXPECT_EQ(successes, 0);
}

}  // namespace
