/*
 * Sorts objects into a square grid of segments by their position and passes each segment's level
 * of detail on to its objects. SetSegments must come before AddObject, since an object without a
 * container is only logged and not stored. Its count must equal the renderer's segments, from
 * which the indices are computed. Objects are held by plain pointers, so they must be removed
 * before they are destroyed.
 */
#include "match/render/terrain/TerrainObjectManager.h"

#include <cmath>

#include "engine/base/Log.h"
#include "match/render/terrain/HarroTerrainRenderer.h"

namespace Stratolance::Match {

void TerrainObjectManager::SegmentObjectsContainer::SetLod(int value) {
    // Notifies only on a change. As lod starts at -1, the first level counts as one, even if it is
    // 0.
    if (std::exchange(lod, value) != value) UpdateAllObjects();
}

void TerrainObjectManager::SegmentObjectsContainer::UpdateAllObjects() {
    for (IProceduralTerrainObject* object : objects) object->OnLodChanged(lod);
}

bool TerrainObjectManager::SegmentObjectsContainer::RemoveObject(IProceduralTerrainObject& object) {
    const auto found = std::find(objects.begin(), objects.end(), &object);
    if (found == objects.end()) return false;
    objects.erase(found);
    return true;
}

void TerrainObjectManager::UvAndSegmentFromPosition(Engine::Vector3 position, Engine::Vector2& uv, int& segment) {
    const Engine::Vector3 local = TransformPoint(Inverse(terrainRenderer.Owner().LocalToWorld()), position);
    const Engine::Vector3 size = terrainRenderer.terrainAsset ? terrainRenderer.terrainAsset->size : Engine::Vector3{};
    // With a size of 100 and 4 segments, a local x of 25 gives 0.75 and column 3.
    uv = {local.x / size.x + 0.5f, local.z / size.z + 0.5f};
    const int count = terrainRenderer.segments;
    const float column = std::floor(uv.x * float(count)), row = std::floor(uv.y * float(count));
    // Compared as floats, because a huge or NaN value can't be converted to int. A coordinate of
    // exactly 1 is outside.
    const bool inside = column >= 0 && row >= 0 && column < float(count) && row < float(count);
    segment = inside ? int(column) + count * int(row) : -1;
}

void TerrainObjectManager::AddObject(IProceduralTerrainObject& object) {
    Engine::Vector2 uv;
    int segment = -1;
    UvAndSegmentFromPosition(object.Position(), uv, segment);
    if (segment < 0 || size_t(segment) >= segmentObjects.size())
        Engine::Log(Engine::LogLevel::Error, "Object doesn't overlap with terrain!");
    else
        segmentObjects[size_t(segment)].AddObject(object);
}

void TerrainObjectManager::RemoveObject(IProceduralTerrainObject& object) {
    // Searches all segments, because the object may have moved since it was added.
    for (auto& container : segmentObjects) {
        if (container.RemoveObject(object)) return;
    }
}

void TerrainObjectManager::SetLodForSegment(int segment, int lod) {
    segmentObjects.at(size_t(segment)).SetLod(lod);
}

void TerrainObjectManager::SetSegments(int count) {
    // The new containers have no level yet, so the objects are notified at the next
    // SetLodForSegment.
    const auto before = std::exchange(segmentObjects, std::vector<SegmentObjectsContainer>(size_t(count * count)));
    for (auto& container : before) {
        for (IProceduralTerrainObject* object : container.Objects()) AddObject(*object);
    }
}

}  // namespace Stratolance::Match
