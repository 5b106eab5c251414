#pragma once

#include "engine/render/Renderer.h"

namespace Stratolance::Match {

/// What is seen of a ring: a hoop of light that breathes. Beside a MeshRenderer.
class RingLook : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("radius", radius)("thickness", thickness); }
    void OnCreate() override;
    void OnFrame() override;

private:
    float radius = 60, thickness = 3;
};

}  // namespace Stratolance::Match
