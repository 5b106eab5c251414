/*
 * Darkens the screen around one control and animates a hand, or a mouse, that shows how to use it.
 * The controller moves the control under the view's objectParent, remembers its old place, and
 * puts it back on FadeOut, on Dismiss or when another control takes its turn. The view has one
 * currentSequence for both animations, so each start stops the other first. Whether the hand is
 * visible depends on touches and gamepads, and is checked again whenever either changes.
 */
#include "match/tutorial/views/TutorialOverlayView.h"

#include "libs/logging/Logger.h"
#include "match/hud/controls/ControlNames.h"

namespace Stratolance::Match {

using Engine::Vector2;

const Engine::RegisterComponents<TutorialOverlayView> registered;

namespace {
constexpr float DarknessSeconds = 0.3f, Darkness = 0.7f;

/// Times of a gesture in seconds: when the hand leaves, and when the animation repeats. leaves is 0 for swipes.
struct Gesture {
    float leaves, cycle;
};
// A touch leaves 0.4 seconds between leaves and cycle, which is the time the hand needs to move
// away in Pose.
constexpr Gesture GestureOf(TweenAnimationType type) {
    if (type == TweenAnimationType::Touch) return {0.8f, 1.2f};
    if (type == TweenAnimationType::TouchAndHold) return {1.8f, 2.2f};
    return {0, 1.7f};
}

/// Returns the progress between two moments, from 0 to 1, slowing down towards the end.
float Passed(float seconds, float from, float duration) {
    // Halfway through, for example at 0.2 seconds of 0.4, the result is already 0.75. Before the
    // start it stays 0 and after the end 1, so callers can subtract two of these.
    return Engine::Evaluate(Engine::Ease::OutQuad, Engine::Clamp01((seconds - from) / duration));
}
}  // namespace

// TutorialOverlayView

void TutorialOverlayView::Describe(Engine::Fields& fields) {
    fields("darkness", canvasGroup)("objectParent", objectParent)("highlightUi", highlightUi);
    fields("tweenPivot", tweenPivot)("handRightImage", handRightImage)("handLeftImage", handLeftImage);
    fields("touchImage", touchImage)("hintText", hintText);
    fields("mouseHint", mouseHint)("mouseImage", mouseImage)("mouseHintText", mouseHintText);
}

void TutorialOverlayView::OnCreate() {
    canvasGroup->SetAlpha(0);
    // The overlay is invisible at first and must let touches through to the controls below.
    canvasGroup->SetBlocksRaycasts(false);
    // They lie over the control that the player has to touch.
    highlightUi->Get<Engine::Image>()->SetRaycastTarget(false);
    touchImage->SetRaycastTarget(false);
    StopTween();
    touches = Engine::Input::Of(GetWorld()).OnEvent.Subscribe([this](const Engine::InputEvent& event) {
        // The exchange runs only for touch events. It returns false for the first one, which goes
        // on to show the hand, and true for later ones, which end here.
        if (!std::holds_alternative<Engine::TouchChange>(event) || std::exchange(hasTouched, true)) return;
        UpdateSelectedHandVisibility();
    });
}

void TutorialOverlayView::OnEnable() {
    RegularView::OnEnable();
    auto manager = ControllerInputManager::Instance();
    // These follow the enabled state, unlike touches, which is subscribed once in OnCreate.
    controllers += manager->OnControllerConnected.Subscribe([this] { UpdateSelectedHandVisibility(); });
    controllers += manager->OnControllerDisconnected.Subscribe([this] { UpdateSelectedHandVisibility(); });
}

void TutorialOverlayView::OnDisable() {
    RegularView::OnDisable();
    controllers.Clear();
}

void TutorialOverlayView::FadeIn() {
    // A fade that is still running would pull the alpha the other way.
    Engine::KillTweens(*canvasGroup);
    Engine::Fade(*canvasGroup, Darkness, DarknessSeconds);
    canvasGroup->SetInteractable(true);
    canvasGroup->SetBlocksRaycasts(true);
}

void TutorialOverlayView::FadeOut() {
    Engine::KillTweens(*canvasGroup);
    Engine::Fade(*canvasGroup, 0, DarknessSeconds);
    // Input is released at once, while the picture still needs 0.3 seconds to fade.
    canvasGroup->SetInteractable(false);
    canvasGroup->SetBlocksRaycasts(false);
    highlightUi->Owner().SetActive(false);
    SetHint("");
    StopTween();
}

void TutorialOverlayView::SetHighlightTransform(const Engine::RectTransform& rect) {
    constexpr float Larger = 1.2f;
    const auto corners = rect.WorldCorners();
    // The corners are in world units but the size is local, so it is divided by the parent's
    // scale. A control 300 wide at scale 1.5 gets a frame of 300 * 1.2 / 1.5 = 240.
    const float scale = highlightUi->Owner().Parent()->LossyScale().x;
    highlightUi->Owner().SetActive(true);
    highlightUi->SetSize(Vector2{corners[2].x - corners[0].x, corners[2].y - corners[0].y} * (Larger / scale));
    // The middle between opposite corners is the centre, wherever the control has its pivot.
    highlightUi->Owner().SetPosition((corners[0] + corners[2]) / 2);
}

void TutorialOverlayView::SetHint(const std::string& key) {
    hintText->Owner().SetActive(!key.empty());
    if (!key.empty()) ControlsText::Show(*hintText, key);
}

void TutorialOverlayView::PlayTween(Engine::Vector3 position, TweenAnimationType type, TweenHandType hand) {
    StopTween();
    tweenPivot->SetPosition(position);
    const bool pointsLeft = hand == TweenHandType::PointingLeft;
    selectedHand = pointsLeft ? handLeftImage : handRightImage;
    // Has to come before the update of the hand, which is shown only while this image is active.
    touchImage->Owner().SetActive(true);
    UpdateSelectedHandVisibility();
    const float side = pointsLeft ? 1.0f : -1.0f, cycle = GestureOf(type).cycle;
    // Sets the first pose at once, so that the ring isn't seen at its old size before the tween
    // begins.
    Pose(type, side, 0);
    currentSequence = Engine::Tween(this, cycle, {}, [=, this](float share) { Pose(type, side, share * cycle); });
    // Linear, because share * cycle has to be real seconds. The easing happens in Passed.
    currentSequence.SetEase(Engine::Ease::Linear).SetLoops(-1);
}

bool TutorialOverlayView::FliesByMouse() const {
    return !hasTouched && !ControllerInputManager::Instance()->HasControllerConnected();
}

void TutorialOverlayView::PlayMouse(TweenAnimationType swipe, const std::string& hintKey) {
    constexpr float Seconds = 0.8f, Way = 28;
    StopTween();
    mouseHint->SetActive(true);
    canvasGroup->SetBlocksRaycasts(false);  // the player may use touch as well
    ControlsText::Show(*mouseHintText, hintKey);
    // The mouse starts at the opposite end: a swipe up runs from -28 to 28, any other from 28 to
    // -28.
    const float way = swipe == TweenAnimationType::SwipeUp ? Way : -Way;
    Engine::Entity& mouse = mouseImage->Owner();
    mouse.SetLocalPosition({0, -way, 0});
    currentSequence = Engine::MoveLocalY(mouse, way, Seconds);
    currentSequence.SetEase(Engine::Ease::InOutSine).SetLoops(-1);
}

void TutorialOverlayView::Pose(TweenAnimationType type, float side, float seconds) {
    constexpr float WayOfHand = 0.4f, SwipeSeconds = 1.5f, SwipeHeight = 200, RingSeconds = 0.2f,
                    SwipeRingSeconds = 0.3f;
    Engine::Vector3 hand, ring;
    float size = 0;
    const auto [leaves, cycle] = GestureOf(type);
    if (leaves > 0) {
        // 1 is the far position and 0 the touched point. The hand arrives within 0.4 seconds and
        // moves off again from leaves on.
        const float away = seconds < leaves ? 1 - Passed(seconds, 0, WayOfHand) : Passed(seconds, leaves, WayOfHand);
        hand = Engine::Vector3{100 * side, 100, 0} * away;
        // The ring grows once the hand has arrived and is gone when it leaves. For Touch it grows
        // from 0.4 to 0.6 seconds and shrinks from 0.6 to 0.8; for TouchAndHold it stays full
        // until 1.6.
        size = Passed(seconds, WayOfHand, RingSeconds) - Passed(seconds, leaves - RingSeconds, RingSeconds);
    } else {
        const float height = type == TweenAnimationType::SwipeUp ? SwipeHeight : -SwipeHeight;
        hand = ring = {0, height * Passed(seconds, 0, SwipeSeconds), 0};
        // The ring starts to shrink at 1.4 seconds, just before the movement ends at 1.5, and is
        // gone at 1.7.
        size = Passed(seconds, 0, SwipeRingSeconds) - Passed(seconds, cycle - SwipeRingSeconds, SwipeRingSeconds);
    }
    selectedHand->Owner().SetLocalPosition(hand);
    touchImage->Owner().SetLocalPosition(ring);
    touchImage->Owner().SetLocalScale({size, size, 1});
}

void TutorialOverlayView::StopTween() {
    currentSequence.Kill();
    mouseHint->SetActive(false);
    for (auto& image : {handRightImage, handLeftImage, touchImage}) {
        image->Owner().SetLocalPosition({});
        image->Owner().SetActive(false);
    }
}

void TutorialOverlayView::UpdateSelectedHandVisibility() {
    // No hand is chosen before the first PlayTween, but a touch or a gamepad can bring the call
    // earlier.
    if (!selectedHand) return;
    // The active ring stands for a running gesture, so a touch during the mouse animation doesn't
    // bring up the hand.
    selectedHand->Owner().SetActive(touchImage->Owner().ActiveSelf() && hasTouched &&
                                    !ControllerInputManager::Instance()->HasControllerConnected());
}

// TutorialOverlayViewController

void TutorialOverlayViewController::FadeIn(Engine::Entity& object, const Engine::RectTransform* indicator) {
    if (hasTarget) {
        Logger::GetLogger()->LogDebug("OHNO");
        // The earlier control has to go back first, because its saved place is overwritten below.
        ResetCurrentTargets();
    }
    hasTarget = true;
    target = &object;
    targetParent = object.Parent();
    // Parent and index have to be read before SetParent changes them.
    siblingIndex = object.SiblingIndex();
    if (auto* rect = object.Get<Engine::RectTransform>()) {
        // The control keeps its size, because its anchors would stretch it to fit the new parent.
        const Engine::Vector2 size = rect->Size();
        sizeDelta = rect->SizeDelta();
        anchoredPosition = rect->AnchoredPosition();
        object.SetParent(&view->CanvasTransform());
        rect->SetSize(size);
    } else {
        object.SetParent(&view->CanvasTransform());
    }
    view->FadeIn();
    if (indicator) view->SetHighlightTransform(*indicator);
}

void TutorialOverlayViewController::ShowMouse(TweenAnimationType swipe, const std::string& hintKey) {
    view->FadeIn();
    // Has to follow FadeIn, which turns the blocking of raycasts on, while PlayMouse turns it off
    // again.
    view->PlayMouse(swipe, hintKey);
}

void TutorialOverlayViewController::FadeOut() {
    hasTarget = false;
    ResetCurrentTargets();
    view->FadeOut();
}

void TutorialOverlayViewController::ResetCurrentTargets() {
    if (target && targetParent) {
        target->SetParent(targetParent.Get());
        // The index counts among the children of the parent, so the parent has to be set first.
        target->SetSiblingIndex(siblingIndex);
        if (auto* rect = target->Get<Engine::RectTransform>()) {
            rect->SetSizeDelta(sizeDelta);
            rect->SetAnchoredPosition(anchoredPosition);
        }
    }
    // Makes a second call do nothing, as when Dismiss follows FadeOut.
    target = targetParent = nullptr;
}

}  // namespace Stratolance::Match
