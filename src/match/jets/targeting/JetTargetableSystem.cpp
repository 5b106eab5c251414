#include "match/jets/targeting/JetTargetableSystem.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<CloudComponent, JetTargetableSystem> registered;

std::optional<bool> CloudComponent::Contains(Engine::Vector3 point) const {
    const Engine::Vector3 low = cloudHitMapBounds.Min(), size = cloudHitMapBounds.extents * 2;
    const Engine::Vector3 way = point - low;
    const float ways[] = {way.x, way.y, way.z}, sizes[] = {size.x, size.y, size.z};
    size_t index = 0;
    for (int axis = 2; axis >= 0; --axis) {
        if (!(ways[axis] >= 0 && ways[axis] <= sizes[axis])) return {};
        const float share = sizes[axis] > 0 ? ways[axis] / sizes[axis] : 0;
        const int count = textureSize[size_t(axis)];
        index = index * size_t(count) + size_t(std::min(int(share * float(count)), count - 1));
    }
    return (*cloudHitMapStorage)[index / 8] >> index % 8 & 1;
}

void JetTargetableSystem::OnEnable() {
    subscriptions += MatchClock().OnTick.Subscribe([this](int deltaTick) { HandleTick(deltaTick); });
}

void JetTargetableSystem::HandleTick(int deltaTick) {
    TargetableComponent& jet = *targetableComponent;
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
