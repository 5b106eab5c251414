#pragma once

#include "engine/base/Math.h"

/// Functions whose last bit differs between versions of the standard library, computed the same way everywhere. What
/// is generated must be equal on the player's machine and on the match server.
namespace Engine::Stable {

float Sin(float radians);
float Cos(float radians);
float Tan(float radians);
/// 2 to the power of x.
float Exp2(float x);
/// Of positive numbers.
float Log2(float x);
float Exp(float x);
/// Of a base of at least 0.
float Pow(float base, float exponent);
/// In radians, from -Pi to Pi.
float Atan2(float y, float x);

/// A turn about an axis of length 1.
Quaternion AngleAxis(float degrees, Vector3 axis);

/// 0 below from, 1 above to, without a kink between.
constexpr float SmoothStep(float from, float to, float value) {
    float t = Clamp01((value - from) / (to - from));
    return t * t * (3 - 2 * t);
}

}  // namespace Engine::Stable
