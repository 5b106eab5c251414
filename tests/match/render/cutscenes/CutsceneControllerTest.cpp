/*
 * Plays the attackers' victory cutscene and checks when it may be skipped. The fixture starts it
 * during setup and collects what it emits on three ways: signals, audio events and the task that
 * reports its end. Run then moves it forward in steps of 0.02 seconds.
 */
#include "match/render/cutscenes/CutsceneController.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/audio/AudioManager.h"
#include "engine/audio/AudioRecording.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

using namespace Stratolance;
using namespace Stratolance::Match;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

struct CutsceneTest : testing::Test {
    // Members are destroyed in reverse order, so the recording, the subscription and the task are
    // gone before the world is.
    Engine::World world{{.content = "content"}};
    std::optional<Engine::AudioRecording> recording;
    CutsceneController* film = nullptr;
    std::vector<std::string> signals;
    Engine::Subscription subscription;
    Engine::Task<> over;

    void SetUp() override {
        AudioManager::Initialize();
        recording.emplace(world);
        film = Engine::MakeFromTemplate("match/cutscenes/AttackersVictory").Get<CutsceneController>();
        // Subscribing comes before Perform, so that signals sent right at the start aren't missed.
        subscription = film->OnSignal.Subscribe([this](const std::string& signal) { signals.push_back(signal); });
        film->SetupCinematic({.gamemodeKey = "deathmatch", .isStartCutscene = false});
        over = film->Perform();
    }
    void Run(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.02) world.RunFrame(0.02);
    }
};

TEST_F(CutsceneTest, SkippingTheLastCutsceneEndsIt) {
    Run(1);
    film->SkipCinematic();
    EXPECT_THAT(recording->TakeEvents(), Contains(AudioEvents::CinAttackersVictoryEnd));
    // The skip needs a few frames to take effect: both signals must still arrive before the task
    // is done.
    Run(0.1);
    EXPECT_TRUE(over.Done());
    EXPECT_THAT(signals, ElementsAre("ShowMvp", "ShowOstrel")) << "the results follow";
}

TEST_F(CutsceneTest, ItCannotBeSkippedOnceTheResultsAreShown) {
    Run(7);
    ASSERT_THAT(signals, ElementsAre("ShowMvp", "ShowOstrel"));
    film->SkipCinematic();
    EXPECT_THAT(recording->TakeEvents(), Not(Contains(AudioEvents::CinAttackersVictoryEnd)));
    EXPECT_FALSE(over.Done());
}

}  // namespace
