/*
 * Moves its entity to the height in the cache that belongs to the current level of detail. OnStart
 * prepares the heights and joins the terrain's prop manager, which then calls OnLodChanged, and
 * OnDestroy leaves it.
 */
#include "match/render/terrain/ProceduralTerrainProp.h"

#include "engine/base/Log.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<ProceduralTerrainProp> registered;

void ProceduralTerrainProp::Describe(Engine::Fields& fields) {
    fields("terrain", terrain)("relativeHeight", relativeHeight)("heightCache", heightCache);
}

void ProceduralTerrainProp::OnStart() {
    if (!terrain) {
        Engine::Log(Engine::LogLevel::Warning,
                    Owner().Name() + " has a ProceduralTerrainProp component but no terrain set!");
        return;
    }
    if (relativeHeight && !heightCache.empty()) {
        // With the entity at y = 12 and a first height of 10, every height rises by 2. This comes
        // before AddObject, so that later level changes find finished heights.
        const float offset = Owner().Position().y - heightCache[0];
        for (float& height : heightCache) height += offset;
    }
    terrain->PropManager().AddObject(*this);
}

void ProceduralTerrainProp::OnDestroy() {
    if (terrain) terrain->PropManager().RemoveObject(*this);
}

void ProceduralTerrainProp::OnLodChanged(int lod) {
    if (heightCache.empty()) return;
    currentLod = lod;
    // Levels beyond the last known height hardly change the ground.
    Engine::Vector3 place = Owner().Position();
    place.y = heightCache[size_t(Engine::Clamp(lod, 0, int(heightCache.size()) - 1))];
    Owner().SetPosition(place);
}

}  // namespace Stratolance::Match
