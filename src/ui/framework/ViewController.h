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

/// Runs one screen, popup or tab, and stands in the tree of all that are shown.
///
/// A controller makes its view, fills it when it is presented and takes it away when it is dismissed, all of which
/// happens once: whoever wants the screen again makes a new controller.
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
/// On top of a controller stands at most one other, its presented child, which can have one in turn; the last of the
/// chain gets the back key. Besides, a controller has attached children, which live inside its view like tabs and may
/// present others, too. It owns them all. A dismissed controller is deleted in the next frame, so its own code may
/// dismiss it and return safely; others hold it by Engine::Ref.
///
/// Loading a scene destroys the views of the scenes before it. That dismisses their controllers, while their views can
/// still be used.
///
/// Work that takes time belongs to the view and ends with it: view->StartRoutine(…), Engine::CallLater(*view, …).
class ViewController : public Engine::Object {
public:
    ~ViewController() override;

    // What stands on top of this one

    /// Refused, with an error in the log and the newcomer destroyed, while another child is presented. To show one
    /// popup after another, use WaitUntilNoViewIsPresented.
    void PresentViewController(std::unique_ptr<ViewController> child);
    ViewController* PresentedViewController() const { return presentedViewController.get(); }
    /// Something stands on this one or on the tab that it shows.
    bool IsPresentingViewController() const;
    /// What the player deals with: the end of the chain of presented children, also of those that a shown tab
    /// presents; this one when there is none.
    ViewController& TopPresentedViewController();
    /// Takes down everything that stands on this one, the top-most first.
    void DismissPresentedViewController();
    /// For view->StartRoutine: runs the action after the frame in which nothing stands on this one any more.
    Engine::Routine WaitUntilNoViewIsPresented(std::function<void()> action);

    // What lives inside this one

    void AttachViewController(std::unique_ptr<ViewController> child);
    void DettachViewController(ViewController& child);
    /// The last one first.
    void DismissAttachedControllers();
    const std::vector<std::unique_ptr<ViewController>>& AttachedViewControllers() const {
        return attachedViewControllers;
    }
    /// To be called before this one is presented.
    template <class Element>
    Element& AddElementController(std::unique_ptr<Element> element) {
        return elementControllers.Add(std::move(element));
    }

    // The way out

    /// Fades the view out for FadeOutSeconds, then takes this one down. Does nothing if it was called before.
    void Close();
    /// True once Close was called, also while the view fades out.
    bool IsClosing() const { return closing; }
    /// Takes a child down and destroys it.
    void DismissViewController(ViewController& child);
    /// Asks the parent to take this one down; nothing happens to a root.
    void DismissViewController();
    /// Takes this one down at once, also a root, and destroys its view.
    void SelfDismiss();
    /// Its view is gone at the end of the frame, with all that stands on it.
    void Destroy();

    ViewController* ParentViewController() const { return parentViewController; }
    /// Stands on or inside another one.
    bool Presented() const { return parentViewController != nullptr; }
    bool Dismissed() const { return dismissed; }

    /// Null once it is destroyed.
    Stratolance::View* View() const { return ownView.Get(); }
    Engine::Canvas* Canvas() const { return canvas.Get(); }
    /// The sorting order of the canvas. A presented child gets its parent's plus 2, an attached one plus 1.
    int StackOrder() const;
    void SetStackOrder(int value);
    /// Of the views and canvases of all ancestors.
    void SetVisibleUpwards(bool visible);

    // Raised once each: before the view is switched on, when the screen is complete, and when it is gone and the one
    // below can present another.
    Engine::Event<> BeforePresent, AfterPresent, AfterDismiss;
    /// A child was presented on this one.
    Engine::Event<ViewController&> ViewControllerPresented;
    /// A child was taken down; it is about to be destroyed.
    Engine::Event<ViewController&> ViewControllerDismissed;

    // What screens override

    /// Runs if the player presses the back key while nothing stands on this one, or clicks a button of CloseOnClick.
    /// Closes this one if it has such buttons; otherwise presses the view's closeButton, if it has one. Never called
    /// while the view fades out.
    virtual void Back();
    /// False while the application must not be restarted.
    virtual bool IsRestartAllowed() const { return true; }
    virtual void OnAppFocus(bool focus) { (void)focus; }
    virtual void OnAppPause(bool pause) { (void)pause; }
    /// Fill the view and subscribe to what changes it.
    virtual void Present() {}
    /// End what the subscriptions don't end.
    virtual void Dismiss() {}

    // For the SceneWireframe, which shows controllers without a parent

    void PresentImplementation(bool isAttached);
    void DismissImplementation();
    void OnAppBackKeyPressed();
    /// Reach this one and its children, but not theirs.
    void OnAppFocusInternal(bool focus);
    void OnAppPauseInternal(bool pause);
    /// Keeps a controller that is no longer in use until its code on the stack has returned.
    static void DeleteLater(std::unique_ptr<ViewController> controller);

protected:
    /// What Present subscribes to. They end by themselves once this one is dismissed.
    Engine::Subscriptions subscriptions;

    /// For answers that may come when the screen or its view is long gone: then they do nothing.
    ///     requestor.Rename(name, WhileAlive([this](const Reply& reply) { view->ShowName(reply.name); }));
    template <class Function>
    auto WhileAlive(Function function) {
        return [self = Engine::Ref<ViewController>(this), function = std::move(function)](auto&&... arguments) mutable {
            if (self && self->ownView) function(std::forward<decltype(arguments)>(arguments)...);
        };
    }

    /// For Present: the buttons by which the player leaves. See Back.
    void CloseOnClick(std::initializer_list<Engine::Ref<Engine::Button>> buttons);

    /// For constructors: false if the screen plays its own open and close sounds, or none.
    bool UseAutomaticSounds = true;
    /// For constructors: how long Close fades the view out. The default takes it away at once.
    float FadeOutSeconds = 0;
    static constexpr float UsualFadeOut = 0.5f;

    /// Once, by the constructor of ViewControllerImplementation.
    void TakeView(Stratolance::View& view, std::string className);

private:
    void PresentInternal(ViewController& child, bool isAttached, int orderBelow);
    int HighestOrder();
    /// Everything but AfterDismiss. False when it was done before.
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

/// Base of controllers: a ViewController with a view of type T. Base is an interface that derives from ViewController,
/// for screens that others know by one.
template <class T, class Base = ViewController>
class ViewControllerImplementation : public Base {
public:
    T* View() const { return view.Get(); }

protected:
    ViewControllerImplementation() : ViewControllerImplementation(Engine::MakeView<T>()) {}
    /// With a view made for it, perhaps of a derived class that has a layout of its own.
    explicit ViewControllerImplementation(T& made) : view(&made) { this->TakeView(made, Engine::TypeName(typeid(T))); }

    Engine::Ref<T> view;
};

}  // namespace Stratolance
