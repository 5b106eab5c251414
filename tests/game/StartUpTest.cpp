#include <gtest/gtest.h>

#include "core/preferences/EnvPlayerPrefs.h"
#include "engine/base/Files.h"
#include "engine/world/ProgramFolders.h"
#include "game/AppDelegate.h"
#include "game/RunRecord.h"
#include "screens/hangar/HangarViewController.h"

using namespace Stratolance;

namespace {

/// The whole game without a screen, on a server of its own, for one player's device.
class StartUpTest : public testing::Test {
protected:
    StartUpTest() { std::filesystem::create_directories(device); }
    ~StartUpTest() override { std::filesystem::remove_all(device); }

    /// Plays one run in so many frames at the most, and tells whether it came to the hangar.
    bool Run(int frames) {
        Engine::WorldOptions options;
        options.content = Engine::FindContentFolder();
        options.data = device;
        options.waitsForAnswers = true;
        Engine::World world(options);
        RunRecord record;
        RunRecord::Lend(world, record);
        world.GetScenes().Load("StartScene");
        for (int frame = 0; frame < frames; ++frame) {
            world.RunFrame(1.0 / 60);
            if (!world.FindFirst<HangarView>()) continue;
            playerId = EnvPlayerPrefs::PlayerId;
            sessions = EnvPlayerPrefs::SessionCount;
            return true;
        }
        return false;
    }

    const std::filesystem::path device = std::filesystem::path(testing::TempDir()) / "stratolance_start_up";
    std::string playerId;
    int sessions = 0;
};

TEST_F(StartUpTest, EndsInTheHangarAndFindsThePlayerAgain) {
    ASSERT_TRUE(Run(2000));
    const std::string first = playerId;
    EXPECT_FALSE(first.empty());
    ASSERT_TRUE(Run(2000));
    EXPECT_EQ(playerId, first);
    EXPECT_EQ(sessions, 2);
}

TEST_F(StartUpTest, CanEndAtAnyMomentAndStartAgain) {
    for (int frames : {1, 6, 12, 20, 35, 60}) Run(frames);
    ASSERT_TRUE(Run(2000));
    const std::string first = playerId;
    ASSERT_TRUE(Run(2000));
    EXPECT_EQ(playerId, first);
}

}  // namespace
