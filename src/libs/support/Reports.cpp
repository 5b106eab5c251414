/*
 * Turns reports into JSON and posts them to the help desk's API. Each kind of report describes its
 * defendant and category and passes them to IReport::Model, which adds the claimant and the
 * details that all kinds share. SubmitReport notes the request, prepares everything as text and
 * starts Send, a coroutine that waits for the answer, notes success or failure and then tells the
 * callback. Each of these steps is both logged and sent to analytics.
 */
#include "libs/support/Reports.h"

#include "engine/base/Crypto.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/net/WebRequest.h"
#include "libs/analytics/Analytics.h"

namespace Dravo::Modules::CustomerSupportModule {
namespace {

/// "harassment"; numbers for what has no name.
template <class Category>
std::string CategoryName(Category category) {
    // EnumName gives an empty text for a value without a name, so an unnamed category 7 is sent as
    // "7".
    const std::string_view name = Engine::EnumName(category);
    return name.empty() ? std::to_string(int(category)) : Engine::ToLower(name);
}

// The time must already be in UTC, because the offset is only appended and nothing is converted.
// Half past nine in the evening ends in "T21:30:00.000+00:00".
std::string ReportTime(Engine::DateTime time) {
    return time.ToString("yyyy-MM-dd'T'HH:mm:ss.fff") + "+00:00";
}

Engine::Json PersonModel(const std::string& id, const std::string& name) {
    return {{"support_id", id}, {"name", name}};
}

void NoteReport(const char* eventId, const std::string& text, const AnalyticsParameters& parameters) {
    Engine::Log(Engine::LogLevel::Info, "[CustomerSupport] " + text);
    Analytics::SendEvent(eventId, parameters);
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
    // Only clans have a description, so it is added to the defendant before the shared model is
    // built around it.
    clan["description"] = DefendantDescription;
    return Model(std::move(clan), CategoryName(ReportCategory));
}
Engine::Json ChatReport::GetModel() const {
    Engine::Json model = Model(PersonModel(DefendantPlayerID, DefendantName), CategoryName(ReportCategory));
    // The message stands at the top level, next to "report_details", and has its own time besides
    // that of the report.
    model["comment"] = {
        {"message_id", MessageID}, {"message_text", MessageText}, {"posted_at", ReportTime(MessagePostedAt)}};
    return model;
}

void HelpdeskProxyAPI::SubmitReport(const IReport& report, std::function<void(bool accepted)> callback) const {
    NoteReport("DRAVO_CUSTOMER_SUPPORT_SUBMIT_REPORT_REQUEST", "Request to submit report",
               {{"id", report.Id}, {"type", report.Type()}});
    // An empty address stays an empty URL instead of becoming a bare path. The key is the user
    // name of Basic authentication and the password is empty, so the colon must stay even with
    // nothing after it. The model is built here, so the report needn't outlive this call.
    Send(address.empty() ? "" : address + "/api/reports" + report.Endpoint(),
         "Basic " + Engine::Base64(reportsApiKey + ":"), Engine::JsonText(report.GetModel()), report.Id, report.Type(),
         std::move(callback));
}

// The texts are taken by value because the coroutine still uses them after the wait, when the
// caller's variables may be gone.
Engine::Task<> HelpdeskProxyAPI::Send(std::string url, std::string authorization, std::string body, std::string id,
                                      std::string type, std::function<void(bool accepted)> callback) {
    Engine::WebRequest request;
    request.url = std::move(url);
    request.method = "POST";
    request.headers = {{"Content-Type", "application/json"}, {"Authorization", std::move(authorization)}};
    request.body = std::move(body);
    request.timeout = Engine::TimeSpan::FromSeconds(10);
    const Engine::WebResponse response = co_await request.Send();
    if (response.Ok()) {
        NoteReport("DRAVO_CUSTOMER_SUPPORT_SUBMIT_REPORT_SUCCESS", "Report submission successful",
                   {{"id", id}, {"type", type}});
    } else {
        Engine::Log(Engine::LogLevel::Error, "[CustomerSupport] Failed to submit web request: " + response.error);
        NoteReport("DRAVO_CUSTOMER_SUPPORT_SUBMIT_REPORT_FAILED", "Report submission failed",
                   {{"id", id}, {"type", type}, {"error", response.error}});
    }
    // Calling an empty std::function would throw, so it is checked first.
    if (callback) callback(response.Ok());
}

}  // namespace Dravo::Modules::CustomerSupportModule
