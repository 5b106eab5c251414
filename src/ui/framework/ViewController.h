#pragma once

#include <initializer_list>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/Event.h"
#include "engine/ui/MakeView.h"
#include "engine/world/World.h"
#include "ui/framework/View.h"
#include "ui/framework/ViewElementController.h"

namespace Engine {
class Button;
class Canvas;
}  // namespace Engine

namespace Stratolance {

/// Runs one screen, popup or tab. All controllers that are shown form a tree.
///
/// A controller creates its view, fills it when presented and removes it when dismissed. Each of these happens only
/// once: to show the screen again, create a new controller.
///
///     class LapTimerViewController final : public ViewControllerImplementation<LapTimerView> {
///     public:
///         explicit LapTimerViewController(LapClock& clock) : clock(clock) {}
///
///     private:
///         void Present() override {
///             subscriptions += clock.OnLap.Subscribe([this](int lap) { view->ShowLap(lap); });
///             subscriptions += view->restartButton->OnClick.Subscribe([this] { clock.Restart(); });
///             CloseOnClick({view->closeButton, view->backdrop});
///         }
///
///         LapClock& clock;
///     };
///
///     screen.PresentViewController(std::make_unique<LapTimerViewController>(clock));
///
/// A controller can present one child on top of itself, which can present another, and so on. The last one in this
/// chain gets the back key. A controller can also have attached children. They live inside its view, like tabs, and can
/// present children, too. A controller owns all its children. Use Engine::Ref to hold a controller owned by others.
///
/// When a controller is dismissed, every Engine::Ref to it becomes empty and its tasks end, so they needn't ask whether
/// the screen is still open. The controller is deleted in the next frame, so it may safely dismiss itself.
///
/// When a new scene is loaded, the views of the previous scenes are destroyed. Each controller is dismissed just before
/// that, so Dismiss can still use the view.
///
/// Start routines on the view, so that they end with it: view->StartRoutine(…), Engine::CallLater(*view, …).
class ViewController : public Engine::Object {
public:
    ~ViewController() override;

    // Presented children

    /// Shows a screen or popup on top of this one. If there already is one, logs an error and destroys the new one. For
    /// what opens by itself, use PresentWhenFree.
    void PresentViewController(std::unique_ptr<ViewController> child);
    /// Shows a screen or popup as soon as nothing else is presented on this one. Use it for what opens by itself, such
    /// as the answer to a request: by then, another popup may be open or still closing. The child is created before it
    /// waits, so pass it only facts that don't change meanwhile.
    void PresentWhenFree(std::unique_ptr<ViewController> child);
    ViewController* PresentedViewController() const { return presentedViewController.get(); }
    /// Returns true if a screen or popup is presented on this one or on its visible tab.
    bool IsPresentingViewController() const;
    /// Returns the screen or popup that the player is using: the last of the chain of presented children, including
    /// those of visible tabs. Returns this controller if there is none.
    ViewController& TopPresentedViewController();
    /// Returns the screen or popup that holds this tab. Returns this controller if it isn't attached to another one.
    ViewController& ScreenAround();
    /// Dismisses everything that is presented on this one, top-most first.
    void DismissPresentedViewController();
    /// Waits until nothing is presented on this one, then runs the action. Start it with view->StartRoutine. If the
    /// action only shows a screen, use PresentWhenFree.
    Engine::Routine WaitUntilNoViewIsPresented(std::function<void()> action);

    // Attached children

    void AttachViewController(std::unique_ptr<ViewController> child);
    void DettachViewController(ViewController& child);
    /// Dismisses all attached children, the last one first.
    void DismissAttachedControllers();
    const std::vector<std::unique_ptr<ViewController>>& AttachedViewControllers() const {
        return attachedViewControllers;
    }
    /// Adds a controller for a part of the view. Call it before this controller is presented.
    template <class Element>
    Element& AddElementController(std::unique_ptr<Element> element) {
        return elementControllers.Add(std::move(element));
    }

    // Closing

    /// Fades the view out for FadeOutSeconds, then dismisses and destroys this controller. Does nothing if it was
    /// called before.
    void Close();
    /// True once Close was called, even while the view is still fading out.
    bool IsClosing() const { return closing; }
    /// Dismisses and destroys a child.
    void DismissViewController(ViewController& child);
    /// Makes the parent dismiss this controller. Does nothing for a root.
    void DismissViewController();
    /// Dismisses this controller at once, even if it is a root, and destroys its view.
    void SelfDismiss();
    /// Destroys the view at the end of the frame, with everything presented on it.
    void Destroy();

    ViewController* ParentViewController() const { return parentViewController; }
    /// True while this controller is presented on another one or attached to it.
    bool Presented() const { return parentViewController != nullptr; }
    /// True from the beginning of the dismissal. Children are dismissed before their parent, so the AfterDismiss of a
    /// child can use this to find out whether the parent is closing, too. Anywhere else, an Engine::Ref is enough.
    bool Dismissed() const { return dismissed; }

