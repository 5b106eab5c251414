#pragma once

#include <array>
#include <optional>

#include "engine/base/Describe.h"
#include "match/net/sync/Uid.h"

namespace SyncKit {

/// How exactly vectors travel: so many bits for each axis, over a range. More than 31 send it in full, 0 not at all.
struct CustomVectorCompression {
    std::array<int, 3> bits{16, 16, 16};
    Engine::Vector3 min, max;

    void Describe(Engine::Fields& fields) { fields("bits", bits)("min", min)("max", max); }
};

/// Without a compression, vectors travel in full. Whatever isn't a finite number is refused.
void Process(const std::optional<CustomVectorCompression>& compression, Scheme& scheme, Engine::Vector2& vector);
void Process(const std::optional<CustomVectorCompression>& compression, Scheme& scheme, Engine::Vector3& vector);
/// As angles in degrees, each from 0 to 360.
void Process(const std::optional<CustomVectorCompression>& compression, Scheme& scheme, Engine::Quaternion& rotation);

}  // namespace SyncKit
