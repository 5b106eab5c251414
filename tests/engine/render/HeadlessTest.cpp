/*
 * Checks cameras, culling, detail levels, materials, volumes, particles and picture files without
 * a window. Tests based on HeadlessTest get a fresh World each and open no device; the particle
 * test opens a small offscreen one, because particles exist only with a device. The picture tests
 * need no World at all.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Lighting.h"
#include "engine/render/Particles.h"
#include "engine/render/PictureFile.h"
#include "engine/render/Quality.h"
#include "engine/render/Volume.h"
#include "engine/world/World.h"

using namespace Engine;
using testing::ElementsAre;

namespace {
void ExpectNear(Vector3 a, Vector3 b) {
    EXPECT_LT(Distance(a, b), 1e-2f) << a.x << " " << a.y << " " << a.z << " instead of " << b.x << " " << b.y << " "
                                     << b.z;
}

/// Tests what works without a graphics device, as on a match server.
struct HeadlessTest : testing::Test {
    World world{{.content = "content"}};
};

TEST_F(HeadlessTest, CamerasMapPointsToTheScreenAndBack) {
    EXPECT_EQ(Camera::Main(), nullptr);
    auto& camera = Entity::Create("Camera").Add<Camera>();
    EXPECT_EQ(Camera::Main(), &camera);
    camera.Owner().SetPosition({0, 0, -10});
    // The origin lies straight ahead, so it maps to the middle of the screen, and z holds the
    // distance of 10. Further right and up means larger x and y, and a point behind the camera
    // gets a negative z.
    ExpectNear(camera.WorldToScreen({0, 0, 0}), {640, 360, 10});
    EXPECT_GT(camera.WorldToScreen({1, 1, 0}).x, 640);
    EXPECT_GT(camera.WorldToScreen({1, 1, 0}).y, 360);
    EXPECT_LT(camera.WorldToScreen({0, 0, -20}).z, 0);
    camera.Owner().SetRotation(Quaternion::Euler(12, 34, 5));
    // A size of 0 stands for perspective and 8 for an orthographic view. The mapping has to be
    // reversible in both.
    for (float size : {0.0f, 8.0f}) {
        camera.orthographicSize = size;
        Vector3 point = camera.Owner().TransformPoint({2, -3, 25});
        ExpectNear(camera.ScreenToWorld(camera.WorldToScreen(point)), point);
    }
}

TEST_F(HeadlessTest, BorrowedTexturesKeepTheirRoleInEachFrame) {
    GraphicsDevice& device = GraphicsDevice::Of(world);
    std::vector<const Texture*> depth, copy;
    for (int frame = 0; frame < 2; ++frame) {
        auto first = device.Borrow({}), second = device.Borrow({});
        depth.push_back(first.get());
        copy.push_back(second.get());
        // Gives the textures back in reverse order. Both were requested with the same description,
        // so only this order lets the first request of the next frame receive the same texture
        // again.
        device.GiveBack(std::move(second));
        device.GiveBack(std::move(first));
    }
    EXPECT_EQ(depth[0], depth[1]);
    EXPECT_EQ(copy[0], copy[1]);
}

TEST_F(HeadlessTest, VisibilityQueriesReturnTheSpheresInView) {
    auto& camera = Entity::Create("Camera").Add<Camera>();
    camera.farPlane = 100;
    VisibilityQuery query;
    // The third sphere is centred beyond the far plane but reaches back to 104 - 5 = 99, so it
    // counts as visible, while the fourth ends at 105. The last one surrounds the camera itself.
    query.spheres = {{{0, 0, 50}, 1},  {{0, 0, -50}, 1},  {{0, 0, 104}, 5},
                     {{0, 0, 110}, 5}, {{100, 0, 50}, 1}, {{0, 0, 0}, 1}};
    std::vector<int> visible;
    query.Find(camera, visible);
    EXPECT_THAT(visible, ElementsAre(0, 2, 5));
}

TEST_F(HeadlessTest, LevelsOfDetailDependOnTheSizeOnScreen) {
    auto& camera = Entity::Create("Camera").Add<Camera>();
    auto& group = Entity::Create("Jet").Add<LodGroup>();
    group.SetLevels({{0.5f, {}}, {0.1f, {}}});
    auto levelAt = [&](float distance) {
        group.Owner().SetPosition({0, 0, distance});
        return group.LevelFor(camera);
    };
    EXPECT_EQ(levelAt(2), 0);
    EXPECT_EQ(levelAt(10), 1);
    // Below the limit of the last level there is none to show, which is reported as -1.
    EXPECT_EQ(levelAt(40), -1);
    // A narrower view makes the jet larger on screen, so the same distance of 40 gets a level
    // again.
    camera.fieldOfView = 10;
    EXPECT_EQ(levelAt(40), 1);
}

TEST_F(HeadlessTest, ClonesLookLikeTheirOriginal) {
    auto& original = Entity::Create("Jet").Add<MeshRenderer>();
    original.mesh = Mesh::Cube();
    original.SetSharedMaterial(FromJson<std::shared_ptr<Material>>(std::string_view(
        R"({"shader": "Particle", "keywords": ["_DISC"], "values": {"_TintColor": "#FF0000", "_Brightness": 2}})")));
    Block block;
    block.Set("_Brightness", 3.0f);
    original.SetBlock(block);
    auto& group = original.Owner().Add<LodGroup>();
    group.SetLevels({{0.1f, {&original}}});

    Entity& copy = original.Owner().Clone();
    auto& renderer = *copy.Get<MeshRenderer>();
    EXPECT_EQ(renderer.mesh, original.mesh);
    EXPECT_EQ(renderer.SharedMaterial(), original.SharedMaterial());
    EXPECT_EQ(renderer.GetBlock().GetFloat("_Brightness"), 3.0f);
    // The reference inside the group has to point to the renderer of the copy, or the clone would
    // switch the original's renderer.
    EXPECT_EQ(copy.Get<LodGroup>()->Levels()[0].renderers[0], &renderer);

    // Gives the renderer a private copy of its material, so that changes no longer reach the
    // original. The brightness in it is still 2, because the 3 belongs to the block and not to the
    // material.
    Material& own = renderer.OwnMaterial();
    EXPECT_EQ(&own, renderer.SharedMaterial().get());
    EXPECT_NE(renderer.SharedMaterial(), original.SharedMaterial());
    EXPECT_TRUE(own.HasKeyword("_DISC"));
    EXPECT_EQ(own.GetColor("_TintColor"), (Color{1, 0, 0, 1}));
    EXPECT_EQ(own.GetFloat("_Brightness"), 2.0f);
    EXPECT_EQ(own.Queue(), 3000);
}

// Each value gets a reference to the struct that holds it, then its default and, for numbers, the
// lower and upper limit.
struct Blur final : VolumeSettings {
    VolumeValue<float> strength{*this, 2, 0, 10};
    VolumeValue<bool> on{*this, false};
};

TEST_F(HeadlessTest, VolumesBlendTheirOverrides) {
    auto& stack = VolumeStack::Current();
    EXPECT_EQ(stack.Get<Blur>().strength, 2.0f);
    auto& high = Entity::Create("High").Add<Volume>();
    high.priority = 1;
    high.weight = 0.5f;
    // Switching the volume off and on again must neither lose it nor count it twice.
    high.SetEnabled(false);
    high.SetEnabled(true);
    high.Add<Blur>().strength.Set(50);
    auto& low = Entity::Create("Low").Add<Volume>();
    low.Add<Blur>().strength.Set(4);
    // Asking for the same settings again must leave the strength set through the first call in
    // force.
    low.Add<Blur>().on.Set(true);
    EXPECT_EQ(stack.Get<Blur>().strength, 7.0f) << "half way from 4 to the upper limit, which is 10";
    EXPECT_TRUE(stack.Get<Blur>().on);
    low.SetEnabled(false);
    // Without the lower volume the blend starts from the default: half way from 2 to 10 is 6.
    // Nothing else overrides the switch, so it returns to false.
    EXPECT_EQ(stack.Get<Blur>().strength, 6.0f);
    EXPECT_FALSE(stack.Get<Blur>().on);
}

TEST_F(HeadlessTest, EffectsKeepTheirStateWithoutParticles) {
    auto& effect = Entity::Create("Smoke").Add<ParticleSystem>();
    auto& child = Entity::Create("Sparks", &effect.Owner()).Add<ParticleSystem>();
    EXPECT_TRUE(effect.Playing());
    effect.looping = false;
    effect.duration = 0.5f;
    world.RunFor(0.4);
    effect.Pause();
    EXPECT_TRUE(effect.Paused() && child.Paused());
    // Paused time doesn't count. Of the 0.5 s of the effect 0.4 have passed, so it still plays
    // after this second and ends during the 0.3 s that follow.
    world.RunFor(1);
    effect.Play();
    EXPECT_TRUE(effect.Playing());
    world.RunFor(0.3);
    EXPECT_FALSE(effect.Alive());
    EXPECT_TRUE(child.Playing()) << "this one loops";
    EXPECT_EQ(child.Count(), 0);
    // Reaches the child as well, which ends at once because it has no particles left to wait for.
    effect.StopEmitting();
    EXPECT_FALSE(child.Alive());
}

TEST(ParticleTest, TheSameSeedMovesParticlesTheSameWay) {
    World world{{.content = "content"}};
    GraphicsDevice::OpenOffscreen(world, 16, 16);
    auto make = [&](uint32_t seed) {
        auto& effect = Entity::Create("Smoke").Add<ParticleSystem>();
        effect.SetSeed(seed);
        effect.size = {1, 4};
        effect.speed = {1, 9};
        effect.rate = 100;
        effect.burst = 5;
        // Begins anew after the settings were changed, so that seed, rate and burst apply from the
        // first moment.
        effect.Restart();
        return &effect;
    };
    auto a = make(7), b = make(7), c = make(8);
    world.RunFor(0.5);
    auto place = [](ParticleSystem* effect) {
        Vector3 center;
        float radius = 0;
        effect->Sphere(center, radius);
        return center;
    };
    // The burst of 5 plus 100 per second for 0.5 s makes 55, so none may have expired yet.
    EXPECT_EQ(a->Count(), 55);
    EXPECT_EQ(place(a), place(b));
    EXPECT_NE(place(a), place(c));
    EXPECT_GT(place(a).z, 1) << "they fly forward";

    a->StopEmitting();
    // Particles that are already flying keep the effect alive until the last one has expired.
    // EmitAt still works after that.
    EXPECT_TRUE(a->Alive());
    world.RunFor(1.1);
    EXPECT_FALSE(a->Alive());
    a->EmitAt({50, 0, 0}, 3);
    EXPECT_EQ(a->Count(), 3);
    EXPECT_NEAR(place(a).x, 50, 1);
    a->Clear();
    EXPECT_EQ(a->Count(), 0);
}

TEST(PictureFileTest, PicturesAreWrittenAndReadBack) {
    Picture picture(3, 2, 0xFF336699);
    // Differs from the other pixels in its top byte too, which PNG has to keep exactly. JPEG is
    // lossy, so only a value close to the original is expected there.
    picture.At(0, 0) = 0x800000FF;
    auto png = EncodePng(picture);
    EXPECT_EQ(DecodePicture(png), picture);
    auto jpeg = DecodePicture(EncodeJpeg(Picture(16, 16, 0xFF336699), 95));
    ASSERT_TRUE(jpeg);
    EXPECT_NEAR(int(jpeg->At(8, 8) & 0xFF), 0x99, 3);
    // A file that is cut off gives no picture at all, not a partial one, and neither does empty
    // input.
    png.resize(png.size() / 2);
    EXPECT_EQ(DecodePicture(png), std::nullopt);
    EXPECT_EQ(DecodePicture({}), std::nullopt);

    // Claims a height and a width of 8000 pixels in a file of a few hundred bytes.
    auto boastful = EncodeJpeg(Picture(16, 16, 0xFF336699));
    const std::byte frame[] = {std::byte(0xFF), std::byte(0xC0)};
    // The marker of the frame header takes two bytes, its length two and the precision one, so the
    // height starts at offset 5 and the width follows it. Each has its high byte first: 31 * 256 +
    // 64 = 8000.
    auto size = std::ranges::search(boastful, frame).begin() + 5;
    std::ranges::copy(std::array{std::byte(31), std::byte(64), std::byte(31), std::byte(64)}, size);
    EXPECT_EQ(DecodePicture(boastful), std::nullopt);
}
}  // namespace
