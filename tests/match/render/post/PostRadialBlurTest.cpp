/*
 * Checks the vignette and the radial blur by the colours of single pixels in a 128 × 128 picture.
 * The fixture sets up a camera with its effects and a dark post as the camera's child. Tests
 * change a setting and then call At, which renders a new frame, so each colour shows the settings
 * of that moment. Colours to compare with must therefore be read before a change.
 */
#include "match/render/post/PostRadialBlur.h"

#include <gtest/gtest.h>

#include "engine/render/GraphicsDevice.h"
#include "engine/render/PictureFile.h"
#include "engine/render/Renderer.h"
#include "engine/world/World.h"
#include "match/render/post/JetCameraEffects.h"

using namespace Stratolance::Match;
using Engine::Color;

namespace {
/// A black post in front of a grey background.
struct PostRadialBlurTest : testing::Test {
    Engine::World world{{.content = "content"}};
    Engine::Entity* eye = nullptr;
    JetCameraEffects* effects = nullptr;

    PostRadialBlurTest() {
        Engine::GraphicsDevice::OpenOffscreen(world, 128, 128);
        eye = &Engine::Entity::Create("Camera");
        auto& camera = eye->Add<Engine::Camera>();
        camera.clearMode = Engine::ClearMode::Color;
        camera.background = {0.5f, 0.5f, 0.5f, 1};
        effects = &eye->Add<JetCameraEffects>();
        Engine::Entity& wall = Engine::Entity::Create("Post", eye);
        wall.SetLocalPosition({0, 0, 5});
        wall.SetLocalScale({0.2f, 20, 0.1f});
        auto& renderer = wall.Add<Engine::MeshRenderer>();
        renderer.mesh = Engine::Mesh::Cube();
        renderer.SetSharedMaterial(Engine::Material::Create("Lit"));
        renderer.OwnMaterial().Set("_BaseColor", Color::Black);
    }

    // The frame has to run before the screenshot, or the picture would still show the earlier
    // settings.
    Color At(int x, int y) {
        world.RunFrame(0);
        return Engine::UnpackColor(Engine::TakeScreenshot().At(x, y));
    }
};
}  // namespace

TEST_F(PostRadialBlurTest, TheVignetteDarkensOnlyTheBorder) {
    // The second pixel is 24 to the left of the centre, on the grey background beside the post.
    const Color corner = At(2, 2), side = At(40, 64);
    effects->SetVignette(true);
    EXPECT_LT(At(2, 2).g, corner.g - 0.05f);
    EXPECT_NEAR(At(40, 64).g, side.g, 0.01f);
    effects->SetVignette(false);
    EXPECT_NEAR(At(2, 2).g, corner.g, 0.01f);
}

TEST_F(PostRadialBlurTest, BlursOnlyTheBorder) {
    effects->SetRadialBlur(true);
    effects->SetRadialBlurStrength(0.4f, 0);
    auto& blur = *eye->Get<Engine::Volume>()->Find<PostRadialBlur>();
    blur.length.Set(100);
    // The blur runs outwards from the centre. It smears edges across that direction, but not the sides of a post
    // through the centre.
    eye->GetWorld().RunFrame(0);
    const Color middle = At(64, 64);
    EXPECT_LT(middle.g, 0.2f);

    Engine::Entity& post = *eye->Find("Post");
    post.SetLocalPosition({1.9f, 0, 5});  // The post's sides now lie across the blur.
    // Projects the post's new place onto the screen: 0.57735 is tan(30°), for a field of view of
    // 60°. 64 × 1.9 / 5 / 0.57735 is about 42, so x is 106, in the middle of the post.
    const int x = 64 + int(128 / 2 * 1.9f / 5 / 0.57735f);
    const float blurred = At(x, 64).g;
    blur.on.Set(false);
    const float sharp = At(x, 64).g;
    // The sharp post is black here. The blur mixes in the grey from both sides, which makes the
    // pixel brighter.
    EXPECT_GT(blurred, sharp + 0.05f);
}

TEST_F(PostRadialBlurTest, HasNoEffectWithoutALength) {
    PostRadialBlur blur;
    blur.on.Set(true);
    EXPECT_TRUE(blur.IsActive());
    blur.length.Set(0);
    EXPECT_FALSE(blur.IsActive());
}
