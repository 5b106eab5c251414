#pragma once

#include "platform/core/telemetry/PlatformMetrics.h"

namespace Harrowen::Platform {

struct GameMetricsOptions {
    /// If false, only the duration of sessions is measured. If true, the duration of startup, the number of exceptions
    /// and the game's own metrics are recorded, too.
    bool Enabled = false;
};

enum class GameManagedMetric { ColdLoadingTime, HotLoadingTime, MatchmakingTime };

/// Measures how long things take in the game, and how often they happen. A measurement may begin before the platform is
/// rebuilt and end after it. Errors are logged, never thrown. Main thread only.
class GameMetrics {
public:
    /// Records all measurements in `metrics`, until Release() is called.
    static void Prepare(PlatformMetrics& metrics, const PlatformLogger& logger, GameMetricsOptions options);
    static void Release(const PlatformMetrics& metrics);
    /// Replaces the options that were passed to Prepare(). Call it before the platform is built to measure from then
    /// on; the platform's own options must enable the metrics, too.
    static void UpdateMetricsOptions(GameMetricsOptions options);

    static void StartTracking(GameManagedMetric metric);
    static void EndTracking(GameManagedMetric metric);
    /// Measures the time between StartTracking and EndTracking with the same name. Their tags are merged; if both set
    /// the same tag, the value of EndTracking is used.
    static void StartTracking(const std::string& name, const MetricTags& tags = {});
    static void EndTracking(const std::string& name, const MetricTags& tags = {});
    static void IncrementOccurence(const std::string& name, const MetricTags& tags = {});

    /// Call this before the first scene is loaded. Records the time since the start of the game as splash screen time,
    /// then measures how long the scene takes to load.
    static void TrackFirstScene();

    /// A session lasts while the game is in the foreground. Starting it twice doesn't reset its time.
    static void StartTrackingSessionTime();
    static void EndTrackingSessionTime();
};

}  // namespace Harrowen::Platform
