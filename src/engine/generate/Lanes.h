/*
 * Computes maths, hashing, colours and noise on vectors of eight numbers, one per point. A caller
 * puts its loop into a lambda and passes it to Run, which picks the instruction set; the functions
 * marked LANES are inlined into that lambda and so are compiled along with it. Choices between
 * points don't branch: both sides are computed for all eight, and a comparison mask picks the
 * results. The noise functions repeat the arithmetic of Noise.cpp in the same order, so a change
 * to one must be made in the other as well.
 */
#pragma once

#include <cmath>
#include <cstdint>
#include <cstring>

#if defined(__x86_64__)
#include <xmmintrin.h>
#endif

#include "engine/base/Math.h"
#include "engine/generate/Noise.h"

/// Versions of the functions in Noise.h and StableMath.h that compute eight points at once, because generating a new
/// map spends most of its time in them. Each result is the same on every computer, to the last bit, and identical to
/// that of the scalar function, if there is one.
namespace Engine::Lanes {

// Eight floats fill one 32-byte AVX2 register. Any names its four 64-bit parts one by one, so this
// number can't change alone.
constexpr int Count = 8;
typedef float Floats __attribute__((vector_size(Count * 4)));
typedef int32_t Ints __attribute__((vector_size(Count * 4)));
typedef uint32_t Words __attribute__((vector_size(Count * 4)));

// Inlines a function into the work that is passed to Run, so that both are compiled for the same instruction set.
#define LANES [[gnu::always_inline]] inline

#if defined(__x86_64__)
// Stays a function of its own, because code compiled for AVX2 must not slip into a caller that
// also runs on processors without it. Only avx2 is enabled, not fma: fused multiply-adds round
// once instead of twice and could change the last bit of a result.
template <class Work>
[[gnu::target("avx2"), gnu::noinline]] void RunWide(const Work& work) {
    work();
}
#endif
/// Runs the work with the widest vector registers that the processor has. The lambda must be inlined:
///     Lanes::Run([&]() __attribute__((always_inline)) { … });
template <class Work>
void Run(const Work& work) {
#if defined(__x86_64__)
    // Asks the processor once; later calls reuse the answer.
    static const bool wide = __builtin_cpu_supports("avx2");
    if (wide) return RunWide(work);
#endif
    work();
}

/// Returns a vector that contains the value eight times.
LANES Floats All(float value) {
    return Floats{} + value;
}
/// Returns true if the condition holds for at least one of the eight points. A condition is the result of comparing
/// vectors: all bits are set for the points where it holds.
LANES bool Any(Ints condition) {
    // Reads the 32 bytes as four 64-bit numbers, so that a few ORs and one comparison cover all
    // eight points.
    uint64_t parts[Count / 2];
    std::memcpy(parts, &condition, sizeof parts);
    return (parts[0] | parts[1] | parts[2] | parts[3]) != 0;
}
// Converts through signed integers, for which AVX2 has an instruction. Values must be below 2^31,
// or they would come out negative.
LANES Floats ToFloats(Words small) {
    return __builtin_convertvector(Ints(small), Floats);
}

// The square root instruction rounds correctly, as IEEE 754 demands, so it agrees with std::sqrt
// to the last bit. Negative values give NaN.
LANES Floats Root(Floats values) {
#if defined(__x86_64__)
    __m128 parts[Count / 4];
    std::memcpy(parts, &values, sizeof parts);
    for (__m128& part : parts) part = _mm_sqrt_ps(part);
    std::memcpy(&values, parts, sizeof parts);
#else
    for (int i = 0; i < Count; ++i) values[i] = std::sqrt(values[i]);
#endif
    return values;
}
// Conversion to integers cuts off towards zero, so negative fractions land one too high and are
// lowered: -1.5 becomes -1, which is greater than -1.5, and so -2. Values must fit into a 32-bit
// integer.
LANES Floats Floor(Floats values) {
    const Floats whole = __builtin_convertvector(__builtin_convertvector(values, Ints), Floats);
    return whole > values ? whole - 1 : whole;
}
LANES Floats Max(Floats a, Floats b) {
    return a < b ? b : a;
}
LANES Floats Absolute(Floats values) {
    return Floats(Ints(values) & 0x7FFFFFFF);
}
// NaN passes through, because both comparisons fail for it.
LANES Floats Clamp01(Floats values) {
    return values < 0 ? All(0) : values > 1 ? All(1) : values;
}
// The limits may be in falling order, which turns the ramp round: from 3 to 1, the value 2.5 gives
// t = 0.25 and the result 0.15625. They must differ, because their difference is the divisor.
LANES Floats SmoothStep(float from, float to, Floats values) {
    const Floats t = Clamp01((values - from) / (to - from));
    return t * t * (3 - 2 * t);
}
LANES Floats SmoothStep(Floats from, Floats to, Floats values) {
    const Floats t = Clamp01((values - from) / (to - from));
    return t * t * (3 - 2 * t);
}
// Takes the angle in full turns. Removing the nearest whole turn leaves -0.5 to 0.5, and mirroring
// at a quarter turn leaves -0.25 to 0.25 with the same sine: 0.4 becomes 0.1. In that range the
// series up to the ninth power is off by about 4e-6 at most, apart from rounding.
LANES Floats SinTurns(Floats turns) {
    turns -= Floor(turns + 0.5f);
    turns = turns > 0.25f ? 0.5f - turns : turns;
    turns = turns < -0.25f ? -0.5f - turns : turns;
    const Floats x = turns * (2 * Pi), square = x * x;
    return x * (1 + square * (-1 / 6.0f + square * (1 / 120.0f + square * (-1 / 5040.0f + square * (1 / 362880.0f)))));
}
LANES Floats Sin(Floats radians) {
    return SinTurns(radians * (0.5f / Pi));
}
// A cosine is a sine that runs a quarter turn ahead.
LANES Floats Cos(Floats radians) {
    return SinTurns(radians * (0.5f / Pi) + 0.25f);
}

LANES Floats Clamp(Floats values, float low, float high) {
    return values < low ? All(low) : values > high ? All(high) : values;
}
// Splits the power into a whole part, which goes straight into the exponent bits, and a fraction,
// for which a series computes e^t. For 2.5, the series gives 1.4142 and the exponent 4, together
// 5.657. The clamp keeps the exponent bits between 1 and 254; powers below -126 therefore give
// 2^-126, not 0.
LANES Floats Exp2(Floats powers) {
    const Floats x = Clamp(powers, -126, 127), whole = Floor(x), t = (x - whole) * 0.69314718f;
    const Floats part =
        1 + t * (1 + t * (1 / 2.0f + t * (1 / 6.0f + t * (1 / 24.0f + t * (1 / 120.0f + t * (1 / 720.0f))))));
    return part * Floats((__builtin_convertvector(whole, Ints) + 127) << 23);
}
// Takes the float apart into exponent and mantissa. Mantissas above the root of 2 are halved and
// the exponent raised, so that t stays within ±0.172 and the short series suffices. For 12,
// exponent 3 and mantissa 1.5 become 4 and 0.75, and the result is 4 - 0.415 = 3.585.
LANES Floats Log2(Floats values) {
    const Ints bits = Ints(values);
    const Floats mantissa = Floats((bits & 0x7FFFFF) | 0x3F800000);
    const Ints large = mantissa > 1.41421356f;
    const Floats exponent = __builtin_convertvector((bits >> 23) - 127, Floats) + (large ? All(1) : All(0));
    const Floats part = large ? mantissa / 2 : mantissa;
    const Floats t = (part - 1) / (part + 1), square = t * t;
    const Floats logarithm =
        exponent + t * (1 + square * (1 / 3.0f + square * (1 / 5.0f + square * (1 / 7.0f + square / 9)))) * 2.88539008f;
    // The bits of zero and negative numbers give no useful logarithm, so these points get a fixed
    // low value.
    return values <= 0 ? All(-127) : logarithm;
}
// A base of 0 or less gives 0, whatever the exponent is, even 0.
LANES Floats Pow(Floats bases, float exponent) {
    return bases <= 0 ? All(0) : Exp2(Log2(bases) * exponent);
}
/// Returns radians from -Pi to Pi.
LANES Floats Atan2(Floats y, Floats x) {
    // Works in the first eighth of the circle, where the ratio is at most 1, and restores the rest
    // afterwards: first the swap of x and y, then the sign of x, then that of y. For y = 1 and x =
    // -1, the angle goes from Pi/4 to Pi/2 - Pi/4 and then to Pi - Pi/4 = 3/4 Pi.
    const Floats ax = Absolute(x), ay = Absolute(y);
    // Computes half the angle and doubles it, so that a short series is precise enough: tan(a/2) = tan(a) / (1 + sqrt(1
    // + tan(a)²)).
    Floats t = ay < ax ? ay / ax : ax / ay;
    t = t / (1 + Root(1 + t * t));
    const Floats square = t * t;
    Floats angle = 2 * t * (1 - square * (1 / 3.0f - square * (1 / 5.0f - square * (1 / 7.0f - square / 9))));
    angle = ay >= ax ? Pi / 2 - angle : angle;
    angle = x < 0 ? Pi - angle : angle;
    angle = y < 0 ? -angle : angle;
    // At the origin the ratio is 0 / 0, so the NaN is replaced here.
    return ((ax == 0) & (ay == 0)) ? All(0) : angle;
}

/// Eight sRGB colours without opacity.
struct Colors {
    Floats r, g, b;
};
LANES Colors All(const Color& color) {
    return {All(color.r), All(color.g), All(color.b)};
}
LANES Colors operator*(const Colors& c, Floats s) {
    return {c.r * s, c.g * s, c.b * s};
}
LANES Colors Lerp(const Colors& a, const Colors& b, Floats t) {
    t = Clamp01(t);
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t};
}
LANES Colors Choose(Ints condition, const Colors& a, const Colors& b) {
    return {condition ? a.r : b.r, condition ? a.g : b.g, condition ? a.b : b.b};
}
// Puts red into the lowest byte and alpha into the highest. Adding 0.5 before the fraction is cut
// off rounds to the nearest step: 0.5 becomes 127.5 + 0.5 = 128, and 1 stays at 255.
LANES Words Pack(const Colors& color, Floats alpha) {
    const Floats channels[] = {color.r, color.g, color.b, alpha};
    Words packed{};
    for (int i = 0; i < 4; ++i) {
        packed |= Words(__builtin_convertvector(Clamp01(channels[i]) * 255 + 0.5f, Ints)) << (8 * i);
    }
    return packed;
}

