#include "engine/render/DesktopEnd.h"

#include <atomic>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <optional>
#include <string>
#include <thread>
#include <typeindex>

#include <poll.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <X11/Xlib.h>
// Macros with common names
#undef None
#undef Always
#undef Success
#undef Status
#undef Bool
#undef True
#undef False
#undef CursorShape

#include "engine/base/Log.h"
#include "engine/world/World.h"

namespace Engine {
namespace {

struct DesktopEnd {
    std::function<void()> save;
    std::thread::id mainThread;
    /// Descriptor of a connection to the desktop that is only used to notice its end. -1 if there is no desktop.
    int connection = -1;
    std::atomic<bool> hasBegun = false;
    /// Set while the main thread calls SDL, and so doesn't change the world.
    std::atomic<World*> idleWorld = nullptr;
};
/// The same for all worlds, because X11 has one handler for the whole process.
DesktopEnd desktopEnd;

[[noreturn]] void SaveAndEnd() {
    if (!desktopEnd.hasBegun.exchange(true)) {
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
    while (true) ::pause();
}

/// Gives the main thread time to notice the end, and ends the program if it hangs. systemd ends ten seconds after the
/// player has logged out, and is needed to plan reminders.
[[noreturn]] void EndSoon() {
    constexpr unsigned LongestFrame = 5;  // seconds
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

/// Returns the descriptor of a new connection, or -1.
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

int ConnectToDesktop() {
    if (const int wayland = ConnectToWayland(); wayland >= 0) return wayland;
    static Display* const display = XOpenDisplay(nullptr);
    return display ? XConnectionNumber(display) : -1;
}

/// Returns true if the desktop has ended. Waits for that for the given number of milliseconds, or forever if it is -1.
bool HasDesktopEnded(int longestWait) {
    pollfd sign{desktopEnd.connection, POLLRDHUP, 0};
    return ::poll(&sign, 1, longestWait) > 0;
}

}  // namespace

void EndWithDesktop(World& world, std::function<void()> save) {
    // SDL may wait forever if it is called after the end. So this checks the connection before the window shows an
    // image and before it fetches its events.
    const auto beforeSdl = [&world] {
        if (HasDesktopEnded(0)) SaveAndEnd();
        desktopEnd.idleWorld = &world;
    };
    const auto afterSdl = [] { desktopEnd.idleWorld = nullptr; };
    const auto insert = [&world](std::type_index step, LoopPlace place, std::function<void()> update) {
        InsertSystem(world.Loop(), step, place, {typeid(DesktopEnd), std::move(update), {}});
    };
    insert(typeid(Phase::TimeUpdate), LoopPlace::Beginning, beforeSdl);
    insert(typeid(Phase::WaitForFrame), LoopPlace::After, afterSdl);
    insert(typeid(Phase::ReceivePackets), LoopPlace::After, beforeSdl);
    insert(typeid(Phase::PollInput), LoopPlace::After, afterSdl);
    if (desktopEnd.save) return;
    desktopEnd.save = std::move(save);
    desktopEnd.mainThread = std::this_thread::get_id();
    XSetIOErrorHandler(HandleLostConnection);
    desktopEnd.connection = ConnectToDesktop();
    if (desktopEnd.connection < 0) return;
    std::thread([] {
        while (!HasDesktopEnded(-1)) {
        }
        EndSoon();
    }).detach();
}

}  // namespace Engine
