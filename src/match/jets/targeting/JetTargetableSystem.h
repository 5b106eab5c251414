#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "match/jets/JetSystem.h"
#include "match/jets/state/TargetableComponent.h"

namespace Stratolance::Match {

/// The clouds of a map as jets know them: one bit for each small box of air. One in a match scene, or none.
class CloudComponent : public GameComponent<CloudComponent> {
public:
    Engine::Bounds cloudHitMapBounds;
    /// Boxes along x, y and z.
    std::array<int, 3> textureSize{};
    /// Along x first, then y, then z; the lowest bit of a byte first. Shared by all matches on the map.
    std::shared_ptr<const std::vector<uint8_t>> cloudHitMapStorage;

    /// None outside of the bounds.
    std::optional<bool> Contains(Engine::Vector3 point) const;
    /// Whether a straight way leads through a cloud. Looks only at the boxes on it.
    bool Between(Engine::Vector3 from, Engine::Vector3 to) const;

private:
    bool IsCloud(const std::array<int, 3>& box) const;
};

/// Whether clouds keep one target from aiming at another: at once when they lie between them, and after a while when
/// one of both is inside.
bool HiddenByClouds(const TargetableComponent& one, const TargetableComponent& other, const CloudsData& rules);

/// Keeps track of how long its jet has been inside a cloud.
class JetTargetableSystem : public JetSystem {
public:
    void OnEnable() override;

private:
    void HandleTick(int deltaTick);

    Companion<TargetableComponent> targetableComponent{this};
    Engine::Ref<CloudComponent> clouds;
};

}  // namespace Stratolance::Match
