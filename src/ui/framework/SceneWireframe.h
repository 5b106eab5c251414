#pragma once

#include "libs/barrier/TaskBarrier.h"
#include "ui/framework/KeyInput.h"
#include "ui/framework/Overlays.h"

namespace Stratolance {

/// The root of the UI: the root screen, the loading screen, and overlays such as chat, gamepad cursor and
/// toasts. The application creates one at each start of the game and passes it to the screens.
///
///     wireframe.PresentViewController(factory.CreateHangarViewController());  // replaces the root screen
///     wireframe.DisplayToast("Saved");
///
///     wireframe.PresentLoadingView("match");
///     …
///     wireframe.DismissLoading("match", [] { Begin(); });
class SceneWireframe {
public:
    explicit SceneWireframe(IBasicViewControllerFactory& basicViewControllerFactory);
    /// Dismisses everything. Completions that are still waiting are not called.
    ~SceneWireframe();
    SceneWireframe(const SceneWireframe&) = delete;
    SceneWireframe& operator=(const SceneWireframe&) = delete;

    // Screens

    /// Replaces the root screen. The old one is dismissed before the new one is presented, and destroyed afterwards.
    /// Also closes the chat.
    void PresentViewController(std::unique_ptr<ViewController> viewController, std::function<void()> completion = {});
    /// Returns the screen for new popups, such as errors: the loading screen if it is shown, otherwise the root screen.
    /// Null before the first root screen.
    ViewController* CurrentViewController() const;
    /// Returns the screen or popup that the player is using: the notice if there is one, otherwise the top of the chat
    /// if it is open, otherwise the top of CurrentViewController.
    ViewController* TopMostViewController() const;
    /// True until the first root screen is presented.
    bool IsStarting() const { return !currentViewController; }
    bool IsRestartAllowed() const {
        return !currentViewController || currentViewController->Dismissed() ||
               currentViewController->IsRestartAllowed();
    }
    /// Dismisses the chat and the root screen.
    void DismissViews();

    // The loading screen. It stays visible while at least one requester holds it, even if scenes change.

    /// Shows the loading screen until DismissLoading is called with the same id. One such call is enough, even if this
    /// function was called repeatedly.
    void PresentLoadingView(const std::string& requesterId);
    /// Ends a requester's hold on the loading screen. When the last one is gone, the screen closes, then all
    /// completions are called in order, then DismissedLoading is raised. If the requester doesn't hold the screen,
    /// calls completion at once.
    void DismissLoading(const std::string& requesterId, std::function<void()> completion = {});
    Engine::Event<> PresentedLoading, DismissedLoading;
    bool IsLoading() const { return loadingViewController != nullptr; }

    /// Shows the loading screen for the requesters "starting" and "metagame".
    void Start(std::shared_ptr<LoadProgressMap> progressMap);
    /// Includes the progress of another task in the loading bar. Replaces an earlier progress of the same name. This
    /// function and ShowProgressMessage do nothing without a loading screen.
    void AddLoadProgress(std::shared_ptr<ILoadProgress> loadProgress);
    const std::shared_ptr<Stratolance::LoadProgressMap>& LoadProgressMap() const { return loadProgressMap; }
    void ShowProgressMessage(const std::string& messageKey, std::shared_ptr<ILoadProgress> described = {});
    /// Runs the loading bar to its end, then calls callback. Without a loading screen, calls it at once.
    void ForceCompleteLoading(std::function<void()> callback);

    // Overlays. Presenting one that already exists does nothing. They are destroyed with the scene in which they were
    // presented.

    /// Opens the chat. Creates it if necessary.
    void PresentChatView();
    void DismissChat();
    IChatViewController* ChatViewController() const { return chatViewController.get(); }
    void PresentCrosshairView();
    void DismissCrosshair();
    void PresentToastView();
    void DismissToast();
    /// Shows a short message. Times are in seconds; negative values select the defaults.
    void DisplayToast(const std::string& msg, float displayDuration = -1, float transitionDuration = -1);
    void PresentArmsRaceToast();
    /// Shows a notice above everything else, including the loading screen, until it closes or another one replaces it.
    /// It survives changes of the scene.
    void PresentNotice(std::unique_ptr<ViewController> notice);
    void DismissNotice();

    // Scenes

    /// Makes a scene the engine's active scene and the one for new views. Does nothing if it isn't loaded.
    void SetActiveScene(std::string_view sceneName);
    void SetActiveScene(Engine::Scene& scene);
    Engine::Event<const std::string&> OnSceneChanged;

    // Events of the application

    /// Handles the back key from now on. It goes to the notice or the chat if one is shown, otherwise to the top of the
    /// root screen, but never to the loading screen.
    void SetAndroidInputHandler(std::unique_ptr<AndroidKeyInput> input);
    void OnAppFocus(bool focus);
    void OnAppPause(bool pause);

private:
    void ShowLoading();
    void HideLoading(const std::function<void()>& whenGone);
    bool ChatIsShown() const;
    bool NoticeIsShown() const { return noticeViewController && !noticeViewController->Dismissed(); }
    void OnBackKey();

    IBasicViewControllerFactory& basicViewControllerFactory;
    std::unique_ptr<ViewController> currentViewController;
    std::unique_ptr<ILoadingViewController> loadingViewController;
    std::unique_ptr<IChatViewController> chatViewController;
    std::unique_ptr<ViewController> crosshairViewController;
    std::unique_ptr<IToastViewController> toastViewController;
    std::unique_ptr<ViewController> armsRaceToast;
    std::unique_ptr<ViewController> noticeViewController;
    /// Counts the requesters of the loading screen. Exists from the first request until the completions are called.
    std::unique_ptr<TaskBarrier> taskBarrier;
    std::shared_ptr<Stratolance::LoadProgressMap> loadProgressMap;
    std::unique_ptr<AndroidKeyInput> inputHandler;
};

}  // namespace Stratolance
