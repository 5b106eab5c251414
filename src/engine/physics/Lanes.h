#pragma once

#include <cstdint>

/// SIMD vectors of four floats, so that one instruction computes four values. Only engine/physics includes this.
namespace Engine::Detail {

using Lanes = float __attribute__((vector_size(16)));
using LaneMask = int32_t __attribute__((vector_size(16)));

inline Lanes Least(Lanes a, Lanes b) {
    return a < b ? a : b;
}
inline Lanes Greatest(Lanes a, Lanes b) {
    return a > b ? a : b;
}
inline bool Any(LaneMask mask) {
    using Halves = int64_t __attribute__((vector_size(16)));
    Halves halves = reinterpret_cast<Halves>(mask);
    return halves[0] | halves[1];
}

}  // namespace Engine::Detail
