/*
 * Checks which overlay camera a base camera draws while overlays are switched on and off and views
 * open and close. The newest enabled overlay wins, a fullscreen view removes it, and an open popup
 * keeps the state from before it opened. The order of the Show and Hide calls therefore matters as
 * much as which views are open.
 */
#include "match/render/cameras/CameraStack.h"

#include <gtest/gtest.h>

#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "match/render/cameras/CameraQualitySetup.h"
#include "ui/framework/RegularView.h"

using namespace Stratolance;
using namespace Stratolance::Match;

namespace {
template <CompositionMode Mode>
struct StackView final : RegularView {
    CompositionMode GetCompositionMode() const override { return Mode; }
};

struct CameraStackTest : testing::Test {
    Engine::World world;
    CameraStackOverlay* MakeOverlay(const char* name) {
        Engine::Entity& entity = Engine::Entity::Create(name);
        entity.Add<Engine::Camera>();
        return &entity.Add<CameraStackOverlay>();
    }
    template <CompositionMode Mode>
    View& MakeView() {
        // The entity is deactivated before the view is added, so a view counts as open only after
        // Show.
        Engine::Entity& entity = Engine::Entity::Create("View");
        entity.SetActive(false);
        return entity.Add<StackView<Mode>>();
    }
    void Show(View& view) { view.Owner().SetActive(true); }
    void Hide(View& view) { view.Owner().SetActive(false); }
};

TEST_F(CameraStackTest, DrawsTheNewestOverlayUnlessAViewCoversTheScreen) {
    MakeOverlay("Before there is a base");  // This overlay has no base camera, so it is never drawn.
    Engine::Entity& entity = Engine::Entity::Create("Base");
    auto& camera = entity.Add<Engine::Camera>();
    entity.Add<CameraStackBase>();
    auto over = [&] { return camera.overlay ? camera.overlay->Owner().Name() : ""; };
    EXPECT_EQ(over(), "");

    MakeOverlay("A");
    CameraStackOverlay* b = MakeOverlay("B");
    EXPECT_EQ(over(), "B");
    b->SetEnabled(false);
    EXPECT_EQ(over(), "A");
    b->SetEnabled(true);
    EXPECT_EQ(over(), "B");

    View& full = MakeView<CompositionMode::Fullscreen>();
    View& popup = MakeView<CompositionMode::Popup>();
    View& toast = MakeView<CompositionMode::Overlay>();
    Show(toast);
    EXPECT_EQ(over(), "B");
    Show(full);
    EXPECT_EQ(over(), "");
    // The popup opens while the fullscreen view hides the overlays, so they stay hidden after that
    // view has closed below it. B is disabled in the meantime, which is why A appears at the end.
    Show(popup);
    b->SetEnabled(false);
    Hide(full);
    Hide(toast);
    EXPECT_EQ(over(), "") << "a popup is still open";
    Hide(popup);
    EXPECT_EQ(over(), "A");

    // The same two views in the opposite order: A was drawn when the popup opened, so it stays
    // even with a fullscreen view on top.
    Show(popup);
    Show(full);
    EXPECT_EQ(over(), "A") << "a view on top of a popup doesn't affect the cameras";
}
TEST(Replace, DrawsACameraWithAnotherShader) {
    Engine::World world{{.content = "content"}};
    Engine::Entity& eye = Engine::MakeEntity(
        Engine::ParseJson(R"({"components": ["Camera", {"type": "replace", "replacement": "Lit"}]})"),
        world.GetScenes().Active(), nullptr, "test");
    EXPECT_EQ(eye.Get<Engine::Camera>()->Replacement(), Engine::Shader::Find("Lit"));
    // Disabling the component has to take the shader off the camera again.
    eye.Get<replace>()->SetEnabled(false);
    EXPECT_FALSE(eye.Get<Engine::Camera>()->Replacement());
}

}  // namespace
