/*
 * Builds the index buffer of the largest segment once per world, on first use, and shares it
 * afterwards. The mesh is given indices but no vertex positions.
 */
#include "match/render/terrain/IndexBufferGen.h"

#include "engine/world/World.h"

namespace Stratolance::Match {

static const Engine::WorldLocal<std::shared_ptr<const Engine::Mesh>> terrainGrid;

void IndexBufferGen::AddQuad(int coordX, int coordY, std::vector<uint16_t>& indices, int maxGridSideVts) {
    const uint16_t a = CoordsToVertex(coordX, coordY, maxGridSideVts),
                   b = CoordsToVertex(coordX, coordY + 1, maxGridSideVts),
                   c = CoordsToVertex(coordX + 1, coordY, maxGridSideVts),
                   d = CoordsToVertex(coordX + 1, coordY + 1, maxGridSideVts);
    indices.insert(indices.end(), {a, b, c, b, d, c});
}

std::vector<uint16_t> IndexBufferGen::GetGridIndexBuffer(int maxGridSideVts) {
    std::vector<uint16_t> indices;
    indices.reserve(size_t(6 * (maxGridSideVts - 1) * (maxGridSideVts - 1)));
    // Each shell adds a column on the right and then a row along the far edge, so the grid stays
    // square. Shell 1 adds the squares (1, 0), (1, 1) and (0, 1) to (0, 0), which makes 4 squares
    // or 24 indices. Any other order would break drawing just the first part.
    for (int shell = 0; shell < maxGridSideVts - 1; ++shell) {
        for (int y = 0; y <= shell; ++y) AddQuad(shell, y, indices, maxGridSideVts);
        for (int x = shell - 1; x >= 0; --x) AddQuad(x, shell, indices, maxGridSideVts);
    }
    return indices;
}

const std::shared_ptr<const Engine::Mesh>& IndexBufferGen::Shared() {
    if (!*terrainGrid) {
        auto grid = std::make_shared<Engine::Mesh>("Grid");
        const std::vector<uint16_t> indices = GetGridIndexBuffer(MaxTerrainSegmentVerts);
        grid->indices.assign(indices.begin(), indices.end());
        *terrainGrid = grid;
    }
    return *terrainGrid;
}

}  // namespace Stratolance::Match
