#pragma once

#include <vector>

#include "match/jets/JetSystem.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/Identity.h"

namespace Stratolance::Match {

class ConsumableSystem;
class ScoreComponent;

/// Base of the component that controls a jet during a match. The match finds all jets through it.
class SystemsController : public GameComponent<SystemsController> {
public:
    /// Sets up the jet and completes when it is ready.
    virtual Engine::Task<> Setup(GameplayJetData data) = 0;
    virtual void SetPause(bool pause) { isPaused = pause; }
    bool IsPaused() const { return isPaused; }

protected:
    bool isPaused = false;
};

/// Loads a jet's model and runs its systems, in the order in which its template lists them.
class JetSystemsController : public SystemsController {
public:
    /// Player id of bots that a server creates.
    static constexpr const char* BotPlayerId = "00000000-0000-0000-0000-000000000000";

    Engine::Event<> OnInitialized;

    Companion<Match::HealthComponent> healthComponent{this};
    Companion<Match::TeamComponent> teamComponent{this};
    Companion<Match::IdComponent> idComponent{this};
    Companion<Match::ScoreComponent> scoreComponent{this};
    Companion<Match::ConsumableSystem> consumableSystem{this};

    Engine::Task<> Setup(GameplayJetData data) override;
    /// While paused, the systems get no frame updates and the particles stand still. The match clock goes on.
    void SetPause(bool pause) override;
    /// Call it at the end of the match.
    void DisableAllSystems();
    bool Initialized() const { return initialized; }
    /// Lists the systems in the template's order. Empty before Setup.
    const std::vector<JetSystem*>& JetSystems() const { return jetSystems; }

    /// Both are null before Setup.
    Engine::Entity* AircraftModel() const { return aircraftModel.Get(); }
    IGameplayAircraftVisuals* GameplayAircraftVisuals() const { return gameplayAircraftVisuals.Get(); }

    // Weak bots for beginners
    static bool CanApplyDumbBotSetup(const protos::MatchPlayer& player);
    /// Sets dumbBotMaxHealth to the reduced health of a weak bot and returns true. For other players, sets it to
    /// baseMaxHealth and returns false.
    static bool TryGetDumbBotMaxHealth(float baseMaxHealth, const protos::MatchPlayer& player, float& dumbBotMaxHealth);
    bool TryApplyDumbBotSetup(const protos::MatchPlayer& player);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    /// Parent of the aircraft's model. If it is null, the model's parent is this entity.
    Engine::Ref<Engine::Entity> jetDisplacement;
    Engine::Ref<Engine::Entity> aircraftModel;
    Engine::Ref<IGameplayAircraftVisuals> gameplayAircraftVisuals;
    GameplayJetData data;
    std::vector<JetSystem*> jetSystems;
    bool initialized = false;
};

}  // namespace Stratolance::Match
