/*
 * Checks that touch, mouse, keyboard and gamepad input reaches the jet's controls through the HUD.
 * Some tests call the widgets directly, while others push events into the input queue, where they
 * take effect once ticks or frames run. ControlsTest supplies the HUD, and HandsTest adds a mouse
 * and keys that keep their state between calls. Most of the rules concern which device owns the
 * stick at a given moment, and what becomes of its position when that owner changes or the player
 * is interrupted.
 */
#include "data/match/CountermeasureData.h"
#include "engine/render/DisplayWindow.h"
#include "match/hud/HudTest.h"
#include "match/jets/state/MissileComponent.h"

namespace Stratolance::Match {

using Engine::Vector2;

struct ControlsTest : HudTest {
    GameplayView& hud = MakeHud();
    Engine::PointerData At(Vector2 place) const {
        Engine::PointerData pointer;
        pointer.position = place;
        return pointer;
    }
};

TEST_F(ControlsTest, TheStickCentresUnderTheFingerAndStaysInItsRing) {
    // The stick's centre moves to the point of the press, so pressing alone doesn't steer.
    // Dragging by twice the amplitude is limited to a direction of 1, and the drawn stick stops at
    // the ring, at 200 plus one amplitude.
    AnalogStickSystem& stick = hud.AnalogStickSystem();
    const float amplitude = Part<CustomButton>(stick, "frame").Image().GetRect().Height() / 2;
    stick.OnPointerDown(At({300, 200}));
    arena.Tick();
    EXPECT_EQ(Controls().steerDirection, Vector2());
    EXPECT_TRUE(Controls().steerActive);

    stick.OnDrag(At({300, 200 + 2 * amplitude}));
    arena.Tick();
    EXPECT_NEAR(Controls().steerDirection.y, 1, 1e-3f);
    EXPECT_NEAR(Part<CustomButton>(stick, "stick").Owner().Position().y, 200 + amplitude, 0.5f);

    // The finger hasn't moved since the drag, so the changed setting has to act on a stick that is
    // already held.
    Settings::InvertYAxis = true;
    arena.Tick();
    EXPECT_NEAR(Controls().steerDirection.y, -1, 1e-3f);
    stick.OnPointerUp(At({}));
    EXPECT_FALSE(Controls().steerActive);
}

TEST_F(ControlsTest, AnotherStickCanReplaceTheOneOnTheScreen) {
    AnalogStickSystem& stick = hud.AnalogStickSystem();
    stick.OverrideStickWithVector({0.6f, -0.2f});
    arena.Tick();
    EXPECT_EQ(Controls().steerDirection, (Vector2{0.6f, -0.2f}));
    EXPECT_TRUE(Controls().steerActive);  // Without this flag the jet would not turn.
    const Engine::Image& frame = Part<CustomButton>(stick, "frame").Image();
    EXPECT_EQ(frame.Alpha(), 0);
    stick.OnPointerDown(At({300, 200}));
    EXPECT_EQ(frame.Alpha(), 1);
    stick.OnPointerUp(At({}));
    // A zero vector is still an override and keeps the frame hidden. Only ResetOverride gives the
    // screen its own stick back.
    stick.OverrideStickWithVector({});
    EXPECT_EQ(frame.Alpha(), 0);
    stick.ResetOverride();
    EXPECT_EQ(frame.Alpha(), 1);
}

TEST_F(ControlsTest, TheLeverGivesThrustAboveItsZeroAndBrakesBelow) {
    LeverSystem& lever = hud.LeverSystem();
    // Above this place the thrust is the share of the remaining way: 0.625 gives (0.625 - 0.25) /
    // 0.75 = 0.5. Anything below is braking with a thrust of 0.
    constexpr float Zero = 0.25f;
    struct Row {
        float place, thrust;
        bool braking;
        const char* text;
    };
    for (const Row& row : {Row{1, 1, false, "100<size=24>%</size>"}, Row{0.625f, 0.5f, false, "50<size=24>%</size>"},
                           Row{Zero, 0, false, "0<size=24>%</size>"}, Row{Zero - 0.05f, 0, true, "BRAKE"}}) {
        lever.SetSliderValue(row.place);
        EXPECT_FLOAT_EQ(Controls().thrust, row.thrust);
        EXPECT_EQ(Controls().braking, row.braking);
    }
    // The last row left the lever at 0.2, in the braking range. Nobody holds it, so it has to
    // return by itself within these ticks.
    arena.Tick(60);
    EXPECT_FALSE(Controls().braking) << "a released brake returns to zero";

    lever.SetSliderValue(0.9f);
    arena.Tick(40);
    EXPECT_NEAR(Part<Engine::Slider>(lever, "slider").Value(), 0.9f, 1e-4f) << "the lever stays where it is for thrust";
    // From here on the lever is locked. Setting a value is ignored, but a relative move still
    // counts, from 0.9 to 0.7.
    lever.ReleaseOrHoldLever();
    lever.SetSliderValue(0.3f);
    EXPECT_NEAR(Part<Engine::Slider>(lever, "slider").Value(), 0.9f, 1e-4f) << "the lever is locked";
    lever.MoveSlider(-0.2f);
    EXPECT_NEAR(Part<Engine::Slider>(lever, "slider").Value(), 0.7f, 1e-4f) << "keys move a locked lever";
}

TEST_F(ControlsTest, MissilesAreFiredAndChosen) {
    auto& launchers = *jet.Get<MissileReloadComponent>();
    // The first slot shows the infinity sign although its number is 0, so the flag decides there.
    // In the second slot, the number is the ammunition that firing uses up.
    launchers.SetSlots({{"missile_default", 0, true}, {"missile_fast_1", 3, false}});
    MissileButtonView& button = hud.MissileButtonView();
    arena.Tick(2);
    EXPECT_EQ(Written(button, "ammoText"), "∞");
    int switches = 0;
    auto subscription = hud.OnMissileSwitch.Subscribe([&] { ++switches; });
    button.ChangeMissile();
    arena.Tick(2);
    EXPECT_EQ(Written(button, "ammoText"), "3");
    EXPECT_EQ(switches, 1);
    button.Fire();
    arena.Tick(12);
    EXPECT_EQ(Written(button, "ammoText"), "2");

    // The second slot was selected and is now gone, so the selection has to fall back to index 0.
    // With a single missile there is nothing to switch to, and it is enough if either the view or
    // its button is hidden.
    launchers.SetSlots({{"missile_default", 0, true}});
    EXPECT_EQ(launchers.CurrentSlotIndex(), 0);
    EXPECT_FALSE(hud.MissileSwitchButton().IsVisible() &&
                 Part<Engine::Button>(hud.MissileSwitchButton(), "missileSwapButton").Owner().ActiveSelf());
}

TEST_F(ControlsTest, TheFlareButtonWorksOnlyDuringAMissileAttack) {
    auto& carried = *jet.Get<CountermeasureComponent>();
    carried.countermeasureId = "flare_1";
    carried.amount = 2;
    auto& button = Part<Engine::Button>(hud.FlareButton(), "button");
    Engine::Entity& highlight = PartOf(hud.FlareButton().Owner(), "highlight");
    arena.Tick(2);
    EXPECT_FALSE(button.Interactable());

    MissileComponent& missile = arena.pools->Missile().Get();
    const float range = arena.configs.PlayerCountermeasure().Get("flare_1")->maxDistance;
    // A missile that targets the jet makes the button usable even 20 units beyond the flare's
    // range. The highlight appears only once the missile is within range. Frames of length 0
    // update the button without letting the missile fly on.
    missile.Owner().SetPosition(jet.Owner().Position() + Engine::Vector3{0, 0, range + 20});
    missile.Owner().SetActive(true);
    missile.SetTarget(jet.Get<TargetableComponent>());
    arena.world.RunFrame(0);
    EXPECT_TRUE(button.Interactable());
    EXPECT_FALSE(highlight.ActiveSelf());
    missile.Owner().SetPosition(jet.Owner().Position() + Engine::Vector3{0, 0, range - 20});
    arena.world.RunFrame(0);
    EXPECT_TRUE(highlight.ActiveSelf());
}

TEST_F(ControlsTest, TheFlareButtonShowsTheAmountBesideTheRemainingSeconds) {
    auto& carried = *jet.Get<CountermeasureComponent>();
    carried.countermeasureId = "flare_1";
    const auto shows = [&](const char* text) { return PartOf(hud.FlareButton().Owner(), text).ActiveSelf(); };
    for (int ticks : {100, 0}) {
        carried.cooldownTimeInTicks = ticks;
        arena.world.RunFrame(0);
        EXPECT_EQ(shows("cooldownText"), ticks > 0);
        EXPECT_TRUE(shows("amountText"));
    }
}

TEST_F(ControlsTest, ControlsAreBlockedWithoutLives) {
    const Engine::Entity& blocker = PartOf(hud.Owner(), "deadCamInputBlocker");
    for (int lives : {0, 3, 0}) {  // The jet has no lives until it is set up.
        jet.healthComponent->lives = lives;
        arena.Tick();
        EXPECT_EQ(blocker.ActiveSelf(), lives == 0);
    }
    EXPECT_TRUE(PartOf(hud.Owner(), "mapHint").ActiveSelf());
    // From here on the lever has to stay hidden. Choosing a control scheme sets up the controls
    // again and must not bring it back.
    hud.ShowWaitingMatchEnd();
    EXPECT_FALSE(PartOf(hud.Owner(), "mapHint").ActiveSelf()) << "the key for the map does nothing any more";
    EXPECT_FALSE(hud.LeverSystem().IsVisible());
    hud.SetControlScheme(ControlScheme::Advanced);
    EXPECT_FALSE(hud.LeverSystem().IsVisible());
    // The device can't be tilted to roll, so the stick has to do it.
    EXPECT_EQ(Controls().inputScheme, InputScheme::Hybrid);
    EXPECT_FALSE(hud.MachineGunButton().IsVisible());
}

TEST_F(ControlsTest, TheGunFiresAutomaticallyIfTheSettingIsOn) {
    auto& aim = *jet.Get<TargetComponent>();
    EXPECT_FALSE(aim.machineGunAutoShoot);
    Settings::MachineGunFiresAutomatically = true;
    // The setting is applied to the jet's aim when a HUD is made, so changing it needs a second
    // HUD to show an effect.
    const GameplayView& other = MakeHud();
    EXPECT_TRUE(aim.machineGunAutoShoot);
    EXPECT_FALSE(other.MachineGunButton().IsVisible());
}

TEST_F(ControlsTest, AnUnusedGamepadLeavesTheJetToTheMouse) {
    auto& manager = *ControllerInputManager::Instance();
    manager.ChangeControllerSupportSetting(true);
    manager.SwitchCurrentActionMap(ActionMap::Gameplay);
    auto& input = Engine::Input::Current();
    input.Queue().Push(Engine::GamepadAdded{{.id = 1, .family = Engine::GamepadFamily::Xbox, .name = "Gamepad"}});
    manager.OnControllerConnected();
    arena.Tick();
    // The gamepad is connected but hasn't been touched, so the mouse keeps steering. The first
    // movement of the gamepad's stick then takes over, against the direction the mouse had set.
    for (float x : {960, 970, 1270}) {
        input.Queue().Push(Engine::MouseMove{{x, 540}});
        arena.Tick(2);
    }
    EXPECT_GT(Controls().steerDirection.x, 0.5f);
    input.Queue().Push(Engine::GamepadStickMove{1, Engine::GamepadStick::LeftStick, {-1, 0}});
    arena.Tick(2);
    EXPECT_LT(Controls().steerDirection.x, -0.5f);
}

/// Steers with keyboard and mouse.
struct HandsTest : ControlsTest {
    using Key = Engine::Key;
    ControllerInputManager& manager = *ControllerInputManager::Instance();
    Engine::InputQueue& queue = Engine::Input::Current().Queue();
    // Mouse events carry absolute places, so the last one is remembered here and each movement
    // continues from it. Events pushed without updating it make the next movement jump back.
    Vector2 mouse{960, 540};

