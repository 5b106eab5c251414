/*
 * Runs random sequences of screen actions through a SceneWireframe and checks that no screen or
 * view outlives it. Chaos is the factory the wireframe gets its screens from; the screens count
 * themselves in alive and enter themselves in the list from which Act picks its targets. Their
 * callbacks call MayAct, which can start another action inside the one that is running. The seed
 * drives the choices made here, and a failed assertion prints it, so that the run can be repeated.
 */
#include <gtest/gtest.h>

#include "core/audio/AudioManager.h"
#include "engine/ui/Canvas.h"
#include "support/LogLines.h"
#include "ui/framework/AttachableViewController.h"
#include "ui/framework/SceneWireframe.h"

using namespace Stratolance;

namespace {
/// Opens and closes screens at random, also while others are being opened or closed. Whatever happens, no screen may be
/// left at the end, and the next root screen must work.
struct Chaos : IBasicViewControllerFactory {
    struct ScreenView : AttachableView {
        CompositionMode mode = CompositionMode::Popup;
        CompositionMode GetCompositionMode() const override { return mode; }
    };
    // Base is the plain ViewController or one of the special interfaces the factory has to return,
    // so that all kinds of screens share the same random behaviour.
    template <class Base>
    struct Screen : ViewControllerImplementation<ScreenView, Base> {
        explicit Screen(Chaos& chaos) : chaos(chaos) {
            ++chaos.alive;
            if (chaos.random.Range(0, 2) == 0) this->view->mode = CompositionMode::Fullscreen;
            chaos.screens.push_back(this);
            this->AfterDismiss.Add([this] { this->chaos.MayAct(); });
        }
        ~Screen() override { --chaos.alive; }
        void Present() override { Use(); }
        void Dismiss() override { Use(); }
        void Back() override {
            // Dismisses the screen from the callback of Hide, so other actions may have happened
            // to it in between.
            this->view->RegularView::Hide([this] { this->SelfDismiss(); });
        }
        void Use() {
            // Called just to touch the view: if the view has been destroyed, this throws the
            // std::logic_error that the test catches.
            this->view->Name();
            chaos.MayAct();
        }
        Chaos& chaos;
    };
    struct Chat : Screen<IChatViewController> {
        using Screen::Screen;
        void Show() override {}
    };
    struct Toast : Screen<IToastViewController> {
        using Screen::Screen;
        void DisplayToast(const std::string&, float, float) override {}
    };
    struct Loading : Screen<ILoadingViewController> {
        using Screen::Screen;
        void SetupLoadProgress(std::shared_ptr<ILoadProgress>) override {}
        void SetupProgressMessage(const std::string&, std::shared_ptr<ILoadProgress>) override {}
        void ForceCompletion(std::function<void()> callback) override { callback(); }
    };

    explicit Chaos(uint64_t seed) : random(seed) {
        Support::LogLines::Of(world);
        AudioManager::Create();
        world.GetScenes().Define("Next", [](Engine::Scene&) {});
    }
    std::unique_ptr<IChatViewController> CreateChatViewController() override { return std::make_unique<Chat>(*this); }
    std::unique_ptr<ViewController> CreateCrosshairViewController(SceneWireframe&) override { return Make(); }
    std::unique_ptr<IToastViewController> CreateToastViewController() override {
        return std::make_unique<Toast>(*this);
    }
    std::unique_ptr<ViewController> CreateArmsRaceToastViewController() override { return Make(); }
    std::unique_ptr<ILoadingViewController> CreateLoadingViewController() override {
        return std::make_unique<Loading>(*this);
    }
    std::unique_ptr<ViewController> Make() { return std::make_unique<Screen<ViewController>>(*this); }

    void MayAct() {
        // At depth 0 no action is running, so callbacks during frames or the final check start
        // nothing. Within an action, one call in six acts, down to a fourth level, which ends the
        // recursion.
        if (depth == 0 || depth > 3 || random.Range(0, 6) > 0) return;
        Act();
    }
    void Act() {
        // Lowers the depth again even if the action throws. Otherwise later callbacks would see a
        // wrong depth.
        struct Deeper {
            int& depth;
            explicit Deeper(int& depth) : depth(++depth) {}
            ~Deeper() { --depth; }
        } deeper(depth);
        // References to destroyed screens have become empty. Removing them leaves living screens
        // to choose from.
        std::erase_if(screens, [](auto& one) { return !one; });
        // The upper limit is excluded, so this gives 0 to 13. Values below 6 concern the wireframe
        // or the scene, 6 to 8 present a child, and 9 to 13 stand for one action each.
        const int what = random.Range(0, 14);
        // A new root screen is presented just from the outermost action, not from inside a
        // callback.
        if (what == 0 && depth == 1) wireframe->PresentViewController(Make());
        if (what == 1)
            wireframe->TopMostViewController() ? wireframe->TopMostViewController()->OnAppBackKeyPressed() : void();
        if (what == 2) wireframe->PresentLoadingView("it");
        if (what == 3) wireframe->DismissLoading("it");
        if (what == 4) wireframe->PresentToastView();
        if (what == 5 && random.Range(0, 6) == 0) world.GetScenes().Load("Next");
        if (what < 6 || screens.empty()) return;
        // Refers to the screen and not to its place in the list, because nested actions can change
        // the list.
        ViewController& screen = *screens[size_t(random.Range(0, int(screens.size())))];
        if (what < 9) screen.PresentViewController(Make());
        if (what == 9) screen.AttachViewController(Make());
        if (what == 10) screen.SelfDismiss();
        if (what == 11) screen.DismissPresentedViewController();
        if (what == 12) screen.DismissAttachedControllers();
        // Destroys the view's object at once, without telling the controller first.
        if (what == 13 && screen.View()) screen.View()->Owner().DestroyNow();
    }

    Engine::World world{{.content = "content"}};
    Engine::Random random;
    std::vector<Engine::Ref<ViewController>> screens;
    int alive = 0, depth = 0;
    // Declared last, so that it is created after the members its screens use and ends before them.
    // Screens still change alive in their destructors.
    std::unique_ptr<SceneWireframe> wireframe = std::make_unique<SceneWireframe>(*this);
};
}  // namespace

TEST(Screens, RandomOrderOfActionsLeavesNothingBehind) {
    for (uint64_t seed = 1; seed <= 150; ++seed) {
        Chaos chaos(seed);
        for (int step = 0; step < 200; ++step) {
            try {
                chaos.Act();
            } catch (const std::logic_error&) {  // Thrown when a screen uses a view that has been destroyed.
            }
            // Every third step runs a frame, in turn a short one and a long one: 0.02 s at step 0,
            // 0.3 s at step 3. Actions in between pile up within one frame.
            if (step % 3 == 0) chaos.world.RunFrame(step % 2 == 0 ? 0.02 : 0.3);
        }
        chaos.world.RunFrame(0.02);
        chaos.world.RunFrame(0.02);
        chaos.wireframe->PresentViewController(chaos.Make());
        // Make adds each screen at the end of the list, and at depth 0 the callbacks add no
        // others, so the last one is the new root.
        Engine::Ref<ViewController> root = chaos.screens.back();
        chaos.world.RunFor(1);
        ASSERT_TRUE(root && root->Canvas()->Owner().ActiveInHierarchy()) << seed;
        chaos.wireframe.reset();
        chaos.world.RunFrame(0.02);
        chaos.world.RunFrame(0.02);
        ASSERT_EQ(chaos.alive, 0) << seed;
        ASSERT_TRUE(chaos.world.FindAll<Chaos::ScreenView>(true).empty()) << seed;
    }
}
