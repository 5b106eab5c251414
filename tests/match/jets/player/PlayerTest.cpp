/*
 * Checks what the player sees and how the device steers. The camera tests share a fixture with a
 * jet and an empty camera entity, which AddCamera completes once the test is ready. They set the
 * jet's place or input directly, run ticks, and then compare the camera's position and field of
 * view. Several pause the match clock to hold the jet still, since the camera goes on updating.
 * The other tests cover smoothing between ticks, the calibration of the tilt control and the curve
 * of the analog stick.
 */
#include <gtest/gtest.h>

#include "core/preferences/Settings.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/world/EntityLoader.h"
#include "match/jets/Arena.h"
#include "match/jets/player/AnalogStickData.h"
#include "match/jets/player/CameraSystem.h"
#include "match/jets/player/GyroSystem.h"
#include "match/jets/player/SmoothMotion.h"
#include "match/jets/state/WeaponComponents.h"
#include "match/jets/targeting/JetTargetableSystem.h"

namespace Stratolance::Match {

using Engine::Entity;
using Engine::Vector3;

struct ChaseCameraTest : testing::Test {
    Arena arena;
    JetSystemsController& jet = arena.AddJet();
    Entity& entity = Entity::Create("Camera");
    Engine::Camera* camera = nullptr;
    CameraSystem* system = nullptr;

