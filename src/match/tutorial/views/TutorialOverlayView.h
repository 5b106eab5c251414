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

/// Darkens the screen but for one control, and shows with a hand what to do with it.
class TutorialOverlayView final : public RegularView {
public:
    TutorialOverlayView() { fadesIn = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    /// Where the control stands meanwhile.
    Engine::Entity& CanvasTransform() const { return *objectParent; }
    void FadeIn();
    void FadeOut();
    void SetHighlightTransform(const Engine::RectTransform& rect);
    /// The key of a text; empty for none.
    void SetHint(const std::string& key);

    /// At a point of the screen, again and again.
    void PlayTween(Engine::Vector3 position, TweenAnimationType animationType, TweenHandType handType);
    void StopTween();

    /// True if the player neither holds a gamepad nor has touched the screen.
    bool FliesByMouse() const;
    /// Shows a mouse that swipes up or down, beside the text of a key.
    void PlayMouse(TweenAnimationType swipe, const std::string& hintKey);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    /// So many seconds after the gesture began.
    void Pose(TweenAnimationType type, float side, float seconds);
    /// Who has a gamepad needs no hand.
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
    /// Lifts a control above the darkness. The indicator, if any, gets a frame.
    void FadeIn(Engine::Entity& gameObject, const Engine::RectTransform* indicatorTransform);
    void FadeOut();
    void SetHint(const std::string& key) { view->SetHint(key); }
    void PlayTween(Engine::Vector3 position, TweenAnimationType animationType, TweenHandType handType) {
        view->PlayTween(position, animationType, handType);
    }
    void StopTween() { view->StopTween(); }
    /// Darkens the whole screen but for a mouse that shows how to steer.
    void ShowMouse(TweenAnimationType swipe, const std::string& hintKey);
    /// Puts the control back where it was taken from.
    void ResetCurrentTargets();

private:
    void Dismiss() override { ResetCurrentTargets(); }

    Engine::Ref<Engine::Entity> targetParent, target;
    int siblingIndex = 0;
    Engine::Vector2 sizeDelta, anchoredPosition;
    bool hasTarget = false;
};

}  // namespace Stratolance::Match