    // The base class has already made the HUD. The first mouse event only sets the starting place,
    // and the ticks use it up before a test begins.
    HandsTest() {
        manager.SwitchCurrentActionMap(ActionMap::Gameplay);
        queue.Push(Engine::MouseMove{mouse});
        arena.Tick(2);
    }
    // The key stays down after this returns, until Release is called for it. The default of 20
    // ticks is half a second.
    void Hold(Key key, int ticks = 20) {
        queue.Push(Engine::KeyChange{key, true});
        arena.Tick(ticks);
    }
    void Release(Key key, int ticks = 20) {
        queue.Push(Engine::KeyChange{key, false});
        arena.Tick(ticks);
    }
    // Spreads the way over ten ticks, as a hand would: {300, 0} becomes ten steps of 30 pixels.
    // The additional tick lets the last step take effect.
    void MoveMouse(Vector2 way) {
        constexpr int Frames = 10;
        for (int i = 0; i < Frames; ++i) {
            queue.Push(Engine::MouseMove{mouse += way / float(Frames)});
            arena.Tick();
        }
        arena.Tick();
    }
    Vector2 Stick() const { return Controls().steerDirection; }
};

TEST_F(HandsTest, AHeldKeyOverridesTheMouseWhichThenStartsInTheCentre) {
    MoveMouse({0, 300});
    EXPECT_GT(Stick().y, 0.5f);
    Hold(Key::D);
    MoveMouse({0, 300});
    EXPECT_GT(Stick().x, 0.99f);
    // The mouse has moved 600 pixels by now, half of them while the key was held. None of that may
    // remain, or the 60 pixels back would not be enough to turn the direction round.
    Release(Key::D);
    EXPECT_EQ(Stick(), Vector2());
    MoveMouse({0, -60});
    EXPECT_LT(Stick().y, 0);
}

TEST_F(HandsTest, ASlowMouseSteersAtEveryFrameRate) {
    constexpr float PixelsPerSecond = 60;
    for (const int rate : {15, 60, 144}) {
        // Pressing and releasing a key centres the stick, so each rate starts from zero.
        Hold(Key::D);
        Release(Key::D);
        ASSERT_EQ(Stick(), Vector2());
        for (int i = 0; i < rate; ++i) {
            // At 15 frames per second a step is 4 pixels, at 144 only about 0.4. Steps below one
            // pixel must add up instead of being lost.
            queue.Push(Engine::MouseMove{mouse += Vector2{0, PixelsPerSecond / float(rate)}});
            arena.world.RunFrame(1.0 / rate);
        }
        EXPECT_GT(Stick().y, 0) << rate;
    }
}

TEST_F(HandsTest, TheNextTickAlreadyFollowsTheStick) {
    Vector2 seen;
    // Reads the stick from inside the tick. With only one tick after the key press, this passes
    // only if input is applied before the subscribers of the tick run.
    auto tick = arena.clock->OnTick.Subscribe([&](int) { seen = Stick(); });
    Hold(Key::D, 1);
    EXPECT_GT(seen.x, 0);
}

TEST_F(HandsTest, AFingerTakesTheStickAndAnotherFiresTheGun) {
    using Phase = Engine::TouchPhase;
    const auto touch = [&](int finger, Phase phase, Vector2 place) {
        queue.Push(Engine::TouchChange{finger, phase, place});
        arena.Tick(2);
    };
    const auto middle = [](const Engine::Component& widget) {
        const auto corners = Engine::RectTransform::Of(widget.Owner()).WorldCorners();
        return Vector2{corners[0].x + corners[2].x, corners[0].y + corners[2].y} / 2;
    };
    // Corners 0 and 2 lie opposite each other, so their average is the middle. Both places are
    // taken before any touch, because the stick moves under the finger.
    const Vector2 home = middle(hud.AnalogStickSystem()), gun = middle(hud.MachineGunButton());
    Engine::InterfaceInput::Current().SetMouseIgnored(true);  // as while it is captured
    MoveMouse({300, 0});
    ASSERT_GT(Stick().x, 0.5f);

    touch(0, Phase::Began, home);
    touch(0, Phase::Moved, home + Vector2{0, 100});
    // While a finger holds the stick, mouse movement must not add to it, whether or not the
    // interface ignores the mouse.
    MoveMouse({300, 0});
    EXPECT_EQ(Stick().x, 0);
    EXPECT_GT(Stick().y, 0.3f);
    Engine::InterfaceInput::Current().SetMouseIgnored(false);  // as soon as a menu opens
    MoveMouse({300, 0});
    EXPECT_EQ(Stick().x, 0);
    // The second finger has its own number, so pressing and lifting it leaves the first finger's
    // hold on the stick alone.
    touch(1, Phase::Began, gun);
    EXPECT_TRUE(Controls().shooting);
    touch(1, Phase::Ended, gun);
    EXPECT_FALSE(Controls().shooting);
    Hold(Key::LeftShift, 60);
    Release(Key::LeftShift);
    EXPECT_EQ(Controls().thrust, 1);

    hud.ResetInputs();  // The player's next life begins.
    arena.Tick(2);
    EXPECT_EQ(Stick(), Vector2());
    // The first finger was not lifted during the reset. It has to steer again from the stick's
    // home without a new touch.
    touch(0, Phase::Moved, home);
    touch(0, Phase::Moved, home - Vector2{0, 100});
    EXPECT_LT(Stick().y, -0.3f);
    EXPECT_TRUE(Controls().steerActive);
    touch(0, Phase::Ended, home);
    EXPECT_EQ(Stick(), Vector2());
    EXPECT_FALSE(Controls().steerActive);
    MoveMouse({0, 100});
    MoveMouse({300, 0});
    EXPECT_GT(Stick().x, 0.5f);
}

/// A window on a desktop where another program can hold the mouse.
struct SharedDesktop final : Engine::DisplayWindow {
    const std::shared_ptr<Engine::NativeWindow>& Native() const override { return native; }
    void SetSize(int, int) override {}
    void SetTitle(const std::string&) override {}
    bool FullScreen() const override { return false; }
    void SetFullScreen(bool) override {}
    bool HasFocus() const override { return true; }
    // Capturing succeeds only while the mouse is free, and a release also ends with hasMouse
    // false. A change of isMouseFree alone has no effect until the game asks again, and the
    // counter shows how often it does.
    bool SetMouseCaptured(bool value) override {
        ++requests;
        return hasMouse = value && isMouseFree;
    }

