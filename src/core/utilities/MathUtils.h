#pragma once

#include <algorithm>

#include "engine/base/Math.h"

namespace Stratolance {

namespace MathUtils {
/// Converts to float first, so that a double too small for a float counts as zero.
constexpr bool IsZero(double value) {
    return float(value) == 0;
}
}  // namespace MathUtils

namespace GeometryUtils {
/// Returns the point on the line through p2 and p3 that is nearest to p1, or p3 if both are the same point.
inline Engine::Vector3 Project(Engine::Vector3 p1, Engine::Vector3 p2, Engine::Vector3 p3) {
    const Engine::Vector3 way = p1 - p3, line = p2 - p3;
    auto dot = [&](Engine::Vector3 a) {
        return double(a.x) * double(line.x) + double(a.y) * double(line.y) + double(a.z) * double(line.z);
    };
    return dot(line) == 0 ? p3 : p3 + line * float(dot(way) / dot(line));
}
}  // namespace GeometryUtils

namespace AnimationUtils {
/// Returns where to place a scrolled strip in its container so that the target inside the strip is visible.
constexpr float GetContainerScrollPosition(float target, float padding, float contentSize, float containerSize) {
    float last = std::min(containerSize - contentSize - padding, padding);
    return std::clamp(padding - target, last, padding);
}
}  // namespace AnimationUtils

}  // namespace Stratolance
