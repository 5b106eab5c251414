/*
 * Decides whether clouds hide jets, using a grid with one bit per box. Contains looks up a single
 * point, and Between walks the boxes along a line. The tick handler records through Contains
 * whether its jet is in a cloud and for how long, and HiddenByClouds answers from those times or
 * from the line.
 */
#include "match/jets/targeting/JetTargetableSystem.h"

#include <algorithm>
#include <cmath>

namespace Stratolance::Match {

const Engine::RegisterComponents<CloudComponent, JetTargetableSystem> registered;

// Box must lie inside the grid, as nothing is checked here. In a grid of 4 by 3 by 2, box (1, 2,
// 1) has index 1 + 4 * (2 + 3 * 1) = 21, which is bit 5 of byte 2.
bool CloudComponent::IsCloud(const std::array<int, 3>& box) const {
    const size_t index = size_t(box[0] + textureSize[0] * (box[1] + textureSize[1] * box[2]));
    return (*cloudHitMapStorage)[index / 8] >> index % 8 & 1;
}

std::optional<bool> CloudComponent::Contains(Engine::Vector3 point) const {
    const Engine::Vector3 low = cloudHitMapBounds.Min(), size = cloudHitMapBounds.extents * 2;
    const Engine::Vector3 way = point - low;
    const float ways[] = {way.x, way.y, way.z}, sizes[] = {size.x, size.y, size.z};
    std::array<int, 3> box;
    for (size_t axis = 0; axis < 3; ++axis) {
        if (!(ways[axis] >= 0 && ways[axis] <= sizes[axis])) return {};
        const float share = sizes[axis] > 0 ? ways[axis] / sizes[axis] : 0;
        // A point on the upper border has share 1, which would give an index one past the last
        // box.
        box[axis] = std::min(int(share * float(textureSize[axis])), textureSize[axis] - 1);
    }
    return IsCloud(box);
}

bool CloudComponent::Between(Engine::Vector3 from, Engine::Vector3 to) const {
    const Engine::Vector3 low = cloudHitMapBounds.Min(), size = cloudHitMapBounds.extents * 2;
    const float starts[] = {from.x - low.x, from.y - low.y, from.z - low.z};
    const float ways[] = {to.x - from.x, to.y - from.y, to.z - from.z}, sizes[] = {size.x, size.y, size.z};
    // All positions are fractions of the line. First find the part of it that is inside the bounds, ...
    float begin = 0, end = 1;
    for (size_t axis = 0; axis < 3; ++axis) {
        if (ways[axis] == 0) {
            if (starts[axis] < 0 || starts[axis] > sizes[axis]) return false;
            continue;
        }
        // Which of the two borders is crossed first depends on the direction, hence min and max
        // below.
        const float a = -starts[axis] / ways[axis], b = (sizes[axis] - starts[axis]) / ways[axis];
        begin = std::max(begin, std::min(a, b));
        end = std::min(end, std::max(a, b));
    }
    if (begin >= end) return false;

    // ... then step from box to box. `leaves` is where the line leaves the current box along each axis.
    std::array<int, 3> box;
    float leaves[3], lengths[3];
    for (size_t axis = 0; axis < 3; ++axis) {
        const float length = sizes[axis] / float(textureSize[axis]);
        const float place = starts[axis] + ways[axis] * begin;
        box[axis] = std::clamp(int(place / length), 0, textureSize[axis] - 1);
        // With boxes 10 long, a start at 5 and a way of 40, the line leaves box 0 at (10 - 5) / 40
        // = 0.125 and later boxes every 10 / 40 = 0.25. An axis without movement gets 2, which is
        // past the end, so it is never stepped.
        const int border = box[axis] + (ways[axis] > 0);
        const bool moves = ways[axis] != 0;
        leaves[axis] = moves ? (float(border) * length - starts[axis]) / ways[axis] : 2;
        lengths[axis] = moves ? length / std::abs(ways[axis]) : 0;
    }
    while (!IsCloud(box)) {
        const size_t axis = size_t(std::min_element(leaves, leaves + 3) - leaves);
        if (leaves[axis] >= end) return false;
        box[axis] += ways[axis] > 0 ? 1 : -1;
        // Rounding can carry the walk over the border before end is reached; IsCloud must not get
        // such a box.
        if (box[axis] < 0 || box[axis] >= textureSize[axis]) return false;
        leaves[axis] += lengths[axis];
    }
    return true;
}

bool HiddenByClouds(const TargetableComponent& one, const TargetableComponent& other, Engine::Vector3 place,
                    const CloudsData& rules) {
    // A line from inside a cloud would be blocked at once, so here only the times count.
    if (one.insideCloud || other.insideCloud) {
        return (one.insideCloud && one.TimeInsideCloudToLoseTargetHasExpired(rules)) ||
               (other.insideCloud && other.TimeInsideCloudToLoseTargetHasExpired(rules));
    }
    auto& clouds = ComponentsContainer<CloudComponent>::ListIterator();
    return !clouds.empty() && clouds.front()->Between(one.Position(), place);
}

void JetTargetableSystem::OnEnable() {
    subscriptions += MatchClock().OnTick.Subscribe([this](int deltaTick) { HandleTick(deltaTick); });
}

void JetTargetableSystem::HandleTick(int deltaTick) {
    TargetableComponent& jet = *targetableComponent;
    // Uses the flag from the previous tick, so the time is still 0 on the tick in which the jet
    // enters a cloud.
    jet.insideCloudDeltaTimeInSeconds =
        jet.insideCloud ? jet.insideCloudDeltaTimeInSeconds + float(deltaTick) * Clock::DeltaTime : 0;
    if (!clouds) {
        auto& all = ComponentsContainer<CloudComponent>::ListIterator();
        if (!all.empty()) clouds = all.front();
        return;
    }
    if (auto inside = clouds->Contains(jet.Position())) jet.insideCloud = *inside;
}

}  // namespace Stratolance::Match
