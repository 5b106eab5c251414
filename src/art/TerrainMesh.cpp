/*
 * Turns a square of the terrain's samples into a grid of vertices and triangles, surrounded by an
 * extra ring whose vertices repeat the edge at a lower height.
 */
#include "art/TerrainMesh.h"

#include "engine/generate/ParallelRows.h"

namespace Art {

std::shared_ptr<Mesh> TerrainTile(const Terrain& terrain, int column, int row, int cells, int step) {
    auto mesh = std::make_shared<Mesh>("Ground");
    // Counts both edges: 64 cells at step 4 give 17 vertices a side, or 19 with the ring. The last
    // one is the neighbour's first sample, so adjoining tiles meet.
    int side = cells / step + 1;
    float size = terrain.Recipe().size, spacing = terrain.Spacing(), rim = spacing * float(step);
    const auto width = uint32_t(side) + 2;
    mesh->vertices.resize(size_t(width) * width);
    const auto fillRow = [&](int r) {
        MeshVertex* vertex = &mesh->vertices[size_t(r + 1) * width];
        for (int c = -1; c <= side; ++c) {
            // Clamping puts the ring at the same place as the edge, so it hangs straight down.
            int x = column + Clamp(c, 0, side - 1) * step, z = row + Clamp(r, 0, side - 1) * step;
            Vector3 p{(float(x) + 0.5f) * spacing - size / 2, terrain.SampleHeight(x, z),
                      (float(z) + 0.5f) * spacing - size / 2};
            Vector3 normal = terrain.NormalAt(p.x, p.z);
            if (c < 0 || r < 0 || c == side || r == side) p.y -= rim;
            *vertex++ = {p, normal, {p.x / size + 0.5f, p.z / size + 0.5f}};
        }
    };
    ParallelRows(side + 2, [&](int begin, int end) {
        for (int i = begin; i < end; ++i) fillRow(i - 1);
    });
    mesh->indices.reserve(size_t(width - 1) * (width - 1) * 6);
    for (uint32_t r = 0; r + 1 < width; ++r) {
        for (uint32_t c = 0; c + 1 < width; ++c) {
            uint32_t a = r * width + c, b = a + width;
            mesh->indices.insert(mesh->indices.end(), {a, b, b + 1, a, b + 1, a + 1});
        }
    }
    mesh->ComputeBounds();
    return mesh;
}

}  // namespace Art
