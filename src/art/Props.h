#pragma once

#include <memory>
#include <vector>

#include "art/Terrain.h"
#include "engine/base/Mesh.h"

namespace Art {
using namespace Engine;

/// An object on a terrain, such as a rock. Its shape, from 0 to PropShapes - 1, depends on its position, so that
/// neighbours differ. Sea stacks aren't limited to these shapes: each has its own.
struct PropPlace {
    static constexpr int PropShapes = 3;

    PropKind kind = PropKind::Rock;
    int shape = 0;
    Vector3 position;
    /// Rotation around the up axis, in degrees.
    float heading = 0;
    float size = 1;
};
/// Places everything that the terrain's recipe specifies. The result is the same on all computers. Arches are large
/// enough to fly through.
std::vector<PropPlace> PlaceProps(const Terrain& terrain);

/// Level of detail. Far has fewer faces but the same outline. Farthest has the fewest, for objects that are only a few
/// pixels tall.
enum class PropView { Near, Far, Farthest };
/// Creates the mesh of an object that stands at the origin. The vertices have colours; `rock` is the colour of stones.
std::shared_ptr<Mesh> MakeProp(PropKind kind, int shape, Color rock = Color::Rgb(0x857A6C),
                               PropView view = PropView::Near);

}  // namespace Art
