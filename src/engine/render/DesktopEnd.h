#pragma once

#include <functional>

namespace Engine {

class World;

/// Ends the program when the desktop ends, for example because the player logs out, after calling `save`. Without this,
/// the X library ends the program at once, and with Wayland, SDL may wait forever for a desktop that is gone.
/// `save` has ten seconds, and mustn't use the window or the graphics. It is called on the main thread, maybe in the
/// middle of a frame. If the main thread hangs, it is called on another one, where World::CurrentOrNull returns the
/// world only if the main thread isn't using it. Call this on the main thread for each world with a window, before the
/// window opens. The first call sets `save`.
void EndWithDesktop(World& world, std::function<void()> save);

}  // namespace Engine
