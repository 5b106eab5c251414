/*
 * Sends complaints about players, clans and chat messages as JSON and turns the answers into
 * results. Each public method only names the kind, the route and the members that describe what is
 * reported. Send adds the members common to all reports and posts the request, and Receive waits
 * for the answer, logs the outcome and returns either the report's id or an error.
 */
#include "platform/services/userreport/UserReport.h"

#include "engine/base/EnumNames.h"
#include "platform/core/networking/ServiceAnswer.h"

namespace Harrowen::Platform {

UserReport::UserReport(const PlatformNetworking& networking, const PlatformLogger& logger, Reporter reporter)
    : networking(networking), logger(logger.Extend("[UserReport]")), reporter(std::move(reporter)) {}

UserReport::Report UserReport::SendChatMessageReport(const ReportComplaint& complaint,
                                                     const std::string& reportedAccountId,
                                                     const std::string& chatMessageId, const std::string& chatMessage,
                                                     int64_t chatMessageTimestamp) const {
    // The timestamp travels as text, not as a JSON number: 1500 becomes "1500".
    return Send("chat message", "chat-message", complaint,
                {{"reported_account_id", reportedAccountId},
                 {"message_id", chatMessageId},
                 {"chat_message", chatMessage},
                 {"message_timestamp", std::to_string(chatMessageTimestamp)}});
}

UserReport::Report UserReport::SendClanReport(const ReportComplaint& complaint, const std::string& reportedClanId,
                                              const std::string& clanName, const std::string& clanDescription,
                                              const std::string& clanTag) const {
    return Send("clan", "clan", complaint,
                {{"reported_clan_id", reportedClanId},
                 {"clan_name", clanName},
                 {"clan_description", clanDescription},
                 {"clan_tag", clanTag}});
}

UserReport::Report UserReport::SendPlayerReport(const ReportComplaint& complaint, const std::string& reportedAccountId,
                                                const std::string& reportedAccountName) const {
    return Send("player", "player", complaint,
                {{"reported_account_id", reportedAccountId}, {"reported_account_name", reportedAccountName}});
}

UserReport::Report UserReport::Send(const std::string& kind, const char* route, const ReportComplaint& complaint,
                                    const Engine::Json& reported) const {
    logger.LogInfo("Sending " + kind + " report...");
    Engine::Json reasons = Engine::Json::array();
    for (ReportReason reason : complaint.Reasons) reasons.push_back(Engine::EnumName(reason));
    Engine::Json body{{"account_id", networking.PlayerId()},
                      {"reason", std::move(reasons)},
                      {"tenant_id", reporter.TenantId},
                      {"message", complaint.Message},
                      {"email", Engine::ToJson(complaint.Email)}};
    // These members are written over the common ones, so a member with the same name would
    // replace, for example, "account_id". The names that the three callers use don't clash. The
    // country is set afterwards and would win in any case.
    for (auto& [name, value] : reported.items()) body[name] = value;
    body["country"] = reporter.Country;
    PlatformRequest request{
        ServiceUrl(networking.Hosts().UserReportHost, {"user-report", route}), "POST", {}, Engine::JsonText(body), {}};
    return Receive(logger, kind, networking.SendRequest<CreateUserReportResponse>(std::move(request)));
}

// Static, with parameters taken by value: the coroutine keeps its own logger, text and task while
// it waits, so it needs neither the UserReport nor the caller's strings after Send has returned.
UserReport::Report UserReport::Receive(PlatformLogger logger, std::string kind, Engine::Task<Response> sent) {
    const Response response = co_await sent;
    // Only 200 counts as success; other codes, even 201 or 204, are reported as failures.
    if (response.Error || response.StatusCode != 200) {
        const std::string message = MeaningOfStatus(response.StatusCode);
        logger.LogError("Failed to send " + kind + " report.", {{"exception", message}});
        // The exception is wrapped in the result instead of being thrown, so callers must look at
        // the result to notice a failure.
        co_return Result<UserReportResult>::Error(std::make_exception_ptr(std::runtime_error(message)));
    }
    // Turns "clan" into "Clan report sent successfully." The sentence is never empty, so its first
    // character can be accessed even if kind is empty.
    std::string sentence = kind + " report sent successfully.";
    sentence[0] = char(std::toupper(sentence[0]));
    logger.LogInfo(sentence);
    // A 200 without readable data is still a success, with an empty id.
    co_return Result<UserReportResult>::Success({response.Data ? response.Data->ReportId : ""});
}

void UserReport::CreateUserReportResponse::Describe(Engine::Fields& fields) {
    fields("report_id", ReportId);
}

}  // namespace Harrowen::Platform
