/*
 * Draws numbers from 128 bits of state: Seed fills it, Next advances it, and the other methods
 * shape what Next returns, so the order of calls decides the results.
 */
#include "engine/base/Random.h"

#include <bit>

namespace Engine {

void Random::Seed(uint64_t seed) {
    for (int i = 0; i < 4; i += 2) {  // splitmix64 makes similar seeds give unrelated numbers
        uint64_t z = seed += 0x9E3779B97F4A7C15;
        z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
        z = (z ^ z >> 27) * 0x94D049BB133111EB;
        z ^= z >> 31;
        state[i] = uint32_t(z);
        state[i + 1] = uint32_t(z >> 32);
    }
}

uint32_t Random::Next() {
    uint32_t result = std::rotl(state[0] + state[3], 7) + state[0];
    uint32_t t = state[1] << 9;
    state[2] ^= state[0];
    state[3] ^= state[1];
    state[1] ^= state[2];
    state[0] ^= state[3];
    state[2] ^= t;
    state[3] = std::rotl(state[3], 11);
    return result;
}

float Random::Range(float low, float high) {
    // Uses 24 bits, which a float holds exactly; dividing by 2^24 - 1 lets the result reach both
    // ends.
    return low + (high - low) * (float(Next() >> 8) / float((1 << 24) - 1));
}

int Random::Range(int low, int high) {
    if (high <= low) return low;
    // Needs 64 bits, as high - low can exceed an int. If Next() returns 0x80000000, a span of 6
    // gives low + 3.
    uint64_t span = uint64_t(int64_t(high) - low);
    return int(int64_t(low) + int64_t(uint64_t(Next()) * span >> 32));
}

Vector3 Random::InsideUnitSphere() {
    // Retrying points outside the sphere keeps the rest evenly spread, but the number of Next
    // calls varies.
    for (;;) {
        Vector3 p{Range(-1.0f, 1.0f), Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
        if (LengthSquared(p) <= 1) return p;
    }
}

Vector2 Random::InsideUnitCircle() {
    for (;;) {
        Vector2 p{Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
        if (Dot(p, p) <= 1) return p;
    }
}

}  // namespace Engine
