#pragma once

#include "engine/render/Renderer.h"

namespace Stratolance::Match {

/// Gives the renderer beside it a flat grid whose vertices waves can move.
class GridMesh : public Engine::Component {
public:
    /// In metres, to the right and forward.
    float sizeX = 10, sizeY = 10;
    int numSegmentsX = 10, numSegmentsY = 10;
    /// Takes the last grid that was built, if that is the same one.
    bool useSharedMesh = false;

    void UpdateMesh();

    void Describe(Engine::Fields& fields) override;
    void OnStart() override { UpdateMesh(); }
};

}  // namespace Stratolance::Match
