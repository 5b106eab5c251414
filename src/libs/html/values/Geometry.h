/*
 * Value types for the layout of a page: sizes, points and rectangles. A point moves by a size, and
 * a rectangle is stored as its top left corner with width and height, from which the right and
 * bottom edges are computed. Sizes and rectangles compare with a small tolerance that absorbs
 * rounding errors, whereas points compare exactly.
 */
#pragma once

#include <algorithm>
#include <cmath>

/// Positions and sizes in a page, in pixels. y increases downwards.
namespace Html {

namespace Detail {
// The difference must be below the tolerance in both directions. A NaN is near nothing, not even
// itself.
constexpr bool Near(double a, double b, double tolerance) {
    return a - b < tolerance && b - a < tolerance;
}
}  // namespace Detail

struct RSize {
    double width = 0, height = 0;

    // Both sides must be near 0, so a size of 0 by 20 isn't empty, unlike a rectangle with these
    // sides.
    constexpr bool IsEmpty() const { return Detail::Near(width, 0, 0.0001) && Detail::Near(height, 0, 0.0001); }

    friend constexpr RSize operator+(RSize a, RSize b) { return {a.width + b.width, a.height + b.height}; }
    friend constexpr RSize operator-(RSize a, RSize b) { return {a.width - b.width, a.height - b.height}; }
    // Not transitive: widths 0 and 0.0008 are equal, as are 0.0008 and 0.0016, but 0 and 0.0016
    // aren't. Don't use it where equal values must form groups, as in a hash table.
    friend constexpr bool operator==(RSize a, RSize b) {
        return Detail::Near(a.width, b.width, 0.001) && Detail::Near(a.height, b.height, 0.001);
    }
};

struct RPoint {
    double x = 0, y = 0;

    // Has a tolerance, unlike ==: the point (0.0005, 0) is empty but doesn't equal RPoint().
    constexpr bool IsEmpty() const { return Detail::Near(x, 0, 0.001) && Detail::Near(y, 0, 0.001); }

    friend constexpr RPoint operator+(RPoint point, RSize size) {
        return {point.x + size.width, point.y + size.height};
    }
    friend constexpr RPoint operator-(RPoint point, RSize size) {
        return {point.x - size.width, point.y - size.height};
    }
    friend constexpr bool operator==(const RPoint&, const RPoint&) = default;
};

/// Points on the left and top edges are inside, points on the right and bottom edges aren't.
struct RRect {
    double x = 0, y = 0, width = 0, height = 0;

    // Doesn't sort the edges: if right is less than left, the width is negative and the rectangle
    // is empty.
    static constexpr RRect FromLTRB(double left, double top, double right, double bottom) {
        return {left, top, right - left, bottom - top};
    }

    constexpr double Left() const { return x; }
    constexpr double Top() const { return y; }
    constexpr double Right() const { return x + width; }
    constexpr double Bottom() const { return y + height; }
    constexpr RPoint Location() const { return {x, y}; }
    constexpr RSize Size() const { return {width, height}; }
    constexpr bool IsEmpty() const { return width <= 0 || height <= 0; }

    constexpr bool Contains(RPoint p) const { return x <= p.x && p.x < Right() && y <= p.y && p.y < Bottom(); }
    // Shared edges count as inside, so a rectangle contains itself.
    constexpr bool Contains(const RRect& other) const {
        return x <= other.x && other.Right() <= Right() && y <= other.y && other.Bottom() <= Bottom();
    }
    /// Returns false if the rectangles only touch.
    constexpr bool IntersectsWith(const RRect& other) const {
        // A rectangle without width still intersects if it lies strictly inside the other.
        return other.x < Right() && x < other.Right() && other.y < Bottom() && y < other.Bottom();
    }
    // Moves every edge outwards, so the size grows by twice the distance: 20 by 20 at (10, 10),
    // inflated by 2 and 3, becomes 24 by 26 at (8, 7). Negative distances shrink it.
    constexpr void Inflate(double dx, double dy) { *this = {x - dx, y - dy, width + 2 * dx, height + 2 * dy}; }
    constexpr void Offset(double dx, double dy) {
        x += dx;
        y += dy;
    }

    /// Returns the common area. Empty if there is none; if the rectangles only touch, its width or height is 0.
    static constexpr RRect Intersect(const RRect& a, const RRect& b) {
        // For x from 0 to 10 and from 10 to 15, left and right are both 10, which gives a width of
        // 0 at x = 10. With a gap between them left exceeds right, and the result is the empty
        // rectangle at the origin.
        double left = std::max(a.x, b.x), right = std::min(a.Right(), b.Right());
        double top = std::max(a.y, b.y), bottom = std::min(a.Bottom(), b.Bottom());
        return left <= right && top <= bottom ? FromLTRB(left, top, right, bottom) : RRect();
    }
    // The smallest rectangle around both. Empty ones count too: joining RRect() with 5 by 5 at
    // (10, 10) gives 15 by 15 at the origin.
    static constexpr RRect Union(const RRect& a, const RRect& b) {
        return FromLTRB(std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.Right(), b.Right()),
                        std::max(a.Bottom(), b.Bottom()));
    }

    friend constexpr bool operator==(const RRect& a, const RRect& b) {
        return Detail::Near(a.x, b.x, 0.001) && Detail::Near(a.y, b.y, 0.001) &&
               Detail::Near(a.width, b.width, 0.001) && Detail::Near(a.height, b.height, 0.001);
    }
};

}  // namespace Html
