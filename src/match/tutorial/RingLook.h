#pragma once

#include "engine/render/Renderer.h"

namespace Stratolance::Match {

/// The glowing, pulsating hoop of a ring to fly through. Creates the mesh for the MeshRenderer on its entity.
class RingLook : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("radius", radius)("thickness", thickness); }
    void OnCreate() override;
    void OnFrame() override;

private:
    float radius = 60, thickness = 3;
};

}  // namespace Stratolance::Match
