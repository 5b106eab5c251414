#pragma once

#include "engine/base/Math.h"

namespace SyncKit {

using Engine::Vector2;
using Engine::Vector3;

namespace Vector2Ext {
/// Rotates counter-clockwise.
inline Vector2 Rotate(Vector2 v, float degrees) {
    const float angle = degrees * Engine::DegreesToRadians, cosine = std::cos(angle), sine = std::sin(angle);
    return {v.x * cosine - v.y * sine, v.x * sine + v.y * cosine};
}
}  // namespace Vector2Ext

/// Functions that read or replace single components of vectors.
namespace Vector3Ext {
constexpr Vector3 WithX(Vector3 v, float x) {
    return {x, v.y, v.z};
}
constexpr Vector3 WithY(Vector3 v, float y) {
    return {v.x, y, v.z};
}
constexpr Vector3 WithZ(Vector3 v, float z) {
    return {v.x, v.y, z};
}
constexpr Vector3 WithXY(Vector3 v, float x, float y) {
    return {x, y, v.z};
}
constexpr Vector3 WithXZ(Vector3 v, float x, float z) {
    return {x, v.y, z};
}
constexpr Vector3 WithYZ(Vector3 v, float y, float z) {
    return {v.x, y, z};
}
constexpr Vector2 XY(Vector3 v) {
    return {v.x, v.y};
}
constexpr Vector2 XZ(Vector3 v) {
    return {v.x, v.z};
}
constexpr Vector2 YZ(Vector3 v) {
    return {v.y, v.z};
}

/// Maps the range from minY to maxY to the range from 0 to 1.
constexpr float TransportToNormalRange(float value, float minY, float maxY) {
    return (value - minY) / (maxY - minY);
}
constexpr float UntransportToNormalRange(float value, float minY, float maxY) {
    return (maxY - minY) * value + minY;
}
/// Maps a direction to a point in the unit circle. The point's angle is the heading; its distance from the centre grows
/// with the height.
Vector2 NormalizedVector3ToNonNormalizedVector2(Vector3 vector, float minY, float maxY);
/// Reverses NormalizedVector3ToNonNormalizedVector2.
Vector3 NonNormalizedVector2ToNormalizedVector3(Vector2 vector, float minY, float maxY);
}  // namespace Vector3Ext

}  // namespace SyncKit
