#pragma once

#include <optional>

#include "engine/input/InputMethodKeys.h"

union SDL_Event;

namespace Engine {

/// Returns the key press of an event that comes directly from X11. Empty for other events.
std::optional<RawPress> RawPressOf(const SDL_Event& event);

/// Returns whether the player's input method works through the X server. It takes keys before X11 announces them, and
/// sends back those that it doesn't use. Without such an input method, X11 announces all keys except accents and those
/// that follow them, which never come back.
bool CanKeysComeBack();

}  // namespace Engine
