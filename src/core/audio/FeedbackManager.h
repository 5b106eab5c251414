#pragma once

#include <string_view>

#include "engine/input/Haptics.h"

namespace Stratolance {

/// Sound and vibration for taps in the UI. The sound is always posted; a gamepad or phone vibrates only if it can and
/// the player's settings allow it.
class FeedbackManager {
public:
    static void PlayGeneralButton();
    static void PlayGeneralToggleSwitch(bool ignoreAudio = false);
    static void PlayConfirmButton();
    static void PlaySpendGem();
    static void PlayRespawnButton();
    static void PlayChangeMissileButton();
    /// gameModeKey is, for example, "skirmish".
    static void PlayCardSelection(std::string_view gameModeKey, bool ignoreAudio = false);

    /// Vibrates without playing a sound.
    static void PlayHaptic(Engine::HapticPreset preset);
    /// Vibrates until StopMachineGunHaptic is called, but at most for ten seconds.
    static void StartMachineGunHaptic();
    static void StopMachineGunHaptic();
    static bool HapticFeedbackSupported() { return Engine::Haptics::Current().Supported(); }
};

}  // namespace Stratolance
