#pragma once

#include <vector>

#include "engine/base/Math.h"

namespace Stratolance::Match {

class HarroTerrainRenderer;

/// Tracks which objects stand on which segment of a terrain, and notifies them when the segment's level of detail
/// changes.
class TerrainObjectManager {
public:
    struct IProceduralTerrainObject {
        virtual ~IProceduralTerrainObject() = default;
        /// Returns the position in world space.
        virtual Engine::Vector3 Position() = 0;
        virtual void OnLodChanged(int lod) = 0;
    };

    explicit TerrainObjectManager(HarroTerrainRenderer& terrainRenderer) : terrainRenderer(terrainRenderer) {}

    void AddObject(IProceduralTerrainObject& object);
    void RemoveObject(IProceduralTerrainObject& object);
    /// Finds the segment at a position. segment is -1 outside the terrain.
    void UvAndSegmentFromPosition(Engine::Vector3 position, Engine::Vector2& uv, int& segment);
    void SetLodForSegment(int segment, int lod);
    /// Sets the number of segments along each side. Sorts all objects into the new segments and notifies them again.
    void SetSegments(int count);

private:
    class SegmentObjectsContainer {
    public:
        void SetLod(int value);
        void AddObject(IProceduralTerrainObject& object) { objects.push_back(&object); }
        bool RemoveObject(IProceduralTerrainObject& object);
        const std::vector<IProceduralTerrainObject*>& Objects() const { return objects; }

    private:
        void UpdateAllObjects();

        /// -1 until the first update.
        int lod = -1;
        std::vector<IProceduralTerrainObject*> objects;
    };

    HarroTerrainRenderer& terrainRenderer;
    std::vector<SegmentObjectsContainer> segmentObjects;
};

}  // namespace Stratolance::Match
