#include <gtest/gtest.h>
#include <unistd.h>

#include "core/preferences/EnvPlayerPrefs.h"
#include "engine/base/Files.h"
#include "engine/ui/Control.h"
#include "engine/world/ProgramFolders.h"
#include "game/AppDelegate.h"
#include "game/RunRecord.h"
#include "screens/hangar/HangarViewController.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;

namespace {

/// The whole game without a screen, on a server of its own, for one player's device.
class StartUpTest : public testing::Test {
protected:
    StartUpTest() { std::filesystem::create_directories(device); }
    ~StartUpTest() override { std::filesystem::remove_all(device); }

    /// Plays one run in so many frames at the most, and tells whether it came to the hangar. The connection breaks after
    /// `cutAt` frames. Where the game offers to try again, the player accepts; that may ask for a restart.
    bool Run(int frames, int cutAt = -1) {
        restartAsked = false;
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
            AppDelegate* app = world.FindFirst<AppDelegate>();
            if (frame == cutAt && app && app->Game()) app->Game()->ForceDisconnect();
            if (auto* popup = world.FindFirst<GenericPopupView>()) {
                if (auto* button = popup->Owner().GetInChildren<Engine::Button>()) button->OnClick();
            }
            restartAsked = record.restart;
            if (restartAsked) return false;
            if (!world.FindFirst<HangarView>()) continue;
            playerId = EnvPlayerPrefs::PlayerId;
            sessions = EnvPlayerPrefs::SessionCount;
            framesToHangar = frame;
            return true;
        }
        return false;
    }

    /// Of this process only: others may be testing beside it.
    const std::filesystem::path device =
        std::filesystem::path(testing::TempDir()) / ("stratolance_start_up" + std::to_string(getpid()));
    std::string playerId;
    int sessions = 0;
    int framesToHangar = 0;
    bool restartAsked = false;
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
    for (int restart = 0; restart < 20; ++restart) Run(1 + restart % 14);
    ASSERT_TRUE(Run(2000));
    const std::string first = playerId;
    ASSERT_TRUE(Run(2000));
    EXPECT_EQ(playerId, first);
}

TEST_F(StartUpTest, ComesToTheHangarThoughTheConnectionBreaksOnTheWay) {
    ASSERT_TRUE(Run(2000));
    const std::string first = playerId;
    const int usual = framesToHangar;
    for (int step = 1; step < 10; ++step) {
        const int cutAt = usual * step / 10;
        ASSERT_TRUE(Run(4000, cutAt) || (restartAsked && Run(2000))) << "cut after " << cutAt << " of " << usual << " frames";
        EXPECT_EQ(playerId, first);
    }
}

}  // namespace
