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

TEST(WindowTest, FitsOnSmallScreensUnlessItsSizeIsGiven) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);  // has a screen of 1024×768
    for (const bool adapts : {true, false}) {
        World world({.content = "content"});
        DisplayWindow::Open(world, {.title = "Test", .width = 1280, .height = 800, .adaptsToScreen = adapts});
        const DisplayFacts& shown = GraphicsDevice::Of(world).Display();
        EXPECT_EQ(std::pair(shown.width, shown.height), adapts ? std::pair(1014, 728) : std::pair(1280, 800));
    }
    unsetenv("SDL_VIDEODRIVER");
}

TEST(WindowTest, OpensDespiteDriversThatThePlayerHasChosenForOtherPrograms) {
    for (const char* variable : {"SDL_VIDEODRIVER", "GALLIUM_DRIVER"}) setenv(variable, "missing", 1);
    World world({.content = "content"});
    EXPECT_NO_THROW(DisplayWindow::Open(world, {.title = "Test", .unseen = true}));
    for (const char* variable : {"SDL_VIDEODRIVER", "GALLIUM_DRIVER"}) unsetenv(variable);
}

}  // namespace
