#pragma once

#include <functional>

struct SDL_Window;

namespace Engine {

/// Returns whether the window can capture the mouse. With X11, an open menu or a dragged window of another program
/// holds it. True without X11. Don't call it while a mouse button is pressed: newer versions of SDL then hold the mouse
/// themselves, so it never seems free.
bool IsMouseFree(SDL_Window* window);

/// Asks the window manager to restore the window and bring it to the front, also from another workspace. Returns false
/// without X11.
bool ActivateX11Window(SDL_Window* window);

/// Calls a function. Errors that the X server reports meanwhile don't end the program.
void IgnoreX11Errors(const std::function<void()>& during);

}  // namespace Engine
