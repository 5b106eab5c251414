#include "engine/render/DesktopEnd.h"

#include <atomic>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <optional>
#include <string>
#include <thread>

#include <poll.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include "engine/base/Log.h"
#include "engine/base/X11Headers.h"
#include "engine/world/World.h"

namespace Engine {
namespace {

/// The same for all worlds, because X11 has one handler for the whole process.
struct {
    std::function<void()> save;
    std::thread::id mainThread;
    std::atomic<bool> hasEnded = false;
    std::atomic<bool> isSaving = false;
    /// World of the current DesktopCall; null without one.
    std::atomic<World*> idleWorld = nullptr;
} desktopEnd;

/// If another thread is saving already, this waits until that ends the program.
[[noreturn]] void SaveAndEnd() {
    while (desktopEnd.isSaving.exchange(true)) ::pause();
    constexpr unsigned LongestEnd = 10;  // seconds
    ::alarm(LongestEnd);                 // ends the program
    Log(LogLevel::Info, "The desktop has ended, and so does the program");
    std::optional<World::Use> use;
    if (World* world = desktopEnd.idleWorld) use.emplace(*world);
    try {
        desktopEnd.save();
    } catch (...) {
        LogCurrentException("ending with the desktop");
    }
    ::_exit(1);  // destructors would use the window
}

/// Lets the main thread end the program at its next DesktopCall, or does it here if the main thread hangs. Doesn't wait
/// long: systemd ends ten seconds after the player has logged out, and is needed to plan reminders.
[[noreturn]] void EndSoon() {
    desktopEnd.hasEnded = true;
    constexpr unsigned LongestFrame = 3;  // seconds
    ::sleep(LongestFrame);
    SaveAndEnd();
}

/// Called by the X library on the thread that has noticed the end of a connection. It mustn't return: the library would
/// end the program, or the graphics driver would continue without knowing the size of the window.
int HandleLostConnection(Display* display) {
    if (std::this_thread::get_id() == desktopEnd.mainThread) SaveAndEnd();
    XUnlockDisplay(display);  // the main thread may be using the same connection
    EndSoon();
}

/// Opens a connection that is only used to notice the end of the desktop. Returns its descriptor, or -1 if the desktop
/// doesn't use Wayland.
int ConnectToWayland() {
    const char* name = std::getenv("WAYLAND_DISPLAY");
    const char* folder = std::getenv("XDG_RUNTIME_DIR");
    if (!name || !folder) return -1;
    const std::string path = std::filesystem::path(folder) / name;  // the name can be an absolute path
    sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
    if (path.size() >= sizeof address.sun_path) return -1;
    std::memcpy(address.sun_path, path.c_str(), path.size() + 1);
    const int connection = ::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (::connect(connection, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0) return connection;
    ::close(connection);
    return -1;
}

}  // namespace

void EndWithDesktop(std::function<void()> save) {
    desktopEnd.save = std::move(save);
    desktopEnd.mainThread = std::this_thread::get_id();
    XSetIOErrorHandler(HandleLostConnection);
    // Wayland has no such handler.
    const int connection = ConnectToWayland();
    if (connection < 0) return;
    std::thread([connection] {
        pollfd end{connection, POLLRDHUP, 0};
        while (::poll(&end, 1, -1) <= 0) {  // interrupted by a signal
        }
        EndSoon();
    }).detach();
}

DesktopCall::DesktopCall(World& world) {
    if (desktopEnd.hasEnded) SaveAndEnd();
    desktopEnd.idleWorld = &world;
}

DesktopCall::~DesktopCall() {
    desktopEnd.idleWorld = nullptr;
    if (desktopEnd.isSaving) SaveAndEnd();  // another thread may be using the world
}

}  // namespace Engine
