#pragma once

#include <functional>

namespace Engine {

class World;

/// Ends the program when the desktop ends, for example because the player logs out, after calling `save`. Without this,
/// the X library ends the program at once, and with Wayland, SDL may wait forever for a desktop that is gone.
/// `save` has ten seconds, and mustn't use the window or the graphics. It is called on the main thread, maybe in the
/// middle of a frame. If the main thread hangs, it is called on another one, where World::CurrentOrNull returns the
/// world only if the main thread hangs in a DesktopCall. Call this once, on the main thread, before a window opens.
void EndWithDesktop(std::function<void()> save);

/// Exists while the main thread calls SDL and doesn't change the world. The world can then be saved even if the call
/// never returns because the desktop has ended. If the desktop has ended already, the constructor ends the program.
class DesktopCall {
public:
    explicit DesktopCall(World& world);
    ~DesktopCall();
    DesktopCall(const DesktopCall&) = delete;
};

}  // namespace Engine
