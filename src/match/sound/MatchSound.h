#pragma once

#include "engine/world/World.h"
#include "match/control/client/MatchControllerClient.h"

namespace Stratolance::Match {

/// Base class of sounds that accompany a match. They begin when the player gets the controls and end with the match.
class MatchSound : public Engine::Component {
public:
    void OnStart() override {
        match = ComponentsContainer<MatchControllerClient>::First();
        whole += match->OnMatchStartCutsceneEnded.Subscribe([this] {
            playing = true;
            StartMatch();
        });
        whole += match->OnMatchEnded.Subscribe([this](auto&&...) { End(); });
    }
    void OnDestroy() override { End(); }

protected:
    virtual void StartMatch() = 0;
    virtual void MatchEnded() = 0;

    bool Playing() const { return playing; }
    float Now() const { return float(GetWorld().Time().Now()); }
    JetSystemsController& PlayerJet() const { return match->PlayerJet(); }
    bool IsEnemy(const JetSystemsController& jet) const {
        return jet.teamComponent->team != PlayerJet().teamComponent->team;
    }

    MatchControllerClient* match = nullptr;
    /// Subscriptions that last while the match is played.
    Engine::Subscriptions subscriptions;

private:
    void End() {
        if (!std::exchange(playing, false)) return;
        subscriptions.Clear();
        MatchEnded();
    }

    bool playing = false;
    Engine::Subscriptions whole;
};

}  // namespace Stratolance::Match
