#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/TakesPayment.h"
#include "ui/framework/View.h"

namespace Engine {
class ScrollArea;
}

namespace Stratolance {

/// Marks the most important button of a screen. Players without a pointer start there. In a layout file:
///     {"field": "startButton", "components": [{"type": "FirstFocus"}]}
class FirstFocus final : public Engine::Component {};

/// Marks a button that ends a choice, such as "Confirm". After a press on it, players without a pointer go on at the
/// most important button of the page before, not at the button that opened the choice.
class EndsChoice final : public Engine::Component {};

/// Marks a part that many screens share, such as the bar at the top. It never gets the focus automatically. Arrow keys
/// and gamepads reach it only from the left and right, or if nothing else lies in their direction. Disable the mark
/// while it doesn't apply.
class NeverFirstFocus final : public Engine::Component {};

using Engine::TakesPayment;

/// Hides a gamepad's cursor while it rests on this part, so that it doesn't cover the picture there.
class HidesRestingCursor final : public Engine::Component {};

/// Makes the space bar press the button on its entity. For buttons that cover the whole screen, such as the one that
/// continues a dialogue.
class SpaceLeadsOn final : public Engine::Component {
public:
    void OnFrame() override;
};

}  // namespace Stratolance

/// Finds the next control for players without a pointer.
namespace Stratolance::KeyNavigation {

/// Returns the control's centre in screen pixels.
Engine::Vector2 CenterOf(const Engine::Control& control);

/// Returns true if the control is enabled and nothing covers its centre.
bool CanBePressed(const Engine::Control& control);

/// Returns the nearest control that can be pressed in a direction from a point. If the point is the centre of a
/// control, pass that control as source. On the way into a row of tabs, returns the selected tab. Null if there is
/// none.
Engine::Control* FindNext(Engine::World& world, Engine::Vector2 from, Engine::Vector2 direction,
                          const Engine::Control* source = nullptr);
/// Like FindNext, but if it finds nothing, also looks above and below the source in the parts of the page to its left
/// and right. For example, finds the buttons of a card that is between two arrows. Finds nothing from a tab.
Engine::Control* FindOnOtherPart(Engine::World& world, Engine::Vector2 direction, const Engine::Control& source);
/// Returns the nearest control that can be pressed, on any screen or only on the given one. Skips the bar at the top.
/// Also skips buttons that take payment, unless the player is moving the focus themselves (isOwnStep). Null if there is
/// none.
Engine::Control* FindNearest(Engine::World& world, Engine::Vector2 from, const View* screen = nullptr,
                             bool isOwnStep = false);
/// Returns true if both controls are in the same list or in none, and both are in the bar at the top or neither is.
bool AreTogether(const Engine::Control& one, const Engine::Control& other);
/// Returns the view of the screen or popup that contains the control.
View* ScreenOf(const Engine::Control& control);

/// Returns the control that the onboarding highlights. If it highlights a whole card, returns the largest control in
/// it. Null if there is none or it can't be pressed.
Engine::Control* FindHighlighted(Engine::World& world);
/// Returns the control marked with FirstFocus. Null if there is none or it can't be pressed.
Engine::Control* FindMarked(Engine::World& world);
/// Returns the control that gets the focus first: the highlighted one, otherwise one marked with FirstFocus, otherwise
/// the largest one, preferring those in lists. Null if there is none.
Engine::Control* FindFirst(Engine::World& world);

/// If the control is in a list, scrolls until it and the item after it are visible.
void ScrollIntoView(const Engine::Control& control);
/// Returns the nearest list that can be scrolled in a direction. Null if there is none.
Engine::ScrollArea* FindScrollable(Engine::World& world, Engine::Vector2 from, Engine::Vector2 direction);
/// Returns the list around the control if it has more items in a direction. Null otherwise.
Engine::ScrollArea* FindListThatGoesOn(const Engine::Control& control, Engine::Vector2 direction);
/// Scrolls a list by most of its visible length.
void Scroll(Engine::ScrollArea& list, Engine::Vector2 direction);

}  // namespace Stratolance::KeyNavigation
