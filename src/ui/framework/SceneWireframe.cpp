/*
 * Owns the controllers at the root of the UI and decides which of them receives keys and events of
 * the application. The root screen, the loading screen and the overlays have separate members, so
 * each can be replaced or taken down on its own. Requests for the loading screen pass through a
 * TaskBarrier: the first one opens the screen, and the end of the last one closes it, runs the
 * waiting completions and raises DismissedLoading. TakeDown dismisses a controller, destroys it
 * and has it deleted later, in that order.
 */
#include "ui/framework/SceneWireframe.h"

#include "core/input/DialogueKeys.h"
#include "libs/logging/Logger.h"
#include "ui/framework/Framework.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {
namespace {
/// Dismisses and deletes a controller. For screens, dismiss is DismissImplementation, which also handles children,
/// sounds and events; for simple overlays it is Dismiss.
void TakeDown(std::unique_ptr<ViewController> controller, void (ViewController::*dismiss)()) {
    // The parameter takes ownership, so the caller's member is already null while dismiss runs.
    // Taking down an absent controller does nothing.
    if (!controller) return;
    // One that has already been dismissed is only destroyed and deleted.
    if (!controller->Dismissed()) (*controller.*dismiss)();
    controller->Destroy();
    ViewController::DeleteLater(std::move(controller));
}

/// Returns true if an overlay exists and still has its view, which is destroyed with its scene.
template <class Overlay>
bool IsThere(const std::unique_ptr<Overlay>& overlay) {
    // A controller can outlive its view. The functions that present overlays then take it down and
    // create a new one.
    return overlay && overlay->View();
}
}  // namespace

SceneWireframe::SceneWireframe(IBasicViewControllerFactory& basicViewControllerFactory)
    : basicViewControllerFactory(basicViewControllerFactory) {}

SceneWireframe::~SceneWireframe() {
    DismissNotice();
    DismissChat();
    DismissCrosshair();
    DismissToast();
    TakeDown(std::move(armsRaceToast), &ViewController::Dismiss);
    TakeDown(std::move(currentViewController), &ViewController::DismissImplementation);
    // Dropped before HideLoading, which still raises DismissedLoading but gets no completions to
    // run.
    taskBarrier.reset();
    if (loadingViewController) HideLoading({});
}

// Screens

void SceneWireframe::PresentViewController(std::unique_ptr<ViewController> viewController,
                                           std::function<void()> completion) {
    DismissChat();  // the new screen may have been opened from the chat, and would appear below it
    // The old screen is still the current root while it is dismissed. After the exchange the new
    // one is, so code that runs during its presentation already finds it in place.
    if (currentViewController) currentViewController->DismissImplementation();
    auto replaced = std::exchange(currentViewController, std::move(viewController));
    ViewController* old = replaced.get();
    ViewController::DeleteLater(std::move(replaced));  // deleted even if presenting the new one throws
    currentViewController->PresentImplementation(false);
    // The pointer is still valid here because DeleteLater only defers the deletion. It is null for
    // the first root screen.
    if (old) old->Destroy();
    if (completion) completion();
}

ViewController* SceneWireframe::CurrentViewController() const {
    return loadingViewController ? loadingViewController.get() : currentViewController.get();
}

ViewController* SceneWireframe::TopMostViewController() const {
    if (NoticeIsShown()) return noticeViewController.get();
    ViewController* base = ChatIsShown() ? chatViewController.get() : CurrentViewController();
    // The chat and the screens are followed up to their top popup, whereas a notice is returned as
    // it is.
    return base ? &base->TopPresentedViewController() : nullptr;
}

// Leaves the loading screen and the other overlays in place.
void SceneWireframe::DismissViews() {
    DismissChat();
    TakeDown(std::move(currentViewController), &ViewController::DismissImplementation);
}

// The loading screen

void SceneWireframe::Start(std::shared_ptr<Stratolance::LoadProgressMap> progressMap) {
    // Stored first, so that subscribers of PresentedLoading can already read it. Both ids below
    // must be dismissed before the screen closes.
    loadProgressMap = std::move(progressMap);
    PresentLoadingView("starting");
    PresentLoadingView("metagame");
}

