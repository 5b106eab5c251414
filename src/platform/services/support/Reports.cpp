/*
 * Turns a report object into JSON and posts it to the help desk service, with a log line and an
 * analytics event for the request and for its outcome. The GetModel overrides supply what differs
 * between player, clan and chat reports, and IReport::Model adds the shared part. SubmitReport
 * builds the whole request before it starts the coroutine Send, which waits for the response and
 * then tells the callback.
 */
#include "platform/services/support/Reports.h"

#include "engine/base/Crypto.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Text.h"
#include "engine/net/WebRequest.h"
#include "platform/services/support/CustomerSupportConfiguration.h"
#include "platform/services/support/CustomerSupportLogger.h"

namespace Dravo::Modules::CustomerSupportModule {
namespace {

/// Returns the name in lower case, such as "harassment", or the number if there is no name.
template <class Category>
std::string CategoryName(Category category) {
    const std::string_view name = Engine::EnumName(category);
    return name.empty() ? std::to_string(int(category)) : Engine::ToLower(name);
}

// Nothing is converted here: the offset is appended as fixed text, so the time must already be in
// UTC. A time of 09:30:05.120 ends in "T09:30:05.120+00:00".
std::string ReportTime(Engine::DateTime time) {
    return time.ToString("yyyy-MM-dd'T'HH:mm:ss.fff") + "+00:00";
}

Engine::Json PersonModel(const std::string& id, const std::string& name) {
    return {{"support_id", id}, {"name", name}};
}

void NoteReport(const char* eventId, const char* text, const AnalyticsParameters& parameters) {
    CustomerSupportLogger::LogToConsole(text);
    CustomerSupportLogger::SendAnalyticsEvent(eventId, parameters);
}

// The parameters are taken by value so that the coroutine owns them: it may still be waiting when
// SubmitReport has returned.
Engine::Task<> Send(Engine::WebRequest request, AnalyticsParameters parameters,
                    std::function<void(bool accepted)> callback) {
    const Engine::WebResponse response = co_await request.Send();
    if (response.Ok()) {
        NoteReport("DRAVO_CUSTOMER_SUPPORT_SUBMIT_REPORT_SUCCESS", "Report submission successful", parameters);
    } else {
        CustomerSupportLogger::LogErrorToConsole("Failed to submit web request: " + response.error);
        parameters["error"] = response.error;
        NoteReport("DRAVO_CUSTOMER_SUPPORT_SUBMIT_REPORT_FAILED", "Report submission failed", parameters);
    }
    // Runs last, after the outcome has been logged, and also after a failure, then with false.
    if (callback) callback(response.Ok());
}

}  // namespace

Engine::Json IReport::Model(Engine::Json defendant, std::string_view category) const {
    return {{"claimant", PersonModel(ClaimantPlayerID, ClaimantName)},
            {"defendant", std::move(defendant)},
            {"report_details",
             {{"report_id", Id},
              {"category", category},
              {"reason", ClaimantReportReason},
              {"reported_at", ReportTime(ReportedAt)}}}};
}

Engine::Json PlayerReport::GetModel() const {
    return Model(PersonModel(DefendantPlayerID, DefendantName), CategoryName(ReportCategory));
}
Engine::Json ClanReport::GetModel() const {
    Engine::Json clan = PersonModel(DefendantClanID, DefendantName);
    // Must come before the move below, which gives the object away.
    clan["description"] = DefendantDescription;
    return Model(std::move(clan), CategoryName(ReportCategory));
}
Engine::Json ChatReport::GetModel() const {
    Engine::Json model = Model(PersonModel(DefendantPlayerID, DefendantName), CategoryName(ReportCategory));
    // Sits at the top level, beside "defendant", which here is the author of the message.
    model["comment"] = {
        {"message_id", MessageID}, {"message_text", MessageText}, {"posted_at", ReportTime(MessagePostedAt)}};
    return model;
}

void HelpdeskProxyAPI::SubmitReport(const IReport& report, std::function<void(bool accepted)> callback) {
    // The success and failure events carry the same id and type, so they can be matched with this
    // request.
    const AnalyticsParameters parameters{{"id", report.Id}, {"type", report.Type()}};
    NoteReport("DRAVO_CUSTOMER_SUPPORT_SUBMIT_REPORT_REQUEST", "Request to submit report", parameters);
    const auto& configuration = CustomerSupportConfiguration::Data();
    Engine::WebRequest request;
    // Endpoint() starts with a slash, so a chat report goes to "/api/reports/chat" below the
    // configured address.
    request.url = configuration.ReportsUrl() + "/api/reports" + report.Endpoint();
    request.method = "POST";
    request.headers = {{"Content-Type", "application/json"},
                       {"Authorization", "Basic " + Engine::Base64(configuration.reportsApiKey + ":")}};
    // The report is read completely here, so the caller needn't keep it until the response
    // arrives.
    request.body = Engine::JsonText(report.GetModel());
    request.timeout = Engine::TimeSpan::FromSeconds(10);
    Send(std::move(request), parameters, std::move(callback));
}

}  // namespace Dravo::Modules::CustomerSupportModule
