#pragma once

#include <memory>
#include <stdexcept>
#include <string>

#include "engine/base/Event.h"

union SDL_Event;

namespace Engine {

class World;

/// A window on the screen without what draws into it. Held over the end of a world, it can show the next one.
struct NativeWindow;

/// Thrown if there is no desktop on which anybody could see a window.
struct NoDisplay : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct WindowOptions {
    std::string title;
    int width = 1280, height = 720;
    bool fullScreen = false;
    /// Shows each picture when the display is ready for it.
    bool vsync = false;
    /// Opens also where nobody can see the window, for programs that end by themselves.
    bool unseen = false;
    /// Instead of a new one; the title and sizes stay as they are.
    std::shared_ptr<NativeWindow> window;
};

/// A window that shows a world. Events are fetched at the beginning of each frame's input step.
class DisplayWindow {
public:
    /// Gives the world a graphics device that draws into the window. Throws NoDisplay, or std::runtime_error if there
    /// is no OpenGL 4.5. Lives as long as the world.
    static DisplayWindow& Open(World& world, const WindowOptions& options);
    /// Null when the world has none.
    static DisplayWindow* Of(World& world);
    virtual ~DisplayWindow() = default;

    /// Every event, closing and resizing too, after the window has seen to it.
    Event<const SDL_Event&> OnEvent;

    virtual const std::shared_ptr<NativeWindow>& Native() const = 0;
    virtual void SetSize(int width, int height) = 0;
    virtual void SetTitle(const std::string& title) = 0;
    virtual bool FullScreen() const = 0;
    virtual void SetFullScreen(bool value) = 0;
    virtual bool Vsync() const = 0;
    virtual void SetVsync(bool value) = 0;
    /// A captured mouse is hidden and never reaches an edge: only its movements count.
    virtual void SetMouseCaptured(bool value) = 0;
};

}  // namespace Engine
