#pragma once

#include "platform/core/applicationevents/PlatformApplicationEvents.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/core/telemetry/GameMetrics.h"
#include "platform/core/telemetry/NativeTelemetry.h"

namespace Harrowen::Platform {

struct TelemetryOptions {
    /// Fraction of the players whose metrics are sent, from 0 to 1. With any other value, no metrics are sent.
    double SamplingRate = 0;
    int FlushIntervalInMilliseconds = 10'000;
    /// Tags added to every metric, in addition to the platform's own.
    MetricTags AdditionalGlobalTags;
    GameMetricsOptions GameMetrics;
};

/// Sends the recorded metrics to the collector: at regular intervals, when the game goes to the background, and when
/// this object is destroyed. Only for a random sample of players. Main thread only.
class PlatformTelemetry : public Engine::Object {
public:
    PlatformTelemetry(TelemetryOptions options, PlatformMetrics& metrics, const PlatformNetworking& networking,
                      PlatformApplicationEvents& application, const PlatformLogger& logger, std::string tenantId);
    ~PlatformTelemetry() override;

    /// Whether the metrics of this player are sent. Raising the sampling rate only adds players, and never removes one.
    bool IsEnabled() const;
    void UpdateSamplingRate(double rate);
    /// Sends what was recorded since the last time. Does nothing if the player isn't in the sample; the metrics are
    /// then kept.
    void Flush();

private:
    Engine::Task<> FlushRegularly(Engine::CancelToken paused);
    void Pause();
    void Resume();

    TelemetryOptions options;
    PlatformMetrics& metrics;
    const PlatformNetworking& networking;
    PlatformLogger logger;
    std::string tenantId;
    double sampleSubject;
    NativeTelemetry native;
    /// Cancelled while the game is in the background.
    Engine::CancelSource loop;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform
