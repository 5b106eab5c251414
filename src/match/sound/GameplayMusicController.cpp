/*
 * Drives the music of a match as a state machine. OnStart picks one of two pieces and loads its
 * bank, StartMatch plays the intro, and OnFixedStep then moves between calm, pre-combat and combat
 * until the last seconds of the match. Combat events of the player's jet and the checks in
 * OnFixedStep both go through SetCombatState, which restarts the countdown to calmer music.
 */
#include "match/sound/GameplayMusicController.h"

#include "core/audio/AudioManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/JetCameraData.h"
#include "engine/audio/Audio.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/jets/weapons/MachineGunSystem.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<GameplayMusicController> registered;

/// Sound banks of the two pieces of music.
static constexpr const char* MusicBanks[] = {"bank_music_a", "bank_music_b"};

// The index lives in AudioManager and later selects the play event, the stop event and the bank to
// unload. It must not change before OnDestroy, and MusicBanks needs the same order as
// musicEventList.
void GameplayMusicController::OnStart() {
    *AudioManager::bankIndex = GetWorld().Randoms().Range(0, int(std::size(MusicBanks)));
    Engine::Audio::Current().LoadBank(MusicBanks[*AudioManager::bankIndex]);
    MatchSound::OnStart();
}

void GameplayMusicController::OnDestroy() {
    MatchSound::OnDestroy();
    Engine::Audio::Current().UnloadBank(MusicBanks[*AudioManager::bankIndex]);
}

void GameplayMusicController::StartMatch() {
    AudioManager::SendAudioEvent(AudioManager::musicEventList[size_t(*AudioManager::bankIndex)].PlayEvent);
    startedAt = Now();
    SetState(States::Intro);
}

void GameplayMusicController::MatchEnded() {
    AudioManager::SendAudioEvent(AudioManager::musicEventList[size_t(*AudioManager::bankIndex)].StopEvent);
    combatTriggers.Clear();
}

// Called when the intro ends, so fighting during the intro doesn't cut it short.
void GameplayMusicController::ListenForCombat() {
    JetSystemsController& jet = PlayerJet();
    combatTriggers += jet.healthComponent->OnDamaged.Subscribe([this](const DamageSource*, float amount) {
        // Hits that cause no damage don't count as combat.
        if (amount > 0) SetCombatState();
    });
    combatTriggers += jet.Get<MachineGunSystem>()->OnShootingChanged.Subscribe([this](bool shoots) {
        if (shoots) SetCombatState();
    });
    combatTriggers += jet.Get<JetMissileSystem>()->OnShot.Subscribe([this](auto&&...) { SetCombatState(); });
    combatTriggers += jet.Get<TargetComponent>()->Locked.Subscribe([this](auto&&...) { SetCombatState(); });
}

void GameplayMusicController::SetState(States state) {
    // In the order of GameplayMusicStates, whose value is the index.
    static constexpr std::string_view Switches[] = {"intro", "out_of_combat", "pre_combat", "combat", "end_of_match"};
    constexpr float CombatTime = 8;
    musicState = state;
    // Each change of state restarts the countdown, so PreCombat also gets its full 8 seconds.
    inCombatTimer = CombatTime;
    AudioManager::SetSwitchForEvent("gp_music", Switches[size_t(state)]);
}

void GameplayMusicController::SetCombatState() {
    constexpr float CombatTime = 8;
    if (musicState == States::End) return;
    // If combat music is already playing, only the countdown restarts and the switch isn't set
    // again.
    if (musicState != States::Combat) SetState(States::Combat);
    inCombatTimer = CombatTime;
}

// Covers both directions: the player is being targeted, or is targeting someone.
bool GameplayMusicController::InDanger() const {
    const auto& own = *PlayerJet().Get<TargetableComponent>();
    const auto& aim = *PlayerJet().Get<TargetComponent>();
    return own.HasMissile() || own.HasLock() || aim.LockedIn() || aim.CurrentTarget();
}

bool GameplayMusicController::EnemyIsNear() const {
    // The camera's smallest outer follow distance also serves as the radius for a near enemy.
    const float near = MatchConfigs().PlayerCamera().RemoteConfig().outerFollowDistance.min;
    const Engine::Vector3 place = PlayerJet().Owner().Position();
    for (const JetSystemsController* jet : match->ActiveJets()) {
        if (IsEnemy(*jet) && Distance(jet->Owner().Position(), place) <= near) return true;
    }
    return false;
}

void GameplayMusicController::OnFixedStep() {
    constexpr float IntroChangeTime = 5, TimeLeftToTriggerEndState = 30;
    if (!Playing() || musicState == States::End) return;
    // Comes before the other states, so the last 30 seconds replace even the intro. The check
    // above then keeps End until the next StartMatch.
    if (match->TimeLeft() <= TimeLeftToTriggerEndState) {
        combatTriggers.Clear();
        return SetState(States::End);
    }
    if (musicState == States::Intro) {
        if (Now() - startedAt < IntroChangeTime) return;
        SetState(States::Calm);
        return ListenForCombat();
    }
    // The countdown stands still while the jet is being revived.
    if (PlayerJet().healthComponent->reviving) return;
    if (InDanger()) return SetCombatState();
    if (musicState != States::Calm) {
        inCombatTimer -= GetWorld().Time().FixedDelta();
        // Calms down one level at a time. If the last danger was at second 100, Combat lasts until
        // about 108 and PreCombat until about 116.
        if (inCombatTimer <= 0) SetState(musicState == States::Combat ? States::PreCombat : States::Calm);
    }
    // If PreCombat has just run out with an enemy still near, this brings it back in the same
    // step.
    if (musicState == States::Calm && EnemyIsNear()) SetState(States::PreCombat);
}

}  // namespace Stratolance::Match
