#pragma once

#include "engine/render/Particles.h"
#include "match/jets/state/Identity.h"

namespace Stratolance::Match {

/// Keeps its entity on the water's surface below the player's jet. The jet must exist before OnStart.
class WaterSystem final : public Engine::Component {
public:
    /// Null if the scene has no player's jet.
    const PlayerJetComponent* PlayerJet() const { return playerJetComponent.Get(); }

    void OnStart() override { playerJetComponent = ComponentsContainer<PlayerJetComponent>::First(); }
    void OnFrame() override;

private:
    Engine::Ref<PlayerJetComponent> playerJetComponent;
};

/// Spray below the player's jet when it flies low over the sea. Needs a WaterSystem and a ParticleSystem on its entity.
class SeaSpray final : public Engine::Component {
public:
    void OnFrame() override;
    void Describe(Engine::Fields& fields) override { fields("highest", highest); }

private:
    /// Altitude in metres below which there is spray.
    float highest = 40;
};

}  // namespace Stratolance::Match
