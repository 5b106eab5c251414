#pragma once

#include <span>
#include <vector>

#include "engine/base/Picture.h"

namespace Engine {

/// Draws sharp flat shapes into a picture of any size. The picture is always 100 units high; x grows to the right and y
/// upwards from the lower left corner.
class Painter {
public:
    Painter(int width, int height) : picture(width, height), unit(float(height) / 100) {}

    /// In units.
    float Width() const { return float(picture.width) / unit; }

    /// What the next shapes do: cover what is there, or cut it away.
    Painter& Paint(Color color) { return Paint(color, color); }
    /// From the picture's lower edge to its upper one.
    Painter& Paint(Color low, Color high);
    Painter& Cut();
    /// Draw the next shapes as if this place were the picture's middle (50, 50), smaller or larger and turned
    /// clockwise.
    Painter& Place(Vector2 middle = {50, 50}, float scale = 1, float degrees = 0);

    /// Everything that draw does lies within that place, its own places too.
    template <class Draw>
    void Within(Vector2 middle, float scale, float degrees, Draw draw) {
        Frame before = base;
        base = Placed(middle, scale, degrees);
        frame = base;
        draw(*this);
        frame = base = before;
    }

    void Circle(Vector2 center, float radius);
    void Ring(Vector2 center, float radius, float width);
    /// The part of a ring from one angle to another, clockwise from the top.
    void Arc(Vector2 center, float radius, float width, float from, float to);
    void Line(Vector2 from, Vector2 to, float width);
    void Box(Vector2 center, Vector2 size, float rounding = 0);
    /// Any simple polygon; rounding makes it larger by that much.
    void Polygon(std::span<const Vector2> points, float rounding = 0);
    void Polygon(std::initializer_list<Vector2> points, float rounding = 0) {
        Polygon(std::span(points.begin(), points.size()), rounding);
    }
    /// The right half of an outline from top to bottom; the left one is its mirror image.
    void Symmetric(std::initializer_list<Vector2> rightHalf, float rounding = 0);
    void Star(Vector2 center, float outer, float inner, int points, float rounding = 0);

    Picture picture;

private:
    /// distance gives units outside a shape (negative inside) for a place in its own space.
    template <class Distance>
    void Fill(Vector2 low, Vector2 high, Distance distance);

    /// Moves, scales and turns around the middle of the picture.
    struct Frame {
        Vector2 middle{50, 50};
        float scale = 1, cosine = 1, sine = 0;

        Vector2 Out(Vector2 p) const;
        Vector2 In(Vector2 p) const;
    };
    Frame Placed(Vector2 middle, float scale, float degrees) const;

    float unit;
    Color low, high;
    bool cutting = false;
    Frame base, frame;
};

}  // namespace Engine