void SceneWireframe::PresentLoadingView(const std::string& requesterId) {
    if (!taskBarrier) {
        taskBarrier = std::make_unique<TaskBarrier>();
        // Lets DismissLoading run the completions itself, once the screen is gone.
        taskBarrier->ExecuteCompletionManually();
    }
    taskBarrier->AddTask(requesterId);
    if (!loadingViewController) ShowLoading();
}

// While "starting" and "metagame" hold the screen, dismissing "starting" only queues its
// completion. Dismissing "metagame" then closes the screen and runs both completions, that of
// "starting" first.
void SceneWireframe::DismissLoading(const std::string& requesterId, std::function<void()> completion) {
    if (!taskBarrier || !taskBarrier->HasTask(requesterId)) {
        if (completion) completion();
        return;
    }
    taskBarrier->TaskDone(requesterId);
    if (completion) taskBarrier->AddCompletion(std::move(completion));
    if (!taskBarrier->CompletedTasks()) return;
    // Clear the members first, because a subscriber may open the next loading screen right away.
    auto barrier = std::move(taskBarrier);
    loadProgressMap.reset();
    // Capturing by reference is enough, because HideLoading calls the function before it returns.
    HideLoading([&] { barrier->ExecuteCompletion(); });
}

void SceneWireframe::ShowLoading() {
    Framework::Current().OnLoadingBegun();
    loadingViewController = basicViewControllerFactory.CreateLoadingViewController();
    // Without this, the view would go with its scene, but a requester may hold the screen across a
    // change of scenes.
    if (auto view = loadingViewController->View()) view->GetWorld().GetScenes().Keep(view->Owner());
    loadingViewController->PresentImplementation(false);
    PresentedLoading();
}

void SceneWireframe::HideLoading(const std::function<void()>& whenGone) {
    TakeDown(std::move(loadingViewController), &ViewController::DismissImplementation);
    // The member is already empty here, so CurrentViewController gives the completions the root
    // screen for their popups.
    if (whenGone) whenGone();
    DismissedLoading();
    Framework::Current().OnLoadingEnded();
}

void SceneWireframe::AddLoadProgress(std::shared_ptr<ILoadProgress> loadProgress) {
    if (!loadingViewController) return;
    // A loading screen opened without Start has no map yet. The map reports the mean of its
    // entries: 1 and 0 give 0.5.
    if (!loadProgressMap) loadProgressMap = std::make_shared<Stratolance::LoadProgressMap>();
    loadProgressMap->AddLoadProgress(std::move(loadProgress));
    loadingViewController->SetupLoadProgress(loadProgressMap);
}

void SceneWireframe::ShowProgressMessage(const std::string& messageKey, std::shared_ptr<ILoadProgress> described) {
    if (loadingViewController) loadingViewController->SetupProgressMessage(messageKey, std::move(described));
}

void SceneWireframe::ForceCompleteLoading(std::function<void()> callback) {
    if (loadingViewController) return loadingViewController->ForceCompletion(std::move(callback));
    if (callback) callback();
}

// Overlays

void SceneWireframe::PresentChatView() {
    if (!IsThere(chatViewController)) {
        DismissChat();
        chatViewController = basicViewControllerFactory.CreateChatViewController();
        if (!chatViewController) return;
        chatViewController->PresentImplementation(false);
    }
    // Also reopens a chat that was created earlier and is hidden now.
    chatViewController->Show();
}

void SceneWireframe::DismissChat() {
    TakeDown(std::move(chatViewController), &ViewController::DismissImplementation);
}

bool SceneWireframe::ChatIsShown() const {
    View* view = chatViewController ? chatViewController->View() : nullptr;
    // The controller can stay while the chat is closed, so only an active view counts as shown.
    return view && view->Owner().ActiveInHierarchy();
}

