#pragma once

#include "platform/api/IAnalytics.h"
#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/telemetry/PlatformMetrics.h"
#include "platform/core/trackingtransparency/TrackingTransparencyService.h"
#include "platform/services/analytics/EventPoster.h"

namespace Harrowen::Platform {

struct AnalyticsOptions {
    /// Loggers that also receive every event, after the device's analytics back end. The game keeps ownership.
    std::vector<IAnalyticsLogger*> Loggers;
    /// Ids under which the back end knows older games. Empty for new games.
    std::string QuarnAppId, LegacyAndroidQuarnAppId;
};

/// Analytics for games that have none of their own. Passes every event to the device's analytics back end, and then to
/// all loggers. The back end is the device class "AnalyticsWrapper"; see Engine::Device. If the device has none, as on
/// a computer, the events go to the AnalyticsHost until the platform ends. Main thread only.
class Analytics final : public IAnalytics {
public:
    /// Without a poster and a back end, only the loggers receive the events.
    Analytics(const AnalyticsOptions& options, PlatformIdentification& identification,
              const TrackingTransparencyService& tracking, PlatformMetrics& metrics, const PlatformLogger& logger,
              std::unique_ptr<EventPoster> poster = nullptr);
    /// Sends the events that were collected so far.
    ~Analytics() override;

    void SendEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;
    void SendMessage(const google::protobuf::Message& message, bool oneTime) override;
    /// Ignores the keys for the player's ids, which are set automatically.
    void SetIdentifier(const std::string& key, const std::string& value) override;
    void AddLogger(IAnalyticsLogger& logger) override;
    void RemoveLogger(IAnalyticsLogger& logger) override;
    void TriggerAllEventsUpload() override;
    void AddTrackingConsentListener(std::function<void(bool granted)> listener) override;

private:
    class QuarnAnalyticsLogger;
    void UpdatePlayerId(const PlatformPlayer& player);

    const PlatformLogger logger;
    const TrackingTransparencyService tracking;
    const std::unique_ptr<QuarnAnalyticsLogger> quarn;
    std::vector<IAnalyticsLogger*> loggers;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform
