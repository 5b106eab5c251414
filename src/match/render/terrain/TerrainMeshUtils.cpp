/*
 * Builds a regular grid whose vertices are lifted by a height map, and gives it to a renderer and,
 * on request, to a collider. GenerateMesh reads the texture back into memory once through
 * FirstChannel, then samples it between texels for each vertex. HarroTerrainMesh runs this at
 * start with its own fields and uses the same positions and indices for both purposes, so what is
 * seen and what is hit agree.
 */
#include "match/render/terrain/TerrainMeshUtils.h"

#include <cstring>

#include "engine/physics/Collider.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Renderer.h"

namespace Stratolance::Match {

using Engine::TextureFormat, Engine::Vector3;

const Engine::RegisterComponents<HarroTerrainMesh> registered;

namespace {
/// Reads the first channel of a texture as values from 0 to 1. Supports only integer formats.
class FirstChannel {
public:
    explicit FirstChannel(const Engine::Texture* texture) {
        // Without a texture, values stays empty and At returns 0 everywhere.
        if (!texture) return;
        const Engine::TextureOptions& options = texture->Options();
        const std::vector<std::byte> pixels = Engine::GraphicsDevice::Current().Read(*texture);
        const auto stride = size_t(BytesPerPixel(options.format));
        width = options.width;
        height = options.height;
        for (size_t place = 0; place + stride <= pixels.size(); place += stride) {
            uint16_t wide = 0;
            // R16 fills all 16 bits. In other formats the first byte is multiplied by 257, so that
            // 255 becomes 65535 and both cases reach exactly 1.
            if (options.format == TextureFormat::R16)
                std::memcpy(&wide, &pixels[place], 2);
            else
                wide = uint16_t(uint8_t(pixels[place]) * 257);
            values.push_back(float(wide) / 65535);
        }
    }

    float At(float u, float v) const {
        if (values.empty()) return 0;
        // Texel centres lie half a texel inward. With a width of 4, u = 0.5 gives x = 1.5, an even
        // mix of columns 1 and 2. At u = 0, x is -0.5 and floor gives column -1, which Texel
        // clamps to the edge.
        const float x = u * float(width) - 0.5f, y = v * float(height) - 0.5f;
        const int column = int(std::floor(x)), row = int(std::floor(y));
        const float right = x - float(column), up = y - float(row);
        return Engine::Lerp(Engine::Lerp(Texel(column, row), Texel(column + 1, row), right),
                            Engine::Lerp(Texel(column, row + 1), Texel(column + 1, row + 1), right), up);
    }

private:
    float Texel(int column, int row) const {
        column = Engine::Clamp(column, 0, width - 1), row = Engine::Clamp(row, 0, height - 1);
        return values[size_t(row * width + column)];
    }

    int width = 0, height = 0;
    std::vector<float> values;
};
}  // namespace

Engine::Mesh& TerrainMeshUtils::GenerateMesh(Engine::Mesh& mesh, const Engine::Texture* heightMap, Vector3 size,
                                             int segmentsX, int segmentsZ, bool generateUvs) {
    const FirstChannel heights(heightMap);
    mesh.vertices.clear();
    mesh.indices.clear();
    for (int i = 0; i <= segmentsZ; ++i) {
        for (int j = 0; j <= segmentsX; ++j) {
            const float u = 1 / float(segmentsX) * float(j), v = 1 / float(segmentsZ) * float(i);
            mesh.vertices.push_back({{size.x * u - size.x / 2, size.y * heights.At(u, v), size.z * v - size.z / 2},
                                     Vector3::Up,
                                     generateUvs ? Engine::Vector2{u, v} : Engine::Vector2{}});
        }
    }
    for (int i = 0; i < segmentsZ; ++i) {
        for (int j = 0; j < segmentsX; ++j) {
            // a and b are in the same column of neighbouring rows. With 2 segments along X, the
            // cell at i = 1, j = 0 has a = 3 and b = 6 and gives the triangles 3, 6, 7 and 3, 7,
            // 4.
            const auto a = uint32_t(i * (segmentsX + 1) + j), b = a + uint32_t(segmentsX) + 1;
            mesh.indices.insert(mesh.indices.end(), {a, b, b + 1, a, b + 1, a + 1});
        }
    }
    mesh.ComputeBounds();
    // Replaces the upward normals set above, so it needs the final positions and indices.
    mesh.ComputeNormals();
    mesh.Changed();
    return mesh;
}

void HarroTerrainMesh::Describe(Engine::Fields& fields) {
    fields("heightMap", heightMap)("size", size)("segmentsX", segmentsX)("segmentsZ", segmentsZ);
    fields("generateUvs", generateUvs)("generateCollider", generateCollider);
}

void HarroTerrainMesh::SetupMesh() {
    auto mesh = std::make_shared<Engine::Mesh>(TerrainMeshUtils::TerrainMeshName);
    TerrainMeshUtils::GenerateMesh(*mesh, heightMap.get(), size, segmentsX, segmentsZ, generateUvs);
    if (generateCollider) {
        std::vector<Vector3> points;
        // The positions are copied here, before the mesh is moved to the renderer.
        for (const Engine::MeshVertex& vertex : mesh->vertices) points.push_back(vertex.position);
        auto collider = Get<Engine::MeshCollider>();
        if (!collider) collider = &Owner().Add<Engine::MeshCollider>();
        collider->SetMesh(std::make_shared<Engine::CollisionMesh>(std::move(points), mesh->indices));
    }
    if (auto renderer = Get<Engine::MeshRenderer>()) renderer->mesh = std::move(mesh);
}

}  // namespace Stratolance::Match
