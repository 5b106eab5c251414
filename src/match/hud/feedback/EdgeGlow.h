#pragma once

#include "engine/ui/Graphic.h"

namespace Stratolance::Match {

/// Colours the edges of its rectangle, fading towards the middle.
class EdgeGlow final : public Engine::Graphic {
public:
    EdgeGlow() { raycastTarget = false; }
    void OnDraw(Engine::Brush& brush) override;
    void Describe(Engine::Fields& fields) override;

private:
    /// Width of the glow, as a fraction of the rectangle's height.
    float depth = 0.22f;
};

}  // namespace Stratolance::Match
