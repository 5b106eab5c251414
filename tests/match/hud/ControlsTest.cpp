#include "data/match/CountermeasureData.h"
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

TEST_F(ControlsTest, StickCentresUnderTheFingerAndReachesItsRing) {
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

    Settings::InvertYAxis = true;
    arena.Tick();
    EXPECT_NEAR(Controls().steerDirection.y, -1, 1e-3f);
    stick.OnPointerUp(At({}));
    EXPECT_FALSE(Controls().steerActive);
}

TEST_F(ControlsTest, AnotherStickTakesTheTouchedOnesPlace) {
    AnalogStickSystem& stick = hud.AnalogStickSystem();
    stick.OverrideStickWithVector({0.6f, -0.2f});
    arena.Tick();
    EXPECT_EQ(Controls().steerDirection, (Vector2{0.6f, -0.2f}));
    EXPECT_TRUE(Controls().steerActive);  // or the jet would not turn
    EXPECT_FALSE(Part<CustomButton>(stick, "frame").Owner().ActiveSelf());
    stick.ResetOverride();
    EXPECT_TRUE(Part<CustomButton>(stick, "frame").Owner().ActiveSelf());
}

TEST_F(ControlsTest, LeverGivesThrustAboveItsZeroAndBrakesBelow) {
    LeverSystem& lever = hud.LeverSystem();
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
    arena.Tick(60);
    EXPECT_FALSE(Controls().braking) << "a released brake comes back";

    lever.SetSliderValue(0.9f);
    arena.Tick(40);
    EXPECT_NEAR(Part<Engine::Slider>(lever, "slider").Value(), 0.9f, 1e-4f) << "thrust stays";
    lever.ReleaseOrHoldLever();
    lever.SetSliderValue(0.3f);
    EXPECT_NEAR(Part<Engine::Slider>(lever, "slider").Value(), 0.9f, 1e-4f) << "locked";
    lever.MoveSlider(-0.2f);
    EXPECT_NEAR(Part<Engine::Slider>(lever, "slider").Value(), 0.7f, 1e-4f) << "by keys";
}

TEST_F(ControlsTest, MissilesAreFiredAndChosen) {
    auto& launchers = *jet.Get<MissileReloadComponent>();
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

    launchers.SetSlots({{"missile_default", 0, true}});
    EXPECT_EQ(launchers.CurrentSlotIndex(), 0);
    EXPECT_FALSE(hud.MissileSwitchButton().IsVisible() &&
                 Part<Engine::Button>(hud.MissileSwitchButton(), "missileSwapButton").Owner().ActiveSelf());
}

TEST_F(ControlsTest, FlaresWaitForAMissileThatIsNear) {
    auto& carried = *jet.Get<CountermeasureComponent>();
    carried.countermeasureId = "flare_1";
    carried.amount = 2;
    auto& button = Part<Engine::Button>(hud.FlareButton(), "button");
    Engine::Entity& highlight = PartOf(hud.FlareButton().Owner(), "highlight");
    arena.Tick(2);
    EXPECT_FALSE(button.Interactable());

    MissileComponent& missile = arena.pools->Missile().Get();
    const float range = arena.configs.PlayerCountermeasure().Get("flare_1")->maxDistance;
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

TEST_F(ControlsTest, NobodyFliesWithoutLives) {
    const Engine::Entity& blocker = PartOf(hud.Owner(), "deadCamInputBlocker");
    for (int lives : {0, 3, 0}) {  // none before the jet is ready
        jet.healthComponent->lives = lives;
        arena.Tick();
        EXPECT_EQ(blocker.ActiveSelf(), lives == 0);
    }
    hud.ShowWaitingMatchEnd(true);
    EXPECT_FALSE(hud.LeverSystem().IsVisible());
    hud.SetControlScheme(ControlScheme::Advanced);
    EXPECT_FALSE(hud.LeverSystem().IsVisible());
    // Without a device that can be tilted, the stick has to roll.
    EXPECT_EQ(Controls().inputScheme, InputScheme::Hybrid);
    hud.ApplySettings();
    EXPECT_FALSE(hud.MachineGunButton().IsVisible());
}

TEST_F(ControlsTest, GunFiresByItselfForThoseWhoWantThat) {
    auto& aim = *jet.Get<TargetComponent>();
    EXPECT_FALSE(aim.machineGunAutoShoot);
    Settings::MachineGunFiresAutomatically = true;
    hud.ApplySettings();
    EXPECT_TRUE(aim.machineGunAutoShoot);
    EXPECT_FALSE(hud.MachineGunButton().IsVisible());

    Controls().shooting = true;  // as long as an enemy is in reach
    Settings::MachineGunFiresAutomatically = false;
    hud.ApplySettings();
    EXPECT_FALSE(Controls().shooting);
}

TEST_F(ControlsTest, AGamepadThatIsOnlyPluggedInLeavesTheJetToTheMouse) {
    auto& manager = *ControllerInputManager::Instance();
    manager.ChangeControllerSupportSetting(true);
    manager.SwitchCurrentActionMap(ActionMap::Gameplay);
    auto& input = Engine::Input::Current();
    input.Queue().Push(Engine::GamepadAdded{{.id = 1, .family = Engine::GamepadFamily::Xbox, .name = "Gamepad"}});
    manager.OnControllerConnected();
    arena.Tick();
    auto moveMouse = [&](float x) {
        input.Queue().Push(Engine::MouseMove{{960 + x, 540}});
        arena.Tick(2);
    };
    moveMouse(300);
    EXPECT_GT(Controls().steerDirection.x, 0.5f);
    input.Queue().Push(Engine::GamepadStickMove{1, Engine::GamepadStick::LeftStick, {-1, 0}});
    arena.Tick(2);
    EXPECT_LT(Controls().steerDirection.x, -0.5f);
}

TEST_F(ControlsTest, KeysDoWhatTheirHintsSay) {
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
        arena.Tick();
        EXPECT_EQ(key.ActiveSelf(), shown);
    }
}

}  // namespace Stratolance::Match
