#include "platform/more/playerjourney/PlayerJourneyApi.h"

#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/base/TypeName.h"
#include "platform/more/playerjourney/AnalyticsEvents.h"

namespace Harrowen::Platform::Journeys {
namespace {

constexpr const char* ReservedPrefix = "platform_";

/// Analytics event that is sent if the request succeeds.
struct Success {
    std::shared_ptr<IAnalytics> analytics;
    const char* event = nullptr;
    AnalyticsParameters parameters;

    void Tell() const {
        if (event) analytics->SendEvent(event, parameters, false);
    }
};

PlayerJourneyApi::Confirmation Confirm(PlatformLogger logger, std::string url, Engine::Task<PlatformResponse> sent,
                                       Success success) {
    const PlatformResponse response = co_await sent;
    if (response.Error) {
        const ApiError error{response.StatusCode,
                             Engine::Format("Failed to get '{0}'; status code: {1}", url, response.StatusCode)};
        logger.LogWarning(error.ErrorMessage);
        co_return error;
    }
    success.Tell();
    co_return std::nullopt;
}

template <class T>
PlayerJourneyApi::Answer<T> Receive(PlatformLogger logger, std::string url, Engine::Task<PlatformResponse> sent,
                                    Success success) {
    const auto confirmed = Confirm(std::move(logger), std::move(url), sent, std::move(success));
    if (const std::optional<ApiError> error = co_await confirmed) co_return Reply<T, ApiError>{{}, *error};
    const PlatformResponse response = co_await sent;
    try {
        co_return Reply<T, ApiError>{Engine::FromJson<T>(response.RawData), {}};
    } catch (const Engine::JsonError& error) {
        const std::string problem = "Exception occurred when parsing and processing response data: ";
        co_return Reply<T, ApiError>{
            {}, ApiError{response.StatusCode, problem + error.what(), Engine::ExceptionText(error)}};
    }
}

PlayerJourneyApi::Confirmation Refuse(std::string why) {
    co_return ApiError{400, std::move(why)};
}

}  // namespace

PlayerJourneyApi::PlayerJourneyApi(Services needs, const std::string& apiToken)
    : services(std::move(needs)),
      logger(services.Logger.Extend("[PlayerJourneyAPI]")),
      headers{{"Authorization", "Basic " + apiToken},
              {"Source", "SDK"},
              {"Version", PlatformIdentification::PLATFORM_VERSION},
              {"Platform", std::string(Engine::EnumName(services.DeviceInfo.System().Platform))}},
      tenantId(services.Identification.TenantId()),
      playerId(services.Identification.Player().AccountId()) {}

PlatformRequest PlayerJourneyApi::Request(std::initializer_list<std::string_view> path, const char* method) const {
    const std::string host = ServiceUrl(services.Networking.Hosts().PlayerJourneyHost, {"api", "v1"});
    return {ServiceUrl(host, path), method, {}, {}, headers};
}

PlayerJourneyApi::Answer<JourneyConfigs> PlayerJourneyApi::GetJourneyConfigs(
    const std::vector<std::string>& journeyIds) const {
    logger.LogInfo("Getting journey configs");
    PlatformRequest request = Request({"journeys", "configs"}, "GET");
    for (const std::string& id : journeyIds) request.QueryParameters.emplace_back("journey_ids", id);
    return Receive<JourneyConfigs>(logger, request.Url, services.Networking.Send(request), {});
}

PlayerJourneyApi::Answer<PlayerJourneys> PlayerJourneyApi::GetPlayerJourneys() const {
    logger.LogInfo("Getting player journeys");
    PlatformRequest request = Request({"player", playerId, "journeys"}, "GET");
    request.QueryParameters = {{"tenant_id", tenantId}, {"eligibility", "False"}};
    return Receive<PlayerJourneys>(logger, request.Url, services.Networking.Send(request), {});
}

Engine::OrderedMap<std::string, std::string> PlayerJourneyApi::PlatformData() const {
    const SystemInfo& system = services.DeviceInfo.System();
    const std::string& advertisementId = services.TrackingTransparency.AdvertisementId();
    Engine::OrderedMap<std::string, std::string> data{
        {"platform_project_id", services.Identification.ProjectId()},
        {"platform_environment", std::string(ToLowercaseString(services.Identification.Environment()))},
        {"platform_device_platform", Engine::ToLower(Engine::EnumName(system.Platform))}};
    if (system.Platform == PlatformType::iOS) data["platform_idfa"] = advertisementId;
    if (system.Platform == PlatformType::Android) data["platform_gaid"] = advertisementId;
    if (system.Android) data["platform_aid"] = system.Android->AndroidId;
    return data;
}

PlayerJourneyApi::Confirmation PlayerJourneyApi::UpdatePlayerData(
    const Engine::OrderedMap<std::string, std::string>& playerData) const {
    logger.LogInfo("Updating player data");
    Engine::OrderedMap<std::string, std::string> data;
    for (const auto& [key, value] : playerData) {
        if (!key.empty() && !key.starts_with(ReservedPrefix)) {
            data[key] = value;
            continue;
        }
        logger.LogWarning(key.empty() ? "[UpdatePlayerData] Invalid player data, skipping entry"
                                      : "[UpdatePlayerData] Reserved entry, skipping entry",
                          {{"skipped_entry", key}, {"skipped_value", value}});
    }
    for (const auto& [key, value] : PlatformData()) data[key] = value;
    PlatformRequest request = Request({"player", playerId, "data"}, "PATCH");
    request.Body = Engine::JsonText({{"tenant_id", tenantId}, {"data", Engine::ToJson(data)}});
    return Confirm(logger, request.Url, services.Networking.Send(request), {});
}

PlayerJourneyApi::Confirmation PlayerJourneyApi::ConfirmActionById(const std::string& actionId) const {
    if (actionId.empty()) {
        const char* problem = "Action id is null or empty";
        logger.LogWarning(problem);
        return Refuse(problem);
    }
    logger.LogInfo("Request Confirm action: " + actionId);
    PlatformRequest request = Request({"journey-instances", "progress", actionId}, "PATCH");
    request.Body = Engine::JsonText({{"action_id", actionId}, {"tenant_id", tenantId}, {"player_id", playerId}});
    return Confirm(logger, request.Url, services.Networking.Send(request),
                   {services.Analytics, AnalyticsEvents::SendActionConfirmedRequest, {{"action-id", actionId}}});
}

PlayerJourneyApi::Answer<PlayerJourneys> PlayerJourneyApi::Evaluate(const TriggerEvent& trigger) const {
    logger.LogInfo("Request Evaluate");
    PlatformRequest request = Request({"evaluate", trigger.EventName, "sync"}, "POST");
    request.Body = Engine::JsonText(
        {{"tenant_id", tenantId}, {"player_id", playerId}, {"event_parameters", Engine::ToJson(trigger.Parameters)}});
    return Receive<PlayerJourneys>(logger, request.Url, services.Networking.Send(request),
                                   {services.Analytics, AnalyticsEvents::SendEvaluateRequest, {}});
}

}  // namespace Harrowen::Platform::Journeys
