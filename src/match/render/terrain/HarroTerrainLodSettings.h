#pragma once

#include "engine/base/Describe.h"
#include "engine/base/Math.h"

namespace Stratolance::Match {

/// From which distances on a surface that is drawn in segments gets coarser. Each level has half the resolution of the
/// one before; distances are in metres.
struct HarroTerrainLodSettings {
    /// The finest level ends at the first of the equal bands between them.
    int lodStartDist = 0, lodEndDist = 100;
    int maxLodLevel = 6;
    /// The share of a band, at its end, over which a level turns into the next.
    float lodRange = 0.5f;
    /// For the props on the surface.
    int propLodBias = 0;

    static HarroTerrainLodSettings Default() { return {}; }

    int CurrentLodLevels() const { return std::max(1, maxLodLevel + 1); }
    /// As shaders get it.
    Engine::Vector4 LodData() const;
    static int GetMaxLod(int terrainResolution, int terrainSegments);
    void ClampSettings(int terrainResolution, int terrainSegments);
    /// Whether no segment reaches over more than two levels.
    bool AreSettingsValid(Engine::Vector3 terrainSize, int terrainSegments) const;

    /// By the distance over ground.
    int LodForPoint(Engine::Vector3 point, Engine::Vector3 cameraPos) const;
    /// Between two opposite faces, the nearer one counts.
    static float DistanceForBounds(const Engine::Bounds& bounds, Engine::Vector3 camPos);
    /// As if the box lay flat at that height.
    int LodForBounds(const Engine::Bounds& bounds, Engine::Vector3 cameraPos, float height) const;

    void Describe(Engine::Fields& fields);

private:
    int LodForDistance(float distance) const;
    /// Both distances may be the same.
    float InverseRange() const { return 1 / float(std::max(lodEndDist - lodStartDist, 1)); }
};

}  // namespace Stratolance::Match
