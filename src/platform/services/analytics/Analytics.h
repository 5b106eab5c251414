#pragma once

#include "platform/api/IAnalytics.h"
#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/telemetry/PlatformMetrics.h"
#include "platform/core/trackingtransparency/TrackingTransparencyService.h"

namespace Harrowen::Platform {

struct AnalyticsOptions {
    /// They hear every event after the device's back-end; they stay the caller's.
    std::vector<IAnalyticsLogger*> Loggers;
    /// Under which older games are known to the back-end; empty for the project's id.
    std::string QuarnAppId, LegacyAndroidQuarnAppId;
};

/// For games without analytics of their own: hands every event to each logger, first to the device's back-end, which is
/// its class "AnalyticsWrapper". Main thread only.
class Analytics final : public IAnalytics {
public:
    Analytics(const AnalyticsOptions& options, PlatformIdentification& identification,
              const TrackingTransparencyService& tracking, PlatformMetrics& metrics, const PlatformLogger& logger);
    /// What was collected is sent.
    ~Analytics() override;

    void SendEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;
    void SendMessage(const google::protobuf::Message& message, bool oneTime) override;
    /// The player's ids can't be changed.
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
