/*
 * Chooses levels of detail for parts of a terrain by their distance from the camera. PlaceInLods
 * maps a distance to a fractional level, on which the blended level is based. ClampSettings and
 * AreSettingsValid check the settings against the terrain's size and segments.
 */
#include "match/render/terrain/HarroTerrainLodSettings.h"

#include <cmath>

namespace Stratolance::Match {

using Engine::Vector3;

void HarroTerrainLodSettings::Describe(Engine::Fields& fields) {
    fields("lodStartDist", lodStartDist)("lodEndDist", lodEndDist)("maxLodLevel", maxLodLevel);
    fields("lodRange", lodRange)("propLodBias", propLodBias);
}

Engine::Vector4 HarroTerrainLodSettings::LodData() const {
    return {float(CurrentLodLevels()), 0, float(lodStartDist), InverseRange()};
}

int HarroTerrainLodSettings::GetMaxLod(int terrainResolution, int terrainSegments) {
    const float perSegment = float(terrainResolution) / float(std::max(terrainSegments, 1));
    // A resolution of 1024 with 16 segments has 64 samples per segment, hence level 6. Below one
    // sample the logarithm would be negative, so the result is 0.
    return std::min(terrainResolution / 8, perSegment < 1 ? 0 : int(std::log2(perSegment)));
}

void HarroTerrainLodSettings::ClampSettings(int terrainResolution, int terrainSegments) {
    lodStartDist = std::min(lodStartDist, lodEndDist);
    maxLodLevel = std::min(maxLodLevel, GetMaxLod(terrainResolution, terrainSegments));
}

bool HarroTerrainLodSettings::AreSettingsValid(Vector3 terrainSize, int terrainSegments) const {
    const float diagonal = std::hypot(terrainSize.x, terrainSize.z) / float(terrainSegments);
    // Each level's band must be wider than a segment's diagonal times 2 - lodRange. With a
    // diagonal of 50 and lodRange 0.5, that is more than 75.
    return float(lodEndDist - lodStartDist) / float(maxLodLevel + 1) > diagonal * (2 - lodRange);
}

float HarroTerrainLodSettings::PlaceInLods(float distance) const {
    const float share = Engine::Clamp01((distance - float(lodStartDist)) * InverseRange());
    // The factor keeps the result below maxLodLevel + 1, so that truncating it stays in range:
    // with maxLodLevel 3, the far end gives 3.996.
    return share * 0.999f * float(maxLodLevel + 1);
}

int HarroTerrainLodSettings::LodForPoint(Vector3 point, Vector3 cameraPos) const {
    return LodForDistance(std::hypot(point.x - cameraPos.x, point.z - cameraPos.z));
}

float HarroTerrainLodSettings::DistanceForBounds(const Engine::Bounds& bounds, Vector3 camPos) {
    const Vector3 low = bounds.Min() - camPos, high = camPos - bounds.Max();
    return Length(Vector3{std::max(low.x, high.x), std::max(low.y, high.y), std::max(low.z, high.z)});
}

static Engine::Bounds FlatAt(float height, Engine::Bounds bounds) {
    // With no thickness, the vertical part of the distance is exactly the gap between camera and
    // height.
    bounds.center.y = height;
    bounds.extents.y = 0;
    return bounds;
}

int HarroTerrainLodSettings::LodForBounds(const Engine::Bounds& bounds, Vector3 cameraPos, float height) const {
    return LodForDistance(DistanceForBounds(FlatAt(height, bounds), cameraPos));
}

float HarroTerrainLodSettings::BlendedLodForBounds(const Engine::Bounds& bounds, Vector3 cameraPos,
                                                   float height) const {
    const float place = PlaceInLods(DistanceForBounds(FlatAt(height, bounds), cameraPos));
    const int next = int(place) + 1;
    if (next > maxLodLevel) return float(next - 1);
    // Blends over the last lodRange of each level: place 1.8 with lodRange 0.5 gives 1.6, and up
    // to 1.5 it stays 1. The lower limit avoids dividing by zero.
    return float(next - 1) + Engine::Clamp01((place - float(next)) / std::max(lodRange, 1e-3f) + 1);
}

}  // namespace Stratolance::Match
