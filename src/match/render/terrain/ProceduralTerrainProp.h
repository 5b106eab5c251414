#pragma once

#include "engine/world/Entity.h"
#include "match/render/terrain/HarroTerrainRenderer.h"

namespace Stratolance::Match {

/// Keeps its entity on the visible ground, whose height changes with the terrain's level of detail.
class ProceduralTerrainProp : public Engine::Component, public TerrainObjectManager::IProceduralTerrainObject {
public:
    Engine::Ref<HarroTerrainRenderer> terrain;
    /// If true, the entity keeps its offset from the ground. Otherwise it is placed exactly at the heights in
    /// heightCache.
    bool relativeHeight = true;
    /// Height of the ground for each level of detail.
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
