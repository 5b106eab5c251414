/*
 * Flies a jet over the islands without a window and checks what its look shows: effects, trails,
 * damage, wrecks and paint. The fixture builds the arena, the scene and a launched jet, and each
 * test then changes the jet's input, health or paint and advances the world in frames. Most checks
 * read the state of entities and particles, and some compare pixels of screenshots. A folder in
 * the environment makes the pictures larger and saves them, but the checks stay the same.
 */
#include <gmock/gmock.h>

#include "art/Pictures.h"
#include "data/cosmetics/DecalCollection.h"
#include "data/cosmetics/PaintJob.h"
#include "data/game/GameUtils.h"
#include "engine/physics/Collider.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/PictureFile.h"
#include "engine/ui/Sprite.h"
#include "match/jets/health/JetHealthSystem.h"
#include "match/jets/weapons/WeaponArena.h"
#include "match/render/aircraft/AircraftCustomization.h"
#include "match/render/aircraft/AircraftVisualCollection.h"
#include "match/render/aircraft/AnimationSystem.h"
#include "match/render/aircraft/GameplayAircraftVisualsController.h"
#include "showroom/Island.h"

namespace Stratolance::Match {

using Engine::Picture;
using Engine::Vector3;

/// Draws a jet over the islands. To save the pictures, set AIRCRAFT_PICTURES to a folder.
struct AircraftTest : testing::Test {
    static constexpr float Frame = 1.0f / 60;
    const char* folder = std::getenv("AIRCRAFT_PICTURES");
    // Reads the folder, so it must be declared after it. Without a folder, the pictures have a
    // quarter of the width and height.
    const int width = folder ? 1280 : 320, height = folder ? 720 : 180;
    WeaponArena arena;
    AircraftVisualCollection looks;
    Engine::Camera* camera = nullptr;
    JetSystemsController* jet = nullptr;

