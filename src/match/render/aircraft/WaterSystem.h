#pragma once

#include "engine/render/Particles.h"
#include "match/jets/state/Identity.h"

namespace Stratolance::Match {

/// Keeps its object on the water's surface below the player's jet. The jet exists before it.
class WaterSystem final : public Engine::Component {
public:
    /// Null when there was none.
    const PlayerJetComponent* PlayerJet() const { return playerJetComponent.Get(); }

    void OnStart() override { playerJetComponent = ComponentsContainer<PlayerJetComponent>::First(); }
    void OnFrame() override;

private:
    Engine::Ref<PlayerJetComponent> playerJetComponent;
};

/// The water that a jet tears up when it flies low over the sea. Beside a WaterSystem, with the spray's particles.
class SeaSpray final : public Engine::Component {
public:
    void OnFrame() override;
    void Describe(Engine::Fields& fields) override { fields("highest", highest); }

private:
    /// In metres: where it begins.
    float highest = 40;
};

}  // namespace Stratolance::Match
