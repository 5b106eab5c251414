#pragma once

#include <functional>

#include "engine/base/Time.h"

namespace Engine {

/// A world's time. Frame code reads Delta and Now; the wall clock can be replaced, so hours can pass in seconds.
class Clock {
public:
    /// Seconds of the current frame or fixed step, scaled.
    float Delta() const { return inFixedStep ? fixedDelta : delta; }
    float UnscaledDelta() const { return unscaledDelta; }
    float FixedDelta() const { return fixedDelta; }
    /// Scaled seconds since the world began, as of this frame (or fixed step).
    double Now() const { return inFixedStep ? fixedNow : now; }
    double UnscaledNow() const { return unscaledNow; }
    double SinceSceneLoad() const { return now - sceneLoadedAt; }
    int FrameCount() const { return frameCount; }
    float Scale() const { return scale; }
    /// 0 pauses everything that uses scaled time.
    void SetScale(float value) { scale = value < 0 ? 0 : value; }

    /// Seconds since the world began, read now.
    double RealSinceStart() const;
    /// The wall clock in UTC.
    DateTime UtcNow() const;
    /// How far local time is ahead of UTC, now or at another moment.
    TimeSpan LocalOffset() const { return LocalOffset(UtcNow()); }
    TimeSpan LocalOffset(DateTime utc) const;
    /// Replaces the wall clock; an empty function brings the machine's back.
    void SetWallClock(std::function<DateTime()> clock) { wallClock = std::move(clock); }

    /// Frames per second that real-time worlds aim at; 0 means as many as possible.
    int TargetFrameRate() const { return targetFrameRate; }
    void SetTargetFrameRate(int value) { targetFrameRate = value < 0 ? 0 : value; }

private:
    friend class World;
    friend class Scenes;

    float scale = 1, delta = 0, unscaledDelta = 0, fixedDelta = 0.02f;
    double now = 0, unscaledNow = 0, fixedNow = 0, sceneLoadedAt = 0;
    int frameCount = 0;
    int targetFrameRate = 60;
    bool inFixedStep = false;
    /// Stepped by hand: real time is the sum of the frames.
    bool manual = true;
    int64_t startedAt = 0;
    std::function<DateTime()> wallClock;
};

}  // namespace Engine
