/*
 * Follows each finger from its start on the view until it is lifted, and offers its scaled
 * movement to whoever turns the view. A lifted finger is then checked twice, as a tap for
 * listeners and as a click on an object in the scene, and one touch can be both.
 */
#include "screens/hangar/scene/TouchDrag.h"

#include "engine/ui/Screen.h"
#include "screens/hangar/scene/ClickableObject.h"
#include "screens/hangar/scene/TurnsView.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<TouchDrag, TurnsView> registered;
constexpr double LongestTap = 0.2;
}  // namespace

void TouchDrag::Describe(Engine::Fields& fields) {
    fields("dragFactor", dragFactor)("multiTouch", multiTouch)("tapTolerance", tapTolerance);
}

bool TouchDrag::UIClick(Engine::Vector2 position) {
    return Engine::InterfaceRaycaster::Top(position) != nullptr;
}

// Divides by the pixel density: 80 pixels at 160 dots per inch give 80 * 0.4 / 160 = 0.2. The
// fallback of 160 avoids a division by zero.
float TouchDrag::DragMod() const {
    const float dotsPerInch = Engine::Input::Current().DotsPerInch();
    return dragFactor / (dotsPerInch > 0 ? dotsPerInch : 160);
}

void TouchDrag::OnFrame() {
    using Phase = Engine::TouchPhase;
    const double now = GetWorld().Time().UnscaledNow();
    for (const Engine::Touch& touch : Engine::Input::Current().Touches()) {
        auto finger = std::find_if(fingers.begin(), fingers.end(),
                                   [&](const Finger& one) { return one.trackId == touch.finger; });
        if (touch.phase == Phase::Began) {
            if (finger != fingers.end() || !TurnsView::IsAt(touch.position) || (!multiTouch && IsDragging())) continue;
            fingers.push_back({touch.finger, touch.position, touch.position, {}, now});
        } else if (finger == fingers.end()) {
            // A touch that was turned down at its start stays ignored, even if it moves onto the
            // view later.
            continue;
        } else if (touch.phase == Phase::Ended || touch.phase == Phase::Cancelled) {
            // Copied because erasing invalidates the iterator. The finger is gone before listeners
            // hear of the tap, so IsDragging no longer counts it.
            const Finger lifted = *finger;
            fingers.erase(finger);
            CheckTap(lifted);
            CheckClick(lifted);
        } else {
            finger->inputDelta = (touch.position - finger->lastPosition) * DragMod();
            finger->lastPosition = touch.position;
        }
    }
}

void TouchDrag::CheckClick(const Finger& finger) const {
    // Allows as much movement as for a press on a button.
    const float slip =
        Engine::InterfaceInput::Of(GetWorld()).dragThreshold * Engine::Screen::Of(GetWorld()).Height() / 1080;
    if (Length(finger.lastPosition - finger.startPosition) > slip || UIClick(finger.lastPosition)) return;
    ClickableObject::ClickAt(finger.lastPosition);
}

void TouchDrag::CheckTap(const Finger& finger) const {
    const bool still = Length(finger.lastPosition - finger.startPosition) < tapTolerance;
    // Unscaled time, as in startTime, so slowing or pausing the game doesn't change what counts as
    // quick.
    const bool quick = GetWorld().Time().UnscaledNow() - finger.startTime < LongestTap;
    if (still && quick && !UIClick(finger.lastPosition)) TapHappened(finger.lastPosition);
}

}  // namespace Stratolance