    std::shared_ptr<Engine::NativeWindow> native;
    bool isMouseFree = false, hasMouse = false;
    int requests = 0;
};

TEST_F(HandsTest, TheMouseIsCapturedAsSoonAsOtherProgramsLetGoOfIt) {
    auto owned = std::make_unique<SharedDesktop>();
    // Taken before the move, because `owned` is empty afterwards and the world holds the window.
    SharedDesktop& window = *owned;
    Engine::DisplayWindow::Install(arena.world, std::move(owned));
    // Clicks the middle of a widget and reports whether the stick was held during the click. It
    // doesn't update `mouse`, so a following MoveMouse starts from the earlier place.
    const auto clickHolds = [&](const Engine::Component& widget) {
        const auto corners = Engine::RectTransform::Of(widget.Owner()).WorldCorners();
        queue.Push(Engine::MouseMove{{(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2}});
        queue.Push(Engine::MouseButtonChange{Engine::MouseButton::Left, true});
        arena.Tick(2);
        const bool isHeld = hud.AnalogStickSystem().IsTouched();
        queue.Push(Engine::MouseButtonChange{Engine::MouseButton::Left, false});
        arena.Tick(2);
        return isHeld;
    };
    arena.Tick(10);
    EXPECT_FALSE(window.hasMouse);
    EXPECT_TRUE(clickHolds(hud.AnalogStickSystem())) << "the player sees the pointer, so it has to work";
    MoveMouse({300, 0});
    EXPECT_EQ(Stick(), Vector2()) << "the pointer may have returned to the window at another place";

    // Nothing tells the game that the mouse is free. It has to keep asking by itself until a
    // request succeeds, and must stop asking after that.
    window.isMouseFree = true;
    arena.Tick(2);
    EXPECT_TRUE(window.hasMouse);
    MoveMouse({300, 0});
    EXPECT_GT(Stick().x, 0.5f);
    EXPECT_FALSE(clickHolds(hud.AnalogStickSystem()));
    const int requests = window.requests;
    arena.Tick(10);
    EXPECT_EQ(window.requests, requests) << "the game has the mouse already";

    Hold(Key::LeftAlt, 2);
    EXPECT_FALSE(window.hasMouse);
    // The mouse can't be captured when the key is released. It then becomes free while the focus
    // is lost, which must not lead to a capture before the focus returns.
    window.isMouseFree = false;  // the desktop shows its list of windows
    Release(Key::LeftAlt, 2);
    arena.world.OnFocus(false);
    window.isMouseFree = true;
    arena.Tick(10);
    EXPECT_FALSE(window.hasMouse) << "another window has the keyboard";
    arena.world.OnFocus(true);
    arena.Tick(2);
    EXPECT_TRUE(window.hasMouse);
}

TEST_F(HandsTest, AGamepadHasOneControlScheme) {
    const Engine::Entity& button = PartOf(hud.Owner(), "controlsButton");
    hud.SetControlScheme(ControlScheme::Advanced);
    EXPECT_TRUE(button.ActiveInHierarchy());
    manager.OnControllerConnected();
    EXPECT_EQ(Controls().inputScheme, InputScheme::Basic);
    EXPECT_FALSE(button.ActiveInHierarchy());
    manager.OnControllerDisconnected();
    EXPECT_TRUE(button.ActiveInHierarchy());

    hud.SetControlScheme(ControlScheme::Advanced);
    manager.ChangeControllerSupportSetting(true);
    // The gamepad is detected while the HUD is inactive, so the HUD has to catch up with the
    // scheme when it is shown again. 100 ticks are 2.5 seconds, longer than one round of
    // detection.
    hud.Owner().SetActive(false);  // below another screen
    queue.Push(Engine::GamepadAdded{{.id = 1, .family = Engine::GamepadFamily::Xbox}});
    arena.Tick(100);  // gamepads are detected every two seconds
    hud.Owner().SetActive(true);
    EXPECT_EQ(Controls().inputScheme, InputScheme::Basic);
    EXPECT_FALSE(button.ActiveInHierarchy());
    queue.Push(Engine::GamepadRemoved{1});
    arena.Tick(100);
    EXPECT_TRUE(button.ActiveInHierarchy());

    // A button hidden on purpose must stay hidden. Disconnecting the gamepad may undo only what
    // connecting it did.
    hud.SwitchControlsButton().SetVisibility(false);  // as lessons do
    manager.OnControllerConnected();
    manager.OnControllerDisconnected();
    EXPECT_FALSE(button.ActiveInHierarchy());
}

TEST_F(HandsTest, TheMouseSteersWhileAKeyMovesTheThrottle) {
    // The key stays down during the mouse movement. Unlike a steering key, it must not take the
    // stick from the mouse.
    Hold(Key::LeftShift);
    MoveMouse({300, 0});
    EXPECT_GT(Stick().x, 0.5f);
    EXPECT_EQ(Controls().thrust, 1);
}

TEST_F(HandsTest, TheStickIsReleasedWhileThePlayerIsInterrupted) {
    struct Row {
        const char* what;
        std::function<void(bool)> interrupt;
    };
    const Row rows[] = {
        {"a question",
         [&](bool on) { manager.SwitchCurrentActionMap(on ? ActionMap::GameplayUI : ActionMap::Gameplay); }},
        {"another window", [&](bool on) { arena.world.OnFocus(!on); }},
        {"buttons on the display", [&](bool on) { on ? Hold(Key::LeftAlt) : Release(Key::LeftAlt, 1); }}};
    // Each interruption has to centre the stick, drop the mouse movement made meanwhile, and leave
    // the stick centred when it ends. Otherwise the jet would turn by itself as soon as the player
    // returns.
    for (const Row& row : rows) {
        MoveMouse({200, 200});
        ASSERT_GT(Length(Stick()), 0.5f);
        row.interrupt(true);
        arena.Tick(20);
        EXPECT_EQ(Stick(), Vector2()) << row.what;
        EXPECT_FALSE(Controls().steerActive) << row.what;
        MoveMouse({-300, 100});
        EXPECT_EQ(Stick(), Vector2()) << row.what;
        row.interrupt(false);
        arena.Tick(20);
        EXPECT_EQ(Stick(), Vector2()) << row.what;
        // Even a slow movement steers afterwards.
        for (int i = 0; i < 4; ++i) MoveMouse({0, 20});
        EXPECT_GT(Stick().y, 0) << row.what;
    }
}

TEST_F(HandsTest, TheThrottleStaysWhereKeysLeftIt) {
    manager.OnControllerConnected();  // A gamepad is connected, but not used.
    arena.Tick();
    // The resting thrust is measured instead of assumed, since the reset at the end has to lead
    // back to this very value.
    const float atRest = Controls().thrust;
    Hold(Key::LeftShift, 60);
    Release(Key::LeftShift);
    EXPECT_EQ(Controls().thrust, 1);

    manager.OnControllerConnected();
    hud.ResetInputs();  // The player's next life begins.
    arena.Tick(20);
    EXPECT_EQ(Controls().thrust, atRest);
}

TEST_F(HandsTest, ASpringThrottleReturnsWhenReleased) {
    Settings::SpringThrustLever = true;
    Hold(Key::LeftShift, 60);
    EXPECT_EQ(Controls().thrust, 1);
    // With the spring, the released lever returns to half thrust, not to zero. Braking from there
    // needs the other key to be held.
    Release(Key::LeftShift, 60);
    EXPECT_NEAR(Controls().thrust, 0.5f, 0.01f);
    Hold(Key::LeftControl, 60);
    EXPECT_TRUE(Controls().braking);
}

TEST_F(HandsTest, AnAutomaticGunCanAlsoBeFiredByHand) {
    Settings::MachineGunFiresAutomatically = true;
    // The setting counts only for a HUD made after it changed, so a new one replaces the first,
    // which is switched off. The automatic gun alone must not set the shooting flag.
    hud.Owner().SetActive(false);
    MakeHud();
    EXPECT_FALSE(Controls().shooting);
    Hold(Key::Space);
    EXPECT_TRUE(Controls().shooting);
    Release(Key::Space);
    EXPECT_FALSE(Controls().shooting);
}

TEST_F(ControlsTest, KeysWorkAsTheirHintsSay) {
    ControllerInputManager::Instance()->SwitchCurrentActionMap(ActionMap::Gameplay);
    arena.Tick();
    auto& input = Engine::Input::Current();
    input.Queue().Push(Engine::KeyChange{Engine::Key::D, true});
    input.Queue().Push(Engine::KeyChange{Engine::Key::Space, true});
    arena.Tick(10);
    EXPECT_GT(Controls().steerDirection.x, 0.9f);
    EXPECT_TRUE(Controls().shooting);
    input.Queue().Push(Engine::KeyChange{Engine::Key::Space, false});
    arena.Tick();
    EXPECT_FALSE(Controls().shooting);
    bool wantsMap = false;
    auto subscription = hud.OnRadarClicked.Subscribe([&] { wantsMap = true; });
    input.Queue().Push(Engine::KeyChange{Engine::Key::M, true});
    arena.Tick();
    EXPECT_TRUE(wantsMap);
    EXPECT_EQ(Written(hud.FlareButton(), "keyText"), "F");
    const Engine::Entity& key = PartOf(hud.FlareButton().Owner(), "keyImage");
    for (bool shown : {false, true}) {
        Settings::DisplayButtonsDuringGameplay = shown;
        // The HUD button reads the setting when it is activated, so it is switched off and on
        // again after each change. The order matters, as it has to end active.
        for (bool active : {false, true}) hud.FlareButton().Owner().SetActive(active);  // as for the next match
        EXPECT_EQ(key.ActiveSelf(), shown);
    }
}

}  // namespace Stratolance::Match
