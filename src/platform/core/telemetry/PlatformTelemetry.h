#pragma once

#include "platform/core/applicationevents/PlatformApplicationEvents.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/core/telemetry/GameMetrics.h"
#include "platform/core/telemetry/NativeTelemetry.h"

namespace Harrowen::Platform {

struct TelemetryOptions {
    /// The share of players whose metrics are sent, from 0 to 1. Anything else counts as 0.
    double SamplingRate = 0;
    int FlushIntervalInMilliseconds = 10'000;
    /// Go with every measurement, beside the platform's own.
    MetricTags AdditionalGlobalTags;
    GameMetricsOptions GameMetrics;
};

/// Sends what was measured to the metrics collector, now and then, before the game goes to the background and at its
/// own end, but only for a sample of the players. Main thread only.
class PlatformTelemetry : public Engine::Object {
public:
    PlatformTelemetry(TelemetryOptions options, PlatformMetrics& metrics, const PlatformNetworking& networking,
                      PlatformApplicationEvents& application, const PlatformLogger& logger, std::string tenantId);
    ~PlatformTelemetry() override;

    /// Whether this player belongs to the sample. A higher rate only adds players.
    bool IsEnabled() const;
    void UpdateSamplingRate(double rate);
    /// What was measured stays where it is while the player is not in the sample.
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
    /// Stands still while the game is in the background.
    Engine::CancelSource loop;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform
