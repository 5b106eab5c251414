#include "libs/html/adapters/RGraphics.h"

#include <numbers>

namespace Html {

void RGraphicsPath::ArcTo(double x, double y, double size, Corner corner) {
    constexpr int Steps = 8;
    // The angle at which the corner begins, going clockwise, as seen from the middle of its circle.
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
        points.push_back({x + point.x - end.x, y + point.y - end.y});
    }
    points.push_back({x, y});
}

void RGraphics::SuspendClipping() {
    suspendedClips.emplace_back(clipStack.begin() + 1, clipStack.end());
    clipStack.resize(1);
}

void RGraphics::ResumeClipping() {
    clipStack.insert(clipStack.end(), suspendedClips.back().begin(), suspendedClips.back().end());
    suspendedClips.pop_back();
}

void RGraphics::DrawRectangle(const RPen& pen, const RRect& rectangle) {
    RGraphicsPath path;
    path.Start(rectangle.Left(), rectangle.Top());
    path.LineTo(rectangle.Right(), rectangle.Top());
    path.LineTo(rectangle.Right(), rectangle.Bottom());
    path.LineTo(rectangle.Left(), rectangle.Bottom());
    path.LineTo(rectangle.Left(), rectangle.Top());
    DrawPath(pen, path);
}

void RGraphics::DrawPath(const RPen& pen, const RGraphicsPath& path) {
    for (size_t i = 1; i < path.Points().size(); ++i) DrawLine(pen, path.Points()[i - 1], path.Points()[i]);
}

}  // namespace Html
