/*
 * Plays matches with the gamepad and checks which views are open and which controls are active.
 * Each test first calls StartMatch and stops if that fails, because Fight() and Health() need an
 * ongoing match. Mouse and keyboard appear only for a player without jets and after a lost
 * connection.
 */
#include "engine/ui/text/Text.h"
#include "game/GameInHand.h"
#include "match/hud/death/RespawnView.h"
#include "match/hud/display/GameplayView.h"
#include "match/hud/radar/FullMapView.h"
#include "match/hud/results/MatchResultsView.h"
#include "match/hud/results/ScoreTableView.h"
#include "support/SampleTexts.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;
using namespace Stratolance::Match;
using Engine::GamepadButton;

namespace {

/// A player who uses only a gamepad.
class MatchByGamepadTest : public GameInHand {};

TEST_F(MatchByGamepadTest, PlaysAMatchFromHangarToHangar) {
    const Support::SampleTexts& samples = Support::SampleTexts::WatchFor(*world);
    ASSERT_NO_FATAL_FAILURE(StartMatch());

    // The scores of all players are visible while the button is held.
    auto scores = [this] { return Shown<ScorePlayerInfo>() != nullptr; };
    EXPECT_FALSE(scores());
    Hold(GamepadButton::Select, true);
    EXPECT_TRUE(RunUntil(scores, 1));
    Hold(GamepadButton::Select, false);
    EXPECT_TRUE(RunUntil([&] { return !scores(); }, 1));

    // The same button closes the map, asks whether the player wants to leave the match, and closes that question.
    auto map = [this] { return Shown<FullMapView>() && Shown<FullMapView>()->IsPresented(); };
    Tap(GamepadButton::North);
    EXPECT_TRUE(RunUntil(map, 1));
    Tap(GamepadButton::Start);
    EXPECT_TRUE(RunUntil([&] { return !map(); }, 1));
    // The press that closes the map must not open the question as well.
    EXPECT_FALSE(Shown<GenericPopupView>());
    // Each round opens the question anew, because both buttons have to close it.
    for (GamepadButton close : {GamepadButton::Start, GamepadButton::East}) {
        Tap(GamepadButton::Start);
        Run(20);
        EXPECT_TRUE(Shown<GenericPopupView>());
        Tap(close);
        // The popup's disappearance alone isn't enough; the controls have to return to the jet
        // too.
        EXPECT_TRUE(RunUntil([&] { return !Shown<GenericPopupView>() && Flies(); }, 2));
    }

    // Dives into the ground, then continues with the next jet.
    const int lives = Health().lives;
    auto dive = [this] {
        // Pushes the stick until the nose points almost straight down, then lets go, since more
        // tilt would turn the jet out of its dive. The forward vector has length 1, so -1 would be
        // vertical.
        const bool down = Fight()->PlayerJet().Owner().Forward().y < -0.9f;
        Tilt({0, down ? 0.0f : 1.0f});
    };
    ASSERT_TRUE(RunUntil([this] { return !Health().IsAlive(); }, 60, dive));
    Tilt({});
    auto* respawn = Shown<RespawnView>();
    ASSERT_TRUE(respawn);
    // No button is pressed here, so the next jet has to come by itself.
    EXPECT_TRUE(RunUntil([this] { return Health().IsAlive(); }, 30));
    EXPECT_EQ(Health().lives, lives - 1);
    EXPECT_TRUE(RunUntil(Flies, 2));

    // Flies until the match ends, then continues through the results.
    auto fly = [this] {
        const auto& jet = Fight()->PlayerJet().Owner();
        // Flies a gentle curve and pulls up below a height of 900, so that the jet doesn't hit the
        // ground before the match ends.
        Tilt({0.2f, jet.Position().y < 900 ? -0.5f : 0.0f});
    };
    // `fly` can use Fight() without a check, because RunUntil calls it only right after the
    // condition found an ongoing match. The 600 seconds are just a limit; StartMatch has set the
    // duration to 60.
    ASSERT_TRUE(RunUntil([this] { return !Fight(); }, 600, [&] { fly(); }));
    Tilt({});
    int frame = 0;
    // Presses the button again about once a second: it is down when the remainder is 0, 1 or 2 and
    // up for the other 27 of 30 frames. Holding it down would be a single press and might not get
    // through several pages.
    EXPECT_TRUE(
        RunUntil([this] { return Shown<HangarView>(); }, 90, [&] { Hold(GamepadButton::South, ++frame % 30 < 3); }));
    // The hangar may be visible before its controls are active, so these are awaited separately.
    EXPECT_TRUE(
        RunUntil([] { return ControllerInputManager::Instance()->CurrentActionMap() == ActionMap::Metagame; }, 5));
    EXPECT_THAT(samples.found, testing::IsEmpty());
}

TEST_F(MatchByGamepadTest, PlayersWithoutJetsCanLeave) {
    ASSERT_NO_FATAL_FAILURE(StartMatch());
    // With the last life gone, no further jet follows, and the button for leaving appears only
    // after a while.
    Health().lives = 1;
    Health().Damage(nullptr, 1e6f, true);
    Engine::Entity& pause = Shown<GameplayView>()->QuitButton().Owner();
    EXPECT_FALSE(pause.ActiveInHierarchy());
    ASSERT_TRUE(RunUntil([&] { return pause.ActiveInHierarchy(); }, 20));
    Run(20);

    const auto corners = Engine::RectTransform::Of(pause).WorldCorners();
    // The button is clicked at its center with the mouse, to show that it works and isn't merely
    // visible.
    const Engine::Vector3 place = (corners[0] + corners[2]) / 2;
    Send(Engine::MouseMove{{place.x, place.y}});
    for (bool down : {true, false}) {
        Send(Engine::MouseButtonChange{Engine::MouseButton::Left, down});
        Run(2);
    }
    EXPECT_TRUE(RunUntil([this] { return Shown<GenericPopupView>(); }, 2));
    Run(20);
    Tap(GamepadButton::East);
    EXPECT_TRUE(RunUntil([this] { return !Shown<GenericPopupView>(); }, 2));

    Tap(GamepadButton::Start);
    EXPECT_TRUE(RunUntil([this] { return Shown<GenericPopupView>(); }, 2));
    Run(20);
    // Chooses to leave, while East above closed the same question and kept the player in the
    // match.
    Tap(GamepadButton::Right);
    EXPECT_TRUE(RunUntil([this] { return Shown<HangarView>(); }, 30));
}

/// The connection is lost while the game asks the player whether to leave the match.
TEST_F(MatchByGamepadTest, ReturnsToTheHangarIfTheConnectionIsLost) {
    ASSERT_NO_FATAL_FAILURE(StartMatch());
    Tap(GamepadButton::Start);
    Run(20);
    // Calls the handler directly, as if the connection had ended, while the question is still
    // open.
    Fight()->OnDisconnected();
    Run(20);
    auto* popup = Shown<GenericPopupView>();
    ASSERT_TRUE(popup);
    std::string said;
    for (auto* text : popup->Owner().GetAllInChildren<Engine::Text>()) said += text->GetText();
    EXPECT_NE(said.find("CONNECTION LOST"), said.npos) << said;
    // There is no other way, so even the back key leads there.
    for (bool down : {true, false}) Send(Engine::KeyChange{Engine::Key::Escape, down});
    EXPECT_TRUE(RunUntil([] { return Engine::World::Current().GetScenes().Find("HangarScene"); }, 20));
    // Checked in the very frame in which the scene is found, so the view has to be there from the
    // beginning.
    EXPECT_TRUE(Shown<HangarView>()) << "the player sees an empty hangar";
}

}  // namespace
