#include "engine/world/FramePacer.h"

#include <algorithm>
#include <utility>

#include "engine/world/World.h"

namespace Engine {

static WorldLocal<FramePacer> pacer;

FramePacer& FramePacer::Of(World& world) {
    return pacer.Get(world);
}

double FramePacer::NextFrame(double now, int rate) {
    // Images are finished this early, so that small delays don't matter.
    constexpr double Reserve = 0.002;
    // Displays are at most this much slower than their nominal rate. A longer wait has other causes, such as a graphics
    // card that is still drawing, and must not slow the game down.
    constexpr double MostSlower = 0.003;
    const double frame = 1.0 / rate;
    const double later = std::clamp((std::exchange(waited, 0) - Reserve) / 4, 0.0, MostSlower * frame);
    return due = std::max(due + frame + later, now - frame);
}

}  // namespace Engine
