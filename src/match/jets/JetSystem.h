#pragma once

#include "match/jets/GameplayJetData.h"
#include "match/jets/model/AircraftVisual.h"
#include "match/jets/scene/Companion.h"
#include "match/jets/scene/MatchContext.h"

namespace protos {
class DumbBotSetup;
}

namespace Stratolance::Match {

/// Base of what makes a jet fly, fight and live, each in one respect. A system works on the events of the match clock
/// and of the jet's input: it subscribes in OnEnable and drops its subscriptions in OnDisable, so that switching it off
/// stops it.
class JetSystem : public Engine::Component {
public:
    /// Once, when the jet's model and data are there.
    virtual void SystemSetup() {}
    /// Every frame while the jet is set up and not paused and the system is enabled.
    virtual void SystemUpdate() {}
    /// Also when the system is disabled.
    virtual void OnPause(bool pause) { (void)pause; }
    /// Weakens a bot as its match description says.
    virtual void ApplyDumbBotSetup(const protos::DumbBotSetup& setup) { (void)setup; }
    /// Whether it is switched off while the jet is destroyed.
    virtual bool StopsWhenDestroyed() const { return false; }

    void Initialize(IGameplayAircraftVisuals& visuals, const GameplayJetData& data) {
        gameplayAircraftVisuals = &visuals;
        gameplayJetData = &data;
    }

protected:
    // Null until the jet is set up
    IGameplayAircraftVisuals* gameplayAircraftVisuals = nullptr;
    const GameplayJetData* gameplayJetData = nullptr;

    /// What OnDisable drops.
    Engine::Subscriptions subscriptions;
    void OnDisable() override { subscriptions.Clear(); }
};

}  // namespace Stratolance::Match
