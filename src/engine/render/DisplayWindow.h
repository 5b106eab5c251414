#pragma once

#include <memory>
#include <stdexcept>
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Picture.h"

union SDL_Event;

namespace Engine {

class World;

/// The desktop's window, without the OpenGL context that draws into it. To show the next world in the same window, keep
/// the pointer from DisplayWindow::Native and pass it in WindowOptions::window.
struct NativeWindow;

/// Thrown if there is no desktop to show a window on.
struct NoDisplay : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct WindowOptions {
    std::string title;
    int width = 1280, height = 720;
    /// Shown by the task bar, for example. If it is empty, the desktop chooses one.
    Picture icon;
    /// Enlarges the window on screens that are larger than 1920×1080, so that it covers the same share of them, and
    /// shrinks it on small ones, so that the whole window fits beside the desktop's panels.
    bool adaptsToScreen = false;
    bool fullScreen = false;
    /// Waits for the display's refresh before showing each frame.
    bool vsync = false;
    /// Opens the window even if there is no visible desktop, instead of throwing NoDisplay. Use it for programs that
    /// quit without input from the player.
    bool unseen = false;
    /// An existing window to use. Its title and size don't change.
    std::shared_ptr<NativeWindow> window;
};

/// The window that shows a world. It processes its events at the beginning of each frame's input phase.
class DisplayWindow {
public:
    /// Opens a window and gives the world a graphics device that draws into it. The window lives as long as the world.
    /// Throws NoDisplay, or std::runtime_error if the machine has no OpenGL 4.5.
    static DisplayWindow& Open(World& world, const WindowOptions& options);
    /// Returns null if the world has no window.
    static DisplayWindow* Of(World& world);
    /// Makes an object the world's window, such as a test's imitation of one. Open does it itself.
    static DisplayWindow& Install(World& world, std::unique_ptr<DisplayWindow> window);
    virtual ~DisplayWindow() = default;

    /// Called for every SDL event, including those that the window has already handled, such as resizing.
    Event<const SDL_Event&> OnEvent;

    virtual const std::shared_ptr<NativeWindow>& Native() const = 0;
    virtual void SetSize(int width, int height) = 0;
    virtual void SetTitle(const std::string& title) = 0;
    virtual bool FullScreen() const = 0;
    virtual void SetFullScreen(bool value) = 0;
    /// Returns true if keyboard input goes to this window.
    virtual bool HasFocus() const = 0;
    /// Hides the mouse pointer and reports only relative movements, which no screen edge limits. Used for steering with
    /// the mouse. When the pointer appears again, it is in the middle of the window. With Wayland, it may be where it
    /// was before. If the mouse reports positions and the desktop uses Wayland, the pointer stays visible and only
    /// can't leave the window.
    ///
    /// Returns true if the window has captured the mouse. If not, another program holds it, the pointer is elsewhere or
    /// the window doesn't have the focus: try again in the next frame.
    virtual bool SetMouseCaptured(bool value) = 0;
};

}  // namespace Engine
