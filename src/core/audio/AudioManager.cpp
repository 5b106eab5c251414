/*
 * Passes the game's sound requests on to the engine's current Audio, choosing the sound object
 * that each belongs to. Requests without a source use the manager's own object. Posts, parameters
 * and switches are dropped while no manager exists.
 */
#include "core/audio/AudioManager.h"

#include "core/preferences/Settings.h"
#include "engine/audio/Audio.h"

namespace Stratolance {

using Engine::Audio;

void AudioManager::Initialize() {
    // Must come first, as the setters below have no effect without an instance.
    Create();
    SetMusicEnabled(Settings::MusicOn);
    SetSoundsEnabled(Settings::SoundsOn);
    SetVoiceOverEnabled(Settings::VoiceOn);
}

void AudioManager::OnCreate() {
    AutoCreateManager::OnCreate();
    // GetSoundObjectId adds the sound object that the next line gets, so this order matters.
    soundObjectId = GetSoundObjectId(Owner());
    Get<Engine::SoundObject>()->SetEverywhere(true);
}

uint64_t AudioManager::GetSoundObjectId(Engine::Entity& entity) {
    return entity.GetOrAdd<Engine::SoundObject>().Id();
}

// Null needs an instance, so check IsValid before calling this.
uint64_t AudioManager::SourceId(Engine::Entity* source) {
    return source ? GetSoundObjectId(*source) : Instance()->soundObjectId;
}

void AudioManager::SendAudioEvent(uint32_t eventId) {
    if (IsValid()) Audio::Current().Post(eventId, SourceId(nullptr));
}

void AudioManager::SendAudioEvent(uint32_t eventId, Engine::Entity& source) {
    if (IsValid()) Audio::Current().Post(eventId, SourceId(&source));
}

// Without a manager, onEnd is dropped and never called.
void AudioManager::SendAudioEvent(uint32_t eventId, uint64_t objectId, std::function<void()> onEnd) {
    if (IsValid()) Audio::Current().Post(eventId, objectId, std::move(onEnd));
}

void AudioManager::SetRtpcForEvent(std::string_view name, float value, Engine::Entity* source) {
    if (IsValid()) Audio::Current().SetParameter(name, value, SourceId(source));
}

void AudioManager::SetSwitchForEvent(std::string_view group, std::string_view value, Engine::Entity* source) {
    if (IsValid()) Audio::Current().SetSwitch(group, value, SourceId(source));
}

// Needs no sound object, so it reaches Audio even without a manager.
void AudioManager::SetStateForEvent(std::string_view group, std::string_view state) {
    Audio::Current().SetState(group, state);
}

void AudioManager::SetMusicEnabled(bool enabled) {
    SendAudioEvent(enabled ? AudioEvents::MusicOn : AudioEvents::MusicOff);
}

void AudioManager::SetSoundsEnabled(bool enabled) {
    SetRtpcForEvent(RtpcSfxVolume, enabled ? 1 : 0);
    SendAudioEvent(enabled ? AudioEvents::SoundsOn : AudioEvents::SoundsOff);
}

void AudioManager::SetVoiceOverEnabled(bool enabled) {
    SendAudioEvent(enabled ? AudioEvents::VoiceOn : AudioEvents::VoiceOff);
}

// Sets both events from one key, so that the stop event fits the sound that was started. Call it
// before the wind starts, or the old sound may lose its stop event.
void AudioManager::SetupCloudSfx(std::string_view environmentKey) {
    *CurrentPlayWind = GetPlayWindSfx(environmentKey);
    *CurrentStopWind = GetStopWindSfx(environmentKey);
}

uint32_t AudioManager::GetPlayWindSfx(std::string_view environmentKey) {
    return environmentKey == "volcano" ? AudioEvents::CloudWindVolcano : AudioEvents::CloudWind;
}

uint32_t AudioManager::GetStopWindSfx(std::string_view environmentKey) {
    return environmentKey == "volcano" ? AudioEvents::StopCloudWindVolcano : AudioEvents::StopCloudWind;
}

}  // namespace Stratolance
