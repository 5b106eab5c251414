#pragma once

#include "match/jets/state/Identity.h"

namespace Stratolance::Match {

/// Tells whoever asked about a ring how the player flew at it.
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

/// Watches the player cross the plane of a ring, which lies across the ring's forward direction.
class RingSystem : public Engine::Component {
public:
    float radius = 30;
    Engine::Ref<RingComponent> ringComponent;
    Engine::Ref<PlayerJetComponent> playerJetComponent;

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnFrame() override;

private:
    /// None until the player was seen: a jet that is only placed beyond the ring hasn't crossed it.
    std::optional<Engine::Vector3> lastPlayerPosition;
};

}  // namespace Stratolance::Match
