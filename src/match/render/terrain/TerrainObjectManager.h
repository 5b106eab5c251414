#pragma once

#include <vector>

#include "engine/base/Math.h"

namespace Stratolance::Match {

class HarroTerrainRenderer;

/// Knows what stands on which segment of a terrain and tells it when the ground there changes its shape.
class TerrainObjectManager {
public:
    struct IProceduralTerrainObject {
        virtual ~IProceduralTerrainObject() = default;
        /// In the world.
        virtual Engine::Vector3 Position() = 0;
        virtual void OnLodChanged(int lod) = 0;
    };

    explicit TerrainObjectManager(HarroTerrainRenderer& terrainRenderer) : terrainRenderer(terrainRenderer) {}

    void AddObject(IProceduralTerrainObject& object);
    void RemoveObject(IProceduralTerrainObject& object);
    /// segment is -1 beside the terrain.
    void UvAndSegmentFromPosition(Engine::Vector3 position, Engine::Vector2& uv, int& segment);
    void SetLodForSegment(int segment, int lod);
    /// Along each side. Files all objects anew; each hears of its ground's shape again.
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

        /// Unknown at first.
        int lod = -1;
        std::vector<IProceduralTerrainObject*> objects;
    };

    HarroTerrainRenderer& terrainRenderer;
    std::vector<SegmentObjectsContainer> segmentObjects;
};

}  // namespace Stratolance::Match
