#pragma once

#include <memory>

#include "art/Terrain.h"
#include "engine/base/Mesh.h"

namespace Art {
using namespace Engine;

/// Creates the mesh of a square of the ground, at its position in the world. It covers `cells` × `cells` samples from
/// the given column and row on, with a vertex at every `step`-th sample. Its rim hangs down, so that there is no
/// visible gap between neighbours with different steps. Texture coordinates run from 0 to 1 over the whole terrain.
std::shared_ptr<Mesh> TerrainTile(const Terrain& terrain, int column, int row, int cells, int step);

}  // namespace Art
