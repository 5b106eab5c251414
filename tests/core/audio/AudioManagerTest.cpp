/*
 * Drives the audio and feedback managers inside a test world and compares the calls that reach a
 * recording with the expected ones. The tests take the recorded calls after a step, so that a
 * later check sees just what came after it. The last test instead compares the event constants in
 * the source with the content.
 */
#include <regex>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "core/preferences/Settings.h"
#include "engine/audio/AudioRecording.h"
#include "engine/base/Files.h"
#include "engine/world/EntityLoader.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
// The recording is built from the world, so the world must be declared first.
struct AudioManagerTest : testing::Test {
    Engine::World world{{.content = "content"}};
    Engine::AudioRecording recording{world};
};

TEST_F(AudioManagerTest, ThePlayersSettingsAreAppliedAtTheStart) {
    AudioManager::SendAudioEvent(7);
    EXPECT_THAT(recording.TakeCalls(), IsEmpty()) << "nothing plays before Initialize";

    Settings::MusicOn = true;
    Settings::SoundsOn = false;
    Settings::VoiceOn = true;
    AudioManager::Initialize();
    // The order counts too. SoundsOn is false, which shows as the volume parameter 0.
    EXPECT_THAT(recording.TakeCalls(), ElementsAre("event 2872829037 on Stratolance.AudioManager",
                                                   "parameter rtpc_sfx_volume 0 on Stratolance.AudioManager",
                                                   "event 95893533 on Stratolance.AudioManager",
                                                   "event 2567492680 on Stratolance.AudioManager"));
}

TEST_F(AudioManagerTest, EventsAndSettingsCarryTheirSourceObject) {
    AudioManager::Initialize();
    // Drops the calls that Initialize made, so that the list below starts with the jet's event.
    recording.TakeCalls();
    Engine::Entity& jet = Engine::Entity::Create("Jet");
    AudioManager::SendAudioEvent(5, jet);
    // Event 0 leaves no call: the expected list goes straight from event 5 to the parameter.
    AudioManager::SendAudioEvent(0);
    AudioManager::SetRtpcForEvent(AudioManager::RtpcJetVelocity, 50, &jet);
    AudioManager::SetSwitchForEvent(AudioManager::SwitchGroupItemType, AudioManager::SwitchItemTypeSoft);
    AudioManager::SetStateForEvent(AudioManager::StateMenuName, AudioManager::StateMenuNormal);
    // Calls without an entity are recorded on the manager's own object, while a state names no
    // object at all.
    EXPECT_THAT(recording.TakeCalls(),
                ElementsAre("event 5 on Jet", "parameter jet_engine_velocity 50 on Jet",
                            "switch item gold on Stratolance.AudioManager", "state menu_state normal"));
}

TEST_F(AudioManagerTest, OnlyFiveEnginesAreAudibleAtOnce) {
    for (int i = 0; i < 5; ++i) {
        EXPECT_TRUE(AudioManager::CanPlayJetEngine());
        AudioManager::IncreaseJetEnginesCount();
    }
    // The limit is checked by asking first: a caller plays an engine if CanPlayJetEngine allows it
    // and then raises the count. With five counted the answer is no, and one decrease makes room
    // again.
    EXPECT_FALSE(AudioManager::CanPlayJetEngine());
    AudioManager::DecreaseJetEnginesCount();
    EXPECT_TRUE(AudioManager::CanPlayJetEngine());

    AudioManager::SetupCloudSfx("volcano");
    EXPECT_EQ(*AudioManager::CurrentPlayWind, 836525728u);
    // An unknown place still selects a pair of wind events, one to start and one to stop.
    AudioManager::SetupCloudSfx("somewhere");
    EXPECT_EQ(*AudioManager::CurrentPlayWind, 3131833193u);
    EXPECT_EQ(*AudioManager::CurrentStopWind, 29143723u);
}

TEST_F(AudioManagerTest, ClicksPlayASoundAndVibrateTheGamepad) {
    std::vector<float> pulses;
    // Keeps the amplitude of a pulse and ignores the other two values. Tests take the pulses with
    // std::exchange, which also empties the list.
    Engine::Haptics::Current().SetMotor([&](float amplitude, float, float) { pulses.push_back(amplitude); });
    AudioManager::Initialize();
    Settings::VibrationsOn = true;
    recording.TakeEvents();

    FeedbackManager::PlayGeneralButton();
    EXPECT_THAT(recording.TakeEvents(), ElementsAre(1981914736u));
    EXPECT_GT(std::exchange(pulses, {}).back(), 0);
    FeedbackManager::PlayCardSelection("skirmish");
    *AudioManager::isUfoEventEnabled = true;
    FeedbackManager::PlayCardSelection("skirmish");
    FeedbackManager::PlayCardSelection("payload");
    FeedbackManager::PlayCardSelection("payload", true);
    // Four selections give three events, so one of them is silent.
    EXPECT_THAT(recording.TakeEvents(), ElementsAre(3042518668u, 3418873684u, 3042518668u));

    FeedbackManager::StartMachineGunHaptic();
    // The card selections above may have left pulses in the list, so just the last one is
    // compared.
    EXPECT_EQ(std::exchange(pulses, {}).back(), 0.35f);
    Settings::VibrationsOn = false;
    FeedbackManager::StopMachineGunHaptic();
    EXPECT_EQ(std::exchange(pulses, {}).back(), 0) << "vibration stops even if it was switched off meanwhile";
    FeedbackManager::PlayGeneralButton();
    EXPECT_THAT(recording.TakeEvents(), ElementsAre(1981914736u));
    EXPECT_THAT(pulses, IsEmpty());
}

TEST_F(AudioManagerTest, EventNumbersInCodeMatchTheContent) {
    std::map<std::string, std::string> inCode, inContent;
    const std::string header = Engine::ReadFile("src/core/audio/AudioEvents.h").value();
    // Finds constants written with exactly these single spaces. One that is laid out differently
    // is missed and then reported as present in the content alone.
    const std::regex constant("uint32_t (\\w+) = (\\d+);");
    for (std::sregex_iterator one(header.begin(), header.end(), constant), end; one != end; ++one) {
        inCode[(*one)[1]] = (*one)[2];
    }
    // The content is keyed by number, so it is turned round to map names to numbers. Both maps
    // hold the numbers as text, which lets them be compared directly.
    for (auto& [number, event] : Engine::ContentJson("audio/Events").items()) inContent[event.at("name")] = number;
    EXPECT_THAT(inCode, testing::ContainerEq(inContent));
}
}  // namespace
