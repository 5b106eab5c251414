#pragma once

#include <memory>
#include <string_view>

#include "engine/base/Mesh.h"

namespace Art {
using namespace Engine;

/// Creates the mesh of a missile type or countermeasure, such as "missile_fast". It points forward, and its middle is
/// at the origin.
std::shared_ptr<Mesh> MakeMissile(std::string_view type);

}  // namespace Art
