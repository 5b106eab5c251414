#pragma once

#include "engine/render/Renderer.h"
#include "match/jets/scene/GameComponent.h"
#include "match/jets/state/Identity.h"

namespace Stratolance::Match {

/// Tells what the player made of a ring that he is to fly through.
class RingComponent : public Engine::Component {
public:
    Engine::Event<> PlayerPassedThrough, PlayerMissed;

    int32_t TimesPlayerPassedThrough() const { return timesPlayerPassedThrough; }
    void EmitPlayerPassedThrough() {
        ++timesPlayerPassedThrough;
        PlayerPassedThrough();
    }
    void EmitPlayerMissed() { PlayerMissed(); }

private:
    int32_t timesPlayerPassedThrough = 0;
};

/// Watches a ring: whoever crosses its plane has passed through it, or missed it.
class RingSystem : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnFrame() override;

private:
    float radius = 60;
    Engine::Ref<RingComponent> ringComponent;
    Engine::Ref<PlayerJetComponent> playerJetComponent;
    /// In the frame before.
    std::optional<Engine::Vector3> lastPlayerPosition;
};

/// What is seen of a ring: a hoop of light that breathes. Beside a MeshRenderer.
class RingLook : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("radius", radius)("thickness", thickness); }
    void OnCreate() override;
    void OnFrame() override;

private:
    float radius = 60, thickness = 3;
};

}  // namespace Stratolance::Match
