#pragma once

#include "match/sound/MatchSound.h"

namespace Stratolance::Match {

/// The cockpit's voice warnings about stalls, low altitude, lock-ons and missiles. While one is playing, others are
/// dropped.
class AircraftVoController final : public MatchSound {
public:
    void OnFixedStep() override;

private:
    void StartMatch() override;
    void MatchEnded() override {}
    void PlayVoiceOver(std::string_view warning);

    // Earliest time at which the warning may be repeated
    float ammoWarningAt = 0, lockWarningAt = 0;
    bool canTriggerEngineWarning = true;
    /// The missile that the last warning was about. Null once it has stopped following the player.
    const MissileComponent* reportedMissile = nullptr;
    bool isEventPlaying = false, stallStatus = false, altitudeStatus = false;
};

}  // namespace Stratolance::Match
