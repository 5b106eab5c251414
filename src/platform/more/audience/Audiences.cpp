/*
 * Asks a web service which audiences the player belongs to and turns its answer into a list or an
 * AudienceException. Fetch builds the request and hands the task of sending it to Read. Read is
 * static and gets only that task, so its code after the wait uses neither the Audiences object nor
 * the attributes passed to Fetch.
 */
#include "platform/more/audience/Audiences.h"

namespace Harrowen::Platform {
namespace {

struct EvaluateResponse {
    std::vector<Audience> Segments;
    void Describe(Engine::Fields& f) { f("segments", Segments); }
};

std::exception_ptr FailureOf(const PlatformResponse& response, const std::string& notReadable) {
    std::string detail = notReadable;
    const int status = response.StatusCode;
    // For these four statuses the detail is just the parser's message, if any. Others add the
    // body: status 503 with body "busy" gives "raw data: busy; error message: ...", ending in
    // response.Error or else the parser's message.
    if (status != 400 && status != 401 && status != 404 && status != 500) {
        detail = "raw data: " + response.RawData + "; error message: " + response.Error.value_or(notReadable);
    }
    return std::make_exception_ptr(AudienceException(status, detail));
}

}  // namespace

Audiences::Answer Audiences::Fetch(const Engine::OrderedMap<std::string, Engine::Json>& attributes) const {
    PlatformRequest request{ServiceUrl(networking.Hosts().AudienceHost, {"api", "v1", "segments", "evaluate"}), "POST"};
    request.Headers = {{"Authorization", "keypair " + caller.ApiToken}};
    Engine::Json values = Engine::Json::object();
    for (const auto& [name, value] : attributes) values[name] = value;
    request.Body = Engine::JsonText(
        {{"tenant_id", caller.TenantId}, {"player_id", caller.PlayerId}, {"attributes", std::move(values)}});
    return Read(networking.Send(std::move(request)));
}

Audiences::Answer Audiences::Read(Engine::Task<PlatformResponse> sent) {
    const PlatformResponse response = co_await sent;
    std::string problem;
    try {
        // Parsed before the status is checked, so that an unreadable body of a failed request also
        // leaves its parser message in problem.
        auto evaluated = Engine::FromJson<EvaluateResponse>(response.RawData);
        // The login page of a public Wi-Fi also has status 200, but isn't JSON.
        if (response.StatusCode == 200) {
            co_return Result<std::vector<Audience>>::Success(std::move(evaluated.Segments));
        }
    } catch (const Engine::JsonError& error) {
        if (!response.RawData.empty()) problem = error.what();
    }
    co_return Result<std::vector<Audience>>::Error(FailureOf(response, problem));
}

}  // namespace Harrowen::Platform
