#pragma once

#include "core/input/ControllerInputManager.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Tween.h"
#include "engine/ui/text/Text.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance::Match {

enum class TweenAnimationType : int32_t { SwipeUp = 0, SwipeDown = 1, Touch = 2, TouchAndHold = 3 };
enum class TweenHandType : int32_t { PointingLeft = 0, PointingRight = 1 };

/// Darkens the screen except for one control, and shows with an animated hand how to use it.
class TutorialOverlayView final : public RegularView {
public:
    TutorialOverlayView() { fadesIn = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    /// Parent of the highlighted control while the screen is dark.
    Engine::Entity& CanvasTransform() const { return *objectParent; }
    void FadeIn();
    void FadeOut();
    void SetHighlightTransform(const Engine::RectTransform& rect);
    /// Shows the text with this localization key. An empty key hides it.
    void SetHint(const std::string& key);

    /// Repeats the animation at a point on the screen.
    void PlayTween(Engine::Vector3 position, TweenAnimationType animationType, TweenHandType handType);
    void StopTween();

    /// Returns true if no gamepad is connected and the player hasn't touched the screen.
    bool FliesByMouse() const;
    /// Shows an animated mouse that moves up or down, beside a localized text.
    void PlayMouse(TweenAnimationType swipe, const std::string& hintKey);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    /// Positions the hand and the ring for one moment of the gesture. seconds is the time since the gesture began.
    void Pose(TweenAnimationType type, float side, float seconds);
    /// Shows the hand only to players who touch the screen. Others can't follow it: the mouse has no pointer in flight.
    void UpdateSelectedHandVisibility();

    Engine::Ref<Engine::CanvasGroup> canvasGroup;
    Engine::Ref<Engine::Entity> objectParent, tweenPivot;
    Engine::Ref<Engine::RectTransform> highlightUi;
    Engine::Ref<Engine::Image> handRightImage, handLeftImage, touchImage;
    Engine::Ref<Engine::Text> hintText, mouseHintText;
    Engine::Ref<Engine::Entity> mouseHint;
    Engine::Ref<Engine::Image> mouseImage;
    Engine::Tween currentSequence;
    Engine::Ref<Engine::Image> selectedHand;
    Engine::Subscriptions controllers;
    Engine::Subscription touches;
    bool hasTouched = false;
};

class TutorialOverlayViewController final : public ViewControllerImplementation<TutorialOverlayView> {
public:
    /// Darkens the screen and moves a control in front. If indicatorTransform isn't null, draws a frame around it.
    void FadeIn(Engine::Entity& gameObject, const Engine::RectTransform* indicatorTransform);
    void FadeOut();
    void SetHint(const std::string& key) { view->SetHint(key); }
    void PlayTween(Engine::Vector3 position, TweenAnimationType animationType, TweenHandType handType) {
        view->PlayTween(position, animationType, handType);
    }
    void StopTween() { view->StopTween(); }
    /// Darkens the whole screen and shows an animated mouse that demonstrates steering.
    void ShowMouse(TweenAnimationType swipe, const std::string& hintKey);
    /// Puts the control back into its original place.
    void ResetCurrentTargets();

private:
    void Dismiss() override { ResetCurrentTargets(); }

    Engine::Ref<Engine::Entity> targetParent, target;
    int siblingIndex = 0;
    Engine::Vector2 sizeDelta, anchoredPosition;
    bool hasTarget = false;
};

}  // namespace Stratolance::Match
