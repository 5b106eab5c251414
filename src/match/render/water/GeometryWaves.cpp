/*
 * Fills an array of waves and sends it to the material of the water's renderer. Both components
 * share two helpers: TurnWaves writes only x and y, and SizeWaves only z and w, so either can run
 * again without disturbing the other's values. UpdateParameters copies the result to the material
 * and must follow any change. GeometryWaves sends one array, GeometryWavesGraph two matrices.
 */
#include "match/render/water/GeometryWaves.h"

#include <span>

#include "engine/world/World.h"

namespace Stratolance::Match {

using Engine::Vector3, Engine::Vector4;

const Engine::RegisterComponents<GeometryWaves, GeometryWavesGraph> registered;

static void TurnWaves(std::span<Vector4> waves, Engine::Random& random) {
    for (Vector4& wave : waves) {
        Vector3 way;
        // Draws again if the vector is nearly vertical, because its horizontal part would be too
        // short to divide by.
        do way = random.InsideUnitSphere();
        while (way.x * way.x + way.z * way.z < 1e-6f);
        const float length = std::sqrt(way.x * way.x + way.z * way.z);
        wave.x = way.x / length, wave.y = way.z / length;
    }
}

static void SizeWaves(std::span<Vector4> waves, float amplitude, float frequency, float nextAmplitude,
                      float nextFrequency) {
    for (Vector4& wave : waves) {
        // Stores first and multiplies afterwards, so the first wave has the start values. An
        // amplitude of 1 with a factor of 0.5 gives 1, 0.5, 0.25.
        wave.z = amplitude, wave.w = frequency;
        amplitude *= nextAmplitude, frequency *= nextFrequency;
    }
}

void GeometryWaves::Describe(Engine::Fields& fields) {
    fields("numWaves", numWaves)("startAmplitude", startAmplitude)("startFrequency", startFrequency);
    fields("scaleFactorAmplitude", scaleFactorAmplitude)("scaleFactorFrequency", scaleFactorFrequency);
    fields("speed", speed)("scaleFactorSpeed", scaleFactorSpeed);
}
void GeometryWaves::OnStart() {
    RandomizeDirections();
    UpdateWaves();
    UpdateParameters();
}
void GeometryWaves::RandomizeDirections() {
    TurnWaves(directions, GetWorld().Randoms());
}
void GeometryWaves::UpdateWaves() {
    SizeWaves(directions, startAmplitude, startFrequency, scaleFactorAmplitude, scaleFactorFrequency);
}
void GeometryWaves::UpdateParameters() {
    auto* renderer = Get<Engine::MeshRenderer>();
    const auto material = renderer ? renderer->SharedMaterial() : nullptr;
    if (!material) return;
    // Limited to the size of the array: 20 becomes 16, and a negative number becomes 0. The array
    // below is sent whole, whatever the number is.
    material->Set("_NumWaves", Engine::Clamp(numWaves, 0, int(MaxWaves)));
    material->Set("_WaveSpeed", Vector4{speed, scaleFactorSpeed, 0, 0});
    material->SetArray("_WaveDirections", std::span<const Vector4>(directions));
}

void GeometryWavesGraph::Describe(Engine::Fields& fields) {
    fields("startAmplitude", startAmplitude)("startFrequency", startFrequency);
    fields("scaleFactorAmplitude", scaleFactorAmplitude)("scaleFactorFrequency", scaleFactorFrequency);
}
void GeometryWavesGraph::OnStart() {
    RandomizeDirections();
    UpdateWaves();
    UpdateParameters();
}
void GeometryWavesGraph::RandomizeDirections() {
    TurnWaves(directions, GetWorld().Randoms());
}
void GeometryWavesGraph::UpdateWaves() {
    SizeWaves(directions, startAmplitude, startFrequency, scaleFactorAmplitude, scaleFactorFrequency);
}
void GeometryWavesGraph::UpdateParameters() {
    auto* renderer = Get<Engine::MeshRenderer>();
    const auto material = renderer ? renderer->SharedMaterial() : nullptr;
    if (!material) return;
    for (size_t group = 0; group < directions.size() / 4; ++group) {
        Engine::Matrix4 rows;
        for (size_t row = 0; row < 4; ++row) {
            const Vector4& wave = directions[group * 4 + row];
            // Spreads one wave over four places that are 4 apart. Wave 5 is row 1 of group 1 and
            // goes to m[1], m[5], m[9] and m[13] of "_WaveDirections1".
            rows.m[row] = wave.x, rows.m[4 + row] = wave.y, rows.m[8 + row] = wave.z, rows.m[12 + row] = wave.w;
        }
        material->Set("_WaveDirections" + std::to_string(group), rows);
    }
}

}  // namespace Stratolance::Match
