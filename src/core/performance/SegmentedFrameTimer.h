#pragma once

#include <limits>

namespace Engine {
class World;
}

namespace Stratolance {

/// Measures how long each frame spends on updating, drawing and everything else. All times are in seconds, and NaN
/// until a whole frame has been measured. The timer can't be removed from the world's frame loop, so it must live as
/// long as the world.
class SegmentedFrameTimer {
public:
    explicit SegmentedFrameTimer(Engine::World& world);

    void ResetTimer();

    double LastUpdateInterval() const { return lastUpdateInterval; }
    double LastRenderInterval() const { return lastRenderInterval; }
    double LastOtherInterval() const { return lastOtherInterval; }
    /// Time from the end of the wait before a frame to the beginning of the next wait.
    double LastTotalCPUInterval() const { return lastTotalCPUInterval; }
    /// Time of the whole frame, including the wait.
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
