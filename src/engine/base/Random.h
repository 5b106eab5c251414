#pragma once

#include <cstdint>
#include <utility>

#include "engine/base/Math.h"

namespace Engine {

/// A fast random number generator (xoshiro128++). The same seed gives the same numbers on every computer. Don't use it
/// for keys or tokens.
class Random {
public:
    explicit Random(uint64_t seed = 1) { Seed(seed); }
    void Seed(uint64_t seed);

    uint32_t Next();
    /// Returns a number in [low, high].
    float Range(float low, float high);
    /// Returns a number in [low, high), or low if the range is empty.
    int Range(int low, int high);
    /// Returns a number in [0, 1].
    float Value() { return Range(0.0f, 1.0f); }
    Vector3 InsideUnitSphere();
    Vector2 InsideUnitCircle();

    template <class Container>
    void Shuffle(Container& container) {
        for (int i = int(container.size()) - 1; i > 0; --i) std::swap(container[i], container[Range(0, i + 1)]);
    }

private:
    uint32_t state[4];
};

}  // namespace Engine
