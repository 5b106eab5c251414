#pragma once

#include "engine/render/Renderer.h"
#include "match/jets/state/MissileComponent.h"

namespace Stratolance::Match {

/// Gives a missile the body of its type, and shows it between ticks. On the child with everything that is seen of the
/// missile, beside a mesh renderer.
class MissileLook : public Engine::Component {
public:
    void OnEnable() override;
    void OnLateFrame() override;

private:
    MissileComponent& Missile() const { return *Owner().Parent()->Get<MissileComponent>(); }
};

}  // namespace Stratolance::Match
