/*
 * Starts the wind and the jets' sounds when the player gets the controls, and stops them once, at
 * the end of the match or when this component is destroyed, because the base class calls
 * MatchEnded only after a StartMatch.
 */
#include "core/audio/AudioManager.h"
#include "match/sound/JetAudioSystem.h"
#include "match/sound/MatchSound.h"

namespace Stratolance::Match {

/// Ambient wind, and the sounds of all jets.
class MatchAtmosphere final : public MatchSound {
    void StartMatch() override {
        AudioManager::SetupCloudSfx(match->Match().matchInfo.environment_key());
        AudioManager::SendAudioEvent(AudioEvents::AmbPlayWindNeutral);
        AudioManager::ResetJetEngines();
        SetJets(true);
    }
    void MatchEnded() override {
        AudioManager::SendAudioEvent(AudioEvents::SetStopGameplay);
        AudioManager::SendAudioEvent(AudioEvents::SfxStopAircraftBus);
        AudioManager::SendAudioEvent(AudioEvents::AmbStopWindNeutral);
        SetJets(false);
    }
    void SetJets(bool on) {
        // Reaches just the jets that are active at the time of the call. One without a
        // JetAudioSystem is skipped.
        for (JetSystemsController* jet : match->ActiveJets()) {
            if (auto sounds = jet->Get<JetAudioSystem>()) sounds->SetEnabled(on);
        }
    }
};

const Engine::RegisterComponents<MatchAtmosphere> registered;

}  // namespace Stratolance::Match
