#pragma once

#include <memory>

#include "art/Terrain.h"
#include "engine/base/Mesh.h"

namespace Art {
using namespace Engine;

/// One square of the ground in the world's place: cells × cells samples from that column and row on, of which every
/// step-th is a vertex. Its rim hangs down, so that no gap shows between neighbours of different steps. The texture
/// coordinates run over the whole terrain.
std::shared_ptr<Mesh> TerrainTile(const Terrain& terrain, int column, int row, int cells, int step);

}  // namespace Art