struct Points {
    Floats x, y;
};
LANES Points operator+(const Points& a, const Points& b) {
    return {a.x + b.x, a.y + b.y};
}
LANES Points operator-(const Points& a, const Points& b) {
    return {a.x - b.x, a.y - b.y};
}
LANES Points operator*(const Points& p, float s) {
    return {p.x * s, p.y * s};
}
LANES Points operator/(const Points& p, float s) {
    return {p.x / s, p.y / s};
}
LANES Floats Dot(const Points& a, const Points& b) {
    return a.x * b.x + a.y * b.y;
}
LANES Floats Length(const Points& p) {
    return Root(Dot(p, p));
}

struct Vectors {
    Floats x, y, z;
};
LANES Vectors operator+(const Vectors& a, const Vectors& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
LANES Vectors operator-(const Vectors& a, const Vectors& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
LANES Vectors operator*(const Vectors& v, float s) {
    return {v.x * s, v.y * s, v.z * s};
}
LANES Vectors All(const Vector3& v) {
    return {All(v.x), All(v.y), All(v.z)};
}
LANES Floats Dot(const Vectors& a, const Vectors& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
// Vectors of almost no length become zero. The division still runs for them, but the mask discards
// its result.
LANES Vectors Normalized(const Vectors& v) {
    const Floats length = Root(Dot(v, v));
    const Ints some = length > 1e-5f;
    return {some ? v.x / length : All(0), some ? v.y / length : All(0), some ? v.z / length : All(0)};
}

LANES Words Hash(Words values) {
    values = (values ^ values >> 16) * 0x7FEB352D;
    values = (values ^ values >> 15) * 0x846CA68B;
    return values ^ values >> 16;
}
// Must combine the coordinates in the same way as the scalar HashCell. Unsigned products wrap
// around, so negative cells work too.
LANES Words HashCell(Ints x, Ints y, uint32_t seed) {
    return Hash(Words(x) * 0x9E3779B1 + Hash(Words(y) * 0x85EBCA77 + seed));
}
LANES Words HashCell(Ints x, Ints y, Ints z, uint32_t seed) {
    return Hash(Words(x) * 0x9E3779B1 + Hash(Words(y) * 0x85EBCA77 + Hash(Words(z) * 0xC2B2AE3D + seed)));
}
// The shift comes before the mask. Shifts of 0 and 16 give two numbers that share no bits.
LANES Floats Fraction(Words hash, int shift = 0) {
    return ToFloats(hash >> shift & 0xFFFF) / 65536.0f;
}

LANES Floats Noise(const Points& p, uint32_t seed) {
    const Floats cellX = Floor(p.x), cellY = Floor(p.y);
    // Spreads HashCell over the loop, so that both corners of a row share the inner hash. Adding
    // the factor once more is the same as multiplying it by the next cell's number, even when it
    // wraps around.
    const Words column = Words(__builtin_convertvector(cellX, Ints)) * 0x9E3779B1,
                row = Words(__builtin_convertvector(cellY, Ints)) * 0x85EBCA77 + seed;
    const Floats x = p.x - cellX, y = p.y - cellY;
    const Floats u = x * x * x * (x * (x * 6 - 15) + 10), v = y * y * y * (y * (y * 6 - 15) + 10);
    Floats sides[2];
    for (int k = 0; k < 2; ++k) {
        const Words inRow = Hash(row + 0x85EBCA77 * uint32_t(k));
        const Words left = Hash(column + inRow), right = Hash(column + 0x9E3779B1 + inRow);
        const Floats dy = y - float(k);
        // The slope of each corner is multiplied by the offset from that corner, hence x - 1 on
        // the right and y - 1 in the upper row.
        const Floats a = (Fraction(left) * 2 - 1) * x + (Fraction(left, 16) * 2 - 1) * dy;
        const Floats b = (Fraction(right) * 2 - 1) * (x - 1) + (Fraction(right, 16) * 2 - 1) * dy;
        sides[k] = a + (b - a) * u;
    }
    return (sides[0] + (sides[1] - sides[0]) * v) * 1.6f;
}

LANES Floats Noise(const Vectors& p, uint32_t seed) {
    const Floats cellX = Floor(p.x), cellY = Floor(p.y), cellZ = Floor(p.z);
    const Words column = Words(__builtin_convertvector(cellX, Ints)) * 0x9E3779B1,
                row = Words(__builtin_convertvector(cellY, Ints)) * 0x85EBCA77,
                layer = Words(__builtin_convertvector(cellZ, Ints)) * 0xC2B2AE3D + seed;
    const Floats x = p.x - cellX, y = p.y - cellY, z = p.z - cellZ;
    const Floats u = x * x * x * (x * (x * 6 - 15) + 10), v = y * y * y * (y * (y * 6 - 15) + 10),
                 w = z * z * z * (z * (z * 6 - 15) + 10);
    // Turns ten bits into a slope from -1 (for 0) to 1 (for 1023). Three of them fit into one
    // hash.
    const auto slope = [](Words hash, int shift)
                           __attribute__((always_inline)) { return ToFloats(hash >> shift & 1023) / 511.5f - 1; };
    Floats layers[2];
    for (int k = 0; k < 2; ++k) {
        // The layer's hash takes the place of the seed in the hash of the row, as in the scalar
        // HashCell with three coordinates.
        const Words inLayer = Hash(layer + 0xC2B2AE3D * uint32_t(k));
        const Floats dz = z - float(k);
        Floats sides[2];
        for (int j = 0; j < 2; ++j) {
            const Words inRow = Hash(row + 0x85EBCA77 * uint32_t(j) + inLayer);
            const Words left = Hash(column + inRow), right = Hash(column + 0x9E3779B1 + inRow);
            const Floats dy = y - float(j);
            const Floats a = slope(left, 0) * x + slope(left, 10) * dy + slope(left, 20) * dz;
            const Floats b = slope(right, 0) * (x - 1) + slope(right, 10) * dy + slope(right, 20) * dz;
            sides[j] = a + (b - a) * u;
        }
        layers[k] = sides[0] + (sides[1] - sides[0]) * v;
    }
    return (layers[0] + (layers[1] - layers[0]) * w) * 1.5f;
}

// Works for Points and Vectors alike. The factors 2.03 and 1.3 and the order of the sum must stay
// equal to those of SumOctaves in Noise.cpp.
template <class Place>
LANES Floats FractalNoise(const Place& first, int octaves, uint32_t seed) {
    Place p = first;
    Floats sum{};
    float weight = 0.5f;
    for (int i = 0; i < octaves; ++i, weight /= 2) {
        sum += Noise(p, seed + uint32_t(i)) * weight;
        p = p * 2.03f;
    }
    return sum * 1.3f;
}

/// Returns noise with sharp crests and valleys between them, in [0, 1]. Fine detail only appears near the crests.
LANES Floats RidgeNoise(const Points& first, int octaves, uint32_t seed) {
    Points p = first;
    Floats sum{}, crest = All(1);
    float weight = 0.5f;
    for (int i = 0; i < octaves; ++i, weight /= 2) {
        // The fold is highest where the noise crosses zero, which makes the crest. Squaring
        // sharpens it, and the crest of this octave scales the next: noise of 0.5 gives a fold of
        // 0.25, so the next octave counts only 0.4.
        Floats fold = 1 - Absolute(Noise(p, seed + uint32_t(i)));
        fold = Clamp01(fold) * Clamp01(fold) * crest;
        crest = Clamp01(fold * 1.6f);
        sum += fold * weight;
        p = p * 2.07f;
    }
    return Clamp01(sum);
}

struct NearestCells {
    Floats distance;
    Points center;
    Words hash;
};
/// Returns the random point inside a cell. The hash must be the cell's HashCell.
LANES Points StrewnPoint(Ints column, Ints row, Words hash) {
    // Keeps the point 0.1 away from the borders of its cell, so that points of neighbouring cells
    // can't coincide.
    return {__builtin_convertvector(column, Floats) + 0.1f + Fraction(hash) * 0.8f,
            __builtin_convertvector(row, Floats) + 0.1f + Fraction(hash, 16) * 0.8f};
}
LANES NearestCells FindNearestCells(const Points& p, uint32_t seed) {
    const Ints column = __builtin_convertvector(Floor(p.x), Ints), row = __builtin_convertvector(Floor(p.y), Ints);
    NearestCells nearest{All(1e9f), {}, {}};
    for (int y = -1; y <= 1; ++y) {
        for (int x = -1; x <= 1; ++x) {
            const Words hash = HashCell(column + x, row + y, seed);
            const Points center = StrewnPoint(column + x, row + y, hash);
            const Floats distance = Length(p - center);
            // On a tie the earlier cell wins, so the order of the loops matters and is the same as
            // in FindNearestCell.
            const Ints nearer = distance < nearest.distance;
            nearest.distance = nearer ? distance : nearest.distance;
            nearest.center = {nearer ? center.x : nearest.center.x, nearer ? center.y : nearest.center.y};
            // Hashes once more, because the cell's own hash has already decided where the point
            // lies.
            nearest.hash = nearer ? Hash(hash) : nearest.hash;
        }
    }
    return nearest;
}

}  // namespace Engine::Lanes
