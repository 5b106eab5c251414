#include "engine/render/X11Window.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>

#include "engine/base/X11Headers.h"

namespace Engine {
namespace {

struct X11Window {
    Display* display = nullptr;
    Window id = 0;
};

/// The display is null without X11.
X11Window Find(SDL_Window* window) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return {};
    return {info.info.x11.display, info.info.x11.window};
}

void AskWindowManager(const X11Window& about, const char* request, long value) {
    XEvent message{};
    message.xclient.type = ClientMessage;
    message.xclient.window = about.id;
    message.xclient.message_type = XInternAtom(about.display, request, 0);
    message.xclient.format = 32;
    message.xclient.data.l[0] = value;
    XSendEvent(about.display, DefaultRootWindow(about.display), 0, SubstructureRedirectMask | SubstructureNotifyMask,
               &message);
}

/// Switches to the window's workspace. Openbox never does it for a program that activates its window, and GNOME only if
/// the program knows the server's time.
void ShowWorkspace(const X11Window& own) {
    const Atom property = XInternAtom(own.display, "_NET_WM_DESKTOP", 0);
    Atom type = 0;
    int format = 0;
    unsigned long count = 0, rest = 0;
    unsigned char* workspace = nullptr;
    XGetWindowProperty(own.display, own.id, property, 0, 1, 0, XA_CARDINAL, &type, &format, &count, &rest, &workspace);
    if (count == 1) {
        AskWindowManager({own.display, DefaultRootWindow(own.display)}, "_NET_CURRENT_DESKTOP",
                         *reinterpret_cast<long*>(workspace));
    }
    if (workspace) XFree(workspace);
}

}  // namespace

bool IsMouseFree(SDL_Window* window) {
    const X11Window own = Find(window);
    if (!own.display) return true;
    // Also succeeds if this window holds the mouse already.
    const int result = XGrabPointer(own.display, own.id, 0, 0, GrabModeAsync, GrabModeAsync, 0, 0, CurrentTime);
    if (result != GrabSuccess) return false;
    XUngrabPointer(own.display, CurrentTime);
    return true;
}

bool ActivateX11Window(SDL_Window* window) {
    const X11Window own = Find(window);
    if (!own.display) return false;
    ShowWorkspace(own);
    // Unlike SDL_RestoreWindow, this doesn't wait until the window is visible.
    XMapRaised(own.display, own.id);
    constexpr long WishOfTheUser = 2;  // KDE only marks the window in the task bar if it is the program's own wish
    AskWindowManager(own, "_NET_ACTIVE_WINDOW", WishOfTheUser);
    XFlush(own.display);
    return true;
}

void IgnoreX11Errors(const std::function<void()>& during) {
    const auto usualHandler = XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });
    during();
    XSetErrorHandler(usualHandler);
}

}  // namespace Engine
