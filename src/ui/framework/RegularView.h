#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Tween.h"
#include "ui/framework/View.h"

namespace Stratolance {

/// Sorting orders of the overlays above all screens.
namespace OverlayOrder {
inline constexpr int Chat = 1000, Loading = 2000, Toast = 3000, Notice = 4000;
/// Above the dialogs of the device and the platform's popups, because the cursor has to reach them, too.
inline constexpr int Cursor = 40000;
}  // namespace OverlayOrder

/// Base class of almost all views. Fades in whenever it is enabled.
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
/// The widgets exist before the view is first shown. Overrides of OnEnable and OnDisable must call the functions of
/// this class first.
class RegularView : public View {
public:
    CompositionMode GetCompositionMode() const override { return CompositionMode::Fullscreen; }
    View* Parent() const override { return parentView.Get(); }
    void AddAsSubview(View* parent) override;
    float GetDepth() const override;
    void OnInstantiate() override;
    /// Fades out, disables the view, then calls onCompletion. Does nothing if the view is already fading out. If the
    /// fade is interrupted, for example because the player leaves the tab, the view is disabled and onCompletion called
    /// in the next frame.
    void Hide(std::function<void()> onCompletion = {}, float seconds = 0.5f);

    /// Returns true if a screen or popup is on top of this view or one of its parents. A covered view must ignore keys
    /// and gamepad buttons.
    bool IsCovered() const;

    void OnEnable() override;
    void OnDisable() override;

protected:
    // To be set in constructors
    /// If false, the view appears at once.
    bool fadesIn = true;
    /// If false, touches go through to whatever is below the view.
    bool touchable = true;
    /// Sorting order for views that aren't part of the chain of screens. See OverlayOrder.
    int sortingOrder = 0;

    /// Controls the opacity of the whole view. Null if the view doesn't fade in.
    Engine::Ref<Engine::CanvasGroup> group;

private:
    Engine::Routine FadeIn();
    void Shown();
    void HidingEnded();

    Engine::Ref<View> parentView;
    Engine::RoutineHandle fading;
    Engine::Tween hiding;
    /// Called when the view is hidden. Empty unless it is fading out.
    std::function<void()> whenHidden;
};

/// View of a tab. Its screen moves the base object, which contains the widgets, into its own layout.
class AttachableView : public RegularView {
public:
    Engine::Event<> OnShown, OnHidden;

    void Show();
    void Hide();

    /// Returns the parent of all widgets: the entity of the view's canvas, unless a subclass sets another entity.
    Engine::Entity* BaseObject() const { return baseObject.Get(); }
    void OnInstantiate() override;

protected:
    Engine::Ref<Engine::Entity> baseObject;
};

/// Adds a copy of a template to a list, makes it visible and returns it.
template <class Item>
Item& AddRow(const Item& original, Engine::Entity& parent) {
    Engine::Entity& row = original.Owner().Clone(&parent);
    row.SetActive(true);
    return *row.Get<Item>();
}

}  // namespace Stratolance
