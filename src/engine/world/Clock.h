#pragma once

#include <functional>

#include "engine/base/Time.h"

namespace Engine {

/// The time of a world. Code that runs every frame reads Delta and Now. The wall clock can be replaced, so that hours
/// pass in seconds in tests and simulations.
class Clock {
public:
    /// Returns the length of the current frame or fixed step in scaled seconds.
    float Delta() const { return inFixedStep ? fixedDelta : delta; }
    float UnscaledDelta() const { return unscaledDelta; }
    float FixedDelta() const { return fixedDelta; }
    /// Returns the scaled seconds since the world began. Stays the same during a frame or fixed step.
    double Now() const { return inFixedStep ? fixedNow : now; }
    double UnscaledNow() const { return unscaledNow; }
    /// Returns the scaled seconds since a scene was last loaded with LoadMode::Single.
    double SinceSceneLoad() const { return now - sceneLoadedAt; }
    int FrameCount() const { return frameCount; }
    float Scale() const { return scale; }
    /// Sets how fast scaled time passes: 1 is normal, 0 pauses everything that uses it.
    void SetScale(float value) { scale = value < 0 ? 0 : value; }

    /// Returns the unscaled seconds since the world began. Unlike UnscaledNow, it also advances during a frame if the
    /// world follows real time.
    double RealSinceStart() const;
    /// Returns the date and time in UTC.
    DateTime UtcNow() const;
    /// Returns how far local time is ahead of UTC, now or at the given time.
    TimeSpan LocalOffset() const { return LocalOffset(UtcNow()); }
    TimeSpan LocalOffset(DateTime utc) const;
    /// Replaces the source of UtcNow. Pass an empty function to use the system clock again.
    void SetWallClock(std::function<DateTime()> clock) { wallClock = std::move(clock); }

    /// Returns the highest frame rate of a world that follows real time; 0 means no limit.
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
    /// True if the world doesn't follow real time: its frames then have the lengths that the caller gives.
    bool manual = true;
    int64_t startedAt = 0;
    std::function<DateTime()> wallClock;
};

}  // namespace Engine
