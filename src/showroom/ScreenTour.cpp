/*
 * Builds a sample screen with two tabs and three buttons and shows it through the UI framework.
 * ScreenTour creates the wireframe from its own small factory and hands the screen over to it.
 * TourScreen then links the buttons to popup, toast and loading screen, and passes each selected
 * tab id to a presenter that has a creator for each tab. When the run is not in real time, timers
 * press the buttons, so the same handlers serve both a person and the script.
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
#include "ui/framework/tabs/AttachableViewTabPresenter.h"
#include "ui/framework/tabs/Tab.h"
#include "ui/framework/widgets/OptionsWidget.h"
#include "ui/framework/widgets/PlayerNameView.h"

using namespace Stratolance;

namespace {
struct TourView final : RegularView {
    Engine::Ref<Engine::Text> titleText;
    SettingsTabSubscriber settingsTabSubscriber;
    Engine::Ref<Engine::RectTransform> viewTransform;
    Engine::Ref<Engine::Button> popupButton, toastButton, loadingButton;
    void Describe(Engine::Fields& fields) override {
        settingsTabSubscriber.Describe(fields);
        fields("titleText", titleText)("viewTransform", viewTransform)("popupButton", popupButton);
        fields("toastButton", toastButton)("loadingButton", loadingButton);
    }
};

struct TourPilotsTabView final : AttachableView {
    Engine::Ref<PlayerNameView> first, second, third;
    void Describe(Engine::Fields& fields) override { fields("first", first)("second", second)("third", third); }
};
struct TourPilots final : AttachableViewControllerImplementation<TourPilotsTabView> {
    void Present() override {
        // The three players strain the widget in different ways: a short name, one of 22 letters,
        // and one in Arabic, which runs from right to left.
        view->first->Setup("Skyhunter", false, "[ACE]", "Flags/BR", "Ranks/CPT");
        view->second->Setup("Wolkenkratzerbezwinger", false, "[STAFFEL]", "Flags/DE", "Ranks/GEN");
        view->third->Setup("صقر الصحراء", false, "", "Flags/AE", "Ranks/SGT");
    }
};

struct TourOptionsTabView final : AttachableView {
    Engine::Ref<OptionsWidget> region, quality;
    void Describe(Engine::Fields& fields) override { fields("region", region)("quality", quality); }
};
struct TourOptions final : AttachableViewControllerImplementation<TourOptionsTabView> {
    void Present() override {
        view->region->SetupWithData({{"Automatic", "Europe", "Asia Pacific"}, true, {}}, 0);
        view->quality->SetupWithData({{"Low", "Medium", "High"}, false, {}}, 2);
    }
};

// Builds a new popup for each click, because the unique pointer passes its ownership to the caller
// and on to PresentViewController.
std::unique_ptr<ViewController> TourPopup() {
    auto popup = std::make_unique<GenericPopupViewController>();
    popup->SetupTwoButtons({"LEAVE THE CLAN", "Do you really want to leave <color=#FFC23D>Night Owls</color>?"},
                           {GenericPopupButtonColor::White, "CANCEL", {}}, {GenericPopupButtonColor::Red, "LEAVE", {}},
                           [] {});
    return popup;
}

struct TourScreen final : ViewControllerImplementation<TourView> {
    // The base class, and with it the view, is constructed before the members. That is why the
    // presenter can already take the view's transform here.
    explicit TourScreen(SceneWireframe& wireframe) : wireframe(wireframe), tabPresenter(*this, *view->viewTransform) {
        // These ids must be the ones that OnTabSelected reports, since HandleTabSelection gets
        // nothing but that text to find the creator.
        tabPresenter.AddCreateViewControllerAction("Pilots", [](auto&) { return std::make_unique<TourPilots>(); });
        tabPresenter.AddCreateViewControllerAction("Options", [](auto&) { return std::make_unique<TourOptions>(); });
    }
    void Present() override {
        // The handler is registered before SubscribeToTabsSelection, so that a selection reported
        // during that call is not missed.
        subscriptions += view->settingsTabSubscriber.OnTabSelected.Subscribe(
            [this](const std::string& tabId) { tabPresenter.HandleTabSelection(tabId); });
        view->settingsTabSubscriber.SubscribeToTabsSelection(0);
        subscriptions += view->popupButton->OnClick.Subscribe([this] { PresentViewController(TourPopup()); });
        subscriptions += view->toastButton->OnClick.Subscribe([this] { wireframe.DisplayToast("Settings saved"); });
        subscriptions += view->loadingButton->OnClick.Subscribe([this] {
            // Loading is only simulated: nothing is fetched during the three seconds.
            // DismissLoading has to name the same text, "tour", as this call.
            wireframe.PresentLoadingView("tour");
            wireframe.ShowProgressMessage("downloadingAssets");
            Engine::CallLater(*view, 3, [this] { wireframe.DismissLoading("tour"); });
        });
    }
    SceneWireframe& wireframe;
    AttachableViewTabPresenter tabPresenter;
};

// Supplies the wireframe with the views that the tour presents: crosshair, toast and loading
// screen. The creators for the chat and the arms race toast return null, as the tour opens
// neither.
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

/// Demonstrates the UI framework: a screen with tabs, popups, toasts, the loading screen and the gamepad's cursor. In
/// headless runs, it presses its buttons one after the other, so that screenshots of different frames show everything.
/// 60 frames are one second.
class ScreenTour final : public Engine::Component {
public:
    void OnCreate() override {
        auto& texts = Engine::Entity::Create("Texts").Add<LocalizationManager>();
        texts.Initialize();
        texts.StartLoadLanguageStrings({});
        AudioManager::Initialize();
        // Controller support is switched on in the settings as well as in the configuration, both
        // ahead of the first ControllerInputManager::Initialize.
        Settings::ControllerSupportOn = true;
        configuration.Load({.enabled = true});
        wireframe = std::make_unique<SceneWireframe>(factory);
        auto screen = std::make_unique<TourScreen>(*wireframe);
        // Taken now, because the pointer is empty once the screen has been moved to the wireframe.
        // The timers below still need the view.
        TourView& view = *screen->View();
        wireframe->PresentToastView();
        wireframe->PresentCrosshairView();
        wireframe->PresentViewController(std::move(screen));
        wireframe->SetAndroidInputHandler(std::make_unique<AndroidKeyInput>(keys));
        ControllerInputManager::Initialize(configuration);

        // In real time a person operates the screen. Otherwise, at 60 frames a second, the toast
        // comes at frame 60, the popup at 120, the gamepad at 180 and the loading screen at 240,
        // which lasts until about 420.
        if (GetWorld().Options().realTime) return;
        // These lambdas run after OnCreate has returned. They may use the view, which lives on the
        // heap, and members, but no local object of this function.
        Engine::CallLater(view, 1, [&] { view.toastButton->Click(); });
        Engine::CallLater(view, 2, [&] { view.popupButton->Click(); });
        Engine::CallLater(view, 3, [&] {
            // The gamepad is announced only now, so the earlier screenshots show the screen
            // without it. The manager is initialized again once the event is in the queue.
            Engine::Input::Current().Queue().Push(Engine::GamepadAdded{{.id = 1}});
            ControllerInputManager::Initialize(configuration);
        });
        Engine::CallLater(view, 4, [&] {
            // The popup opened at second 2 is still on top. It is sent back first, so that it does
            // not stay open beneath the loading screen.
            wireframe->TopMostViewController()->Back();
            view.loadingButton->Click();
        });
    }
    void OnFrame() override { keys.Update(); }
    // Releases the wireframe while the factory and the key handler it works with still exist. The
    // order of the members gives the same result in the destructor: the wireframe is declared last
    // and so destroyed first.
    void OnDestroy() override { wireframe.reset(); }

private:
    TourFactory factory;
    ControllerInputData configuration;
    KeyInputHandler keys;
    std::unique_ptr<SceneWireframe> wireframe;
};

const Engine::RegisterComponents<TourView, TourPilotsTabView, TourOptionsTabView, ScreenTour> registered;
}  // namespace
