/*
 * Checks which voice lines the cockpit and the tower speak for events in a match. The fixture
 * starts a practice match, adds both voice controllers to it and records the engine's audio calls.
 * Each test then acts directly on jets, ships or missiles and compares the lines begun since.
 * Reading the lines also empties the recording, so an expectation covers just what happened after
 * the previous read. The payload test builds its own match, because it must add the tower's voice
 * while the intro is still running.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/audio/AudioManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/MissileData.h"
#include "engine/audio/AudioRecording.h"
#include "match/control/client/ClientMatch.h"
#include "match/jets/state/MissileComponent.h"
#include "match/jets/weapons/TemplatePoolCollection.h"
#include "match/sound/AircraftVoController.h"
#include "match/sound/TowerVoController.h"

using namespace Stratolance;
using namespace Stratolance::Match;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

/// A match with a radio and a cockpit's voice, in which only the test causes events.
struct Radio : testing::Test {
    ClientMatch client;
    // Optional because it can be built only in SetUp, once the match and both voices exist.
    std::optional<Engine::AudioRecording> recording;

    void SetUp() override {
        AudioManager::Initialize();
        client.Practise("skirmish");
        Engine::Entity& voices = Engine::Entity::Create("Voices");
        voices.Add<AircraftVoController>();
        voices.Add<TowerVoController>();
        recording.emplace(client.world);
        // The match has an opening of its own. Waiting for the controls, letting the lines end and
        // discarding the calls makes each test begin in silence.
        client.RunUntil([this] { return std::ranges::find(client.events, "controls") != client.events.end(); });
        Wait();
        recording->TakeCalls();
    }
    /// Waits until all lines have ended.
    void Wait() {
        // The condition never holds, so the limit of 6 ends the run.
        client.RunUntil([] { return false; }, 6);
    }
    JetSystemsController& Enemy() {
        for (JetSystemsController* jet : client.match->ActiveJets()) {
            if (jet->teamComponent->team != client.match->PlayerJet().teamComponent->team) return *jet;
        }
        throw std::runtime_error("no enemy");
    }
    void Hit(JetSystemsController& jet, float damage) {
        // Naming the player's jet as the source makes this a hit by the player, which the voices
        // treat differently from damage without a source.
        const DamageSource missile{.jetIndex = client.match->PlayerJet().idComponent->jetIndex,
                                   .damageType = DamageType::Missile};
        jet.healthComponent->Damage(&missile, damage, true);
    }
    MissileComponent& FireAtPlayer() {
        MissileComponent& missile = TemplatePoolCollection::Current().Missile().Get();
        missile.config = &client.configs.Missile().Get("missile_default");
        missile.Owner().SetActive(true);
        missile.SetTarget(client.match->PlayerJet().Get<TargetableComponent>());
        return missile;
    }
    /// Returns the lines that were begun since the last call.
    std::vector<std::string> TakeLines() {
        std::vector<std::string> lines;
        for (const std::string& call : recording->TakeCalls()) {
            // Keeps the calls of the two voice groups and cuts out the line's name. "switch
            // aircraft_vo low on X" has a prefix of 19 characters and " on " at 22, which leaves
            // the 3 characters "low".
            for (std::string_view group : {"switch characters_vo ", "switch aircraft_vo "}) {
                if (call.starts_with(group))
                    lines.push_back(call.substr(group.size(), call.find(" on ") - group.size()));
            }
        }
        return lines;
    }
};

}  // namespace

TEST_F(Radio, ReportsADestroyedJetWhileTheCockpitSpeaks) {
    Hit(Enemy(), 1e6f);
    EXPECT_THAT(TakeLines(), ElementsAre("enemy_destroyed")) << "not only that the missile has hit";
    client.match->PlayerJet().healthComponent->OnRevived();
    EXPECT_THAT(TakeLines(), ElementsAre("systemonline"));
}

TEST_F(Radio, CheersForShipsOfLaterWaves) {
    const auto& ships = client.match->Ships().ActiveShips();
    // These losses have no source and must stay silent: the single line expected below belongs to
    // the ship that the player destroys. As `ships` is a reference, ships[0] is looked up in the
    // list as it is after the loop.
    for (auto& ship : ships) ship->OnDestroyed(nullptr, "", "", Team::TeamId1);
    const DamageSource own{.jetIndex = client.match->PlayerJet().idComponent->jetIndex};
    ships[0]->OnDestroyed(&own, "", "", Team::TeamId1);
    EXPECT_THAT(TakeLines(), ElementsAre("enemy_destroyed"));
}

TEST_F(Radio, AnEvadedMissileIsNotReportedAfterItsWarning) {
    MissileComponent& missile = FireAtPlayer();
    EXPECT_THAT(TakeLines(), UnorderedElementsAre("missile", "missile_on_you"));
    missile.Miss(true);
    // Gives a belated report of the missile the time to be spoken, so that silence afterwards
    // means something.
    Wait();
    EXPECT_THAT(TakeLines(), IsEmpty());
}

TEST_F(Radio, TheCockpitReportsANewMissileWhileAnOlderOneStillFollows) {
    MissileComponent& reported = FireAtPlayer();
    FireAtPlayer();
    // Just the first missile lets go. The second still follows the player, so the number of
    // pursuers doesn't return to zero before the third is fired.
    reported.ReleaseTarget();
    Wait();
    TakeLines();
    FireAtPlayer();
    EXPECT_THAT(TakeLines(), testing::Contains("missile"));
}

TEST_F(Radio, TheCockpitWarnsInTimeOverTheDesert) {
    constexpr float Sand = 76;  // median height of the land, in metres
    const auto linesAt = [&](float height) {
        Engine::Entity& jet = client.match->PlayerJet().Owner();
        jet.SetPosition({jet.Position().x, height, jet.Position().z});
        // The controllers notice the new height only when the match advances by a step.
        client.Step();
        return TakeLines();
    };
    // The position is absolute, so 76 + 300 = 376 must be silent, while 76 + 100 = 176 must bring
    // the warning.
    EXPECT_THAT(linesAt(Sand + 300), IsEmpty());
    EXPECT_THAT(linesAt(Sand + 100), ElementsAre("low"));
}

TEST(PayloadRadio, AnnouncesTheConvoyInTimeHoweverLongTheIntroWas) {
    ClientMatch client;
    AudioManager::Initialize();
    client.Practise("payload");
    client.Start();
    Engine::Entity::Create("Radio").Add<TowerVoController>();
    // Lets time pass before the cutscene is ended by hand, as a long intro would.
    client.RunUntil([] { return false; }, 10);
    Engine::AudioRecording recording(client.world);
    client.match->OnMatchStartCutsceneEnded();
    const auto isAnnounced = [&] {
        return std::ranges::any_of(recording.TakeCalls(), [](const std::string& call) {
            return call.starts_with("switch characters_vo cargo_arriving");
        });
    };
    // Each check empties the recording, so it holds only at the step in which the line begins. The
    // time left is therefore read at that very moment.
    client.RunUntil(isAnnounced);
    EXPECT_NEAR(client.match->TimeLeft(), 30, 1);
}
