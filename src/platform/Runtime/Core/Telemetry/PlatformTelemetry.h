#pragma once

#include "platform/Runtime/Core/Networking/PlatformNetworking.h"

namespace Harrowen::Platform {

struct TelemetryOptions {
    /// The share of players whose metrics are sent, from 0 to 1. Anything else counts as 0.
    double SamplingRate = 0;
    int FlushIntervalInMilliseconds = 10'000;
};

/// Sends what was measured to the metrics collector, now and then and before the game goes to the background, but only
/// for a sample of the players. Main thread only.
class PlatformTelemetry {
public:
    PlatformTelemetry(TelemetryOptions options, PlatformMetrics& metrics, const PlatformNetworking& networking,
                      const PlatformLogger& logger, std::string tenantId);
    ~PlatformTelemetry();
    PlatformTelemetry(const PlatformTelemetry&) = delete;
    PlatformTelemetry& operator=(const PlatformTelemetry&) = delete;

    /// Whether this player belongs to the sample. A higher rate only adds players.
    bool IsEnabled() const;
    void UpdateSamplingRate(double rate);
    /// What was measured stays where it is while the player is not in the sample.
    void Flush();

private:
    static Engine::Task<> FlushRegularly(PlatformTelemetry* telemetry, Engine::CancelToken end);
    void Pause(bool isPaused);

    TelemetryOptions options;
    PlatformMetrics& metrics;
    const PlatformNetworking& networking;
    PlatformLogger logger;
    std::string tenantId;
    double sampleSubject;
    /// When the game came to the foreground; none while it is in the background.
    std::optional<double> foregroundSince;
    Engine::CancelSource loop;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform
