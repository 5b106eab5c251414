/*
 * Builds a flat grid centred on the origin and assigns it to the renderer. Each new grid is also
 * remembered for the world in sharedGrid, where another GridMesh with useSharedMesh and the same
 * measurements picks it up instead of building its own.
 */
#include "match/render/water/GridMesh.h"

#include "engine/world/World.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<GridMesh> registered;

struct SharedGrid {
    std::shared_ptr<const Engine::Mesh> mesh;
    float sizeX = 0, sizeY = 0;
    int segmentsX = 0, segmentsY = 0;
};
static const Engine::WorldLocal<SharedGrid> sharedGrid;

void GridMesh::Describe(Engine::Fields& fields) {
    fields("sizeX", sizeX)("sizeY", sizeY)("numSegmentsX", numSegmentsX)("numSegmentsY", numSegmentsY);
    fields("useSharedMesh", useSharedMesh);
}

void GridMesh::UpdateMesh() {
    auto* renderer = Get<Engine::MeshRenderer>();
    // Zero segments would divide by zero below. The renderer keeps its present mesh in this case.
    if (!renderer || numSegmentsX < 1 || numSegmentsY < 1) return;
    SharedGrid& shared = *sharedGrid;
    const bool isSame = shared.mesh && shared.sizeX == sizeX && shared.sizeY == sizeY &&
                        shared.segmentsX == numSegmentsX && shared.segmentsY == numSegmentsY;
    if (useSharedMesh && isSame) {
        renderer->mesh = shared.mesh;
        return;
    }
    auto mesh = std::make_shared<Engine::Mesh>("GridMesh");
    const float stepX = 1 / float(numSegmentsX), stepY = 1 / float(numSegmentsY);
    float v = 0;
    for (int i = 0; i <= numSegmentsY; ++i, v += stepY) {
        float u = 0;
        for (int j = 0; j <= numSegmentsX; ++j, u += stepX) {
            mesh->vertices.push_back({{u * sizeX - sizeX / 2, 0, v * sizeY - sizeY / 2}, Engine::Vector3::Up, {u, v}});
        }
    }
    const auto row = uint32_t(numSegmentsX) + 1;
    for (uint32_t i = 0; i < uint32_t(numSegmentsY); ++i) {
        for (uint32_t j = 0; j < uint32_t(numSegmentsX); ++j) {
            // With 10 segments along X a row has 11 vertices, so the cell at i = 1, j = 0 has the
            // corners 11, 22, 12 and 23.
            const uint32_t a = i * row + j, b = a + row, c = a + 1, d = b + 1;
            mesh->indices.insert(mesh->indices.end(), {a, b, c, c, b, d});
        }
    }
    mesh->ComputeBounds();
    renderer->mesh = mesh;
    // Done even without useSharedMesh, so that a later component can share this grid.
    shared = {mesh, sizeX, sizeY, numSegmentsX, numSegmentsY};
}

}  // namespace Stratolance::Match
