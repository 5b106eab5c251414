/*
 * Tells whether a pointer is still in a run of quick presses in about the same place. CountPress
 * and CountRelease record times per pointer, and GoesOnSince asks whether a run that began by a
 * given moment is still alive.
 */
#include "engine/ui/PressSeries.h"

#include "engine/world/World.h"

namespace Engine {

static const WorldLocal<PressSeries> pressSeries;

PressSeries& PressSeries::Of(World& world) {
    return pressSeries.Get(world);
}

bool PressSeries::GoesOn(const Series& series) const {
    // A press may be as old as the frame is long. On a slow computer, that would look like a pause.
    return world.Time().UnscaledNow() - double(world.Time().UnscaledDelta()) < series.last + PauseSeconds;
}

void PressSeries::CountPress(int pointer, Vector2 place, float greatestDistance) {
    const double now = world.Time().UnscaledNow();
    auto series = std::ranges::find(all, pointer, &Series::pointer);
    if (series == all.end()) series = all.insert(all.end(), {pointer, place, now, now});
    // The distance is measured from the previous press, not the first, because place is
    // overwritten below.
    if (!GoesOn(*series) || Distance(place, series->place) > greatestDistance) series->begin = now;
    series->place = place;
    series->last = now;
}

void PressSeries::CountRelease(int pointer) {
    const auto series = std::ranges::find(all, pointer, &Series::pointer);
    if (series != all.end()) series->last = world.Time().UnscaledNow();
}

bool PressSeries::GoesOnSince(double time, int pointer) const {
    // With presses at 1.0 and 1.3, asking about 1.2 gives true until the pause, but asking about
    // 0.9 gives false.
    return std::ranges::any_of(
        all, [&](const Series& one) { return one.pointer == pointer && one.begin <= time && GoesOn(one); });
}

}  // namespace Engine
