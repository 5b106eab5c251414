#pragma once

#include <span>

#include "engine/render/PaintList.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Style.h"

namespace Engine {

class TextLayout;

/// What a Graphic draws with, in the units of its own rectangle. Later shapes cover earlier ones.
class Brush {
public:
    /// The graphic's rectangle.
    const Rect& Area() const { return area; }
    /// Length of one pixel of the screen.
    float Pixel() const { return 1 / scale; }

    void Fill(const Rect& rect, Color color);
    /// From the bottom's colour to the top's.
    void Fill(const Rect& rect, Color bottom, Color top);
    /// With the style's corners, border and shadow.
    void Draw(const Rect& rect, const Shape& shape, Color tint = Color::White);
    void Draw(const Rect& rect, const Picture& picture, Color tint = Color::White);
    void Line(Vector2 from, Vector2 to, float width, Color color);
    void Disc(Vector2 center, float radius, Color color);
    void Ring(Vector2 center, float radius, float width, Color color);
    /// A part of a ring, clockwise from the top; angles in degrees.
    void Arc(Vector2 center, float radius, float width, float from, float to, Color color);
    /// Any four corners, in order around the shape. uv are shares of the texture; without one it is plain colour.
    void Quad(std::span<const Vector2, 4> corners, std::span<const Vector2, 4> uv, std::span<const Color, 4> colors,
              std::shared_ptr<Texture> texture);
    /// Its upper left corner at a point.
    void Draw(Vector2 topLeft, const TextLayout& text, Color tint = Color::White);

private:
    friend class InterfaceTree;
    friend struct BrushAccess;

    Rect area;
    float scale = 1;
    struct Mesh* mesh = nullptr;
};

}  // namespace Engine
