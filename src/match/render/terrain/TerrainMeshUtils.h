#pragma once

#include "engine/base/Mesh.h"
#include "engine/render/Texture.h"
#include "engine/world/Entity.h"

namespace Stratolance::Match {

struct TerrainMeshUtils {
    static constexpr const char* TerrainMeshName = "Harro Terrain Mesh";

    /// Fills the mesh with a grid around the origin. Its heights come from the first channel of heightMap; null gives a
    /// flat grid.
    static Engine::Mesh& GenerateMesh(Engine::Mesh& mesh, const Engine::Texture* heightMap, Engine::Vector3 size,
                                      int segmentsX, int segmentsZ, bool generateUvs);
};

/// Terrain as an ordinary mesh, for small areas and for collisions.
class HarroTerrainMesh : public Engine::Component {
public:
    std::shared_ptr<Engine::Texture> heightMap;
    Engine::Vector3 size{10, 2, 10};
    int segmentsX = 64, segmentsZ = 64;
    bool generateUvs = false, generateCollider = false;

    /// Creates the mesh for the renderer on the entity, and also for a collider if generateCollider is set.
    void SetupMesh();

    void Describe(Engine::Fields& fields) override;
    void OnStart() override { SetupMesh(); }
};

}  // namespace Stratolance::Match
