/*
 * Lets a child process die of an uncaught exception, then reads the report that it leaves on disk.
 */
#include "engine/device/CrashReports.h"

#include <stdexcept>
#include <thread>

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/world/World.h"

TEST(CrashReportsDeathTest, NameTheErrorAndTheUser) {
    Engine::World world;
    std::filesystem::path folder = world.Options().data / "crashes";
    auto crash = [&] {
        Engine::WriteCrashReports(folder);
        Engine::SetCrashReportUser("player 7");
        std::thread([] { throw std::runtime_error("no fuel"); }).join();
    };
    // The lambda runs in a child process, where the exception leaves its thread and ends in
    // std::terminate and abort. The parent's world survives, and the folder on disk is what links
    // the two.
    EXPECT_DEATH(crash(), "");
    std::string report = Engine::ReadFile(std::filesystem::directory_iterator(folder)->path()).value();
    EXPECT_THAT(report, testing::HasSubstr("Aborted"));
    EXPECT_THAT(report, testing::HasSubstr("std::runtime_error: no fuel"));
    EXPECT_THAT(report, testing::HasSubstr("User: player 7"));
    EXPECT_THAT(report, testing::HasSubstr("libengine_device"));
}
