#pragma once

#include "engine/render/Renderer.h"
#include "match/jets/state/MissileComponent.h"

namespace Stratolance::Match {

/// Shows the mesh of the missile's type and moves it smoothly between ticks. Add it to the child entity that holds the
/// missile's visible parts, next to a MeshRenderer.
class MissileLook : public Engine::Component {
public:
    void OnEnable() override;
    void OnLateFrame() override;

private:
    MissileComponent& Missile() const { return *Owner().Parent()->Get<MissileComponent>(); }
};

}  // namespace Stratolance::Match
