#pragma once

#include <vector>

#include "match/jets/JetSystem.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/Identity.h"

namespace Stratolance::Match {

class ConsumableSystem;
class ScoreComponent;

/// Owns a jet's life in a match. The match finds every jet by it.
class SystemsController : public GameComponent<SystemsController> {
public:
    /// Completes when the jet is ready.
    virtual Engine::Task<> Setup(GameplayJetData data) = 0;
    virtual void SetPause(bool pause) { isPaused = pause; }
    bool IsPaused() const { return isPaused; }

protected:
    bool isPaused = false;
};

/// Loads a jet's model and runs its systems, in the order in which its template lists them.
class JetSystemsController : public SystemsController {
public:
    /// The player id of bots that a server makes.
    static constexpr const char* BotPlayerId = "00000000-0000-0000-0000-000000000000";

    Engine::Event<> OnInitialized;

    Companion<Match::HealthComponent> healthComponent{this};
    Companion<Match::TeamComponent> teamComponent{this};
    Companion<Match::IdComponent> idComponent{this};
    Companion<Match::ScoreComponent> scoreComponent{this};
    Companion<Match::ConsumableSystem> consumableSystem{this};

    Engine::Task<> Setup(GameplayJetData data) override;
    /// Stops the frame steps and the particles; the match clock goes on.
    void SetPause(bool pause) override;
    /// At the end of the match.
    void DisableAllSystems();
    bool Initialized() const { return initialized; }
    /// In the template's order; empty before set-up.
    const std::vector<JetSystem*>& JetSystems() const { return jetSystems; }

    /// Null before set-up.
    Engine::Entity* AircraftModel() const { return aircraftModel.Get(); }
    IGameplayAircraftVisuals* GameplayAircraftVisuals() const { return gameplayAircraftVisuals.Get(); }

    // Weak bots for beginners
    static bool CanApplyDumbBotSetup(const protos::MatchPlayer& player);
    /// False, and the base value, for other players.
    static bool TryGetDumbBotMaxHealth(float baseMaxHealth, const protos::MatchPlayer& player, float& dumbBotMaxHealth);
    bool TryApplyDumbBotSetup(const protos::MatchPlayer& player);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    /// Carries the model.
    Engine::Ref<Engine::Entity> jetDisplacement;
    Engine::Ref<Engine::Entity> aircraftModel;
    Engine::Ref<IGameplayAircraftVisuals> gameplayAircraftVisuals;
    GameplayJetData data;
    std::vector<JetSystem*> jetSystems;
    bool initialized = false;
};

}  // namespace Stratolance::Match
