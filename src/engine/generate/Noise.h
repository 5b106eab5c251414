#pragma once

#include <cstdint>
#include <string_view>

#include "engine/base/Math.h"

/// Random values that depend only on a position and a seed: the same input always gives the same value.
namespace Engine {

/// Scrambles the bits of a number, so that similar numbers give unrelated results.
constexpr uint32_t HashBits(uint32_t value) {
    value = (value ^ value >> 16) * 0x7FEB352D;
    value = (value ^ value >> 15) * 0x846CA68B;
    return value ^ value >> 16;
}
constexpr uint32_t HashCell(int x, int y, uint32_t seed) {
    return HashBits(uint32_t(x) * 0x9E3779B1 + HashBits(uint32_t(y) * 0x85EBCA77 + seed));
}
constexpr uint32_t HashCell(int x, int y, int z, uint32_t seed) {
    return HashCell(x, y, HashBits(uint32_t(z) * 0xC2B2AE3D + seed));
}
constexpr uint32_t HashText(std::string_view text) {
    uint32_t hash = uint32_t(text.size());
    for (char c : text) hash = HashBits(hash * 31 + uint8_t(c));
    return hash;
}
/// Returns a number in [0, 1) from 16 bits of a hash. Use different shifts to get several numbers.
constexpr float HashFraction(uint32_t hash, int shift = 0) {
    return float(hash >> shift & 0xFFFF) / 65536.0f;
}

/// Returns smooth noise, roughly in [-1, 1]. Hills and valleys are about one unit apart.
float Noise(Vector2 point, uint32_t seed);
float Noise(Vector3 point, uint32_t seed);

/// Returns the sum of several octaves of noise, roughly in [-1, 1]. Each octave is half as strong and twice as fine as
/// the one before.
float FractalNoise(Vector2 point, int octaves, uint32_t seed);
float FractalNoise(Vector3 point, int octaves, uint32_t seed);

/// The random point that is closest to a position. Each cell of a grid with unit spacing contains one such point. The
/// hash is a random number that is always the same for the same point.
struct NearestCell {
    /// Distances to the closest point and the second closest one.
    float distance = 0, secondDistance = 0;
    Vector2 center;
    uint32_t hash = 0;
};
NearestCell FindNearestCell(Vector2 point, uint32_t seed);

}  // namespace Engine
