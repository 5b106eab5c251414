/*
 * Opens the hangar's rooms one by one, lets minutes of game time pass in each and returns with
 * Escape, while a watcher collects sample texts that become visible. The watcher begins before the
 * first scene loads, so the start is covered too.
 */
#include <gmock/gmock.h>

#include "core/preferences/EnvPlayerPrefs.h"
#include "engine/input/Input.h"
#include "engine/world/ProgramFolders.h"
#include "game/RunRecord.h"
#include "screens/hangar/HangarView.h"
#include "support/SampleTexts.h"
#include "support/TemporaryFolder.h"

using namespace Stratolance;

/// The player spends an hour opening every room that has a button of its own.
TEST(HangarTextsTest, NeverShowsSampleTextsOfWidgets) {
    const Support::TemporaryFolder device;
    Engine::World world({.content = Engine::FindContentFolder(), .data = device, .waitsForAnswers = true});
    Support::SampleTexts& samples = Support::SampleTexts::WatchFor(world);
    RunRecord record;
    RunRecord::Lend(world, record);
    EnvPlayerPrefs::FinishedOfflineTutorial = true;
    world.GetScenes().Load("StartScene");
    const auto run = [&](int frames, double seconds) {
        for (int i = 0; i < frames; ++i) world.RunFrame(seconds);
    };
    const auto hangar = [&] {
        // Waits up to 900 frames, which are 30 seconds, and returns null if no hangar appears.
        for (int i = 0; i < 900 && !world.FindFirst<HangarView>(); ++i) run(1, 1.0 / 30);
        return world.FindFirst<HangarView>();
    };
    ASSERT_TRUE(hangar());
    run(60, 1.0 / 30);

    using Button = Engine::Ref<Engine::Button> HangarView::*;
    // Pointers to members instead of buttons, because the hangar may be a new object after each
    // room.
    constexpr Button Rooms[] = {&HangarView::storeButton,      &HangarView::workshopButton,
                                &HangarView::inventoryButton,  &HangarView::squadronButton,
                                &HangarView::nextRankButton,   &HangarView::leagueButton,
                                &HangarView::leaderboardButton};
    for (Button room : Rooms) {
        ASSERT_TRUE(hangar());
        (hangar()->*room)->OnClick();
        run(45, 1.0 / 30);
        // After 1.5 seconds in small steps, whole seconds make the long stay cheap: 440 per room,
        // about 51 minutes for all seven.
        run(440, 1);
        for (bool down : {true, false}) {
            Engine::Input::Of(world).Queue().Push(Engine::KeyChange{Engine::Key::Escape, down});
            run(2, 1.0 / 30);
        }
        run(30, 1.0 / 30);
    }
    EXPECT_THAT(samples.found, testing::IsEmpty());
}
