#pragma once

#include <string_view>

#include "engine/input/Haptics.h"

namespace Stratolance {

/// What the player hears and feels when he touches the interface. Sounds are always posted; his gamepad vibrates only
/// if it can and he wants it to.
class FeedbackManager {
public:
    static void PlayGeneralButton();
    static void PlayGeneralToggleSwitch(bool ignoreAudio = false);
    static void PlayConfirmButton();
    static void PlaySpendGem();
    static void PlayRespawnButton();
    static void PlayChangeMissileButton();
    /// For a game mode's key, such as "skirmish".
    static void PlayCardSelection(std::string_view gameModeKey, bool ignoreAudio = false);

    /// Also without a sound.
    static void PlayHaptic(Engine::HapticPreset preset);
    /// Until the gun stops, ten seconds at most.
    static void StartMachineGunHaptic();
    static void StopMachineGunHaptic();
    static bool HapticFeedbackSupported() { return Engine::Haptics::Current().Supported(); }
};

}  // namespace Stratolance
