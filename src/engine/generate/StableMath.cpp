/*
 * Builds each function from basic arithmetic, rounding down and access to a float's bits. Sine,
 * power and logarithm first reduce their argument to a small range, where a short polynomial is
 * precise enough; the others are derived from these three.
 */
#include "engine/generate/StableMath.h"

#include <bit>

namespace Engine::Stable {

namespace {
/// Returns the sine of an angle in full turns.
float SinTurns(float turns) {
    turns -= std::floor(turns + 0.5f);
    // Mirrors the outer quarters inwards, where the sine is the same: 0.4 turns becomes 0.1.
    if (turns > 0.25f) turns = 0.5f - turns;
    if (turns < -0.25f) turns = -0.5f - turns;
    float x = turns * (2 * Pi), square = x * x;
    return x * (1 + square * (-1 / 6.0f + square * (1 / 120.0f + square * (-1 / 5040.0f + square * (1 / 362880.0f)))));
}
}  // namespace

float Sin(float radians) {
    return SinTurns(radians * (0.5f / Pi));
}

float Cos(float radians) {
    return SinTurns(radians * (0.5f / Pi) + 0.25f);
}

float Tan(float radians) {
    return Sin(radians) / Cos(radians);
}

float Exp2(float x) {
    // Keeps the exponent built below within the range of normal floats. For 3.5, part is about
    // 1.414 and the exponent bits supply 8.
    x = Clamp(x, -126.0f, 127.0f);
    float whole = std::floor(x), t = (x - whole) * 0.69314718f;
    float part = 1 + t * (1 + t * (1 / 2.0f + t * (1 / 6.0f + t * (1 / 24.0f + t * (1 / 120.0f + t * (1 / 720.0f))))));
    return part * std::bit_cast<float>((int32_t(whole) + 127) << 23);
}

float Log2(float x) {
    if (x <= 0) return -127;
    int32_t bits = std::bit_cast<int32_t>(x);
    float exponent = float((bits >> 23) - 127);
    float mantissa = std::bit_cast<float>((bits & 0x7FFFFF) | 0x3F800000);
    // Centres the mantissa around 1, between about 0.71 and 1.41, so that t stays small and the
    // series converges quickly.
    if (mantissa > 1.41421356f) {
        mantissa /= 2;
        exponent += 1;
    }
    float t = (mantissa - 1) / (mantissa + 1), square = t * t;
    return exponent +
           t * (1 + square * (1 / 3.0f + square * (1 / 5.0f + square * (1 / 7.0f + square / 9)))) * 2.88539008f;
}

float Exp(float x) {
    return Exp2(x * 1.44269504f);
}

float Pow(float base, float exponent) {
    return base <= 0 ? 0 : Exp2(Log2(base) * exponent);
}

Quaternion AngleAxis(float degrees, Vector3 axis) {
    float half = degrees * (DegreesToRadians / 2);
    Vector3 v = axis * Sin(half);
    return {v.x, v.y, v.z, Cos(half)};
}

}  // namespace Engine::Stable
