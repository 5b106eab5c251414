#pragma once

#include "engine/render/Particles.h"

namespace Stratolance::Match {

/// Plays an animation from a sheet of frames, row by row from the top. It changes the material of the renderer on its
/// entity, so everything that shares the material is animated, too.
class AnimatedTextureUVs final : public Engine::Component {
public:
    void Setup() { Render(); }
    void SetPause(bool pause) { isPaused = pause; }
    void Render();

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFrame() override {
        if (!isPaused) Render();
    }

private:
    /// Columns, rows and frames per second.
    int uvTieX = 1, uvTieY = 1, fps = 10;
    /// Address of the sheet's texture. Used if the material has no texture.
    std::string sheet;
    bool isPaused = false;
    int lastIndex = -1;
};

/// Animated engine flames with a cloud of particles around them.
class AfterburnerParticles final : public Engine::Component {
public:
    void Setup();
    void UpdateParticles(float alpha, float startSpeed, Engine::Vector3 scale);
    void SetPause(bool pause);

    void Describe(Engine::Fields& fields) override {
        fields("afterburnerCloud", afterburnerCloud)("renderers", renderers);
    }

private:
    Engine::Ref<Engine::ParticleSystem> afterburnerCloud;
    /// Each entity also has an AnimatedTextureUVs.
    std::vector<Engine::Ref<Engine::MeshRenderer>> renderers;
};

}  // namespace Stratolance::Match
