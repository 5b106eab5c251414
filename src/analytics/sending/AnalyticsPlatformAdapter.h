#pragma once

#include "analytics/sending/AnalyticsImpl.h"
#include "platform/api/IAnalytics.h"

namespace Dravo {

/// Connects the studio's platform SDK to the game's analytics: sends the SDK's events together with the game's, and
/// passes the events of both to the SDK's loggers.
class AnalyticsPlatformAdapter final : public Harrowen::Platform::IAnalytics, private IAnalyticsLogger {
public:
    /// Also connects the SDK's native code on the device to the game's analytics.
    AnalyticsPlatformAdapter();
    ~AnalyticsPlatformAdapter() override;

    void SendEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;
    void SendMessage(const google::protobuf::Message& message, bool oneTime) override;
    void SetIdentifier(const std::string& key, const std::string& value) override;
    void AddLogger(Harrowen::Platform::IAnalyticsLogger& logger) override;
    void RemoveLogger(Harrowen::Platform::IAnalyticsLogger& logger) override;
    void TriggerAllEventsUpload() override;
    void AddTrackingConsentListener(std::function<void(bool granted)> listener) override;

private:
    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;

    std::vector<Harrowen::Platform::IAnalyticsLogger*> platformLoggers;
};

}  // namespace Dravo
