#pragma once

#include <optional>

#include "engine/input/InputMethodKeys.h"

union SDL_Event;

namespace Engine {

/// Returns the key press of an event that comes directly from X11. Empty for other events.
std::optional<RawPress> RawPressOf(const SDL_Event& event);

/// Returns whether X11 currently announces keys to the program. Only keys that an input method of the X server has
/// taken aren't announced.
bool AreRawPressesReported();

}  // namespace Engine
