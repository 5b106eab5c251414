#pragma once

#include "match/jets/state/Identity.h"

namespace Stratolance::Match {

/// Reports whether the player flew through a ring or missed it.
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

/// Detects when the player crosses a ring's plane, which is perpendicular to the ring's forward direction.
class RingSystem : public Engine::Component {
public:
    float radius = 30;
    Engine::Ref<RingComponent> ringComponent;
    Engine::Ref<PlayerJetComponent> playerJetComponent;

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnFrame() override;

private:
    /// Position in the previous frame. Empty before the first frame, so that a jet that is placed behind the ring
    /// doesn't count as having crossed it.
    std::optional<Engine::Vector3> lastPlayerPosition;
};

}  // namespace Stratolance::Match
