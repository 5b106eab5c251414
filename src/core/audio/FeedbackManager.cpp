/*
 * Plays the sound and the vibration that belong to a tap. The button methods differ in the sound
 * event and preset that they hand to Play, which sends the event first and then asks PlayHaptic to
 * vibrate. Starting a vibration depends on CanVibrate, which reads the setting anew each time, so
 * a change of the setting counts from the next tap on.
 */
#include "core/audio/FeedbackManager.h"

#include "core/audio/AudioManager.h"
#include "core/preferences/Settings.h"

namespace Stratolance {
namespace {
constexpr uint32_t ToggleSound = AudioEvents::SfxGeneralSwitch;
constexpr uint32_t UfoCardSound = AudioEvents::UfoCard;

bool CanVibrate() {
    return Settings::VibrationsOn && FeedbackManager::HapticFeedbackSupported();
}

void Play(uint32_t sound, Engine::HapticPreset preset = Engine::HapticPreset::Selection) {
    AudioManager::SendAudioEvent(sound);
    FeedbackManager::PlayHaptic(preset);
}
}  // namespace

void FeedbackManager::PlayHaptic(Engine::HapticPreset preset) {
    if (CanVibrate()) Engine::Haptics::Current().Play(preset);
}

void FeedbackManager::StartMachineGunHaptic() {
    if (CanVibrate()) Engine::Haptics::Current().PlayConstant(0.35f, 1, 10);
}

void FeedbackManager::StopMachineGunHaptic() {
    // Not guarded by CanVibrate, so a running vibration also ends if the player has switched
    // vibrations off in the meantime.
    Engine::Haptics::Current().Stop();
}

void FeedbackManager::PlayGeneralButton() {
    Play(AudioEvents::SfxGeneralButton);
}
void FeedbackManager::PlayGeneralToggleSwitch(bool ignoreAudio) {
    // With ignoreAudio, event 0 is sent instead of the sound, and the vibration remains.
    Play(ignoreAudio ? 0 : ToggleSound);
}
void FeedbackManager::PlayConfirmButton() {
    Play(AudioEvents::ConfirmButton);
}
void FeedbackManager::PlaySpendGem() {
    Play(AudioEvents::SpendGem);
}
void FeedbackManager::PlayRespawnButton() {
    Play(ToggleSound, Engine::HapticPreset::Success);
}
void FeedbackManager::PlayChangeMissileButton() {
    Play(AudioEvents::ChangeMissileButton);
}
void FeedbackManager::PlayCardSelection(std::string_view gameModeKey, bool ignoreAudio) {
    bool ufo = gameModeKey == "skirmish" && *AudioManager::isUfoEventEnabled;
    Play(ignoreAudio ? 0 : ufo ? UfoCardSound : ToggleSound);
}

}  // namespace Stratolance