    void AddCamera(BankingIntensity banking = BankingIntensity::Medium) {
        Settings::BankingIntensity = banking;
        // The entity is inactive while it is built, so the camera system has its jet before it
        // starts.
        entity.SetActive(false);
        camera = &entity.Add<Engine::Camera>();
        system = &entity.Add<CameraSystem>();
        system->jet = &jet;
        entity.SetActive(true);
    }
    // The stick stays in the input buffer after the ticks, until a later call replaces it.
    void Steer(Engine::Vector2 stick, int ticks) {
        auto& input = *jet.Get<InputComponent>();
        input.buffer.inputScheme = InputScheme::Advanced;
        input.buffer.steerDirection = stick;
        arena.Tick(ticks);
    }
    /// Returns the jet's position relative to the camera.
    Vector3 JetInView() const { return entity.InverseTransformPoint(jet.Owner().Position()); }
};

TEST_F(ChaseCameraTest, StaysBehindTheJetAndSwingsIntoTurns) {
    AddCamera();
    // Time for the camera to settle behind the jet before its position serves as the reference.
    Steer({}, 200);
    const Vector3 ahead = JetInView();
    EXPECT_GT(ahead.z, 15);
    EXPECT_NEAR(ahead.x, 0, 0.1f);
    Steer({1, 0}, 80);
    EXPECT_LT(JetInView().x, ahead.x - 0.5f);  // The camera looks into the turn, to the right.
    EXPECT_GT(camera->fieldOfView, 60);        // The view is wider at high speed.

    const float wide = camera->fieldOfView;
    jet.Get<MachineGunComponent>()->shooting = true;
    jet.Get<InputComponent>()->buffer.shooting = true;
    Steer({}, 40);
    EXPECT_LT(camera->fieldOfView, wide - 5);
}

TEST_F(ChaseCameraTest, ZoomsEquallyFastAtLowFrameRates) {
    AddCamera();
    arena.Tick(200);
    const float wide = camera->fieldOfView;
    // The trigger is held for some ticks first, so that the zoom is already under way when the
    // three measurements start.
    jet.Get<InputComponent>()->buffer.shooting = true;
    arena.Tick(10);
    std::vector<float> views;
    // Each round covers 24 ticks from the same view: 24 frames of one tick, 6 of four or 3 of
    // eight. The zoom must come out alike.
    for (int ticksPerFrame : {1, 4, 8}) {
        camera->fieldOfView = wide;
        for (int ticks = 0; ticks < 24; ticks += ticksPerFrame) {
            arena.world.RunFrame(double(ticksPerFrame) * double(Clock::DeltaTime));
        }
        views.push_back(camera->fieldOfView);
    }
    EXPECT_LT(views[0], wide - 5);
    EXPECT_NEAR(views[1], views[0], 1);
    EXPECT_NEAR(views[2], views[0], 1);
}

/// Automatic fire shoots many short bursts. A view that zooms in and out with each makes some players sick.
TEST_F(ChaseCameraTest, ZoomsWhileTheTriggerIsHeldButHardlyInShortBursts) {
    AddCamera();
    arena.Tick(200);
    const float wide = camera->fieldOfView;
    // A reference into the input buffer, so each assignment below presses or releases the trigger.
    bool& shooting = jet.Get<InputComponent>()->buffer.shooting;
    shooting = true;
    arena.Tick(8);
    shooting = false;
    arena.Tick(8);
    // A burst of 8 ticks and a pause of 8 may narrow the view by less than 4. Holding the trigger
    // for 80 ticks narrows it by more than 10.
    EXPECT_GT(camera->fieldOfView, wide - 4);
    shooting = true;
    arena.Tick(80);
    EXPECT_LT(camera->fieldOfView, wide - 10);
}

TEST_F(ChaseCameraTest, StaysAboveTheGroundWhenTheJetClimbs) {
    AddCamera();
    arena.clock->SetPause(true);
    // Lets the camera jump to its place behind the jet instead of following slowly.
    jet.Get<CameraComponent>()->unsynced = true;
    // The jet points steeply upwards, so the place behind it is far below.
    jet.Owner().SetPlace({5000, 500, 5000}, Engine::Quaternion::AngleAxis(-80, Vector3::Right));
    arena.Tick();
    // Makes sure that the camera would be inside or below the ground that is added next.
    ASSERT_LT(entity.Position().y, 490);
    Entity& ground = Entity::Create("Ground");
    ground.SetPosition({5000, 485, 5000});
    ground.Add<Engine::BoxCollider>().SetSize({500, 20, 500});
    arena.Tick();
    // The box is 20 high around 485, so its top is at 495. The camera stays 3 above it.
    EXPECT_NEAR(entity.Position().y, 498, 0.1f);
}

TEST_F(ChaseCameraTest, SeesOnlyWhiteInsideACloud) {
    struct Display : IPlayerDisplay {
        bool isBlind = false;
        void SetBlind(bool value) override { isBlind = value; }
    } display;
    auto& shown = Entity::Create("Shown").Add<Engine::Camera>();
    // Built from JSON so that the camera system can name the other camera by its path. That camera
    // is created first.
    Entity& chase = Engine::MakeEntity(
        Engine::ParseJson(
            R"({"active": false, "components": ["Camera", {"type": "CameraSystem", "shown": "/Shown"}]})"),
        arena.world.GetScenes().Active(), nullptr, "test");
    chase.Get<CameraSystem>()->jet = &jet;
    chase.SetActive(true);
    chase.Get<CameraSystem>()->Initialize(&display);
    auto& clouds = Entity::Create("Clouds").Add<CloudComponent>();
    clouds.textureSize = {1, 1, 1};
    // A single cell that is set makes the whole box count as cloud.
    clouds.cloudHitMapStorage = std::make_shared<std::vector<uint8_t>>(1, uint8_t(1));
    // The cloud begins ahead of the jet, so the first tick still has a clear view.
    clouds.cloudHitMapBounds = {jet.Owner().Position() + Vector3{0, 0, 700}, {500, 500, 500}};
    arena.Tick();
    EXPECT_FALSE(display.isBlind);
    jet.Owner().SetPosition(clouds.cloudHitMapBounds.center);
    arena.Tick();
    EXPECT_TRUE(display.isBlind);
    shown.SetEnabled(false);  // A film replaces this camera's picture, also after the match, when its clock stands.
    arena.clock->SetPause(true);
    arena.Tick();
    EXPECT_FALSE(display.isBlind);
    arena.clock->SetPause(false);
    shown.SetEnabled(true);
    arena.Tick();
    EXPECT_TRUE(display.isBlind);
    // Without a life left, the view must clear although the jet is still in the cloud.
    jet.healthComponent->lives = 0;
    arena.Tick();
    EXPECT_FALSE(display.isBlind);
}

TEST_F(ChaseCameraTest, MovesEveryFrameDuringCutscenes) {
    AddCamera();
    arena.clock->SetPause(true);
    // A jump without the unsynced flag leaves the camera behind, even with the clock paused. The
    // flag then brings it to the jet within a tick.
    jet.Owner().SetPosition({500, 500, 500});
    arena.Tick();
    EXPECT_GT(Distance(entity.Position(), jet.Owner().Position()), 100);
    jet.Get<CameraComponent>()->unsynced = true;
    arena.Tick();
    EXPECT_LT(Distance(entity.Position(), jet.Owner().Position()), 50);
}

TEST(SmoothMotionTest, MovesEvenlyBetweenTicks) {
    Arena arena;
    Entity &source = Entity::Create("Source"), &shown = Entity::Create("Shown");
    // The source moves only on ticks, 5 for each, so its own movement is uneven from frame to
    // frame.
    auto tick = arena.clock->OnTick.Subscribe(
        [&](int ticks) { source.SetPosition(source.Position() + Vector3{0, 0, 5 * float(ticks)}); });
    Entity::Create("Motion").Add<SmoothMotion>().Add(source, shown);
    // Runs a frame that lasts the given number of ticks, and returns how far the shown entity
    // moved in it.
    auto frame = [&](float ticks) {
        const float before = shown.Position().z;
        arena.world.RunFrame(ticks * Clock::DeltaTime);
        return shown.Position().z - before;
    };
    // The movement is even at frame rates below the tick rate, too.
    for (float ticks : {1 / 3.0f, 0.7f, 1.6f, 2.0f, 2.5f}) {
        for (int i = 0; i < 10; ++i) frame(ticks);
        // At 0.7 ticks per frame the source moves by 0 or 5, but the shown entity must move by 3.5
        // every time. The ten frames before let the smoothing settle.
        for (int i = 0; i < 40; ++i) ASSERT_NEAR(frame(ticks), 5 * ticks, 0.01f) << ticks;
    }

    // A camera's zoom is as even as its movement.
    Engine::Camera &zooming = Entity::Create("Zooming").Add<Engine::Camera>(),
                   &seen = Entity::Create("Seen").Add<Engine::Camera>();
    // Uses the same component as above, which now moves a second pair.
    ComponentsContainer<SmoothMotion>::First()->Add(zooming.Owner(), seen.Owner());
    auto zoom = arena.clock->OnTick.Subscribe([&](int ticks) { zooming.fieldOfView -= 0.1f * float(ticks); });
    for (int i = 0; i < 6; ++i) frame(0.7f);
    for (int i = 0; i < 20; ++i) {
        const float before = seen.fieldOfView;
        frame(0.7f);
        // 0.7 ticks at 0.1 each.
        ASSERT_NEAR(before - seen.fieldOfView, 0.07f, 0.001f);
    }

    // A jump this large must arrive exactly and not be drawn out as a movement.
    source.SetPosition({3000, 0, 0});
    for (int i = 0; i < 3; ++i) frame(1);
    EXPECT_EQ(shown.Position().x, 3000);

    // No ticks come while the clock is paused, yet a new place must show in the next frame.
    arena.clock->SetPause(true);
    source.SetPosition({6000, 0, 0});
    frame(1);
    EXPECT_EQ(shown.Position().x, 6000);
}

TEST_F(ChaseCameraTest, ShowsTheSceneryAfterTheLastLife) {
    Engine::Ref<Entity> spots[2];
    for (int i = 0; i < 2; ++i) {
        spots[i] = &Entity::Create("Spot");
        // The spots differ only in x, which tells which of them the camera uses.
        spots[i]->SetPosition({float(i), 2, 3});
        spots[i]->Add<DeadCameraComponent>().cameraPosition = spots[i];
    }
    AddCamera();
    // The damage below takes the last life, so no revival interferes.
    jet.healthComponent->lives = 1;
    jet.healthComponent->DamageInternal(nullptr, 1e6f, true);
    arena.Tick(2);
    EXPECT_EQ(entity.Position(), (Vector3{0, 2, 3}));
    spots[0]->Destroy();
    arena.Tick(2);
    EXPECT_EQ(entity.Position(), (Vector3{1, 2, 3}));
    spots[1]->Destroy();
    arena.Tick(2);
    // With no spot left, the camera stays where it was.
    EXPECT_EQ(entity.Position(), (Vector3{1, 2, 3}));
}

TEST(Gyro, RollsByTiltingTheDeviceFromItsCalibratedPosition) {
    Arena arena;
    auto& jet = arena.AddJet();
    jet.Owner().Add<PlayerJetComponent>();
    auto hold = [&](Vector3 reading) {
        Engine::Input::Of(arena.world).Queue().Push(Engine::SensorReading{Engine::Sensor::Accelerometer, reading});
        arena.Tick();
    };
    // The device is already tilted when the system is created. This position becomes the neutral
    // one, so the rotation is zero at first.
    hold({0.2f, -0.9f, -0.3f});
    auto& gyro = Entity::Create("Gyro").Add<GyroSystem>();
    arena.Tick();
    // A reference into the buffer, so each check below reads the latest value.
    const Vector3& rotation = jet.Get<InputComponent>()->buffer.rotation;
    EXPECT_EQ(rotation, Vector3());
    // Far beyond the full tilt, so the result is limited to 1.
    hold({5, -0.9f, -0.3f});
    EXPECT_EQ(rotation.z, 1);
    // Slightly less than the neutral 0.2, which gives a small roll to the other side.
    hold({0.1f, -0.9f, -0.3f});
    EXPECT_LT(rotation.z, 0);
    EXPECT_GT(rotation.z, -0.3f);
    // Clears the rotation at once. On the next tick the unchanged reading of 0.1 gives a roll the
    // other way, because the default neutral position differs from the calibrated one.
    gyro.CalibrateToDefault();
    EXPECT_EQ(rotation, Vector3());
    arena.Tick();
    EXPECT_GT(rotation.z, 0);
}

TEST(AnalogStick, IsPreciseNearTheCentreAndFullAtTheEdge) {
    Engine::World world({.content = "content"});
    const AnalogStickData data;
    // Tiny movements of the stick are ignored.
    EXPECT_EQ(data.inputCurve.At(0.05f), 0);
    EXPECT_LT(data.inputCurve.At(0.5f), 0.5f);
    EXPECT_EQ(data.inputCurve.At(1), 1);
}

}  // namespace Stratolance::Match