    AircraftTest() {
        Engine::GraphicsDevice::OpenOffscreen(arena.world, width, height);
        Engine::SetSpriteSource([](std::string_view name, int pictureHeight) {
            return Engine::DrawnSprite{Art::DrawPicture(name, pictureHeight)};
        });
        // The arena's pools give way to those of another template before the jet is made. The
        // pointer has to follow, since the old collection is gone at once.
        arena.pools->Owner().DestroyNow();
        arena.pools = Engine::MakeFromTemplate("match/PoolsShown").Get<TemplatePoolCollection>();
        // Small textures keep the tests quick when nobody looks at the pictures.
        auto island =
            IslandScene::Build({.groundPicture = folder ? 2048 : 64, .skySide = folder ? 512 : 16, .jets = false});
        camera = island.camera;
        jet = &arena.MakeJet(Team::TeamId1, {0, 900, -1500}, {0, 0, 1});
        jet->Owner().Add<PlayerJetComponent>();
        jet->Owner().Add<AnimationSystem>();
        // The launch needs several frames to finish. They have no length, so the jet hasn't flown
        // anywhere when a test begins.
        auto launch = arena.Launch(*jet, "dart", looks);
        while (!launch.Done()) arena.world.RunFrame(0);
        launch.Result();
    }
    // Switches the camera off, as nobody sees these frames, so whoever takes a picture afterwards
    // must switch it on again. Run(Frame) advances exactly one frame.
    void Run(float seconds) {
        camera->SetEnabled(false);
        for (float time = 0; time < seconds; time += Frame) arena.world.RunFrame(Frame);
    }
    // Returns the entity whose children are the visible parts and effects, which the tests find by
    // name.
    Engine::Entity& Look() {
        return jet->Get<AnimationSystem>()->JetTransform()->Get<GameplayAircraftVisualsController>()->Look();
    }
    // The viewpoint is relative to the jet, by default above and behind it, and the camera looks
    // at the jet's centre. The frame has no length, so two pictures in a row differ only by what
    // the test has changed between them.
    Picture Shoot(const std::string& name, Vector3 from = {-9, 5, -17}) {
        camera->SetEnabled(true);
        camera->Owner().SetPosition(jet->Owner().TransformPoint(from));
        camera->Owner().LookAt(jet->Owner().Position());
        arena.world.RunFrame(0);
        const Picture picture = Engine::TakeScreenshot();
        if (folder) SavePicture(picture, std::filesystem::path(folder) / (name + ".png"));
        return picture;
    }
};

TEST_F(AircraftTest, DrawsTheJetDuringATurn) {
    auto& controls = jet->Get<InputComponent>()->buffer;
    controls.thrust = 1;
    Run(2);
    Shoot("thrust");
    controls.steerActive = controls.shooting = true;
    controls.steerDirection = {1, 0.3f};
    for (int i = 0; i < 40; ++i) {
        // The jet moves and turns, so the target is set again in each frame, 900 units ahead of
        // it.
        controls.targetPosition = jet->Owner().Position() + jet->Owner().Forward() * 900;
        arena.world.RunFrame(Frame);
    }
    const Picture picture = Shoot("turn");
    jet->AircraftModel()->SetActive(false);
    // The camera looks straight at the jet, so the pixel in the middle shows it and must change
    // when the model is hidden.
    EXPECT_NE(Shoot("nothing").At(width / 2, height / 2), picture.At(width / 2, height / 2));
}

TEST_F(AircraftTest, ShowsCountermeasuresAndEnhancements) {
    const Engine::Entity& look = Look();
    auto& animation = *jet->Get<AnimationSystem>();
    auto& countermeasures = *jet->Get<CountermeasureComponent>();
    countermeasures.countermeasureId = "flare_1";
    countermeasures.Shoot();
    Run(0.7f);
    EXPECT_GT(look.Find("Flares")->Get<Engine::ParticleSystem>()->Count(), 20);
    Shoot("flares", {-12, 12, 30});
    countermeasures.countermeasureId = "chaff_1";
    countermeasures.Shoot();
    // No frame has run since the shot: the chaff is switched on and off by the calls themselves.
    EXPECT_TRUE(look.Find("Chaff")->ActiveSelf());
    countermeasures.Finish();
    EXPECT_FALSE(look.Find("Chaff")->ActiveSelf());

    animation.SetShieldEffectState(true);
    animation.SetHealEffectState(true);
    Run(0.5f);
    Shoot("shield");
    EXPECT_TRUE(jet->GameplayAircraftVisuals()->GetShieldEffectActive());
    animation.SetShieldEffectState(false);
    // The effect outlives its order to stop by at least 0.1 seconds, and is gone after 0.5 seconds
    // in all.
    Run(0.1f);
    EXPECT_TRUE(jet->GameplayAircraftVisuals()->GetShieldEffectActive()) << "the shield is still fading out";
    Run(0.4f);
    EXPECT_FALSE(jet->GameplayAircraftVisuals()->GetShieldEffectActive());
}

TEST_F(AircraftTest, SurroundsControlSurfacesWithTheGlowWhenTheyMove) {
    // Lists the rotations of the glow's parts relative to their parents, so the turn of the whole
    // jet doesn't count as a change.
    const auto rotations = [this] {
        std::vector<Engine::Quaternion> all;
        for (const auto* part : Look().Find("Invulnerability")->GetAllInChildren<Engine::MeshRenderer>(true)) {
            all.push_back(part->Owner().LocalRotation());
        }
        return all;
    };
    jet->GameplayAircraftVisuals()->SetInvulnerabilityEffectVfx(true);
    // Read after the glow is switched on, so that only the steering can account for the
    // difference.
    const auto before = rotations();
    auto& controls = jet->Get<InputComponent>()->buffer;
    controls.steerActive = true;
    controls.steerDirection = {0, 1};
    Run(0.5f);
    EXPECT_NE(rotations(), before);
}

TEST_F(AircraftTest, LeavesVapourOnlyWhileItBrakes) {
    // Gives the diameter of a sphere around all trails of this name. Each trail passes the same
    // centre and radius on to the next, and without any points the result is 0.
    const auto vapour = [this](const char* source) {
        Vector3 center;
        float radius = 0;
        for (auto* trail : Look().GetAllInChildren<Engine::TrailRenderer>()) {
            if (trail->Owner().Name() == source) trail->Sphere(center, radius);
        }
        return radius * 2;
    };
    auto& health = *jet->Get<JetHealthSystem>();
    bool& braking = jet->Get<InputComponent>()->buffer.braking;
    for (const char* source : {"Air brake", "Thin smoke"}) {
        braking = true;
        Run(0.5f);
        EXPECT_GT(vapour(source), 20) << source;
        braking = false;
        Run(0.3f);
        EXPECT_EQ(vapour(source), 0) << source;

        // No line leads from the place where the jet was destroyed to the one where it returns.
        braking = true;
        Run(0.5f);
        health.Kill();
        Run(0.1f);
        // A trail that linked the two places would be about 5000 units long, far above the limit
        // of 200 below.
        jet->Owner().SetPosition(jet->Owner().Position() + Vector3{5000, 0, 0});
        health.Revive(0);
        Run(0.2f);
        EXPECT_GT(vapour(source), 0) << source;
        EXPECT_LT(vapour(source), 200) << source;
    }
}

TEST_F(AircraftTest, ShowsMoreFireTheWeakerItIs) {
    // Sets the health to a share of its maximum, runs one frame so that the look can follow, and
    // counts the burning wings that are switched on.
    auto burning = [this](float share) {
        jet->healthComponent->health = jet->healthComponent->maxHealth * share;
        Run(Frame);
        int wings = 0;
        for (int i = 0; i < Look().ChildCount(); ++i) {
            wings += Look().Child(i).Name() == "Damaged wing" && Look().Child(i).ActiveSelf();
        }
        return wings;
    };
    // The first wing burns below 0.6 and the second below 0.25. The limits themselves still belong
    // to the healthier state.
    EXPECT_EQ(burning(0.6f), 0);
    EXPECT_EQ(burning(0.59f), 1);
    EXPECT_EQ(burning(0.25f), 1);
    EXPECT_EQ(burning(0.24f), 2);
    Run(0.5f);
    Shoot("burning", {-13, 7, 19});
    // Repair puts the fires out again.
    EXPECT_EQ(burning(1), 0);
}

TEST_F(AircraftTest, ShowsSparksWhenHitAndAWreckWhenDestroyed) {
    const auto& sparks = *Look().Find("Gun hit")->Get<Engine::ParticleSystem>();
    jet->healthComponent->Damage(nullptr, 1);
    // The sparks of a hit last longer than 1.1 seconds but, as the end of this part shows, no
    // longer than 1.8. At the next check the first hit is 1.9 seconds old, so the sparks seen then
    // must come from the second.
    Run(1.1f);
    EXPECT_GT(sparks.Count(), 0) << "the last sparks still glow";
    jet->healthComponent->Damage(nullptr, 1);
    Run(0.8f);
    EXPECT_GT(sparks.Count(), 0) << "the second hit makes new ones";
    Run(1);
    EXPECT_EQ(sparks.Count(), 0);

    const Vector3 place = jet->Owner().Position();
    // Far more than the jet's health, so it is destroyed within this call and the wreck can be
    // looked up without another frame.
    jet->healthComponent->Damage(nullptr, 1e6f);
    const auto wrecks = arena.world.FindAll<IBrokenJet>();
    ASSERT_EQ(wrecks.size(), 1u);
    // The interface isn't a component by itself, so the cast finds the entity behind it. As a cast
    // to a reference, it throws if the wreck is no component.
    EXPECT_LT(Distance(dynamic_cast<Engine::Component&>(*wrecks[0]).Owner().Position(), place), 1);
    for (const char* name : {"explosion", "wreck", "wreck falls"}) {
        Run(0.2f);
        // Shows the wreck after about 0.2, 0.4 and 0.6 seconds. The camera stays near the place of
        // the hit and only turns after the wreck.
        camera->Owner().SetPosition(place + Vector3{-60, 25, -60});
        camera->Owner().LookAt(dynamic_cast<Engine::Component&>(*wrecks[0]).Owner().Position());
        // Run has switched the camera off.
        camera->SetEnabled(true);
        arena.world.RunFrame(0);
        if (folder) SavePicture(Engine::TakeScreenshot(), std::filesystem::path(folder) / (std::string(name) + ".png"));
    }
}

TEST_F(AircraftTest, BurnsOnTheSurfaceOfTheSea) {
    const Vector3 surface = jet->Owner().Position();
    Engine::Entity& sea = Engine::Entity::Create("Sea");
    sea.SetLayer(int(Layer::Water));
    sea.SetPosition(surface);
    sea.Add<Engine::BoxCollider>().SetSize({1000, 0.1f, 1000});
    jet->Get<PhysicsComponent>()->velocity = {0, -400, 0};
    // The jet is 20 units under the water and sinks at 400 units per second, as if it had crossed
    // the surface 0.05 seconds ago. The wreck has to appear on the surface, not where the jet is.
    jet->Owner().SetPosition(surface - Vector3::Up * 20);
    const DamageSource crash{.damageType = DamageType::None};
    jet->healthComponent->Damage(&crash, 1e6f);
    const auto wrecks = arena.world.FindAll<IBrokenJet>();
    ASSERT_EQ(wrecks.size(), 1u);
    EXPECT_LT(Distance(dynamic_cast<Engine::Component&>(*wrecks[0]).Owner().Position(), surface), 1);
}

TEST_F(AircraftTest, ShowsTheMostRecentPaintJob) {
    // The decal and the patterns are passed on as pointers, so they must outlive the changes that
    // use them.
    const auto decal = Engine::FromJson<Decal>(R"({"id": "bullseye", "icon": "decal-bullseye"})");
    const auto camouflage = Engine::FromJson<Pattern>(R"({"id": "camo", "textureReference": "paintjob-camo"})"),
               other = Engine::FromJson<Pattern>(R"({"id": "other", "textureReference": "paintjob-other"})");
    auto& paint = *Look().Get<AircraftCustomization>();
    // Runs empty frames until the change is done and returns the pixels of the baked texture, so
    // that results can be compared exactly.
    const auto change = [&](std::vector<const Decal*> decals, const PaintJob* paintJob) {
        auto changing = paint.ChangeCustomization(std::move(decals), paintJob);
        while (!changing.Done()) arena.world.RunFrame(0);
        return Engine::ReadPicture(*paint.BakedAlbedo()).pixels;
    };
    EXPECT_FALSE(paint.BakedAlbedo());
    const auto own = change({&decal}, nullptr), camouflaged = change({}, &camouflage);
    EXPECT_NE(own, camouflaged);
    // Starts a change without waiting for it and then asks for another. The later request must
    // win, even when the earlier one finishes after it.
    auto overtaken = paint.ChangeCustomization({}, &other);
    EXPECT_EQ(change({}, &camouflage), camouflaged);
    while (!overtaken.Done()) arena.world.RunFrame(0);
    EXPECT_EQ(Engine::ReadPicture(*paint.BakedAlbedo()).pixels, camouflaged);
    Shoot("painted");
    EXPECT_NE(change({}, nullptr), own);  // The decal is removed again.
}

TEST_F(AircraftTest, ReleasesShapesOfAircraftThatAreNotShown) {
    // Weak pointers watch the shapes without keeping them alive. The jet of the fixture still uses
    // "dart", whereas "wasp" was only asked for here and has no user.
    const std::weak_ptr shown = AircraftShape::Of("dart").weak_from_this(),
                        seen = AircraftShape::Of("wasp").weak_from_this();
    AircraftShape::ForgetUnused();
    EXPECT_FALSE(shown.expired());
    EXPECT_TRUE(seen.expired());
}

TEST_F(AircraftTest, CanPreviewAPatternOverItsPaintJob) {
    AircraftPaintjobsCollection patterns;
    Engine::ReadJson(Engine::ContentJson("collections/aircraftpaintjobs"), patterns);
    patterns.Initialize();
    const auto& visuals = *jet->AircraftModel()->Get<GameplayAircraftVisualsController>();
    // No time passes between these pictures, so whole images can be compared pixel by pixel.
    const Picture plain = Shoot("plain");
    visuals.SetPaintjobData(patterns.GetPaintjobById("hazard"));
    EXPECT_NE(Shoot("hazard").pixels, plain.pixels);
    // With a strength of 0 the pattern must vanish completely and leave the original paint.
    visuals.SetPaintjobData({.painjobStrength = 0});
    EXPECT_EQ(Shoot("plain again").pixels, plain.pixels);
}

TEST_F(AircraftTest, ShowsSpeedStreaksOnlyAtHighThrust) {
    const Engine::Entity& streaks = *jet->AircraftModel()->Find("Speed streaks");
    auto& controls = jet->Get<InputComponent>()->buffer;
    // Just too little thrust for the streaks. At 0.9 they appear, but still faintly, with an
    // opacity of 0.15.
    controls.thrust = 0.79f;
    Run(Frame);
    EXPECT_FALSE(streaks.ActiveSelf());
    controls.thrust = 0.9f;
    Run(Frame);
    EXPECT_TRUE(streaks.ActiveSelf());
    EXPECT_NEAR(streaks.Get<Engine::ParticleSystem>()->startColor.a, 0.15f, 1e-3);
    // The pause hides the streaks at once, without a frame and although the thrust is still 0.9.
    jet->SetPause(true);
    EXPECT_FALSE(streaks.ActiveSelf());
}

}  // namespace Stratolance::Match
