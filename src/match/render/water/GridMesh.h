#pragma once

#include "engine/render/Renderer.h"

namespace Stratolance::Match {

/// Gives the MeshRenderer on its entity a flat grid whose vertices waves can move.
class GridMesh : public Engine::Component {
public:
    /// Size in metres along X and Z.
    float sizeX = 10, sizeY = 10;
    int numSegmentsX = 10, numSegmentsY = 10;
    /// Reuses the last grid that was built if it has the same size and segments.
    bool useSharedMesh = false;

    void UpdateMesh();

    void Describe(Engine::Fields& fields) override;
    void OnStart() override { UpdateMesh(); }
};

}  // namespace Stratolance::Match
