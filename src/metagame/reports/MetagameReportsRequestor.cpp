/*
 * Sends a player's report either to the metagame server or to the platform's report service, as
 * the configuration says. On the platform's path, a coroutine waits for the result and turns it
 * into a call of success or failure. On the other path, the report is converted into a request
 * whose callbacks are passed on unchanged.
 */
#include "metagame/reports/MetagameReportsRequestor.h"

#include "data/RemoteConfigCollection.h"
#include "data/game/PlayerReportData.h"
#include "libs/logging/Logger.h"
#include "platform/HarrowenPlatform.h"

namespace Stratolance {

using Harrowen::Platform::UserReport;

/// Sends the report to the platform as a report about a clan, a chat message or a player.
static UserReport::Report SendReport(const UserReport& service, const ReportInfo& report, const std::string& message,
                                     const std::string& email) {
    Harrowen::Platform::ReportComplaint complaint{.Message = message};
    // Some options, such as Other, have no platform reason. The complaint is then sent with an
    // empty list of reasons.
    if (const auto reason = report.GetPlatformReportReason()) complaint.Reasons.push_back(*reason);
    // The ids that are filled in decide here, not reportType. A squadron id comes before a message
    // id, so a report about a chat message must leave squadronId empty.
    if (!report.squadronId.empty()) {
        return service.SendClanReport(complaint, report.squadronId, report.squadronName, report.squadronDescription,
                                      report.squadronTag);
    }
    if (!report.messageId.empty()) {
        complaint.Email = email;
        return service.SendChatMessageReport(complaint, report.playerId, report.messageId, report.messageText,
                                             report.messageTimestamp);
    }
    return service.SendPlayerReport(complaint, report.playerId, report.playerName);
}

static std::string WhyNotReported(const std::exception_ptr& failure) {
    try {
        // An exception pointer can only be examined by throwing it again, and rethrow_exception
        // must not be given null. Null and exceptions of other types both end as "unknown".
        if (failure) std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        return error.what();
    } catch (...) {
    }
    return "unknown";
}

/// Takes the service as a shared pointer, because the platform may be replaced before the answer arrives.
static Engine::Task<> CreateReportWithPlatform(std::shared_ptr<UserReport> service, ReportInfo report,
                                               std::string message, std::string email, OnSuccess<> success,
                                               OnFailure failure) {
    // The coroutine has its own copies of the report and texts, because the references given to
    // CreateReport may be gone when it continues after this wait.
    const auto result = co_await SendReport(*service, report, message, email);
    if (result.IsSuccessful()) {
        success();
        co_return;
    }
    const std::string reason = WhyNotReported(result.Exception());
    Logger::LogError("CreateReport: {0}", reason);
    // The code is the text of the exception here, not one of a fixed set of codes, so callers
    // shouldn't compare it with constants.
    failure({.code = reason});
}

void MetagameReportsRequestor::CreateReport(const ReportInfo& reportInfo, const std::string& reportMessage,
                                            const std::string& reporterEmail, OnSuccess<> success, OnFailure failure) {
    if (!configs.PlayerReportData().ShouldUsePlatformReportModule()) {
        return CreateReportWithMetagame(reportInfo, reportMessage, std::move(success), std::move(failure));
    }
    const auto* platform = Harrowen::Platform::HarrowenPlatform::SharedInstance();
    // Both the platform and its report service can be absent. In that case failure is called
    // before CreateReport returns.
    if (!platform || !platform->Services().UserReport) {
        Logger::LogError("CreateReport: the platform isn't there");
        return failure({.code = "unavailable"});
    }
    // Nothing waits for the returned task here. The outcome reaches the caller through the
    // callbacks.
    CreateReportWithPlatform(platform->Services().UserReport, reportInfo, reportMessage, reporterEmail,
                             std::move(success), std::move(failure));
}

void MetagameReportsRequestor::CreateReportWithMetagame(const ReportInfo& reportInfo, const std::string& reportMessage,
                                                        OnSuccess<> success, OnFailure failure) {
    protos::CreateReportArgs args;
    // Id, type and metadata all depend on reportType, so it must fit the fields that are filled
    // in. For a chat message, the id is that of the message, and its author is in the metadata.
    args.set_reported_entity_id(reportInfo.GetEntityId());
    args.set_entity_type(reportInfo.GetEntityType());
    args.set_metadata(reportInfo.GetMetadata());
    args.set_reason(reportInfo.GetReportReason());
    args.set_message(reportMessage);
    Request("metagame.reportsHandler.createReport", args, std::move(success), std::move(failure), {.enqueue = false});
}

}  // namespace Stratolance
