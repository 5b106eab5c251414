#pragma once

#include <optional>

#include "engine/input/InputEvents.h"

union SDL_Event;

namespace Engine {

/// Returns the key of an event that comes directly from X11, before an input method could take it. Empty for other
/// events, and for keys that type text.
std::optional<KeyChange> RawKey(const SDL_Event& event);

}  // namespace Engine
