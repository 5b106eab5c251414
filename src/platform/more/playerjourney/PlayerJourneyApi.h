#pragma once

#include "platform/api/IAnalytics.h"
#include "platform/api/Reply.h"
#include "platform/core/deviceinfo/PlatformDeviceInfo.h"
#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/core/trackingtransparency/TrackingTransparencyService.h"
#include "platform/more/playerjourney/JourneyRecords.h"

namespace Harrowen::Platform::Journeys {

/// A failed request. ErrorCode is the HTTP status of the answer, or 400 if the request was invalid and wasn't sent.
struct ApiError {
    int ErrorCode = 0;
    std::string ErrorMessage;
    /// Why the answer couldn't be read. Empty for other errors.
    std::string Exception;

    /// True if a later retry may succeed, because the service had an internal error or didn't answer.
    bool MayPass() const { return ErrorCode > 499 || ErrorCode <= 0; }
    /// Parameters for the analytics event about this error.
    AnalyticsParameters Parameters() const {
        return {{"statusCode", std::to_string(ErrorCode)}, {"error", ErrorMessage}, {"exception", Exception}};
    }
};

/// An analytics event to report to the service.
struct TriggerEvent {
    std::string EventName;
    AnalyticsParameters Parameters;
};

/// Sends the requests to the journey service. Tasks may outlive this object.
class PlayerJourneyApi {
public:
    struct Services {
        PlatformNetworking Networking;
        PlatformLogger Logger;
        std::shared_ptr<IAnalytics> Analytics;
        // The following objects must outlive the API.
        const PlatformIdentification& Identification;
        const PlatformDeviceInfo& DeviceInfo;
        const TrackingTransparencyService& TrackingTransparency;
    };
    /// apiToken is secret.
    PlayerJourneyApi(Services services, const std::string& apiToken);

    template <class T>
    using Answer = Engine::Task<Reply<T, ApiError>>;
    using Confirmation = Engine::Task<std::optional<ApiError>>;

    Answer<JourneyConfigs> GetJourneyConfigs(const std::vector<std::string>& journeyIds) const;
    Answer<PlayerJourneys> GetPlayerJourneys() const;
    /// Sends data about the player, together with data that the platform adds. Names that begin with "platform_" are
    /// reserved for the platform; entries that use them are skipped.
    Confirmation UpdatePlayerData(const Engine::OrderedMap<std::string, std::string>& playerData) const;
    /// Reports that the action has been executed.
    Confirmation ConfirmActionById(const std::string& actionId) const;
    /// Reports an analytics event and returns the new state of the journeys.
    Answer<PlayerJourneys> Evaluate(const TriggerEvent& trigger) const;

private:
    PlatformRequest Request(std::initializer_list<std::string_view> path, const char* method) const;
    Engine::OrderedMap<std::string, std::string> PlatformData() const;

    const Services services;
    const PlatformLogger logger;
    const Engine::WebHeaders headers;
    const std::string tenantId, playerId;
};

}  // namespace Harrowen::Platform::Journeys
