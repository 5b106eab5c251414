#pragma once

#include <limits>

namespace Engine {
class World;
}

namespace Stratolance {

/// Stamps six places of every frame and so splits it into updating, drawing, the rest and idleness. Seconds; no numbers
/// until a whole frame was seen. It stays in the world's frame until both end.
class SegmentedFrameTimer {
public:
    explicit SegmentedFrameTimer(Engine::World& world);

    void ResetTimer();

    double LastUpdateInterval() const { return lastUpdateInterval; }
    double LastRenderInterval() const { return lastRenderInterval; }
    double LastOtherInterval() const { return lastOtherInterval; }
    /// From the end of the wait for one frame to the beginning of the next wait.
    double LastTotalCPUInterval() const { return lastTotalCPUInterval; }
    /// The whole frame, the wait included.
    double LastFrameRoundtripInterval() const { return lastFrameRoundtripInterval; }

private:
    static constexpr double Unknown = std::numeric_limits<double>::quiet_NaN();

    double CurrentTime() const;
    void OnBeginTimeUpdate();
    void OnEndTimeUpdate();
    void OnEndInitialization();
    void OnBeginFrameRendering();
    void OnEndFrameRendering();
    void OnEndFrame();

    double restartedAt = 0;
    double initializationTime = Unknown, beginRenderTime = Unknown, endRenderTime = Unknown;
    double lastUpdateInterval = Unknown, lastRenderInterval = Unknown, lastOtherInterval = Unknown;
    double lastTotalCPUInterval = Unknown, lastFrameRoundtripInterval = Unknown;
};

}  // namespace Stratolance
