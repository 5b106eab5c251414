#pragma once

#include "platform/core/telemetry/PlatformMetrics.h"

namespace Harrowen::Platform {

struct GameMetricsOptions {
    /// Without it only the time of a session is measured. With it also how long the start took, and how many exceptions
    /// were logged.
    bool Enabled = false;
};

enum class GameManagedMetric { ColdLoadingTime, HotLoadingTime, MatchmakingTime };

/// What the game measures of itself: how long things take, and how often they happen. A measurement may begin before a
/// new build of the platform and end after it. Mistakes are logged and never reach the caller. Main thread only.
class GameMetrics {
public:
    /// Where everything goes until Release.
    static void Prepare(PlatformMetrics& metrics, const PlatformLogger& logger, GameMetricsOptions options);
    static void Release(const PlatformMetrics& metrics);

    static void StartTracking(GameManagedMetric metric);
    static void EndTracking(GameManagedMetric metric);
    /// The tags of both ends go with the measurement; where they differ, the end's count.
    static void StartTracking(const std::string& name, const MetricTags& tags = {});
    static void EndTracking(const std::string& name, const MetricTags& tags = {});
    static void IncrementOccurence(const std::string& name, const MetricTags& tags = {});

    /// Called before the first scene is loaded. What came before is the time of the splash screen.
    static void TrackFirstScene();

    /// A session lasts as long as the game is in the foreground. One that runs goes on.
    static void StartTrackingSessionTime();
    static void EndTrackingSessionTime();
};

}  // namespace Harrowen::Platform
