#pragma once

#include "engine/ui/Control.h"
#include "ui/framework/View.h"

namespace Engine {
class ScrollArea;
}

namespace Stratolance {

/// On the button that matters most: there players without a pointer begin. In view files:
///     {"field": "startButton", "components": [{"type": "FirstFocus"}]}
class FirstFocus final : public Engine::Component {};

/// On a part that many screens have and none is about, such as the bar at their top. The focus never comes there by
/// itself, and directions lead there only if nothing else lies that way.
class NeverFirstFocus final : public Engine::Component {};

/// On a button that takes money or the game's currencies. The focus comes there only by the player's own steps and
/// leaves after each press, so that nobody buys by pressing on.
class TakesPayment final : public Engine::Component {
public:
    /// For buttons that don't always take something.
    static void Set(const Engine::Control& button, bool value);
    static bool Is(const Engine::Control& button);
};

/// On what covers a picture that the player only looks at: a gamepad's cursor goes from there when it rests.
class HidesRestingCursor final : public Engine::Component {};

/// On a button of the whole screen that leads on: the space bar presses it, as in every speech.
class SpaceLeadsOn final : public Engine::Component {
public:
    void OnFrame() override;
};

}  // namespace Stratolance

/// Finds the way through a screen for players without a pointer.
namespace Stratolance::KeyNavigation {

/// In pixels of the screen.
Engine::Vector2 CenterOf(const Engine::Control& control);

/// Nothing covers it, and it isn't a background that covers everything else.
bool CanBePressed(const Engine::Control& control);

/// Returns the nearest control in a direction that can be pressed where it stands, as seen from a point or from the
/// control whose center that is. From elsewhere, a row of tabs is entered at the selected one. Null if there is none.
Engine::Control* FindNext(Engine::World& world, Engine::Vector2 from, Engine::Vector2 direction,
                          const Engine::Control* source = nullptr);
/// Returns the nearest control that can be pressed, on any screen or only on the given one. Controls where the focus
/// never comes by itself are left out; with isOwnStep, buttons that take payment count too. Null if there is none.
Engine::Control* FindNearest(Engine::World& world, Engine::Vector2 from, const View* screen = nullptr,
                             bool isOwnStep = false);
/// True if both controls stand in the same list or in none, and both in the bar at the top or neither.
bool AreTogether(const Engine::Control& one, const Engine::Control& other);
/// The screen or popup that a control stands on, perhaps in a part that is a view of its own.
View* ScreenOf(const Engine::Control& control);

/// Returns the control that a new player is shown, if it can be pressed: the one around the highlight, or the largest
/// one in the card that is highlighted. Null if there is none.
Engine::Control* FindHighlighted(Engine::World& world);
/// Returns the highlighted control, or else one with a FirstFocus, or else the largest of what the screen is about: its
/// list, if it has one. Null if there is nothing to which the focus may come by itself.
Engine::Control* FindFirst(Engine::World& world);

/// Shows it whole, and the one after it, if it stands in a list that can be scrolled.
void ScrollIntoView(const Engine::Control& control);
/// Returns the nearest list that can be scrolled in a direction. Null if there is none.
Engine::ScrollArea* FindScrollable(Engine::World& world, Engine::Vector2 from, Engine::Vector2 direction);
/// Returns the list around the control that has more to show in a direction. Null if there is none.
Engine::ScrollArea* FindListThatGoesOn(const Engine::Control& control, Engine::Vector2 direction);
/// Moves a list by most of what it shows at once.
void Scroll(Engine::ScrollArea& list, Engine::Vector2 direction);

}  // namespace Stratolance::KeyNavigation
