#pragma once

#include "libs/barrier/TaskBarrier.h"
#include "ui/framework/KeyInput.h"
#include "ui/framework/Overlays.h"

namespace Stratolance {

/// The root of the interface: the screen that all others stand on, the loading screen, and the overlays beside them
/// (chat, gamepad cursor, toasts). The application makes one for each start of the game and hands it to the screens.
///
///     wireframe.PresentViewController(factory.CreateHangarViewController());  // instead of the present root
///     wireframe.DisplayToast("Saved");
///
///     wireframe.PresentLoadingView("match");
///     …
///     wireframe.DismissLoading("match", [] { Begin(); });
class SceneWireframe {
public:
    explicit SceneWireframe(IBasicViewControllerFactory& basicViewControllerFactory);
    /// Takes everything down; waiting completions are dropped.
    ~SceneWireframe();
    SceneWireframe(const SceneWireframe&) = delete;
    SceneWireframe& operator=(const SceneWireframe&) = delete;

    // Screens

    /// Makes it the root. The old root is dismissed before and destroyed after the new one has been presented. The chat
    /// closes, with what stands on it.
    void PresentViewController(std::unique_ptr<ViewController> viewController, std::function<void()> completion = {});
    /// The loading screen while it is shown, so that error popups stand on it; otherwise the root. Null at the start.
    ViewController* CurrentViewController() const;
    /// The one that the player deals with: the notice, else the last of the chat's chain while that is shown, else of
    /// the current one's.
    ViewController* TopMostViewController() const;
    /// No root was presented yet.
    bool IsStarting() const { return !currentViewController; }
    bool IsRestartAllowed() const {
        return !currentViewController || currentViewController->Dismissed() ||
               currentViewController->IsRestartAllowed();
    }
    /// The chat and the root.
    void DismissViews();

    // The loading screen, shown while at least one requester holds it, whatever scenes are loaded meanwhile

    /// Holding it twice is like once.
    void PresentLoadingView(const std::string& requesterId);
    /// The completion runs when the last requester lets go, after those given before: when the loading screen is gone,
    /// but before DismissedLoading. It runs at once if that requester doesn't hold the loading screen.
    void DismissLoading(const std::string& requesterId, std::function<void()> completion = {});
    Engine::Event<> PresentedLoading, DismissedLoading;
    bool IsLoading() const { return loadingViewController != nullptr; }

    /// Held by "starting" and "metagame" from here on.
    void Start(std::shared_ptr<LoadProgressMap> progressMap);
    /// Shown by the bar together with those added before, of which it replaces one of the same name. Ignored while
    /// there is no loading screen; so is a message.
    void AddLoadProgress(std::shared_ptr<ILoadProgress> loadProgress);
    const std::shared_ptr<Stratolance::LoadProgressMap>& LoadProgressMap() const { return loadProgressMap; }
    void ShowProgressMessage(const std::string& messageKey, std::shared_ptr<ILoadProgress> described = {});
    /// Runs the bar to its end, then the callback; without a loading screen the callback at once.
    void ForceCompleteLoading(std::function<void()> callback);

    // Overlays; presenting one that is there changes nothing. They go with the scene that they were presented in.

    /// Opens the chat.
    void PresentChatView();
    void DismissChat();
    IChatViewController* ChatViewController() const { return chatViewController.get(); }
    void PresentCrosshairView();
    void DismissCrosshair();
    void PresentToastView();
    void DismissToast();
    /// In seconds; negative ones stand for the usual times.
    void DisplayToast(const std::string& msg, float displayDuration = -1, float transitionDuration = -1);
    void PresentArmsRaceToast();
    /// Over everything else, the loading screen too, until it closes or the next one comes. It outlives its scene.
    void PresentNotice(std::unique_ptr<ViewController> notice);
    void DismissNotice();

    // Scenes

    /// Makes it the engine's active scene and the one for new views. Nothing happens when it isn't loaded.
    void SetActiveScene(std::string_view sceneName);
    void SetActiveScene(Engine::Scene& scene);
    Engine::Event<const std::string&> OnSceneChanged;

    // The application

    /// The back key reaches the notice or the chat while one is shown, else the root's chain; never the loading screen.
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
    /// Its tasks are the requesters of the loading screen. There from the first one until the completions run.
    std::unique_ptr<TaskBarrier> taskBarrier;
    std::shared_ptr<Stratolance::LoadProgressMap> loadProgressMap;
    std::unique_ptr<AndroidKeyInput> inputHandler;
};

}  // namespace Stratolance
