#pragma once

#include "match/sound/MatchSound.h"

namespace Stratolance::Match {

/// The cockpit's voice: warns of stalls, the ground, locks and missiles. One line at a time; what comes meanwhile is
/// not said.
class AircraftVoController final : public MatchSound {
public:
    void OnFixedStep() override;

private:
    void StartMatch() override;
    void MatchEnded() override {}
    void PlayVoiceOver(std::string_view warning);

    // When it may be said again
    float ammoWarningAt = 0, lockWarningAt = 0;
    bool canTriggerEngineWarning = true;
    bool isEventPlaying = false, isMissileOnYou = false, stallStatus = false, altitudeStatus = false;
};

}  // namespace Stratolance::Match
