#pragma once

#include <functional>
#include <span>

#include "engine/ui/Style.h"

namespace Engine {

class Atlas;
class TextLayout;
class World;
struct BrushMesh;

/// Draws the shapes of a Graphic, in the units of its rectangle. Later shapes cover earlier ones.
class Brush {
public:
    Brush(Rect area, float scale, BrushMesh& mesh, Atlas& atlas, World& world)
        : area(area), scale(scale), mesh(mesh), atlas(atlas), world(world) {}

    /// Returns the graphic's rectangle.
    const Rect& Area() const { return area; }
    /// Returns the size of a screen pixel in the graphic's units.
    float Pixel() const { return 1 / scale; }

    void Fill(const Rect& rect, Color color) { Fill(rect, color, color); }
    /// Fills a rectangle with a vertical gradient.
    void Fill(const Rect& rect, Color bottom, Color top);
    /// Draws a box with the corners, border and shadow of a style's shape.
    void Draw(const Rect& rect, const BoxShape& shape, Color tint = Color::White);
    void Draw(const Rect& rect, const Sprite& picture, Color tint = Color::White);
    /// One side of a straight line: all points whose dot product with `normal` is at least `from`.
    struct HalfPlane {
        Vector2 normal;
        float from;
    };
    /// Calls `draw` with a brush that draws only where all half planes overlap.
    void DrawWithin(std::span<const HalfPlane> sides, const std::function<void(Brush& brush)>& draw);
    void DrawWithin(std::span<const HalfPlane> sides, const Rect& rect, const Sprite& picture, Color tint) {
        DrawWithin(sides, [&](Brush& brush) { brush.Draw(rect, picture, tint); });
    }
    void DrawWithin(const Rect& clip, const std::function<void(Brush& brush)>& draw);
    void Line(Vector2 from, Vector2 to, float width, Color color);
    void Disc(Vector2 center, float radius, Color color);
    void Ring(Vector2 center, float radius, float width, Color color);
    /// Draws a part of a ring, clockwise from the top. Angles are in degrees.
    void Arc(Vector2 center, float radius, float width, float from, float to, Color color);
    /// Draws any quadrilateral. The corners go around the shape; uv ranges from 0 to 1. Without a texture, draws only
    /// the colours.
    void Quad(std::span<const Vector2, 4> corners, std::span<const Vector2, 4> uv, std::span<const Color, 4> colors,
              const std::shared_ptr<Texture>& texture);
    /// Draws a text whose upper left corner is at the given point.
    void Draw(Vector2 topLeft, const TextLayout& text, Color tint = Color::White);

    /// Returns the picture's width divided by its height. Returns 1 for shapes of the style, which have no size of
    /// their own.
    float Proportions(const Sprite& picture) const;

private:
    friend class TextPainter;

    /// A picture cut into 3 × 3 parts, so that its borders keep their size when it is stretched.
    struct Slice {
        std::shared_ptr<Texture> texture;
        /// `x` and `y` are the edges of the columns and rows. `u[i]` and `v[i]` are the texture coordinates at the two
        /// edges of column or row i.
        float x[4], y[4], u[4][2], v[4][2];
        /// True if the middle part isn't drawn.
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
