#pragma once

#include "platform/api/IAnalytics.h"
#include "platform/api/Reply.h"
#include "platform/core/deviceinfo/PlatformDeviceInfo.h"
#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/core/trackingtransparency/TrackingTransparencyService.h"
#include "platform/more/playerjourney/JourneyRecords.h"

namespace Harrowen::Platform::Journeys {

/// The code is the status of the answer, or 400 for what wasn't sent.
struct ApiError {
    int ErrorCode = 0;
    std::string ErrorMessage;

    /// Asking again later may help: the service is down, or there was no answer.
    bool MayPass() const { return ErrorCode > 499 || ErrorCode <= 0; }
    /// What the analytics hear of it.
    AnalyticsParameters Parameters() const {
        return {{"statusCode", std::to_string(ErrorCode)}, {"error", ErrorMessage}, {"exception", ""}};
    }
};

/// An analytics event that the service wants to hear of.
struct TriggerEvent {
    std::string EventName;
    AnalyticsParameters Parameters;
};

/// What the journey service is asked, once the player is known to it. Answers still come when it has ended.
class PlayerJourneyApi {
public:
    struct Services {
        PlatformNetworking Networking;
        PlatformLogger Logger;
        std::shared_ptr<IAnalytics> Analytics;
        /// Complete once the player has logged in.
        Engine::Task<> Authenticated;
        // These outlive it.
        const PlatformIdentification& Identification;
        const PlatformDeviceInfo& DeviceInfo;
        const TrackingTransparencyService& TrackingTransparency;
    };
    /// The token is a secret.
    PlayerJourneyApi(Services services, const std::string& apiToken);

    template <class T>
    using Answer = Engine::Task<Reply<T, ApiError>>;
    using Confirmation = Engine::Task<std::optional<ApiError>>;

    Answer<JourneyConfigs> GetJourneyConfigs(const std::vector<std::string>& journeyIds) const;
    Answer<PlayerJourneys> GetPlayerJourneys() const;
    /// The game's own facts of the player, and the platform's, which win: their names begin with "platform_".
    Confirmation UpdatePlayerData(const Engine::OrderedMap<std::string, std::string>& playerData) const;
    /// The action was carried out.
    Confirmation ConfirmActionById(const std::string& actionId) const;
    /// What has become of the journeys by this event.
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
