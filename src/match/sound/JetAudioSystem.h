#pragma once

#include "match/jets/JetSystem.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/model/EngineAudioType.h"
#include "match/jets/player/AudioRange.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/Identity.h"
#include "match/jets/state/PhysicsComponent.h"
#include "match/jets/state/TargetableComponent.h"

namespace Stratolance::Match {

/// Sounds of a jet. The player's own jet plays all of them. Other jets play only their gun, their explosion and, while
/// they are near, their engine. Enabled from the moment when the player gets the controls until the end of the match.
class JetAudioSystem : public JetSystem {
public:
    void PlayJetEngine();
    void StopJetEngine();

    void SystemSetup() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void ListenToOwnJet();
    void HandleDamaged(const DamageSource* source);
    void HandleDestroyed();
    void HandleCountermeasure(const std::string& id, bool isOver);
    void SetBraking(bool value);
    void SetInsideCloud(bool value);
    /// Sets an audio parameter, both for the jet and globally.
    void SetParameter(std::string_view name, float value);
    void Post(uint32_t event);

    bool IsOwn() const { return bool(playerJetComponent); }

    Companion<PlayerJetComponent> playerJetComponent{this};
    Companion<InputComponent> inputComponent{this};
    Companion<PhysicsComponent> physicsComponent{this};
    Companion<HealthComponent> healthComponent{this};
    Companion<TargetableComponent> targetableComponent{this};
    // Only on jets other than the player's own
    Companion<AudioCullingComponent> audioCullingComponent{this};
    Companion<DopplerComponent> dopplerComponent{this};
    EngineAudioType engineType = EngineAudioType::TwoEngineLarge;
    bool engineRuns = false, isBraking = false, playerInsideCloud = false;
    /// Subscriptions that last as long as the jet.
    Engine::Subscriptions lasting;
};

}  // namespace Stratolance::Match
