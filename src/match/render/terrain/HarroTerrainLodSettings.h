#pragma once

#include "engine/base/Describe.h"
#include "engine/base/Math.h"

namespace Stratolance::Match {

/// Distances from the camera at which a surface drawn in segments gets coarser. Each level of detail has half the
/// resolution of the one before. Distances are in metres.
struct HarroTerrainLodSettings {
    /// The range between both distances is divided evenly among the levels. Up to lodStartDist, the finest level is
    /// used.
    int lodStartDist = 0, lodEndDist = 100;
    int maxLodLevel = 6;
    /// Fraction of each level's range, at its end, in which it blends into the next level.
    float lodRange = 0.5f;
    /// Offset that is added to the level of detail before props on the surface are notified of it.
    int propLodBias = 0;

    static HarroTerrainLodSettings Default() { return {}; }

    int CurrentLodLevels() const { return std::max(1, maxLodLevel + 1); }
    /// Returns the settings in the form that shaders use.
    Engine::Vector4 LodData() const;
    static int GetMaxLod(int terrainResolution, int terrainSegments);
    void ClampSettings(int terrainResolution, int terrainSegments);
    /// Returns true if each segment touches at most two levels of detail.
    bool AreSettingsValid(Engine::Vector3 terrainSize, int terrainSegments) const;

    /// Returns the level of detail for a point, by its horizontal distance from the camera.
    int LodForPoint(Engine::Vector3 point, Engine::Vector3 cameraPos) const;
    /// Returns the approximate distance from the camera to the faces of a box, even if the camera is inside it.
    static float DistanceForBounds(const Engine::Bounds& bounds, Engine::Vector3 camPos);
    /// Returns the level of detail for a box as if it were flat at this height.
    int LodForBounds(const Engine::Bounds& bounds, Engine::Vector3 cameraPos, float height) const;
    /// Returns the same level as LodForBounds, plus the fraction by which the surface has blended into the next one.
    float BlendedLodForBounds(const Engine::Bounds& bounds, Engine::Vector3 cameraPos, float height) const;

    void Describe(Engine::Fields& fields);

private:
    int LodForDistance(float distance) const { return int(PlaceInLods(distance)); }
    /// Returns the level of detail for a distance, plus the fraction of that level's range that lies closer.
    float PlaceInLods(float distance) const;
    /// At least 1, because both distances may be equal.
    float InverseRange() const { return 1 / float(std::max(lodEndDist - lodStartDist, 1)); }
};

}  // namespace Stratolance::Match