void SceneWireframe::PresentCrosshairView() {
    if (IsThere(crosshairViewController)) return;
    DismissCrosshair();
    crosshairViewController = basicViewControllerFactory.CreateCrosshairViewController(*this);
    crosshairViewController->PresentImplementation(false);
}

void SceneWireframe::DismissCrosshair() {
    TakeDown(std::move(crosshairViewController), &ViewController::Dismiss);
}

void SceneWireframe::PresentToastView() {
    if (IsThere(toastViewController)) return;
    DismissToast();
    toastViewController = basicViewControllerFactory.CreateToastViewController();
    toastViewController->PresentImplementation(false);
}

void SceneWireframe::DismissToast() {
    TakeDown(std::move(toastViewController), &ViewController::Dismiss);
}

void SceneWireframe::DisplayToast(const std::string& msg, float displayDuration, float transitionDuration) {
    // PresentToastView must have run before; otherwise the message is dropped and an error is
    // logged.
    if (!toastViewController) return Logger::LogError("Can't display toast. toastViewController == null.");
    toastViewController->DisplayToast(msg, displayDuration, transitionDuration);
}

void SceneWireframe::PresentArmsRaceToast() {
    if (IsThere(armsRaceToast)) return;
    TakeDown(std::move(armsRaceToast), &ViewController::Dismiss);
    armsRaceToast = basicViewControllerFactory.CreateArmsRaceToastViewController();
    armsRaceToast->PresentImplementation(false);
}

void SceneWireframe::PresentNotice(std::unique_ptr<ViewController> notice) {
    // Also clears away a notice that was dismissed on its own, since its controller stays in the
    // member until then.
    DismissNotice();
    noticeViewController = std::move(notice);
    View* view = noticeViewController->View();
    view->GetWorld().GetScenes().Keep(view->Owner());
    // Set before presenting. 4000 lies above the loading screen at 2000 and toasts at 3000, but
    // below the gamepad cursor at 40000.
    noticeViewController->SetStackOrder(OverlayOrder::Notice);
    noticeViewController->PresentImplementation(false);
}

void SceneWireframe::DismissNotice() {
    TakeDown(std::move(noticeViewController), &ViewController::DismissImplementation);
}

// Scenes

void SceneWireframe::SetActiveScene(std::string_view sceneName) {
    if (auto scene = Engine::World::Current().GetScenes().Find(sceneName)) SetActiveScene(*scene);
}

void SceneWireframe::SetActiveScene(Engine::Scene& scene) {
    // The root scene and the active scene are both set before the event, so that its subscribers
    // already find the new one.
    Framework::Current().SetRootScene(scene);
    scene.GetWorld().GetScenes().SetActive(scene);
    OnSceneChanged(scene.Name());
}

// The application

void SceneWireframe::SetAndroidInputHandler(std::unique_ptr<AndroidKeyInput> input) {
    inputHandler = std::move(input);
    if (inputHandler) inputHandler->Subscribe([this] { OnBackKey(); }, {});
}

void SceneWireframe::OnBackKey() {
    if (NoticeIsShown()) return noticeViewController->OnAppBackKeyPressed();
    if (ChatIsShown()) return chatViewController->OnAppBackKeyPressed();
    // Uses the member instead of CurrentViewController, which would return the loading screen
    // while one is shown. HoldBackKey is asked only if neither a notice nor the chat takes the
    // key.
    if (currentViewController && !DialogueKeys::HoldBackKey()) currentViewController->OnAppBackKeyPressed();
}

void SceneWireframe::OnAppFocus(bool focus) {
    // The root screen is told even behind the loading screen, and the chat even while it is
    // hidden.
    if (currentViewController) currentViewController->OnAppFocusInternal(focus);
    if (chatViewController) chatViewController->OnAppFocusInternal(focus);
}

void SceneWireframe::OnAppPause(bool pause) {
    if (currentViewController) currentViewController->OnAppPauseInternal(pause);
    if (chatViewController) chatViewController->OnAppPauseInternal(pause);
}

}  // namespace Stratolance
