#include "engine/render/X11Window.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>
#include <X11/Xlib.h>
// Macros with common names
#undef None
#undef Always
#undef Success
#undef Status
#undef Bool
#undef True
#undef False

namespace Engine {
namespace {

struct X11Window {
    Display* display = nullptr;
    Window id = 0;
};

/// Returns the X server's clock, which it sends whenever a property changes.
Time ServerTime(const X11Window& own) {
    Atom property = XInternAtom(own.display, "_SERVER_TIME", 0);
    XChangeProperty(own.display, own.id, property, property, 8, PropModeAppend, nullptr, 0);
    const auto isAnswer = [](Display*, XEvent* event, XPointer changed) -> int {
        return event->type == PropertyNotify && event->xproperty.atom == *reinterpret_cast<Atom*>(changed);
    };
    XEvent answer;
    XIfEvent(own.display, &answer, isAnswer, reinterpret_cast<XPointer>(&property));
    return answer.xproperty.time;
}

/// The display is null without X11.
X11Window Find(SDL_Window* window) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return {};
    return {info.info.x11.display, info.info.x11.window};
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
    // Unlike SDL_RestoreWindow, this doesn't wait until the window is visible, which it may never be on another
    // workspace.
    XMapRaised(own.display, own.id);
    constexpr long WishOfTheUser = 2;  // KDE only marks the window in the task bar if it is the program's own wish
    XEvent request{};
    request.xclient.type = ClientMessage;
    request.xclient.window = own.id;
    request.xclient.message_type = XInternAtom(own.display, "_NET_ACTIVE_WINDOW", 0);
    request.xclient.format = 32;
    request.xclient.data.l[0] = WishOfTheUser;
    request.xclient.data.l[1] = long(ServerTime(own));  // without it, GNOME doesn't switch to the window's workspace
    XSendEvent(own.display, DefaultRootWindow(own.display), 0, SubstructureRedirectMask | SubstructureNotifyMask,
               &request);
    XFlush(own.display);
    return true;
}

}  // namespace Engine
