#pragma once

#include <span>
#include <vector>

#include "engine/base/Picture.h"

namespace Engine {

/// Draws flat shapes with smooth edges into a picture of any size. Coordinates don't depend on the resolution: the
/// picture is always 100 units high, with the origin in its lower left corner and y pointing up.
class Painter {
public:
    Painter(int width, int height) : picture(width, height), unit(float(height) / 100) {}

    /// Returns the picture's width in units.
    float Width() const { return float(picture.width) / unit; }

    /// Paints the next shapes with a colour.
    Painter& Paint(Color color) { return Paint(color, color); }
    /// Paints the next shapes with a gradient from the picture's lower edge to its upper one.
    Painter& Paint(Color low, Color high);
    /// Makes the next shapes erase what they cover.
    Painter& Cut();
    /// Moves, scales and rotates the next shapes: their point (50, 50) is drawn at middle. Positive angles turn
    /// clockwise. Replaces the previous call instead of adding to it.
    Painter& Place(Vector2 middle = {50, 50}, float scale = 1, float degrees = 0);

    /// Applies a placement to everything that the callback paints. Inside the callback, Place is relative to this
    /// placement.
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
    /// Draws a part of a ring between two angles in degrees, clockwise from the top.
    void Arc(Vector2 center, float radius, float width, float from, float to);
    void Line(Vector2 from, Vector2 to, float width);
    void Box(Vector2 center, Vector2 size, float rounding = 0);
    /// Draws a polygon whose edges don't cross. Rounding moves its outline outwards by that distance and rounds the
    /// corners.
    void Polygon(std::span<const Vector2> points, float rounding = 0);
    void Polygon(std::initializer_list<Vector2> points, float rounding = 0) {
        Polygon(std::span(points.begin(), points.size()), rounding);
    }
    /// Draws a shape that is symmetric about x = 50. Takes the right half of its outline, from top to bottom.
    void Symmetric(std::initializer_list<Vector2> rightHalf, float rounding = 0);
    void Star(Vector2 center, float outer, float inner, int points, float rounding = 0);
    /// Adds a rim of this width around everything painted so far. It ignores placements.
    void Outline(Color color, float width);

    Picture picture;

private:
    /// Fills a shape within a rectangle. The callback returns how far a point lies outside the shape, or a negative
    /// number if the point lies inside.
    template <class Distance>
    void Fill(Vector2 low, Vector2 high, Distance distance);

    /// A placement of shapes: moves, scales and rotates around the centre of the picture.
    struct Frame {
        Vector2 middle{50, 50};
        float scale = 1, cosine = 1, sine = 0;

        /// Out converts from the shape's coordinates to the picture's, In converts back.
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
