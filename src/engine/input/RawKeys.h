#pragma once

#include <optional>

#include "engine/input/InputMethodKeys.h"

union SDL_Event;

namespace Engine {

/// Returns the key press of an event that comes directly from X11. Empty for other events.
std::optional<RawPress> RawPressOf(const SDL_Event& event);

}  // namespace Engine
