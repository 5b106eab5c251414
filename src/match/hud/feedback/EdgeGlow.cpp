/*
 * Draws a glow along the four edges of its area, opaque white at the border and fully transparent
 * further in. Each side consists of two quads, an outer and an inner one, whose corner colours are
 * blended across them.
 */
#include "match/hud/feedback/EdgeGlow.h"

#include "engine/ui/Brush.h"

namespace Stratolance::Match {

using Engine::Color;
using Engine::Vector2;

const Engine::RegisterComponents<EdgeGlow> registered;

void EdgeGlow::Describe(Engine::Fields& fields) {
    Graphic::Describe(fields);
    fields("depth", depth);
}

void EdgeGlow::OnDraw(Engine::Brush& brush) {
    const Engine::Rect area = brush.Area();
    // Taken from the height for both axes, so the glow is equally wide on all sides: a height of
    // 1000 and a depth of 0.1 give 100.
    const float inset = area.height * depth;
    const Vector2 outer[] = {
        {area.x, area.y}, {area.x, area.Top()}, {area.Right(), area.Top()}, {area.Right(), area.y}};
    const Vector2 inner[] = {{area.x + inset, area.y + inset},
                             {area.x + inset, area.Top() - inset},
                             {area.Right() - inset, area.Top() - inset},
                             {area.Right() - inset, area.y + inset}};
    const Color edge = Color::White, clear = Color::White.WithAlpha(0);
    const Vector2 noTexture[4] = {};
    // Two linear steps look smoother than one.
    constexpr float Middle = 0.45f, MiddleAlpha = 0.22f;
    // A single linear step would still have an alpha of 0.55 here; 0.22 makes the glow drop
    // quickly at first and then fade slowly.
    const Color between = Color::White.WithAlpha(MiddleAlpha);
    for (size_t side = 0; side < 4; ++side) {
        // Wraps from the last corner to the first to close the frame. Neighbouring sides share
        // their corner points, so they meet along a slanted seam without overlapping.
        const size_t next = (side + 1) % 4;
        const Vector2 from = Lerp(outer[side], inner[side], Middle), to = Lerp(outer[next], inner[next], Middle);
        const Vector2 first[] = {outer[side], outer[next], to, from}, second[] = {from, to, inner[next], inner[side]};
        const Color firstColors[] = {edge, edge, between, between}, secondColors[] = {between, between, clear, clear};
        brush.Quad(first, noTexture, firstColors, nullptr);
        brush.Quad(second, noTexture, secondColors, nullptr);
    }
}

}  // namespace Stratolance::Match
