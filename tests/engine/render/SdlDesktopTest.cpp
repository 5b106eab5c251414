#include <cstdlib>
#include <fstream>

#include <sys/socket.h>
#include <unistd.h>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/render/DisplayWindow.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/SdlDesktop.h"
#include "engine/world/Desktop.h"
#include "engine/world/World.h"
#include "support/Await.h"
#include "support/TemporaryFolder.h"

using namespace Engine;
using testing::HasSubstr;
using testing::Not;

namespace {

/// Searches programs in a folder of the test first.
struct BrowserTest : testing::Test {
    ~BrowserTest() override { setenv("PATH", path.c_str(), 1); }

    const std::string path = getenv("PATH");
    const Support::TemporaryFolder folder;
    const DesktopClaim claim;
};

TEST_F(BrowserTest, IsIndependentOfTheGame) {
    const std::filesystem::path report = folder / "xdg-open.report";
    ReplaceFile(folder / "xdg-open", R"(#!/bin/sh
{ printf '%s\n' "$#" "$1"; cut -d ' ' -f 6 /proc/$$/stat; ls -l /proc/$$/fd; } > "$0.new"
mv "$0.new" "$0.report"
)",
                0755);
    setenv("PATH", (folder.path.string() + ":" + path).c_str(), 1);
    const int connection = ::socket(AF_UNIX, SOCK_DGRAM, 0);
    const std::string address = "https://example.com/?a=$(id)&b='\"; c*";
    ASSERT_TRUE(Desktop::Current()->OpenBrowser(address));
    ASSERT_TRUE(Support::StepUntil([] {}, [&] { return std::filesystem::exists(report); }));
    ::close(connection);
    std::ifstream lines(report);
    std::string count, argument, session, files;
    std::getline(lines, count);
    std::getline(lines, argument);
    std::getline(lines, session);
    std::getline(lines, files, '\0');
    EXPECT_EQ(count, "1");
    EXPECT_EQ(argument, address);
    EXPECT_NE(session, std::to_string(getsid(0))) << "ends with the game's terminal";
    EXPECT_THAT(files, HasSubstr("/dev/null"));
    EXPECT_THAT(files, Not(HasSubstr("socket:")));
}

TEST_F(BrowserTest, ReportsThatNoProgramOpensAddresses) {
    setenv("PATH", folder.path.c_str(), 1);
    EXPECT_FALSE(Desktop::Current()->OpenBrowser("https://example.com/"));
}

/// Opens a window with the given video driver of SDL, and returns its size. Empty if there is no display.
std::string OpenWindow(const char* videoDriver, const WindowOptions& options = {.title = "Test", .unseen = true}) {
    setenv("SDL_VIDEODRIVER", videoDriver, 1);
    World world({.content = "content"});
    try {
        DisplayWindow::Open(world, options);
    } catch (const NoDisplay&) {
        return "";
    }
    const DisplayFacts& shown = GraphicsDevice::Of(world).Display();
    return std::to_string(shown.width) + "x" + std::to_string(shown.height);
}

/// Prints a result and ends the process without checking it for leaks.
void EndWith(const std::string& result) {
    std::fputs(result.c_str(), stderr);
    std::_Exit(0);
}

/// Tests that open windows in processes of their own, because Mesa leaks memory with each window.
struct WindowTest : testing::Test {
    WindowTest() { GTEST_FLAG_SET(death_test_style, "threadsafe"); }

    const testing::ExitedWithCode ends{0};
};

TEST_F(WindowTest, FitsOnSmallScreensUnlessItsSizeIsGiven) {
    WindowOptions options{.title = "Test", .width = 1280, .height = 800};
    const char* small = "offscreen";  // has a screen of 1024×768
    EXPECT_EXIT(EndWith(OpenWindow(small, options)), ends, "1280x800");
    options.adaptsToScreen = true;
    EXPECT_EXIT(EndWith(OpenWindow(small, options)), ends, "1014x728");
}

TEST_F(WindowTest, OpensDespiteDriversThatThePlayerHasChosenForOtherPrograms) {
    // Without a display, SDL 3 opens a window only if "offscreen" is chosen.
    EXPECT_EXIT(EndWith(OpenWindow("missing") == OpenWindow("") ? "as usual" : "no window"), ends, "as usual");
    setenv("GALLIUM_DRIVER", "missing", 1);
    EXPECT_EXIT(EndWith(OpenWindow("offscreen")), ends, "1280x720");
    unsetenv("GALLIUM_DRIVER");
}

}  // namespace
