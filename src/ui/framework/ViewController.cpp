/*
 * Takes controllers through their life: receiving a view, being presented, being dismissed and
 * being deleted a frame later. Presenting sets the parent and the sorting order first, then runs
 * the element controllers and Present. Dismissal goes through RunDismissal, which handles the
 * children before the controller's own Dismiss and does its work only once, guarded by the
 * dismissed flag. Parents own their children, so a removed child is handed to DeleteLater while
 * its functions may still be on the call stack. The same tree decides who gets the back key and
 * which sorting order a new screen receives.
 */
#include "ui/framework/ViewController.h"

#include <algorithm>

#include "core/audio/AudioManager.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Pointer.h"
#include "libs/logging/Logger.h"
#include "ui/framework/Framework.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ScreenHold.h"

namespace Stratolance {
namespace {

/// Notifies a controller when its view is destroyed. Added to the view's entity.
class ViewWatch final : public Engine::Component {
public:
    std::function<void()> taken;
    void OnDestroy() override {
        if (taken) taken();
    }
};

/// Runs a step of a screen's dismissal and logs exceptions, so that the remaining steps still run.
template <class Step>
void RunStep(const ViewController& controller, Step step) {
    try {
        step();
    } catch (...) {
        Engine::LogCurrentException("while " + Engine::TypeName(typeid(controller)) + " was dismissed");
    }
}

}  // namespace

void ViewController::TakeView(Stratolance::View& view, std::string className) {
    // Tells this controller when the view is destroyed by something else, such as the end of its
    // scene. The destructor must clear it, because it captures a plain this.
    view.Owner().Add<ViewWatch>().taken = [this] { HandleViewTaken(); };
    ownView = &view;
    viewName = std::move(className);
    // Runs before the canvas is looked up, so that a canvas created in OnInstantiate is found,
    // too.
    view.OnInstantiate();
    canvas = view.Owner().GetInChildren<Engine::Canvas>(true);
    view.GetWorld().GetScenes().Move(view.Owner(), Framework::Current().RootScene());
}

ViewController::~ViewController() {
    // Children access this object while they are destroyed.
    presentedViewController.reset();
    attachedViewControllers.clear();
    if (!ownView) return;
    // Unhooks everything that captures this controller before the view goes. Otherwise, destroying
    // the view would call HandleViewTaken on a half-destroyed object.
    ownView->SetCallbacks({}, {});
    ownView->Get<ViewWatch>()->taken = nullptr;
    // immediately, because its callbacks would use this controller until the end of the frame
    ownView->Owner().DestroyNow();
}

void ViewController::DeleteLater(std::unique_ptr<ViewController> controller) {
    // The posted task does nothing but hold the last reference; the controller dies with it. The
    // shared_ptr keeps the lambda copyable, which a captured unique_ptr would not. Null is
    // ignored.
    if (controller) Engine::World::Current().Post([last = std::shared_ptr<ViewController>(std::move(controller))] {});
}

// Presenting

void ViewController::PresentViewController(std::unique_ptr<ViewController> child) {
    if (presentedViewController) {
        Logger::LogError(
            "ViewController ({0}): trying to present {1}  without dismissing presented view controller: {2}",
            Engine::TypeName(typeid(*this)), Engine::TypeName(typeid(*child)),
            Engine::TypeName(typeid(*presentedViewController)));
        // The rejected child was never presented, so there is nothing to dismiss, only a view to
        // destroy.
        child->Destroy();
        return DeleteLater(std::move(child));
    }
    if (!child->ownView) {
        Logger::LogError("{0} can't be presented: its view was destroyed with its scene",
                         Engine::TypeName(typeid(*child)));
        return DeleteLater(std::move(child));
    }
    ViewController& presented = *child;
    // Must be read before the child is stored, or the search for the top-most screen would already
    // find the child with its old order.
    const int orderBelow = HighestOrder();
    presentedViewController = std::move(child);
    PresentInternal(presented, false, orderBelow);
    // The child may have dismissed itself in Present. The reference is still valid then, because
    // DeleteLater waits for the next frame.
    ViewControllerPresented(presented);
}

void ViewController::AttachViewController(std::unique_ptr<ViewController> child) {
    ViewController& added = *child;
    attachedViewControllers.push_back(std::move(child));
    PresentInternal(added, true, StackOrder());
}

void ViewController::PresentInternal(ViewController& child, bool isAttached, int orderBelow) {
    // Set before Present runs, because a child that closes itself there is dismissed through its
    // parent.
    child.parentViewController = this;
    if (child.ownView) {
        child.ownView->AddAsSubview(View());
        if (!isAttached) {
            // The screens below stay visible until the child has finished appearing, and return
            // when it reports that it was hidden. Tabs get no callbacks, since they cover no other
            // screen.
            child.ownView->SetCallbacks([&child] { child.SetParentVisibility(false); },
                                        [&child] { child.SetParentVisibility(true); });
        }
    }
    // On a screen with order 10, a tab gets 11 and a popup 12. A popup opened on that tab gets 13,
    // or 14 if the popup with 12 is still open.
    child.SetStackOrder(orderBelow + (isAttached ? 1 : 2));
    child.PresentImplementation(isAttached);
}

void ViewController::PresentImplementation(bool isAttached) {
    Framework& framework = Framework::Current();
    framework.OnPresenting(*this);
    BeforePresent();
    attached = isAttached;
    // Set before the view is activated and filled, because HandleViewTaken ignores a controller
    // without this flag.
    presented = true;
    if (ownView) ownView->Owner().SetActive(true);
    // Runs before the screen's own Present, which can therefore rely on element controllers that
    // are already set up.
    elementControllers.Present();
    Present();
    if (!attached) {
        // The second press of a double-click on the opening button must not hit the new screen.
        if (ownView) Engine::InterfaceInput::Current().IgnoreSecondPress();
        if (UseAutomaticSounds) AudioManager::SendAudioEvent(AudioEvents::ScreenOpen);
        framework.OnScreenDisplayed(viewName);
    }
    AfterPresent();
    framework.OnPresented(*this);
}

// Dismissing

void ViewController::DismissImplementation() {
    // Leaves the parent's pointers alone: releasing the child is the task of
    // DismissViewController. AfterDismiss is raised only by the call that really ran the
    // dismissal.
    if (RunDismissal()) AfterDismiss();
}

bool ViewController::RunDismissal() {
    // The flag is set before any other code runs, so a Dismiss or an event handler that dismisses
    // this controller again ends up here and returns.
    if (std::exchange(dismissed, true)) {
        // Another screen may have been presented on this one after its view was destroyed.
        if (presentedViewController) presentedViewController->DismissImplementation();
        return false;
    }
    if (!attached && UseAutomaticSounds && !SoundsAtClick) AudioManager::SendAudioEvent(AudioEvents::ScreenClose);
    if (presentedViewController) presentedViewController->DismissImplementation();
    if (ownView) {
        // Keeps the second press of a double-click from hitting the screen below. A view that fades out has already
        // covered it for long enough.
        if (!attached && ownView->Owner().ActiveSelf()) Engine::InterfaceInput::Current().IgnoreSecondPress();
        ownView->Owner().SetActive(false);
    }
    Framework::Current().OnDismissing(*this);
    DismissAttachedControllers();
    RunStep(*this, [this] { elementControllers.Dismiss(); });
    RunStep(*this, [this] { Dismiss(); });
    // Ends only after Dismiss, so that Dismiss still runs with its subscriptions in place.
    subscriptions.End();
    EndLife();
    return true;
}

// Picks the way out by the place in the tree: a root dismisses itself, a tab is removed from its
// parent's list, and a presented screen is dismissed by its parent.
void ViewController::HandleViewTaken() {
    if (!presented) return;
    if (!parentViewController) return DismissImplementation();
    attached ? parentViewController->DettachViewController(*this) : DismissViewController();
}

void ViewController::DismissViewController(ViewController& child) {
    // Ignores controllers that belong to another parent or were already removed.
    if (child.parentViewController != this) return;
    const bool ends = child.RunDismissal();
    // The child may have been dismissed by its own code in the meantime.
    const bool isMine = std::exchange(child.parentViewController, nullptr) == this;
    if (isMine && child.ownView && !child.ownView->Owner().IsEnding()) child.ownView->AddAsSubview(nullptr);
    std::unique_ptr<ViewController> presented;
    // Frees the place before AfterDismiss is raised, so that a listener can present the next
    // screen at once. For a tab, the local pointer stays null, which DeleteLater ignores.
    if (presentedViewController.get() == &child) presented = std::move(presentedViewController);
    if (ends) child.AfterDismiss();
    if (!isMine) return;
    ViewControllerDismissed(child);
    child.Destroy();
    DeleteLater(std::move(presented));
}

void ViewController::DismissViewController() {
    if (parentViewController) parentViewController->DismissViewController(*this);
}

void ViewController::DismissPresentedViewController() {
    if (!presentedViewController) return;
    presentedViewController->DismissPresentedViewController();
    // Checked again, because closing the screens above may have run code that dismissed this
    // child, too.
    if (presentedViewController) DismissViewController(*presentedViewController);
}

void ViewController::DettachViewController(ViewController& child) {
    auto place = std::find_if(attachedViewControllers.begin(), attachedViewControllers.end(),
                              [&](const auto& one) { return one.get() == &child; });
    if (place == attachedViewControllers.end()) return;
    // Taken out of the list before the dismissal. A nested call for the same child then finds
    // nothing and returns, and the loop in DismissAttachedControllers moves on.
    auto removed = std::move(*place);
    attachedViewControllers.erase(place);
    DismissViewController(*removed);
    DeleteLater(std::move(removed));
}

void ViewController::DismissAttachedControllers() {
    while (!attachedViewControllers.empty()) DettachViewController(*attachedViewControllers.back());
}

void ViewController::CloseOnClick(std::initializer_list<Engine::Ref<Engine::Button>> buttons) {
    // From now on, Back closes the screen, even if the list of buttons is empty.
    closesOnClick = true;
    for (auto& button : buttons) {
        subscriptions += button->OnClick.Subscribe([this] {
            // A view that is fading out can still be clicked.
            if (!closing) Back();
        });
    }
}

void ViewController::Close() {
    if (std::exchange(closing, true)) return;
    // Fading needs a positive duration, a canvas and a RegularView. If one of them is lacking, the
    // screen is dismissed at once.
    auto* fading = FadeOutSeconds > 0 && canvas ? dynamic_cast<RegularView*>(View()) : nullptr;
    if (!fading) return SelfDismiss();
    // If the screen is dismissed in another way during the fade, WhileAlive drops the callback.
    fading->Hide(WhileAlive([this] { SelfDismiss(); }), FadeOutSeconds);
}

void ViewController::SelfDismiss() {
    if (parentViewController) {
        // A controller that was never presented takes neither branch and only loses its view
        // below.
        DismissViewController();
    } else if (presented) {
        DismissImplementation();
    }
    Destroy();
}

// Deletes no controller, as the owners still hold them. It walks down the tree and ends the
// subscriptions and the view of each one.
void ViewController::Destroy() {
    EndLife();
    subscriptions.End();
    if (presentedViewController) presentedViewController->Destroy();
    for (auto& child : attachedViewControllers) child->Destroy();
    if (ownView) ownView->Owner().Destroy();
}

// The chain

/// Returns true if a visible tab presents a screen or popup. Overlays, such as the texts of the flying lesson, don't
/// count, because they use no keys.
static bool ShowsWindow(ViewController& tab) {
    if (!tab.View() || !tab.View()->Owner().ActiveInHierarchy() || !tab.IsPresentingViewController()) return false;
    const View* top = tab.TopPresentedViewController().View();
    return top && top->GetCompositionMode() != CompositionMode::Overlay;
}

bool ViewController::IsPresentingViewController() const {
    return presentedViewController ||
           std::ranges::any_of(attachedViewControllers, [](const auto& tab) { return ShowsWindow(*tab); });
}

ViewController& ViewController::TopPresentedViewController() {
    ViewController* top = presentedViewController ? &presentedViewController->TopPresentedViewController() : this;
    for (const auto& tab : attachedViewControllers) {
        if (!ShowsWindow(*tab)) continue;
        ViewController& onTab = tab->TopPresentedViewController();
        // Popups on tabs and on the screen are compared by order. With a popup at 12 on the screen
        // and a later one at 14 on a tab, the one at 14 wins.
        if (onTab.StackOrder() > top->StackOrder()) top = &onTab;
    }
    return *top;
}

ViewController& ViewController::ScreenAround() {
    ViewController* screen = this;
    while (screen->attached && screen->parentViewController) screen = screen->parentViewController;
    return *screen;
}

/// Returns the highest sorting order on the whole screen, because popups on a tab and on its screen can open in any
/// order.
int ViewController::HighestOrder() {
    // Both values are needed: for a tab at 11 on a screen at 10 without popups, the screen's top
    // is 10, but the result must be 11.
    return std::max(StackOrder(), ScreenAround().TopPresentedViewController().StackOrder());
}

void ViewController::Back() {
    if (closesOnClick) {
        // Close ignores a second call, so the sound must be skipped then as well.
        if (SoundsAtClick && !closing) AudioManager::SendAudioEvent(AudioEvents::ScreenClose);
        return Close();
    }
    if (!ownView) return;
    for (Engine::Button* button : ownView->Owner().GetAllInChildren<Engine::Button>()) {
        if (button->Owner().Name() == "closeButton") return button->Click();
    }
}

void ViewController::OnAppBackKeyPressed() {
    ViewController& top = TopPresentedViewController();
    // If the top screen is held, closing or dismissed, the key is dropped. It isn't passed on to
    // the screen below.
    if (!top.closing && !top.dismissed && !ScreenHold::IsHeld(top)) top.Back();
}

Engine::Routine ViewController::WaitUntilNoViewIsPresented(std::function<void()> action) {
    // Becomes empty when the controller is dismissed. Both loops then end, and the action isn't
    // run.
    Engine::Ref<ViewController> self = this;
    // Several routines may be waiting. The first one presents its popup, and the others continue to wait.
    do {
        do {
            co_await Engine::NextFrame();
        } while (self && self->IsPresentingViewController());
        // Something may be presented later in the same frame, so the outer loop checks once more
        // at its end.
        co_await Engine::EndOfFrame();
    } while (self && self->IsPresentingViewController());
    if (self && action) action();
}

void ViewController::PresentWhenFree(std::unique_ptr<ViewController> child) {
    // A std::function must be copyable, so the child is held by a shared_ptr. If the action never
    // runs, the child is deleted together with it.
    auto waiting = std::make_shared<std::unique_ptr<ViewController>>(std::move(child));
    ownView->StartRoutine(WaitUntilNoViewIsPresented([=, this] { PresentViewController(std::move(*waiting)); }));
}

int ViewController::StackOrder() const {
    // Without a canvas, a controller counts as 0, so the first screen presented on it gets 2.
    return canvas ? canvas->SortingOrder() : 0;
}

void ViewController::SetStackOrder(int value) {
    if (canvas) canvas->SetSortingOrder(value);
}

void ViewController::SetVisibleUpwards(bool visible) {
    for (ViewController* at = parentViewController; at; at = at->parentViewController) {
        // Goes up to the root without stopping at a full-screen view. It switches the components
        // and leaves the active state of the entities to SetParentVisibility.
        if (at->ownView) at->ownView->SetEnabled(visible);
        if (at->canvas) at->canvas->SetEnabled(visible);
    }
}

/// A full-screen view hides the views below it, down to and including the next full-screen one.
void ViewController::SetParentVisibility(bool visible) {
    if (!ownView || ownView->GetCompositionMode() != CompositionMode::Fullscreen) return;
    for (ViewController* at = parentViewController; at && at->canvas && at->ownView; at = at->parentViewController) {
        at->canvas->Owner().SetActive(visible);
        // With full-screen C on popup B on full-screen A, C hides B and A and stops there. What
        // lies below A was already A's concern.
        if (at->ownView->GetCompositionMode() == CompositionMode::Fullscreen) return;
    }
}

void ViewController::OnAppFocusInternal(bool focus) {
    if (!dismissed) OnAppFocus(focus);
    if (presentedViewController) presentedViewController->OnAppFocus(focus);
    // Uses an index, because OnAppFocus may attach another tab, and a growing vector would
    // invalidate iterators.
    for (size_t i = 0; i < attachedViewControllers.size(); ++i) attachedViewControllers[i]->OnAppFocus(focus);
}

void ViewController::OnAppPauseInternal(bool pause) {
    if (!dismissed) OnAppPause(pause);
    if (presentedViewController) presentedViewController->OnAppPause(pause);
    for (size_t i = 0; i < attachedViewControllers.size(); ++i) attachedViewControllers[i]->OnAppPause(pause);
}

}  // namespace Stratolance
