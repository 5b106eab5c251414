#pragma once

#include <functional>
#include <span>

#include "engine/ui/Style.h"

namespace Engine {

class Atlas;
class TextLayout;
class World;
struct BrushMesh;

/// What a Graphic draws with, in the units of its own rectangle. Later shapes cover earlier ones.
class Brush {
public:
    Brush(Rect area, float scale, BrushMesh& mesh, Atlas& atlas, World& world)
        : area(area), scale(scale), mesh(mesh), atlas(atlas), world(world) {}

    /// The graphic's rectangle.
    const Rect& Area() const { return area; }
    /// Length of one pixel of the screen.
    float Pixel() const { return 1 / scale; }

    void Fill(const Rect& rect, Color color) { Fill(rect, color, color); }
    /// From the bottom's colour to the top's.
    void Fill(const Rect& rect, Color bottom, Color top);
    /// With the style's corners, border and shadow.
    void Draw(const Rect& rect, const BoxShape& shape, Color tint = Color::White);
    void Draw(const Rect& rect, const Sprite& picture, Color tint = Color::White);
    /// One side of a line: all points whose product with normal is at least from.
    struct HalfPlane {
        Vector2 normal;
        float from;
    };
    /// Only what lies on all these sides.
    void DrawWithin(std::span<const HalfPlane> sides, const std::function<void(Brush& brush)>& draw);
    void DrawWithin(std::span<const HalfPlane> sides, const Rect& rect, const Sprite& picture, Color tint) {
        DrawWithin(sides, [&](Brush& brush) { brush.Draw(rect, picture, tint); });
    }
    void DrawWithin(const Rect& clip, const std::function<void(Brush& brush)>& draw);
    void Line(Vector2 from, Vector2 to, float width, Color color);
    void Disc(Vector2 center, float radius, Color color);
    void Ring(Vector2 center, float radius, float width, Color color);
    /// A part of a ring, clockwise from the top; angles in degrees.
    void Arc(Vector2 center, float radius, float width, float from, float to, Color color);
    /// Any four corners, in order around the shape. uv are shares of the texture; without one it is plain colour.
    void Quad(std::span<const Vector2, 4> corners, std::span<const Vector2, 4> uv, std::span<const Color, 4> colors,
              const std::shared_ptr<Texture>& texture);
    /// With its upper left corner at a point.
    void Draw(Vector2 topLeft, const TextLayout& text, Color tint = Color::White);

    /// Width divided by height of a picture; 1 for shapes.
    float Proportions(const Sprite& picture) const;

private:
    friend class TextPainter;

    struct Slice {
        std::shared_ptr<Texture> texture;
        /// Edges of the columns and rows, and where the texture is read there.
        float x[4], y[4], u[4][2], v[4][2];
        bool hollow = false;
    };
    void DrawSlices(const Slice& slice, Color bottom, Color top, float from, float to);
    void DrawBox(const Rect& rect, const BoxShape& shape, float thickness, float blur, Color bottom, Color top);

    Rect area;
    float scale;
    BrushMesh& mesh;
    Atlas& atlas;
    World& world;
};

}  // namespace Engine
