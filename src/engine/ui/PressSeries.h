#pragma once

#include <vector>

#include "engine/base/Math.h"

namespace Engine {

class World;

/// Recognizes players who click on and on: presses in about the same place that follow each other without a pause. They
/// see too late that a click has changed the screen. InterfaceInput reports all presses, including those that it
/// ignores.
class PressSeries {
public:
    /// Length of the pause that ends a series.
    static constexpr double PauseSeconds = 0.5;

    static PressSeries& Of(World& world);

    void CountPress(int pointer, Vector2 place, float greatestDistance);
    void CountRelease(int pointer);
    /// Returns true if the pointer's series has gone on since that time, which is a value of
    /// World::Time().UnscaledNow().
    bool GoesOnSince(double time, int pointer) const;

    explicit PressSeries(World& world) : world(world) {}

private:
    struct Series {
        int pointer = 0;
        Vector2 place;
        double begin = 0, last = 0;
    };
    bool GoesOn(const Series& series) const;

    World& world;
    std::vector<Series> all;
};

}  // namespace Engine
