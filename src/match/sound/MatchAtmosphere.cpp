#include "core/audio/AudioManager.h"
#include "match/sound/JetAudioSystem.h"
#include "match/sound/MatchSound.h"

namespace Stratolance::Match {

/// Wind and jets.
class MatchAtmosphere final : public MatchSound {
    static constexpr uint32_t AmbPlayWindNeutral = 3085578291, AmbStopWindNeutral = 712006773;
    static constexpr uint32_t SetStopGameplay = 1880876117, SfxStopAircraftBus = 2881756107;

    void StartMatch() override {
        AudioManager::SetupCloudSfx(match->Match().matchInfo.environment_key());
        AudioManager::SendAudioEvent(AmbPlayWindNeutral);
        AudioManager::ResetJetEngines();
        SetJets(true);
    }
    void MatchEnded() override {
        AudioManager::SendAudioEvent(SetStopGameplay);
        AudioManager::SendAudioEvent(SfxStopAircraftBus);
        AudioManager::SendAudioEvent(AmbStopWindNeutral);
        SetJets(false);
    }
    void SetJets(bool on) {
        for (JetSystemsController* jet : match->ActiveJets()) {
            if (auto sounds = jet->Get<JetAudioSystem>()) sounds->SetEnabled(on);
        }
    }
};

static const Engine::RegisterComponents<MatchAtmosphere> registered;

}  // namespace Stratolance::Match
