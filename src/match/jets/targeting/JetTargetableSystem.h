#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "match/jets/JetSystem.h"
#include "match/jets/state/TargetableComponent.h"

namespace Stratolance::Match {

/// The clouds of a map as a grid of boxes, with one bit per box. A match's scene has at most one.
class CloudComponent : public GameComponent<CloudComponent> {
public:
    Engine::Bounds cloudHitMapBounds;
    /// Number of boxes along x, y and z.
    std::array<int, 3> textureSize{};
    /// One bit per box, lowest bit of a byte first. Boxes are ordered along x, then y, then z. Shared by all matches on
    /// the map.
    std::shared_ptr<const std::vector<uint8_t>> cloudHitMapStorage;

    /// True if the point is in a cloud. Empty if it is outside the bounds.
    std::optional<bool> Contains(Engine::Vector3 point) const;
    /// True if the straight line between two points passes through a cloud. Checks only the boxes on that line.
    bool Between(Engine::Vector3 from, Engine::Vector3 to) const;

private:
    bool IsCloud(const std::array<int, 3>& box) const;
};

/// True if clouds keep one target from aiming at the other: at once if there is a cloud between them, and after a while
/// if either of them is inside a cloud. place is where the other one is seen.
bool HiddenByClouds(const TargetableComponent& one, const TargetableComponent& other, Engine::Vector3 place,
                    const CloudsData& rules);

/// Measures how long its jet has been inside a cloud.
class JetTargetableSystem : public JetSystem {
public:
    void OnEnable() override;

private:
    void HandleTick(int deltaTick);

    Companion<TargetableComponent> targetableComponent{this};
    Engine::Ref<CloudComponent> clouds;
};

}  // namespace Stratolance::Match
