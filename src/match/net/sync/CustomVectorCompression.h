#pragma once

#include <array>
#include <optional>

#include "engine/base/Describe.h"
#include "match/net/sync/Uid.h"

namespace SyncKit {

/// How precisely vectors are sent: the number of bits for each axis, and the range of its values. More than 31 bits
/// send the full float, 0 bits leave the axis out.
struct CustomVectorCompression {
    std::array<int, 3> bits{16, 16, 16};
    Engine::Vector3 min, max;

    void Describe(Engine::Fields& fields) { fields("bits", bits)("min", min)("max", max); }
};

/// Writes or reads a vector, in full if compression is empty. Throws SchemeError if a received number isn't finite or
/// is far too large.
void Process(const std::optional<CustomVectorCompression>& compression, Scheme& scheme, Engine::Vector2& vector);
void Process(const std::optional<CustomVectorCompression>& compression, Scheme& scheme, Engine::Vector3& vector);
/// Writes or reads a rotation as angles in degrees, each from 0 to 360.
void Process(const std::optional<CustomVectorCompression>& compression, Scheme& scheme, Engine::Quaternion& rotation);

}  // namespace SyncKit
