/*
 * Checks that the program saves its world and exits with code 1 when the desktop goes away, even
 * while the main thread is stuck.
 */
#include "engine/render/DesktopEnd.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include "engine/world/World.h"

using namespace Engine;

namespace {

/// Watches a desktop that ends at once. Runs in a process of its own, because the program ends with the desktop.
void LogOut(bool isSdlHanging) {
    World world;
    const std::string socket = world.Options().data / "desktop";
    sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
    // Leaves the last byte of the zeroed path alone, so the name stays terminated.
    socket.copy(address.sun_path, sizeof address.sun_path - 1);
    const int desktop = ::socket(AF_UNIX, SOCK_STREAM, 0);
    ASSERT_EQ(::bind(desktop, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    ::listen(desktop, 1);
    setenv("XDG_RUNTIME_DIR", world.Options().data.c_str(), 1);
    setenv("WAYLAND_DISPLAY", "desktop", 1);
    EndWithDesktop([main = std::this_thread::get_id()] {
        const bool isMain = std::this_thread::get_id() == main;
        // The text tells which thread did the saving, and the two expected endings below depend on
        // it.
        std::fprintf(stderr, "%s saved%s", World::CurrentOrNull() ? "World" : "Nothing", isMain ? "" : " by another");
    });
    std::filesystem::remove_all(world.Options().data);            // the world won't be destroyed
    std::this_thread::sleep_for(std::chrono::milliseconds(100));  // would notice an end too early
    {
        // Announces the call before the socket is closed, so the expected output proves that the
        // program was still running until then.
        const DesktopCall call(world);
        std::fputs("The desktop is there. ", stderr);
        ::close(desktop);
        // Keeps the main thread inside the call, so that another thread has to save and exit.
        if (isSdlHanging) std::this_thread::sleep_for(std::chrono::seconds(60));
    }
    while (true) const DesktopCall call(world);
}

}  // namespace

TEST(DesktopEndTest, ProgramSavesAndEndsWithTheDesktop) {
    // In this style the child process runs the test binary anew instead of continuing a fork,
    // which matters because other threads are involved.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(LogOut(false), testing::ExitedWithCode(1), "The desktop is there. .*World saved$");
    EXPECT_EXIT(LogOut(true), testing::ExitedWithCode(1), "The desktop is there. .*World saved by another$");
}
