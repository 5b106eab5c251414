/*
 * Moves a jet along the z axis in front of a listening camera, so that its z is the distance. Two
 * results are checked: the range events, gathered as words in told, and the ids of the sounds that
 * fly returns. The steps build on each other's distances and elapsed time, so their order matters.
 */
#include <gtest/gtest.h>

#include "core/audio/AudioManager.h"
#include "engine/audio/AudioRecording.h"
#include "match/jets/player/AudioRange.h"
#include "match/jets/player/Cameras.h"

using namespace Stratolance;
using namespace Stratolance::Match;

TEST(AudioRange, PlaysASoundWhenAircraftFlyBy) {
    Engine::World world;
    Engine::Entity& camera = Engine::Entity::Create("Camera");
    camera.Add<MainCameraComponent>();
    camera.Add<Engine::AudioListener>();
    AudioManager::Initialize();
    Engine::AudioRecording recording(world);

    Engine::Entity& jet = Engine::Entity::Create("Jet");
    // Just out of range: 1001 tells nothing and 999 below tells "in".
    jet.SetPosition({0, 0, 1001});
    auto& range = jet.Add<AudioCullingComponent>();
    jet.Add<DopplerComponent>().SetupComponent(true, true, 500);
    std::string told;
    Engine::Subscriptions subscriptions;
    subscriptions += range.OnEnableCulling.Subscribe([&] { told += "in "; });
    subscriptions += range.OnDisableCulling.Subscribe([&] { told += "out "; });
    // A yaw of 180 points the jet at the camera.
    auto fly = [&](float distance, float yaw = 180) {
        jet.SetPlace({0, 0, distance}, Engine::Quaternion::Euler(0, yaw, 0));
        world.RunFor(0.05);
        std::string events;
        for (uint32_t event : recording.TakeEvents()) events += std::to_string(event) + " ";
        return events;
    };
    world.RunFor(0.1);
    EXPECT_EQ(told, "");
    fly(999);
    EXPECT_EQ(told, "in ");
    EXPECT_EQ(fly(100), "") << "fly-by sounds start only after two seconds";
    fly(900);
    world.RunFor(2);
    EXPECT_EQ(fly(499, 10), "") << "the jet flies in the camera's direction";
    EXPECT_EQ(fly(499), "1206086391 ");
    EXPECT_EQ(fly(149), "3836538798 ");
    // Coming closer doesn't repeat the sound. The jet must first move away, here to 400, before it
    // plays again at 140.
    EXPECT_EQ(fly(120), "");
    EXPECT_EQ(fly(400), "");
    EXPECT_EQ(fly(140), "3836538798 ");
    fly(1500);
    EXPECT_EQ(told, "in out ");
    EXPECT_EQ(fly(100), "");
    range.SetEnabled(false);  // Missiles are reused: the next flight begins near the camera, too.
    range.SetEnabled(true);
    fly(100);
    // Switching off tells no "out", yet the next flight tells "in" again.
    EXPECT_EQ(told, "in out in in ");
}
