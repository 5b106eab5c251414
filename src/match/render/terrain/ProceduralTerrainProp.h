#pragma once

#include "engine/world/Entity.h"
#include "match/render/terrain/HarroTerrainRenderer.h"

namespace Stratolance::Match {

/// Keeps its object on the ground as it is drawn, which is higher or lower where it is coarse.
class ProceduralTerrainProp : public Engine::Component, public TerrainObjectManager::IProceduralTerrainObject {
public:
    Engine::Ref<HarroTerrainRenderer> terrain;
    /// The object keeps its distance from the ground; otherwise it stands at the heights below.
    bool relativeHeight = true;
    /// Of the ground, for each level of detail.
    std::vector<float> heightCache;

    int CurrentLod() const { return currentLod; }

    Engine::Vector3 Position() override { return Owner().Position(); }
    void OnLodChanged(int lod) override;

    void Describe(Engine::Fields& fields) override;
    void OnStart() override;
    void OnDestroy() override;

private:
    int currentLod = 0;
};

}  // namespace Stratolance::Match
