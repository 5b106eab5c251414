#pragma once

#include <string>
#include <vector>

#include "engine/input/Input.h"
#include "engine/ui/Control.h"
#include "ui/framework/View.h"

namespace Engine {
class ScrollArea;
}

namespace Stratolance {

/// The frame around the control that a player without a pointer has selected. It moves from control to control, and
/// takes a virtual mouse along, with which the control is pressed. Players see it only after they have moved it.
class FocusFrame final : public Engine::Component {
public:
    /// Starts on a new scene, in the state in which the last scene's frame was. The mouse has to outlive the frame.
    void Begin(Engine::VirtualMouse& mouse);

    /// Returns true if a control has the focus and can be pressed now.
    bool CanPress() const;
    /// Returns true if the player uses the frame instead of a pointer, even if no control has the focus at the moment.
    bool IsInUse() const { return isInUse; }
    /// Returns true if the player moved the virtual mouse by themselves, to the place where it is now.
    bool IsPointing() const { return isPointing; }

    /// Moves to the next control in a direction. If the button is held (isRepeated), stops at the end of a list and
    /// doesn't enter the bar at the top.
    void Move(Engine::Vector2 direction, bool isRepeated);
    void MoveTo(Engine::Control& next);
    /// Selects the text field that has just been opened, without ending the input.
    void FollowInput(Engine::Control& field);
    /// Gives way to the virtual mouse, which the player moves with a stick.
    void GiveWay();

    /// Handles a press while no control can be pressed: selects one instead. Returns false if the press should go
    /// through, because the screen itself reacts to it, as with "Touch to continue".
    bool SelectInsteadOfPressing();
    /// Puts the mouse on the selected control, which may have moved since it was selected.
    void Aim();
    /// Call it after a press. Drops the focus after each purchase, so that pressing again doesn't buy again. If the
    /// press ended a choice (EndsChoice), the focus goes on at the FirstFocus control of the page before.
    void EndPress();

    /// Call it once per frame. If mayMove is true, the frame may move by itself: to a new control if the selected one
    /// is gone, or to the one that the onboarding highlights.
    void Update(bool mayMove);

private:
    /// The last selected control of a screen.
    struct KnownPlace {
        std::string screenName;
        Engine::Ref<View> screen;
        Engine::Ref<Engine::Control> control;
        /// The screen's FirstFocus control when this one was selected. Null if there was none.
        Engine::Ref<Engine::Control> marked;
        Engine::Vector2 point;
    };

    void Select(Engine::Control& next);
    void SetInUse(bool value);
    /// Handles the first move on a screen on which nothing has the focus.
    void MoveToFirst(Engine::Vector2 direction);
    /// After a list has scrolled, moves to the control that came into view.
    void ContinueInList();
    void MoveByItself(bool isLost);
    void FollowHighlight();
    /// Surrounds the selected control.
    void Fit();
    /// Returns the control that should get the focus: the one that the onboarding highlights; on a screen that the
    /// player has used before, the last selected one, otherwise a FirstFocus control that has appeared since, otherwise
    /// the nearest; on a new screen, its main control. Controls in the bar at the top, and buttons that take payment,
    /// are chosen only if isOwnStep is true and the player was there before. Null if there is none.
    Engine::Control* FindPlace(bool isOwnStep = false);
    void RememberPlace();
    std::vector<KnownPlace>::iterator FindKnown(const View* screen);

    Engine::VirtualMouse* mouse = nullptr;
    /// Null after a pointer has moved.
    Engine::Ref<Engine::Control> selected;
    /// The control marked with FirstFocus when the selected one was selected.
    Engine::Ref<Engine::Control> markedThen;
    /// True if the selected control took payment when it was selected.
    bool tookPayment = false;
    bool isInUse = false, isPointing = false;
    /// Screens that the player has used, from the first one to the current one.
    std::vector<KnownPlace> places;
    /// The control that the onboarding last highlighted.
    Engine::Ref<Engine::Control> highlighted;
    /// True if the selected control could be pressed in the last frame, and the seconds since one could.
    bool couldPress = false;
    float sinceCouldPress = 0;
    /// Seconds since MoveByItself last looked for a better control.
    float sinceGuided = 0;
    /// A list that has just scrolled, the direction, and the number of frames until its rows are in place.
    Engine::Ref<Engine::ScrollArea> movedList;
    Engine::Vector2 listDirection;
    int framesToGoOn = 0;
    /// Position of the real mouse in the last frame. When it moves, the frame disappears.
    Engine::Vector2 realMouse;
};

}  // namespace Stratolance
