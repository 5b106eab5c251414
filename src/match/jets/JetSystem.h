#pragma once

#include "match/jets/GameplayJetData.h"
#include "match/jets/model/AircraftVisual.h"
#include "match/jets/scene/Companion.h"
#include "match/jets/scene/MatchContext.h"

namespace protos {
class DumbBotSetup;
}

namespace Stratolance::Match {

/// Base of the systems that make up a jet. Each handles one aspect, such as flight or weapons. Systems react to events
/// of the match clock and of the jet's input. They subscribe in OnEnable and store the subscriptions in
/// `subscriptions`, so that disabling a system stops it.
class JetSystem : public Engine::Component {
public:
    /// Called once, when the jet's model and data are available.
    virtual void SystemSetup() {}
    /// Called every frame while the jet is set up and not paused and the system is enabled.
    virtual void SystemUpdate() {}
    /// Called when the jet is paused or resumed, even if the system is disabled.
    virtual void OnPause(bool pause) { (void)pause; }
    /// Weakens a bot as the match's description requires.
    virtual void ApplyDumbBotSetup(const protos::DumbBotSetup& setup) { (void)setup; }
    /// True if the system is disabled while the jet is destroyed.
    virtual bool StopsWhenDestroyed() const { return false; }

    void Initialize(IGameplayAircraftVisuals& visuals, const GameplayJetData& data) {
        gameplayAircraftVisuals = &visuals;
        gameplayJetData = &data;
    }

protected:
    // Null until the jet is set up
    IGameplayAircraftVisuals* gameplayAircraftVisuals = nullptr;
    const GameplayJetData* gameplayJetData = nullptr;

    /// Subscriptions that end when the system is disabled.
    Engine::Subscriptions subscriptions;
    void OnDisable() override { subscriptions.Clear(); }
};

}  // namespace Stratolance::Match
