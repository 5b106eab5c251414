/*
 * Renders effects offscreen and judges them by the colours in the pictures and by the state of the
 * effect entities. The fixture replaces the arena's pools with those of another template and
 * builds an island with a camera. Tests alternate between Run, which lets time pass with the
 * camera off, and Shoot, which switches it on and takes a picture without time passing. Pooled
 * effects are also checked for their return and for a clean second use.
 */
#include <gmock/gmock.h>

#include "art/JetModel.h"
#include "engine/render/GraphicsDevice.h"
#include "match/jets/effects/BrokenJetSystem.h"
#include "match/jets/effects/ParticleEffect.h"
#include "match/jets/weapons/WeaponArena.h"
#include "showroom/Island.h"

namespace Stratolance::Match {

using Engine::Picture;
using Engine::Vector3;

/// Draws a fight. To save the pictures, set EFFECT_PICTURES to a folder.
struct EffectsTest : testing::Test {
    static constexpr float Frame = 1.0f / 60;
    const char* folder = std::getenv("EFFECT_PICTURES");
    // Small pictures are enough for the checks. Only saved ones are large.
    const int width = folder ? 1280 : 320, height = folder ? 720 : 180;
    WeaponArena arena;
    IslandScene::Island island;
    JetSystemsController* enemy = nullptr;

