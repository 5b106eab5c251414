#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/audio/AudioManager.h"
#include "engine/audio/AudioRecording.h"
#include "match/control/client/ClientMatch.h"
#include "match/sound/AircraftVoController.h"
#include "match/sound/TowerVoController.h"

using namespace Stratolance;
using namespace Stratolance::Match;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// A match with a radio and a cockpit's voice, in which only the test causes events.
struct Radio : testing::Test {
    ClientMatch client;
    std::optional<Engine::AudioRecording> recording;
    const TowerVoController* radio = nullptr;

    void SetUp() override {
        AudioManager::Initialize();
        client.Practise("skirmish");
        Engine::Entity& voices = Engine::Entity::Create("Voices");
        voices.Add<AircraftVoController>();
        radio = &voices.Add<TowerVoController>();
        recording.emplace(client.world);
        client.RunUntil([this] { return std::ranges::find(client.events, "controls") != client.events.end(); });
        client.RunUntil([this] { return !radio->IsSpeaking(); });
        recording->TakeCalls();
    }
    JetSystemsController& Enemy() {
        for (JetSystemsController* jet : client.match->ActiveJets()) {
            if (jet->teamComponent->team != client.match->PlayerJet().teamComponent->team) return *jet;
        }
        throw std::runtime_error("no enemy");
    }
    void Hit(JetSystemsController& jet, float damage) {
        const DamageSource missile{.jetIndex = client.match->PlayerJet().idComponent->jetIndex,
                                   .damageType = DamageType::Missile};
        jet.healthComponent->Damage(&missile, damage, true);
    }
    /// Returns the lines that were begun since the last call.
    std::vector<std::string> TakeLines() {
        std::vector<std::string> lines;
        for (const std::string& call : recording->TakeCalls()) {
            for (std::string_view group : {"switch characters_vo ", "switch aircraft_vo "}) {
                if (call.starts_with(group))
                    lines.push_back(call.substr(group.size(), call.find(" on ") - group.size()));
            }
        }
        return lines;
    }
};

}  // namespace

TEST_F(Radio, ReportsADestroyedJetAndIsOnlyInterruptedByUrgentWarnings) {
    Hit(Enemy(), 1e6f);
    EXPECT_THAT(TakeLines(), ElementsAre("enemy_destroyed")) << "not only that the missile has hit";
    client.match->PlayerJet().healthComponent->OnRevived();
    EXPECT_THAT(TakeLines(), IsEmpty()) << "the radio is speaking";
    client.RunUntil([this] { return !radio->IsSpeaking(); });
    TakeLines();
    client.match->PlayerJet().healthComponent->OnRevived();
    EXPECT_THAT(TakeLines(), ElementsAre("systemonline"));
}
