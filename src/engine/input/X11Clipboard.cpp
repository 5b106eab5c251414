/*
 * Owns the clipboard through a separate X11 connection and serves a PNG from there. CopyPicture
 * takes ownership at once; a detached thread then creates the picture and answers requests in
 * Offer until another owner takes over. Requests that arrive earlier wait on the connection. The
 * thread owns the connection, so its end closes it, and the window goes with it.
 */
#include "engine/input/X11Clipboard.h"

#include <algorithm>
#include <memory>
#include <stdexcept>
#include <thread>

#include "engine/base/Log.h"
#include "engine/base/X11Headers.h"

namespace Engine {
namespace {

using Connection = std::unique_ptr<Display, int (*)(Display*)>;

// X11 has one error handler for the whole process, which usually ends the program
XErrorHandler usualErrorHandler;
// Set per thread, so that errors in other threads still reach the usual handler.
thread_local bool ignoresErrors = false;

int HandleError(Display* display, XErrorEvent* error) {
    return ignoresErrors ? 0 : usualErrorHandler(display, error);
}

void SetProperty(const XSelectionRequestEvent& request, Atom property, const std::string& bytes, Atom type) {
    constexpr size_t Piece = 1 << 16;  // the server limits the size of a request, but not that of a property
    // 150000 bytes go out as 65536, 65536 and 18928. The first piece replaces the property, the
    // others are appended.
    for (size_t at = 0; at < bytes.size(); at += Piece) {
        XChangeProperty(request.display, request.requestor, property, type, 8, at ? PropModeAppend : PropModeReplace,
                        reinterpret_cast<const unsigned char*>(bytes.data()) + at,
                        int(std::min(Piece, bytes.size() - at)));
    }
}

/// Sends the picture to the programs that paste, until something else is copied.
void Offer(const Connection& display, const std::string& png) {
    ignoresErrors = true;  // the program that pastes may close its window at any time
    const Atom targets = XInternAtom(display.get(), "TARGETS", 0), type = XInternAtom(display.get(), "image/png", 0);
    XEvent event;
    while (XNextEvent(display.get(), &event), event.type != SelectionClear) {
        if (event.type != SelectionRequest) continue;
        const XSelectionRequestEvent& request = event.xselectionrequest;
        XEvent answer{};
        answer.xselection = {.type = SelectionNotify,
                             .serial = 0,
                             .send_event = 1,
                             .display = request.display,
                             .requestor = request.requestor,
                             .selection = request.selection,
                             .target = request.target,
                             .property = request.property ? request.property : request.target,
                             .time = request.time};
        if (request.target == type) {
            SetProperty(request, answer.xselection.property, png, type);
        } else if (request.target == targets) {
            // For format 32, Xlib reads an array of long, even where that has 64 bits. Atom has
            // the same size, so the array fits as it is.
            const Atom offered[] = {targets, type};
            XChangeProperty(request.display, request.requestor, answer.xselection.property, XA_ATOM, 32,
                            PropModeReplace, reinterpret_cast<const unsigned char*>(offered), 2);
        } else {
            answer.xselection.property = 0;  // refuses
        }
        // Sent after the property is set, since the receiver reads it on this event. XNextEvent
        // flushes the output before it waits.
        XSendEvent(request.display, request.requestor, 0, 0, &answer);
    }
}

}  // namespace

void CopyPicture(std::function<std::string()> makePng) {
    Connection display(XOpenDisplay(nullptr), XCloseDisplay);
    if (!display) throw std::runtime_error("there is no X server");
    // Stored only once: on a second call, XSetErrorHandler would return HandleError, which would
    // then call itself without end.
    if (!usualErrorHandler) usualErrorHandler = XSetErrorHandler(HandleError);
    const Atom clipboard = XInternAtom(display.get(), "CLIPBOARD", 0);
    const Window window = XCreateSimpleWindow(display.get(), DefaultRootWindow(display.get()), 0, 0, 1, 1, 0, 0, 0);
    XSetSelectionOwner(display.get(), clipboard, window, CurrentTime);
    // The thread reads no events until the picture is done. Without this, the server might learn
    // of the new owner only then.
    XFlush(display.get());
    std::thread([display = std::move(display), makePng = std::move(makePng)] {
        try {
            Offer(display, makePng());
        } catch (...) {
            LogCurrentException("copying a picture");
        }
    }).detach();
}

}  // namespace Engine
