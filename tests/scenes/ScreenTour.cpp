/*
 * Puts one screen with three buttons on a SceneWireframe, to show a popup, a toast and the loading
 * screen. ScreenTour sets up the services, then hands the wireframe a factory for its standing
 * views and the screen itself. The buttons' handlers call back into the wireframe. Outside of real
 * time a script of delayed calls clicks the same buttons, so both ways run through the same
 * handlers.
 */
#include "core/audio/AudioManager.h"
#include "data/match/ControllerInputData.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Tween.h"
#include "libs/localization/LocalizationManager.h"
#include "ui/framework/SceneWireframe.h"
#include "ui/framework/overlays/CrosshairView.h"
#include "ui/framework/overlays/LoadingView.h"
#include "ui/framework/overlays/ToastView.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;

namespace {
struct TourView final : RegularView {
    Engine::Ref<Engine::Text> titleText, messageText;
    Engine::Ref<Engine::Button> popupButton, toastButton, loadingButton;
    void Describe(Engine::Fields& fields) override {
        fields("titleText", titleText)("messageText", messageText)("popupButton", popupButton);
        fields("toastButton", toastButton)("loadingButton", loadingButton);
    }
};

// Made anew for each click, since PresentViewController takes ownership of what it is given.
std::unique_ptr<ViewController> TourPopup() {
    auto popup = std::make_unique<GenericPopupViewController>();
    popup->SetupTwoButtons({"LEAVE THE CLAN", "Do you really want to leave <color=#FFC23D>Night Owls</color>?"},
                           {GenericPopupButtonColor::White, "CANCEL", {}}, {GenericPopupButtonColor::Red, "LEAVE", {}},
                           [] {});
    return popup;
}

// The wireframe owns this screen once it is presented, so the reference back to it is to its own
// owner.
struct TourScreen final : ViewControllerImplementation<TourView> {
    explicit TourScreen(SceneWireframe& wireframe) : wireframe(wireframe) {}
    void Present() override {
        view->messageText->SetText(
            "A full screen of the framework. What stands on it can be tried out with the mouse, "
            "the keyboard or a gamepad.");
        // The handlers capture this, so their subscriptions are kept with the controller and must
        // not outlive it.
        subscriptions += view->popupButton->OnClick.Subscribe([this] { PresentViewController(TourPopup()); });
        subscriptions += view->toastButton->OnClick.Subscribe([this] { wireframe.DisplayToast("Settings saved"); });
        subscriptions += view->loadingButton->OnClick.Subscribe([this] {
            // The key "tour" ties this call to DismissLoading below; both have to name the same
            // one.
            wireframe.PresentLoadingView("tour");
            wireframe.ShowProgressMessage("downloadingAssets");
            // Clicked by the script at 4 seconds, the loading screen is dismissed at about 7,
            // which is frame 420.
            Engine::CallLater(*view, 3, [this] { wireframe.DismissLoading("tour"); });
        });
    }
    SceneWireframe& wireframe;
};

// There is no chat and no arms race toast in the tour, so a caller gets null for these two.
struct TourFactory final : IBasicViewControllerFactory {
    std::unique_ptr<IChatViewController> CreateChatViewController() override { return nullptr; }
    std::unique_ptr<ViewController> CreateCrosshairViewController(SceneWireframe& wireframe) override {
        return std::make_unique<CrosshairViewController>(wireframe);
    }
    std::unique_ptr<IToastViewController> CreateToastViewController() override {
        return std::make_unique<ToastViewController>();
    }
    std::unique_ptr<ViewController> CreateArmsRaceToastViewController() override { return nullptr; }
    std::unique_ptr<ILoadingViewController> CreateLoadingViewController() override {
        return std::make_unique<LoadingViewController>();
    }
};

/// The view framework with a screen, popups, toasts, the loading screen and a gamepad's cursor. By itself it presses
/// its buttons one after the other, so that pictures of different frames show everything: 60 frames are a second.
class ScreenTour final : public Engine::Component {
public:
    void OnCreate() override {
        // Texts, audio and the controller setting come before the wireframe, so that they are in
        // place when it builds its views.
        auto& texts = Engine::Entity::Create("Texts").Add<LocalizationManager>();
        texts.Initialize();
        texts.StartLoadLanguageStrings({});
        AudioManager::Initialize();
        Settings::ControllerSupportOn = true;
        configuration.Load({.enabled = true});
        wireframe = std::make_unique<SceneWireframe>(factory);
        auto screen = std::make_unique<TourScreen>(*wireframe);
        // Taken before the screen is moved away, as the pointer is null afterwards. The screen
        // itself stays where it is in memory, so the reference holds.
        TourView& view = *screen->View();
        wireframe->PresentToastView();
        wireframe->PresentCrosshairView();
        wireframe->PresentViewController(std::move(screen));
        // The handler is given keys, which OnFrame brings up to date.
        wireframe->SetAndroidInputHandler(std::make_unique<AndroidKeyInput>(keys));
        ControllerInputManager::Initialize(configuration);

        // In real time a person presses the buttons, so nothing is scheduled.
        if (GetWorld().Options().realTime) return;
        // The script goes by whole seconds: toast at frame 60, popup at 120, gamepad at 180,
        // loading at 240.
        Engine::CallLater(view, 1, [&] { view.toastButton->Click(); });
        Engine::CallLater(view, 2, [&] { view.popupButton->Click(); });
        Engine::CallLater(view, 3, [&] {
            // Announces a gamepad that isn't there, then initializes the controller input a second
            // time, as the first time came before it.
            Engine::Input::Current().Queue().Push(Engine::GamepadAdded{{.id = 1}});
            ControllerInputManager::Initialize(configuration);
        });
        Engine::CallLater(view, 4, [&] {
            // By now the popup of second 2 is on top, so this goes back from it before the loading
            // screen comes up.
            wireframe->TopMostViewController()->Back();
            view.loadingButton->Click();
        });
    }
    void OnFrame() override { keys.Update(); }
    void OnDestroy() override { wireframe.reset(); }

private:
    // The factory and the keys are declared before the wireframe that is given them, so they are
    // destroyed after it. OnDestroy lets go of the wireframe earlier still.
    TourFactory factory;
    ControllerInputData configuration;
    KeyInputHandler keys;
    std::unique_ptr<SceneWireframe> wireframe;
};

const Engine::RegisterComponents<TourView, ScreenTour> registered;
}  // namespace
