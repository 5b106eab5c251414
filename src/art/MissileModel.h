#pragma once

#include <memory>
#include <string_view>

#include "engine/base/Mesh.h"

namespace Art {
using namespace Engine;

/// Creates the mesh of a missile, such as "missile_fast" or "missile_fast_2". It points forward, and its middle is at
/// the origin. Unknown types look like "missile_default".
std::shared_ptr<Mesh> MakeMissile(std::string_view type);

}  // namespace Art