    /// Null once the view is destroyed.
    Stratolance::View* View() const { return ownView.Get(); }
    Engine::Canvas* Canvas() const { return canvas.Get(); }
    /// Sorting order of the canvas. Presented children are 2 or more above their parent, attached children 1.
    int StackOrder() const;
    void SetStackOrder(int value);
    /// Shows or hides the views and canvases of all ancestors.
    void SetVisibleUpwards(bool visible);

    // Raised once each: before the view is enabled, after the screen is completely presented, and after it is dismissed
    // and its parent can present another.
    Engine::Event<> BeforePresent, AfterPresent, AfterDismiss;
    /// Raised after a child was presented on this controller.
    Engine::Event<ViewController&> ViewControllerPresented;
    /// Raised after a child was dismissed, just before it is destroyed.
    Engine::Event<ViewController&> ViewControllerDismissed;

    // To be overridden by screens

    /// Called if the player presses the back key while nothing is presented on this one, or clicks a button passed to
    /// CloseOnClick. Closes the screen if there are such buttons; otherwise clicks the view's closeButton, if it has
    /// one. Never called while the view fades out.
    virtual void Back();
    /// Return false to prevent a restart of the game.
    virtual bool IsRestartAllowed() const { return true; }
    virtual void OnAppFocus(bool focus) { (void)focus; }
    virtual void OnAppPause(bool pause) { (void)pause; }
    /// Fills the view and subscribes to events. Called once.
    virtual void Present() {}
    /// Cleans up what doesn't end with the subscriptions. Called once.
    virtual void Dismiss() {}

    // Functions for SceneWireframe, which shows controllers without a parent

    void PresentImplementation(bool isAttached);
    void DismissImplementation();
    void OnAppBackKeyPressed();
    /// Notify this controller and its direct children.
    void OnAppFocusInternal(bool focus);
    void OnAppPauseInternal(bool pause);
    /// Deletes a controller in the next frame, when its functions on the call stack have returned.
    static void DeleteLater(std::unique_ptr<ViewController> controller);

protected:
    /// Subscriptions made in Present. They end when this controller is dismissed.
    Engine::Subscriptions subscriptions;

    /// Wraps a callback so that it does nothing once the view is gone. Use it for answers that may arrive late:
    ///     requestor.Rename(name, WhileAlive([this](const Reply& reply) { view->ShowName(reply.name); }));
    template <class Function>
    auto WhileAlive(Function function) {
        return [self = Engine::Ref<ViewController>(this), function = std::move(function)](auto&&... arguments) mutable {
            if (self && self->ownView) function(std::forward<decltype(arguments)>(arguments)...);
        };
    }

    /// Makes these buttons close the screen. Call it in Present. See Back.
    void CloseOnClick(std::initializer_list<Engine::Ref<Engine::Button>> buttons);

    /// Set it to false in the constructor if the screen plays its own open and close sounds, or none.
    bool UseAutomaticSounds = true;
    /// Set it to true in the constructor of a popup that fades out. Back then plays the close sound at once, instead of
    /// after the popup has disappeared, and Close alone makes no sound.
    bool SoundsAtClick = false;
    /// Seconds for which Close fades the view out. Set it in the constructor. By default, the view disappears at once.
    float FadeOutSeconds = 0;
    static constexpr float UsualFadeOut = 0.5f;

    /// Name under which the screen is reported to analytics. By default, that of the view's class. Set it in the
    /// constructor.
    void SetViewName(std::string name) { viewName = std::move(name); }

    /// Takes over the view. Called once, by the constructor of ViewControllerImplementation.
    void TakeView(Stratolance::View& view, std::string className);

private:
    void PresentInternal(ViewController& child, bool isAttached, int orderBelow);
    int HighestOrder();
    /// Dismisses this controller and its children, but doesn't raise AfterDismiss. Returns false if it was dismissed
    /// before.
    bool RunDismissal();
    void HandleViewTaken();
    void SetParentVisibility(bool visible);

    ViewController* parentViewController = nullptr;
    std::unique_ptr<ViewController> presentedViewController;
    std::vector<std::unique_ptr<ViewController>> attachedViewControllers;
    ViewElementControllers elementControllers;
    Engine::Ref<Stratolance::View> ownView;
    std::string viewName;
    Engine::Ref<Engine::Canvas> canvas;
    bool attached = false, presented = false, closesOnClick = false, closing = false, dismissed = false;
};

/// Base class of controllers with a view of type T. Base is an interface derived from ViewController, for screens that
/// other code knows only by that interface.
template <class T, class Base = ViewController>
class ViewControllerImplementation : public Base {
public:
    T* View() const { return view.Get(); }

protected:
    ViewControllerImplementation() : ViewControllerImplementation(Engine::MakeView<T>()) {}
    /// Uses an existing view, for example of a subclass with its own layout.
    explicit ViewControllerImplementation(T& made) : view(&made) { this->TakeView(made, Engine::TypeName(typeid(T))); }

    Engine::Ref<T> view;
};

}  // namespace Stratolance
