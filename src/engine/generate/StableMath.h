#pragma once

#include "engine/base/Math.h"

/// Mathematical functions that give the same result everywhere. Those of the standard library differ between versions
/// in the last bit, but generated content must be identical on the player's computer and on the match server.
namespace Engine::Stable {

float Sin(float radians);
float Cos(float radians);
float Tan(float radians);
/// Returns 2 to the power of x.
float Exp2(float x);
/// Returns -127 if x isn't positive.
float Log2(float x);
float Exp(float x);
/// Returns 0 if the base isn't positive.
float Pow(float base, float exponent);

/// Returns a rotation about an axis, whose length must be 1.
Quaternion AngleAxis(float degrees, Vector3 axis);

/// Returns 0 for values up to from, 1 for values from to on, and a smooth transition in between.
constexpr float SmoothStep(float from, float to, float value) {
    float t = Clamp01((value - from) / (to - from));
    return t * t * (3 - 2 * t);
}

}  // namespace Engine::Stable
