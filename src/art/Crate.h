#pragma once

#include <memory>

#include "engine/base/Mesh.h"

namespace Art {
using namespace Engine;

/// A crate of goods with a separate lid.
struct Crate {
    std::shared_ptr<Mesh> box, lid;
    /// Position of the lid's hinge, which is the origin of its mesh. The lid rotates around the right axis.
    Vector3 hinge;
};
/// Creates a crate with panels in one colour and lights in another.
Crate MakeCrate(Color panels, Color glow);

}  // namespace Art
