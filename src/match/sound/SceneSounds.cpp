/*
 * Ties sounds to entities of a scene: map ambience, replacements for the hangar's defaults, and
 * missiles. The ambient and hangar components read a sound bank and event numbers from their
 * fields and start their sound from a routine after a delay. A missile uses no bank here: it posts
 * its loop when enabled and an explosion when its MissileComponent reports one.
 */
#include "match/sound/SceneSounds.h"

#include "core/audio/AudioManager.h"
#include "engine/audio/Audio.h"
#include "match/control/client/MatchControllerClient.h"
#include "match/jets/weapons/MissileTemplateData.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<MatchAmbientSound, CustomAudioEvent, HangarAmbienceSwitch, HangarMusicSwitch,
                                 MissileAudioSystem>
    registered;

static void LoadSounds(const std::string& bank) {
    if (!bank.empty()) Engine::Audio::Current().LoadBank(bank);
}
static void UnloadSounds(const std::string& bank) {
    if (!bank.empty()) Engine::Audio::Current().UnloadBank(bank);
}

// The reference is held across the wait, so the entity must outlive the routine.
static Engine::Routine PostLater(uint32_t event, float delay, Engine::Entity& source) {
    co_await Engine::Seconds{delay};
    AudioManager::SendAudioEvent(event, source);
}

// MatchAmbientSound

void MatchAmbientSound::Describe(Engine::Fields& fields) {
    fields("soundbank", soundbank)("playAudioEvent", playAudioEvent)("stopAudioEvent", stopAudioEvent);
    fields("delayToStart", delayToStart);
}

void MatchAmbientSound::OnStart() {
    LoadSounds(soundbank);
    // Subscribing and then trying at once covers both orders: a match that is already there, and
    // one that arrives with a later scene.
    sceneLoaded = GetWorld().GetScenes().OnLoaded.Subscribe([this](Engine::Scene&) { ListenToMatch(); });
    ListenToMatch();
}

void MatchAmbientSound::ListenToMatch() {
    auto& matches = ComponentsContainer<MatchControllerClient>::ListIterator();
    // Runs again after each scene load. Existing subscriptions mean that the match was found, so a
    // further scene can't make the sound start twice.
    if (matches.empty() || !subscriptions.Empty()) return;
    subscriptions += matches.front()->OnMatchStarted.Subscribe(
        [this](auto&) { StartRoutine(PostLater(playAudioEvent, delayToStart, Owner())); });
    subscriptions += matches.front()->OnMatchEnded.Subscribe([this](auto&&...) {
        // Without this, a match that ends during the delay would still start the ambience
        // afterwards.
        StopAllRoutines();
        AudioManager::SendAudioEvent(stopAudioEvent, Owner());
    });
}

void MatchAmbientSound::OnDestroy() {
    UnloadSounds(soundbank);
}

// CustomAudioEvent

void CustomAudioEvent::Describe(Engine::Fields& fields) {
    fields("soundbank", soundbank)("playAudioEvent", playAudioEvent)("stopAudioEvent", stopAudioEvent);
    fields("delayToStart", delayToStart);
}

void CustomAudioEvent::OnStart() {
    LoadSounds(soundbank);
    StartRoutine(PostLater(playAudioEvent, delayToStart, Owner()));
}

void CustomAudioEvent::OnDestroy() {
    AudioManager::SendAudioEvent(stopAudioEvent, Owner());
    UnloadSounds(soundbank);
}

// The hangar

void HangarAmbienceSwitch::Describe(Engine::Fields& fields) {
    fields("eventSoundBank", eventSoundBank)("newAmbiencePlay", newPlay)("newAmbienceStop", newStop);
}
// Fills the same members as HangarAmbienceSwitch, but under other field names, so the two kinds of
// data aren't interchangeable.
void HangarMusicSwitch::Describe(Engine::Fields& fields) {
    fields("eventSoundBank", eventSoundBank)("newMusicPlay", newPlay)("newMusicStop", newStop);
}

void HangarSoundSwitch::OnEnable() {
    replacing = StartRoutine(Replace());
}

Engine::Routine HangarSoundSwitch::Replace() {
    co_await Engine::Seconds{delay};
    if (eventSoundBank.empty()) co_return;
    const auto loading = Engine::Audio::Current().LoadBank(eventSoundBank);
    // The default sound goes on until the bank is loaded. If loading fails, the routine ends
    // before defaultStop, and the hangar doesn't fall silent.
    co_await Engine::Until{[loading] { return loading.Done(); }};
    if (loading.Result() == Engine::BankResult::Failed) co_return;
    AudioManager::SendAudioEvent(defaultStop);
    AudioManager::SendAudioEvent(newPlay);
}

void HangarSoundSwitch::OnDisable() {
    // Comes first, so that a replacement still waiting for its delay or bank can't start after
    // newStop was sent.
    replacing.Stop();
    AudioManager::SendAudioEvent(newStop);
    UnloadSounds(eventSoundBank);
}

// MissileAudioSystem

void MissileAudioSystem::OnEnable() {
    constexpr int TriggerDistance = 150;
    exploded = missile->OnExploded.Subscribe([this] { Explode(); });
    AudioManager::SendAudioEvent(AudioEvents::SfxMissileLoop, Owner());
    audioCulling->SetEnabled(true);
    doppler->SetEnabled(true);
    doppler->SetupComponent(false, false, TriggerDistance);
}

void MissileAudioSystem::Explode() {
    AudioManager::SendAudioEvent(AudioEvents::StopSfxMissileLoop, Owner());
    // A missile without templates gets the "normal" explosion. The switches are set before the
    // explosion event, which is posted on the same entity and picks its variant by them.
    const std::string kind = missile->templates ? missile->templates->explosionSfxSwitch : "normal";
    AudioManager::SetSwitchForEvent(AudioManager::SwitchGroupMissieType, kind, &Owner());
    AudioManager::SetSwitchForEvent(AudioManager::SwitchGroupSurfaceType, AudioManager::SwitchSurfaceTypeMetal,
                                    &Owner());
    AudioManager::SendAudioEvent(AudioEvents::SfxExplosion, Owner());
}

void MissileAudioSystem::OnDisable() {
    exploded.Reset();
    // Also ends the loop of a missile that is disabled without having exploded. After an
    // explosion, it's a repeat.
    AudioManager::SendAudioEvent(AudioEvents::StopSfxMissileLoop, Owner());
    audioCulling->SetEnabled(false);
    doppler->SetEnabled(false);
}

}  // namespace Stratolance::Match
