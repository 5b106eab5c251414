/*
 * Loads a jet's model, then collects the JetSystem components of its entity and passes set-up,
 * frames, pauses and the final shutdown on to them. Loading is asynchronous: until Setup has
 * finished, frames have no effect.
 */
#include "match/jets/JetSystemsController.h"

#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<JetSystemsController> registered;

Engine::Task<> JetSystemsController::Setup(GameplayJetData jetData) {
    // The systems receive a pointer to this member, so it must stay in place while they run.
    data = std::move(jetData);
    Engine::Entity& place = jetDisplacement ? *jetDisplacement : Owner();
    const Engine::Ref<Engine::Entity> model = co_await data.aircraftVisual->NewGameplayModel(place);

    IGameplayAircraftVisuals* visuals = model ? model->Get<IGameplayAircraftVisuals>() : nullptr;
    if (!visuals) throw std::runtime_error("the aircraft " + data.aircraftVisual->Id() + " has no model");
    // The visuals come first because the systems get them in Initialize and may use them in
    // SystemSetup.
    visuals->Setup(Owner());
    gameplayAircraftVisuals = visuals;
    aircraftModel = &visuals->GetModelObject();

    for (auto& component : Owner().Components()) {
        if (auto system = dynamic_cast<JetSystem*>(component.get())) jetSystems.push_back(system);
    }
    // Each system is set up before the next one is initialized. A SystemSetup that reaches a later
    // system therefore finds its visuals and data still null.
    for (JetSystem* system : jetSystems) {
        system->Initialize(*visuals, data);
        system->SystemSetup();
    }
    // Set before the event, so that listeners see Initialized() return true. If a system's set-up
    // throws, it stays false and OnFrame keeps skipping the systems.
    initialized = true;
    OnInitialized();
}

void JetSystemsController::SetPause(bool pause) {
    SystemsController::SetPause(pause);
    // Null while the model is loading. A pause at that time is still remembered in isPaused and
    // holds back the frames after Setup.
    if (gameplayAircraftVisuals) gameplayAircraftVisuals->SetPauseParticles(pause);
    for (JetSystem* system : jetSystems) system->OnPause(pause);
}

void JetSystemsController::OnFrame() {
    if (!initialized || isPaused) return;
    for (JetSystem* system : jetSystems) {
        if (system->IsActiveAndEnabled()) system->SystemUpdate();
    }
}

void JetSystemsController::DisableAllSystems() {
    if (!initialized) return;
    for (JetSystem* system : jetSystems) system->SetEnabled(false);
}

bool JetSystemsController::CanApplyDumbBotSetup(const protos::MatchPlayer& player) {
    return player.id() == BotPlayerId && player.has_dumb_bot_setup() && player.dumb_bot_setup().enabled();
}

bool JetSystemsController::TryGetDumbBotMaxHealth(float baseMaxHealth, const protos::MatchPlayer& player,
                                                  float& dumbBotMaxHealth) {
    const bool weak = CanApplyDumbBotSetup(player);
    // Despite its name, life_percent is a factor: 0.5 turns 200 into 100.
    dumbBotMaxHealth = weak ? player.dumb_bot_setup().life_percent() * baseMaxHealth : baseMaxHealth;
    return weak;
}

bool JetSystemsController::TryApplyDumbBotSetup(const protos::MatchPlayer& player) {
    if (!CanApplyDumbBotSetup(player)) return false;
    // MatchControllerClient may call this before Setup has collected the systems.
    for (auto& component : Owner().Components()) {
        if (auto system = dynamic_cast<JetSystem*>(component.get())) system->ApplyDumbBotSetup(player.dumb_bot_setup());
    }
    return true;
}

void JetSystemsController::Describe(Engine::Fields& fields) {
    fields("jetDisplacement", jetDisplacement);
}

}  // namespace Stratolance::Match
