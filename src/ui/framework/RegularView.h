#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Tween.h"
#include "ui/framework/View.h"

namespace Stratolance {

/// Sorting orders of what lies over all screens.
namespace OverlayOrder {
inline constexpr int Chat = 1000, Loading = 2000, Toast = 3000, Notice = 4000;
/// It reaches the dialogs of the device and the platform's popups, too.
inline constexpr int Cursor = 40000;
}  // namespace OverlayOrder

/// Base of almost all views. It fades in whenever it is switched on.
///
///     class LapTimerView final : public RegularView {
///     public:
///         Engine::Ref<Engine::Text> lapText;
///         Engine::Ref<Engine::Button> restartButton;
///
///         CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
///         void Describe(Engine::Fields& fields) override {
///             fields("lapText", lapText)("restartButton", restartButton);
///         }
///     };
///
/// The widgets are there before the view is first shown. A view that overrides OnEnable or OnDisable calls this class's
/// first.
class RegularView : public View {
public:
    CompositionMode GetCompositionMode() const override { return CompositionMode::Fullscreen; }
    View* Parent() const override { return parentView.Get(); }
    void AddAsSubview(View* parent) override;
    float GetDepth() const override;
    void OnInstantiate() override;
    /// Fades out and switches the view off, then calls back. Nothing changes while it is on its way. Something may end
    /// the fade before its time, such as a tab that is left: then the view is switched off, and the callback called, in
    /// the next frame.
    void Hide(std::function<void()> onCompletion = {}, float seconds = 0.5f);

    /// Whether a screen or a popup stands on this view, or on the one that it lives in: that gets keys and the
    /// gamepad's buttons.
    bool IsCovered() const;

    void OnEnable() override;
    void OnDisable() override;

protected:
    // For constructors
    /// False shows the view at once.
    bool fadesIn = true;
    /// False lets touches through to what lies below.
    bool touchable = true;
    /// Of views that stand beside the others instead of on them; see OverlayOrder.
    int sortingOrder = 0;

    /// The opacity of the whole view, if it fades in.
    Engine::Ref<Engine::CanvasGroup> group;

private:
    Engine::Routine FadeIn();
    void Shown();
    void HidingEnded();

    Engine::Ref<View> parentView;
    Engine::RoutineHandle fading;
    Engine::Tween hiding;
    /// Empty while it isn't hiding.
    std::function<void()> whenHidden;
};

/// Content of a tab. Its host puts the base object, which holds the widgets, into a place of its own layout.
class AttachableView : public RegularView {
public:
    Engine::Event<> OnShown, OnHidden;

    void Show();
    void Hide();

    /// Where the widgets are: the view's canvas, unless the view's fields name another object.
    Engine::Entity* BaseObject() const { return baseObject.Get(); }
    void OnInstantiate() override;

protected:
    Engine::Ref<Engine::Entity> baseObject;
};

}  // namespace Stratolance
