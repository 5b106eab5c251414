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

/// On a part that many screens have and none is about, such as the bar at their top: nobody begins there.
class NeverFirstFocus final : public Engine::Component {};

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

/// The nearest control in a direction that can be pressed where it stands, as seen from a point or from the control
/// whose center that is. Null when there is none.
Engine::Control* FindNext(Engine::World& world, Engine::Vector2 from, Engine::Vector2 direction,
                          const Engine::Control* source = nullptr);
/// The nearest one that can be pressed, wherever it is, or only on one screen.
Engine::Control* FindNearest(Engine::World& world, Engine::Vector2 from, const View* screen = nullptr);
/// The screen or popup that a control stands on, perhaps in a part that is a view of its own.
View* ScreenOf(const Engine::Control& control);

/// One that a new player is shown and that can be pressed. Null when there is none.
Engine::Control* FindHighlighted(Engine::World& world);
/// That, or else one with a FirstFocus, or else the largest of what the screen is about: its list, if it has one. Null
/// when there is nothing to press.
Engine::Control* FindFirst(Engine::World& world);

/// Shows it whole, and the one after it, if it stands in a list that can be scrolled.
void ScrollIntoView(const Engine::Control& control);
/// The nearest list that goes on in a direction. Null when there is none.
Engine::ScrollArea* FindScrollable(Engine::World& world, Engine::Vector2 from, Engine::Vector2 direction);
/// For lists that there is nothing to press in: moves that one.
void Scroll(Engine::World& world, Engine::Vector2 from, Engine::Vector2 direction);

}  // namespace Stratolance::KeyNavigation
