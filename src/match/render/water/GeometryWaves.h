#pragma once

#include <array>

#include "engine/render/Renderer.h"

namespace Stratolance::Match {

/// Waves that run in all directions over the water of the renderer beside it. Each one's height and frequency are those
/// of the one before, times a factor.
class GeometryWaves : public Engine::Component {
public:
    static constexpr size_t MaxWaves = 16;

    /// That many are seen.
    int numWaves = 4;
    float startAmplitude = 1, startFrequency = 1, scaleFactorAmplitude = 1, scaleFactorFrequency = 1;
    float speed = 0, scaleFactorSpeed = 1;
    /// Direction over ground, amplitude, frequency.
    std::array<Engine::Vector4, MaxWaves> directions;

    void RandomizeDirections();
    void UpdateWaves();
    void UpdateParameters();

    void Describe(Engine::Fields& fields) override;
    void OnStart() override;
};

/// The same with half as many waves, for shaders that take them as the rows of two matrices.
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
