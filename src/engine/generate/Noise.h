#pragma once

#include <cstdint>
#include <string_view>

#include "engine/base/Math.h"

/// Randomness that belongs to a place: the same point and seed always give the same value.
namespace Engine {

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
/// A number in [0, 1) from some of the bits of a hash.
constexpr float HashFraction(uint32_t hash, int shift = 0) {
    return float(hash >> shift & 0xFFFF) / 65536.0f;
}

/// Smooth noise with a feature about every unit, roughly in [-1, 1].
float Noise(Vector2 point, uint32_t seed);
float Noise(Vector3 point, uint32_t seed);

/// Octaves of noise, each half as strong and twice as fine as the one before; roughly in [-1, 1].
float FractalNoise(Vector2 point, int octaves, uint32_t seed);
float FractalNoise(Vector3 point, int octaves, uint32_t seed);

/// Crests with valleys between: octaves of folded noise, finer ones only near the crests. In [0, 1].
float RidgeNoise(Vector2 point, int octaves, uint32_t seed);

/// The nearest of the points that are strewn one to a unit cell.
struct NearestCell {
    float distance = 0, secondDistance = 0;
    Vector2 center;
    uint32_t hash = 0;
};
NearestCell FindNearestCell(Vector2 point, uint32_t seed);

}  // namespace Engine
