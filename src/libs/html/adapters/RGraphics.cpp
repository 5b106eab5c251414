/*
 * Breaks outlines down into the simple shapes that a platform draws, and manages the stack of clip
 * rectangles. Rounded corners become short straight lines in a path. DrawPath then makes one
 * polygon of each segment, or passes the segments to DrawLine if the pen is dashed.
 */
#include "libs/html/adapters/RGraphics.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace Html {

void RGraphicsPath::ArcTo(double x, double y, double size, Corner corner) {
    constexpr int Steps = 8;
    // Angle in quarters of a circle at which the corner starts, clockwise around its centre.
    const double start = corner == Corner::TopLeft       ? 2
                         : corner == Corner::TopRight    ? 3
                         : corner == Corner::BottomRight ? 0
                                                         : 1;
    const auto at = [&](double quarters) {
        double angle = (start + quarters) * std::numbers::pi / 2;
        return RPoint{size * std::cos(angle), size * std::sin(angle)};
    };
    const RPoint end = at(1);
    for (int i = 1; i < Steps; ++i) {
        RPoint point = at(double(i) / Steps);
        // Subtracting `end` gives the centre. For a top left corner of radius 10 that ends at (10,
        // 0), `end` is (0, -10) and the centre (10, 10). The path must already be at (0, 10),
        // where the curve begins, because that point isn't added.
        points.push_back({x + point.x - end.x, y + point.y - end.y});
    }
    points.push_back({x, y});
}

void RGraphics::SuspendClipping() {
    // The suspended rectangles get a list of their own, so suspensions can be nested. Clips pushed
    // in the meantime must be popped before ResumeClipping, or they would end up below the
    // restored ones.
    suspendedClips.emplace_back(clipStack.begin() + 1, clipStack.end());
    clipStack.resize(1);
}

void RGraphics::ResumeClipping() {
    clipStack.insert(clipStack.end(), suspendedClips.back().begin(), suspendedClips.back().end());
    suspendedClips.pop_back();
}

void RGraphics::DrawRectangle(const RPen& pen, const RRect& rectangle) {
    const double left = rectangle.Left(), top = rectangle.Top(), right = rectangle.Right(), bottom = rectangle.Bottom();
    DrawLine(pen, {left, top}, {right, top});
    DrawLine(pen, {right, top}, {right, bottom});
    DrawLine(pen, {right, bottom}, {left, bottom});
    DrawLine(pen, {left, bottom}, {left, top});
}

void RGraphics::DrawPath(const RPen& pen, const RGraphicsPath& path) {
    std::vector<RPoint> points = path.Points();
    // Equal neighbours would form a segment of length 0, by which normalOf would divide.
    points.erase(std::unique(points.begin(), points.end()), points.end());
    if (pen.dashStyle != RDashStyle::Solid) {
        for (size_t i = 1; i < points.size(); ++i) DrawLine(pen, points[i - 1], points[i]);
        return;
    }
    const auto normalOf = [&](size_t piece) {
        const double x = points[piece + 1].x - points[piece].x, y = points[piece + 1].y - points[piece].y;
        const double length = std::hypot(x, y);
        return RSize{-y / length, x / length};
    };
    // Returns the offset from the middle of the line to its edge. Neighbouring segments share it, because otherwise
    // gaps would appear at bends.
    const auto edgeAt = [&](size_t i) {
        const RSize before = normalOf(i > 0 ? i - 1 : 0), after = normalOf(std::min(i, points.size() - 2));
        const RSize sum = before + after;
        // On a straight line with width 4, the sum of the two normals has length 2, so the scale
        // is 4 / 4 = 1 and the offset 2, half the width. At a right angle the offset is about
        // 2.83. The minimum of 1 keeps it within the pen's width at sharp bends and prevents a
        // division by 0 where the line turns back.
        const double scale = pen.width / std::max(sum.width * sum.width + sum.height * sum.height, 1.0);
        return RSize{sum.width * scale, sum.height * scale};
    };
    for (size_t i = 1; i < points.size(); ++i) {
        const RSize begin = edgeAt(i - 1), end = edgeAt(i);
        DrawPolygon(pen.color,
                    std::array{points[i - 1] + begin, points[i] + end, points[i] - end, points[i - 1] - begin});
    }
}

}  // namespace Html
