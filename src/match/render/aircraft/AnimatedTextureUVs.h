#pragma once

#include "engine/render/Particles.h"

namespace Stratolance::Match {

/// Plays a sheet of pictures, row by row from the top, on its object's renderer and all that share its material.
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
    /// Columns, rows and pictures a second.
    int uvTieX = 1, uvTieY = 1, fps = 10;
    /// Address of the sheet, for a material that has none.
    std::string sheet;
    bool isPaused = false;
    int lastIndex = -1;
};

/// Flames of moving pictures with a cloud of particles around them.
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
    /// Each beside an AnimatedTextureUVs.
    std::vector<Engine::Ref<Engine::MeshRenderer>> renderers;
};

}  // namespace Stratolance::Match
