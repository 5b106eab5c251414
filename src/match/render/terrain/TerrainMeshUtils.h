#pragma once

#include "engine/base/Mesh.h"
#include "engine/render/Texture.h"
#include "engine/world/Entity.h"

namespace Stratolance::Match {

struct TerrainMeshUtils {
    static constexpr const char* TerrainMeshName = "Harro Terrain Mesh";

    /// Fills the mesh with a grid around the origin whose heights are the map's first channel; flat without a map.
    static Engine::Mesh& GenerateMesh(Engine::Mesh& mesh, const Engine::Texture* heightMap, Engine::Vector3 size,
                                      int segmentsX, int segmentsZ, bool generateUvs);
};

/// Land as an ordinary mesh, for small pieces and for things to collide with.
class HarroTerrainMesh : public Engine::Component {
public:
    std::shared_ptr<Engine::Texture> heightMap;
    Engine::Vector3 size{10, 2, 10};
    int segmentsX = 64, segmentsZ = 64;
    bool generateUvs = false, generateCollider = false;

    /// Gives the mesh to the renderer beside it, and to a collider if one is wanted.
    void SetupMesh();

    void Describe(Engine::Fields& fields) override;
    void OnStart() override { SetupMesh(); }
};

}  // namespace Stratolance::Match
