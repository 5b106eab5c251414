#include <gmock/gmock.h>

#include "data/match/ControllerInputData.h"
#include "engine/ui/Screen.h"
#include "libs/analytics/SentEvents.h"
#include "match/hud/controls/ControlNames.h"
#include "match/tutorial/TutorialController.h"
#include "match/tutorial/TutorialEvents.h"

namespace Stratolance::Match {
namespace {

using Engine::Entity;
using Engine::Vector3;

// The callbacks log the state that the machine reports while they run. Popup is 1 and Step is 3,
// so "enter at 0" shows that the enter callback still sees the old state, whereas subscribers
// already see the new one.
TEST(TutorialStateMachine, EntersAStateBeforeNotifyingOfIt) {
    TutorialStateMachine machine;
    std::vector<std::string> log;
    auto at = [&] { return std::to_string(int(machine.CurrentState())); };
    machine.AddState(TutorialStates::Popup, [&] { log.push_back("enter at " + at()); }, {});
    machine.AddState(TutorialStates::Step, {}, [&] { log.push_back("update at " + at()); });
    auto told = machine.OnSetState.Subscribe([&](TutorialStates) { log.push_back("told at " + at()); });
    machine.SetState(TutorialStates::Popup);
    // Popup was added without an update callback, so this must neither fail nor add to the log.
    machine.UpdateState();
    machine.SetState(TutorialStates::Step);
    machine.UpdateState();
    EXPECT_THAT(log, testing::ElementsAre("enter at 0", "told at 1", "told at 3", "update at 3"));
    // A state must be added before it can be set, and it can be added only once.
    EXPECT_ANY_THROW(machine.SetState(TutorialStates::Idle));
    EXPECT_ANY_THROW(machine.AddState(TutorialStates::Step, {}, {}));
}

TEST(TutorialEvents, BothEventsOfACompletedStepHaveTheSameTime) {
    Engine::World world({.content = "content"});
    // The clock advances by a second at each reading. The two events can agree only if the time is
    // read once and used for both.
    world.Time().SetWallClock([time = Engine::DateTime(2026, 1, 1)]() mutable { return time = time.AddSeconds(1); });
    const Support::SentEvents sent;
    TutorialEvents::OfflineOnboardingStepCompleted("FirstRing");
    ASSERT_EQ(sent.all.size(), 2u);
    EXPECT_THAT(sent.all[0].parameters, testing::ElementsAreArray(sent.all[1].parameters));
}

TEST(TutorialOverlay, ReturnsEveryControlToItsPlace) {
    Engine::World world({.content = "content"});
    Engine::Screen::Of(world).SetSize({1920, 1080});
    Entity& hud = Entity::Create("Display");
    hud.Add<Engine::Canvas>();
    Entity* controls[3];
    // Three siblings are needed to see whether a control returns to its own index and not just to
    // the end of the list.
    for (Entity*& control : controls) {
        control = &Entity::Create("Control", &hud);
        Engine::RectTransform::Of(*control).Dock(Engine::Side::BottomLeft, {100, 100}, {50, 50});
    }
    TutorialOverlayViewController overlay;
    overlay.View()->Owner().SetActive(true);
    world.RunFrame(0.02);
    const Vector3 place = controls[0]->Position();
    overlay.FadeOut();  // No control is highlighted, so nothing is moved.
    overlay.FadeIn(*controls[0], nullptr);
    // While highlighted, a control is a child of the overlay's canvas. Its position in the world
    // must survive the change of parent, or it would jump on the screen.
    EXPECT_EQ(controls[0]->Parent(), &overlay.View()->CanvasTransform());
    EXPECT_LT(Distance(controls[0]->Position(), place), 0.5f);
    // Highlighting another control first gives the previous one back, at its old index 0 among its
    // siblings.
    overlay.FadeIn(*controls[1], nullptr);
    EXPECT_EQ(&hud.Child(0), controls[0]);
    overlay.FadeOut();
    world.RunFrame(0.02);
    // Control 1 has to return between 0 and 2, although both were already in place by then.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(&hud.Child(i), controls[i]) << i;
    EXPECT_LT(Distance(controls[0]->Position(), place), 0.5f);
}

/// Stores delayed callbacks until Wait runs them.
struct LaterOnly : ITutorialController {
    std::vector<std::function<void()>> later;
    void DelayCallback(std::function<void()> callback, float) override { later.push_back(std::move(callback)); }
    void Wait() {
        // The list is emptied before the callbacks run. A callback that delays another one thus
        // doesn't change the vector during the loop, and the new one waits for the next call.
        for (auto& callback : std::exchange(later, {})) callback();
    }
    // The accessors have to return references, and there are no views here. Throwing makes an
    // unexpected use visible in the test.
    [[noreturn]] static void Unused() { throw std::logic_error("not for this test"); }
    Match::TutorialOverlayViewController& TutorialOverlayViewController() const override { Unused(); }
    Match::TutorialObjectiveViewController& TutorialObjectiveViewController() const override { Unused(); }
    Match::TutorialGyroViewController& TutorialGyroViewController() const override { Unused(); }
    Match::ControlTypeSelectionViewController& ControlTypeSelectionViewController() const override { Unused(); }
    Match::ControlOrientationSelectionViewController& ControlOrientationSelectionViewController() const override {
        Unused();
    }
    Match::TutorialLockMissileViewController& TutorialLockMissileViewController() const override { Unused(); }
    void SetSystemsPause(bool) override {}
    void TeleportPlayer(const Entity&) override {}
    Engine::RoutineHandle StartControllerCoroutine(Engine::Routine) override { return {}; }
    void StopControllerCoroutine(Engine::RoutineHandle&) override {}
};

// A miss is judged only when the delayed callback runs. By then another missile may still be
// flying or a new attempt may have begun, and neither case may count as a failure.
TEST(MissileShots, FailOnlyIfNoneIsLeftAndNoneHasHit) {
    LaterOnly time;
    MissileShots shots;
    shots.Begin();
    shots.HandleShot();
    shots.HandleShot();
    shots.HandleMissed(time);
    time.Wait();
    EXPECT_FALSE(shots.Missed()) << "another missile is still flying";
    // One hit finishes the attempt, even though the other missile had missed before.
    shots.HandleHit(time);
    time.Wait();
    EXPECT_TRUE(shots.Finished());

    shots.Begin();
    shots.HandleShot();
    shots.HandleMissed(time);
    // The callback that is still stored belongs to the first attempt, so it must not fail the
    // second. The single shot that follows shows that the second attempt can still fail by itself.
    shots.Begin();  // The next attempt starts before the first one was judged.
    time.Wait();
    EXPECT_FALSE(shots.Missed());
    shots.HandleShot();
    shots.HandleMissed(time);
    time.Wait();
    EXPECT_TRUE(shots.Missed());
}

TEST(ControlNames, MatchTheDeviceInUse) {
    Engine::World world({.content = "content"});
    Settings::ControllerSupportOn = true;
    const char* text = "Missile: [FireMissile], stick: [MoveAircraft]";
    // Without a gamepad the key comes first, directly after the tag. Once a gamepad is in use, its
    // control is put before the same keys.
    EXPECT_THAT(NameControls(text), testing::AllOf(testing::HasSubstr(">E / "), testing::HasSubstr(">W A S D / ")));
    auto& label = Entity::Create("Label").Add<Engine::Text>();
    ControlsText::Show(label, text);
    // The gamepad is only queued here. It takes effect while the world runs below, after the input
    // manager has been initialized.
    Engine::Input::Of(world).Queue().Push(
        Engine::GamepadAdded{{.id = 1, .family = Engine::GamepadFamily::Playstation}});
    ControllerInputData configuration;
    configuration.Load({.enabled = true});
    ControllerInputManager::Initialize(configuration);
    world.RunFor(0.1);
    EXPECT_THAT(NameControls(text),
                testing::AllOf(testing::HasSubstr("><sprite name=\"gamepad-Playstation-RightTrigger\"> / E / "),
                               testing::HasSubstr("LeftStick / W A S D / ")));
    EXPECT_EQ(label.GetText(), NameControls(text)) << "texts that are already on the screen change as well";
}

}  // namespace
}  // namespace Stratolance::Match