    EffectsTest() {
        Engine::GraphicsDevice::OpenOffscreen(arena.world, width, height);
        // The old pools go first, so that the arena has a single collection when the new one is
        // made.
        arena.pools->Owner().DestroyNow();
        arena.pools = Engine::MakeFromTemplate("match/PoolsShown").Get<TemplatePoolCollection>();
        island = IslandScene::Build({.groundPicture = folder ? 2048 : 64, .skySide = folder ? 512 : 16});
        enemy = &arena.AddJet(Team::TeamId2, {0, 1000, 0});
        // Without physics the jet stays at this place, where the island's model of a jet is put as
        // well.
        enemy->Get<PhysicsSystem>()->SetEnabled(false);
        island.jet.root->SetPlace(enemy->Owner().Position(), {});
        island.wing.root->SetActive(false);
    }
    void LookFrom(Vector3 eye, Vector3 at) {
        island.camera->Owner().SetPosition(eye);
        island.camera->Owner().LookAt(at);
    }
    Picture Shoot(const std::string& name) {
        island.camera->SetEnabled(true);
        // A frame of zero length draws the scene as it is, so several pictures can show the same
        // moment.
        arena.world.RunFrame(0);
        const Picture picture = Engine::TakeScreenshot();
        if (folder) SavePicture(picture, std::filesystem::path(folder) / (name + ".png"));
        return picture;
    }
    // Rounds up to whole frames: 0.02 seconds take two frames of 1/60. Zero seconds run none.
    void Run(float seconds) {
        island.camera->SetEnabled(false);
        for (float time = 0; time < seconds; time += Frame) arena.world.RunFrame(Frame);
    }
    /// Returns the colour in the middle of the picture.
    static Engine::Color Middle(const Picture& picture) {
        return Engine::UnpackColor(picture.At(picture.width / 2, picture.height / 2));
    }
};

TEST_F(EffectsTest, BulletsAreVisible) {
    LookFrom({20, 1000, -300}, {0, 1000, -300});
    const Picture before = Shoot("sky");
    // Starts 30 short of the point in the middle of the picture and flies across the view.
    arena.FireBullet({0, 1000, -330}, {0, 0, 1});
    Run(0.05f);
    EXPECT_GT(Middle(Shoot("tracer")).r, Middle(before).r + 0.1f);
}

TEST_F(EffectsTest, MissilesTrailSmokeAndExplode) {
    enemy->healthComponent->SetForceInvulnerable(true);
    // Without a target the missile flies straight from z = -1000 towards the enemy at z = 0.
    auto& missile = arena.FireMissile("missile_strong_2", {0, 1000, -1000}, {0, 0, 1}, nullptr);
    auto& animation = *missile.Get<MissileAnimationSystem>();
    animation.Initialize(arena.pools->MissileTrail().Get("missile_strong_2", missile));
    animation.SetEnabled(true);
    animation.Show();
    // Looks from the side at a point 200 along the missile's way.
    LookFrom({60, 1000, -800}, {0, 1000, -800});
    const Picture before = Shoot("sky");
    Run(1);
    EXPECT_NE(Middle(Shoot("smoke")), Middle(before)) << "the missile has left smoke here";

    const Engine::Entity& body = *missile.Owner().Find("Effects");
    // The loop below waits for the effects to switch off. If they had never been on, it would end
    // at once and prove nothing.
    ASSERT_TRUE(body.ActiveSelf());
    while (body.ActiveSelf()) arena.world.RunFrame(Frame);
    LookFrom(missile.Owner().Position() + Vector3{60, 0, 0}, missile.Owner().Position());
    Run(0.5f);
    const Picture explosion = Shoot("explosion");
    int fire = 0;
    for (uint32_t pixel : explosion.pixels) {
        const Engine::Color color = Engine::UnpackColor(pixel);
        // Counts pixels that are clearly more red than blue, as the comparison adds 0 or 1.
        fire += color.r > color.b + 0.3f;
    }
    // Half a percent of the picture: 288 of the 57600 pixels at 320 by 180.
    EXPECT_GT(fire, width * height / 200);

    Run(6);
    EXPECT_TRUE(arena.world.FindAll<ParticleEffect>().empty()) << "all effects have returned to their pools";
}

TEST_F(EffectsTest, SeveralExplosionsDontFlashLikeAStroboscope) {
    const auto explode = [&](Vector3 place) {
        auto& missile = arena.FireMissile("missile_default", place, {0, 0, 1}, nullptr);
        missile.Get<MissileAnimationSystem>()->SetEnabled(true);
        missile.Explode();
        int bright = 0;
        for (auto* explosion : arena.world.FindAll<AerialExplosion>()) {
            // Counts the explosions at exactly this place whose flash is on, so that earlier ones
            // elsewhere don't matter.
            bright += explosion->Owner().Position() == place && explosion->Owner().Find("Flash")->ActiveSelf();
        }
        return bright;
    };
    EXPECT_EQ(explode({0, 1000, 0}), 1);
    EXPECT_EQ(explode({0, 1000, 800}), 1) << "far away from the other";
    Run(0.2f);
    // Only 20 away from the explosion of 0.2 seconds ago, so this one must not flash. After six
    // seconds, one just as near flashes again.
    EXPECT_EQ(explode({0, 1000, 780}), 0);
    Run(6);
    EXPECT_EQ(explode({0, 1000, 790}), 1) << "explosions are reused";
}

TEST_F(EffectsTest, WrecksFallApartAndAreReused) {
    const auto aircraft = Art::JetModel(Art::JetRecipe::For("titan")).levels.back().front().mesh;
    // Takes a wreck from the pool and sets its place, speed and mesh before it becomes active. The
    // entity is returned so that its address shows whether it was reused.
    auto fall = [&](float seconds) -> Engine::Entity& {
        auto* wreck = arena.pools->BrokenJet().Get();
        // A cast to a reference throws if the type doesn't fit, so no check for null is needed.
        auto& entity = dynamic_cast<Engine::Component&>(*wreck).Owner();
        entity.SetPosition({0, 1000, 0});
        wreck->SetVelocity({0, 500, 100});
        dynamic_cast<BrokenJetSystem&>(*wreck).SetAircraft(aircraft, nullptr);
        entity.SetActive(true);
        Run(seconds);
        return entity;
    };
    auto span = [](const Engine::Entity& wreck) {
        return Distance(wreck.Find("Nose")->Position(), wreck.Find("Tail")->Position());
    };
    // No frame has run yet, so this is the distance between nose and tail in one piece.
    Engine::Entity& wreck = fall(0);
    const float whole = span(wreck);
    EXPECT_GT(whole, 5);
    Run(2);
    EXPECT_GT(span(wreck), whole + 5);
    // The upward speed of 500 alone would lead to 2000, but the wreck has fallen to 800. Forward
    // it keeps its speed: 2 seconds at 100 give 200.
    EXPECT_NEAR(wreck.Position().y, 800, 5);
    EXPECT_NEAR(wreck.Position().z, 200, 5);
    LookFrom({90, 1015, -40}, wreck.Position());
    Shoot("wreck");
    // A trail without a mesh has nothing left to draw.
    const auto smokes = [&] { return wreck.GetInChildren<Engine::TrailRenderer>()->GetMesh() != nullptr; };
    EXPECT_TRUE(smokes());
    // The wreck is now 4.9 seconds old and must still be there. At 5.1 seconds it must be gone.
    Run(2.9f);
    EXPECT_TRUE(wreck.ActiveSelf());
    EXPECT_FALSE(smokes()) << "the trail fades before the wreck vanishes";
    Run(0.2f);
    EXPECT_FALSE(wreck.ActiveSelf());
    EXPECT_EQ(&fall(0.5f), &wreck);
    EXPECT_TRUE(smokes());
    Run(5);
    EXPECT_EQ(&fall(0), &wreck);
    // The parts moved away from each other in the last fall and must be back in their places.
    EXPECT_NEAR(span(wreck), whole, 0.1f);
}

}  // namespace Stratolance::Match
