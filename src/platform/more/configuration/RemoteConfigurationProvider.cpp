/*
 * Requests scopes from the configuration service over the network and turns the answer into scopes
 * and errors. GetScopes checks its input and the connection, builds the query from the device's
 * and the caller's filters, and passes the sent request to Read, which waits for the answer and
 * sorts it by scope. Problems found before sending are returned as a finished answer of the same
 * form, so callers handle both alike. An error can concern the whole answer or a single scope, so
 * one response may hold both scopes and errors.
 */
#include "platform/more/configuration/RemoteConfigurationProvider.h"

#include "engine/net/TcpConnection.h"
#include "engine/net/WebAddress.h"
#include "platform/more/configuration/ConfigurationApiException.h"

namespace Harrowen::Platform::Configuration {
namespace {

const std::string RemoteStart = MessageStart(ConfigSource::Remote);

// Wraps an error that is already known in a task, because GetScopes must return one. The error is
// taken by value so that it lives as long as the coroutine.
Engine::Task<GetScopesResponse> AnswerWith(ErrorMetadata error) {
    co_return GetScopesResponse{{}, {std::move(error)}};
}

ErrorMetadata RemoteError(ConfigurationErrorType type, const std::string& message,
                          const std::string& scope = UnspecifiedScope) {
    return {RemoteStart + message, type, scope, "Remote"};
}

/// Returns the scopes in the answer, or null if it has none. Throws Engine::JsonError if the text isn't an answer of
/// the service, for example the login page of a public Wi-Fi.
Engine::Json ConfigurationsIn(const std::string& body) {
    // Three cases differ for the caller: a missing or null "configurations" gives null and becomes
    // RemoteBadResponse, an array there throws, and an empty object is returned as it is, so that
    // each requested scope is reported as not found.
    const Engine::Json document = Engine::ParseJson(body);
    if (!document.is_object()) throw Engine::JsonError("no object");
    const auto found = document.find("configurations");
    if (found == document.end() || found->is_null()) return {};
    if (!found->is_object()) throw Engine::JsonError("configurations: no object");
    return *found;
}

ErrorMetadata ErrorOf(const PlatformResponse& response) {
    const std::string failed = "] Request Failed. Exception: ";
    // A body shows that some server answered, so the request itself was refused. Without one, the
    // connection is taken to be the cause, which is only a guess.
    if (!response.RawData.empty()) {
        return RemoteError(ConfigurationErrorType::RemoteRequestFailed,
                           failed + ConfigurationApiException::FromPlatformNetworkResponse(response).ToString());
    }
    return RemoteError(
        ConfigurationErrorType::InternetNotReachable,
        failed + "No RawData available, probably internet isn't reachable: " + response.Error.value_or(""));
}

}  // namespace

bool ConnectionManager::IsNetworkReachable() {
    const int now = Engine::World::Current().Time().FrameCount();
    // Asks hasNetwork at most once per frame. Three fetches in frame 120 share one result, and a
    // fetch in frame 121 asks again. The comparison must come before `frame` is updated.
    if (frame != now) wasReachable = hasNetwork();
    frame = now;
    return wasReachable;
}

// System, region and model are requested once, here. PlatformFilters asks for the player, the
// session count and the attribution again for each request.
RemoteConfigurationProvider::RemoteConfigurationProvider(const Services& services, std::function<bool()> hasNetwork)
    : networking(services.Networking),
      identification(services.Identification),
      system(services.DeviceInfo.System()),
      region(services.DeviceInfo.Region()),
      deviceModel(services.DeviceInfo.Model()),
      logger(services.Logger),
      singular(services.Singular),
      connection(std::move(hasNetwork)) {}

// Not a coroutine itself: `args` is used up before the function returns, so the reference needn't
// outlive the call.
Engine::Task<GetScopesResponse> RemoteConfigurationProvider::GetScopes(std::vector<std::string> scopes,
                                                                       const GetScopesArguments& args) {
    if (scopes.empty()) {
        return AnswerWith(
            RemoteError(ConfigurationErrorType::InvalidScopeArgument, "] Scopes Cannot be null or empty"));
    }
    const std::string url = ServiceUrl(networking.Hosts().ConfigurationHost, {"v1", "configurations"});
    // A service on this machine needs no network, so the connection isn't even checked for it.
    if (!Engine::IsThisMachine(Engine::HostOfUrl(url)) && !connection.IsNetworkReachable()) {
        return AnswerWith(RemoteError(ConfigurationErrorType::InternetNotReachable, "] Internet not reachable"));
    }
    PlatformRequest request{url};
    request.QueryParameters = GetAppFilters(args.AppFilters);
    // The parameter is repeated for each scope, as in
    // configurationScopes=shop&configurationScopes=events. It is added after the filters because
    // GetAppFilters leaves only one entry per name.
    for (const std::string& scope : scopes) {
        if (!IsBlank(scope)) request.QueryParameters.emplace_back("configurationScopes", scope);
    }
    return Read(logger, std::move(scopes), networking.Send(std::move(request)));
}

Engine::Task<GetScopesResponse> RemoteConfigurationProvider::Read(PlatformLogger logger,
                                                                  std::vector<std::string> scopes,
                                                                  Engine::Task<PlatformResponse> sent) {
    const PlatformResponse answer = co_await sent;
    // Taken after the wait, so the scopes carry the time at which the answer was processed, not
    // that of the request.
    const int64_t now = Engine::World::Current().Time().UtcNow().ToUnixSeconds();
    GetScopesResponse response;
    // For errors that concern the whole answer. If only "shop" was requested, the error names it;
    // with "shop" and "events" it keeps UnspecifiedScope.
    const auto fail = [&](ErrorMetadata error) {
        if (scopes.size() == 1) error.ScopeName = scopes[0];
        response.errors.push_back(std::move(error));
    };
    Engine::Json configurations;
    try {
        // Comes before parsing, so the body of a failed request is never searched for scopes.
        if (answer.Error) {
            fail(ErrorOf(answer));
            co_return response;
        }
        configurations = ConfigurationsIn(answer.RawData);
    } catch (const Engine::JsonError& error) {
        fail(RemoteError(ConfigurationErrorType::DeserializationFailedOnRemote,
                         std::string("] Deserialization Failed: ") + error.what()));
        co_return response;
    }
    if (configurations.is_null()) {
        fail(RemoteError(ConfigurationErrorType::RemoteBadResponse,
                         "] No Configurations were found on getConfigurations response."));
        co_return response;
    }
    // Goes through the requested names, so other scopes in the answer are ignored. If "shop" and
    // "events" were requested and only "shop" came, the response has one scope and one error. A
    // value that isn't an object, such as "shop": 5, also counts as not found.
    for (const std::string& name : scopes) {
        const auto found = configurations.find(name);
        if (found != configurations.end() && found->is_object()) {
            response.SetScope({name, *found, Configuration::ConfigSource::Remote, now});
            logger.LogInfo(RemoteStart + "] Got scope '" + name + "' from remote");
        } else {
            response.errors.push_back(RemoteError(ConfigurationErrorType::ScopeNotFoundOnRemote,
                                                  "] Scope not found on getConfigurations response: '" + name + "'",
                                                  name));
        }
    }
    co_return response;
}

RemoteConfigurationProvider::Filters RemoteConfigurationProvider::PlatformFilters() const {
    const PlatformIdentification& who = identification;
    Filters filters{{"project", who.ProjectId()},
                    {"environment", std::string(ToLowercaseString(who.Environment()))},
                    {"tenantId", who.TenantId()},
                    {"playerId", networking.PlayerId()},
                    {"deviceModel", deviceModel},
                    {"region", region.CountryCode},
                    {"deviceLanguage", region.LanguageCode},
                    {"gameVersion", who.GameVersion()},
                    {"osVersion", system.Version},
                    {"buildNumber", who.GameBuildNumber()},
                    {"sessionCount", std::to_string(who.SessionCount())},
                    {"activateDateTimestamp", std::to_string(who.FirstInstall().gameInstallTimestamp)},
                    {"fiu", who.DeviceId()},
                    {"platformType", "PLATFORM_TYPE_DEVICE"},
                    {"systemMemorySize", std::to_string(system.TotalMemorySize)},
                    {"gpuName", system.GPUName},
                    {"platform", "android"}};
    // Without `singular`, the three attribution filters are left out instead of being sent empty.
    if (singular) {
        filters.emplace_back("attributionSource", singular->AttributionSource());
        filters.emplace_back("attributionCampaign", singular->AttributionCampaign());
        filters.emplace_back("attributionCreative", singular->AttributionCreative());
    }
    return filters;
}

RemoteConfigurationProvider::Filters RemoteConfigurationProvider::GetAppFilters(const Filters& callers) const {
    Engine::OrderedMap<std::string, std::string> own;
    // Joins the values of a name that the caller gave more than once: ("group", "a") and ("group",
    // "b") become "a,b".
    for (const auto& [name, value] : callers) {
        if (std::string* known = own.Find(name)) {
            *known += "," + value;
        } else {
            own[name] = value;
        }
    }
    // The caller's filters are written last and replace the platform's: a caller's "region" is
    // sent instead of the device's. They are collected in a map of their own first, as otherwise
    // the caller's value would be appended to the platform's with a comma.
    Engine::OrderedMap<std::string, std::string> all;
    for (const auto& [name, value] : PlatformFilters()) all[name] = value;
    for (const auto& [name, value] : own) all[name] = value;
    return {all.begin(), all.end()};
}

}  // namespace Harrowen::Platform::Configuration
