#pragma once

#include <array>

#include "engine/render/Renderer.h"

namespace Stratolance::Match {

/// Adds waves in random directions to the water on its entity, which must have a MeshRenderer. Each wave's amplitude
/// and frequency are the previous wave's, multiplied by the scale factors.
class GeometryWaves : public Engine::Component {
public:
    static constexpr size_t MaxWaves = 16;

    /// Number of waves that are drawn.
    int numWaves = 4;
    float startAmplitude = 1, startFrequency = 1, scaleFactorAmplitude = 1, scaleFactorFrequency = 1;
    float speed = 0, scaleFactorSpeed = 1;
    /// Direction (x, y), amplitude (z) and frequency (w) of each wave.
    std::array<Engine::Vector4, MaxWaves> directions;

    void RandomizeDirections();
    void UpdateWaves();
    void UpdateParameters();

    void Describe(Engine::Fields& fields) override;
    void OnStart() override;
};

/// Like GeometryWaves with eight waves, for shaders that take them as two matrices.
class GeometryWavesGraph : public Engine::Component {
public:
    float startAmplitude = 1, startFrequency = 1, scaleFactorAmplitude = 1, scaleFactorFrequency = 1;
    std::array<Engine::Vector4, 8> directions;

    void RandomizeDirections();
    void UpdateWaves();
    void UpdateParameters();

    void Describe(Engine::Fields& fields) override;
    void OnStart() override;
};

}  // namespace Stratolance::Match
