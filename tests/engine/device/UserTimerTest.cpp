/*
 * Checks the systemd units that start the program at given times. UserTimer::Set writes a timer
 * and a service below XDG_CONFIG_HOME and then calls systemctl. The fixture points both the folder
 * and PATH at the test's data, so the real user's timers stay untouched.
 */
#include "engine/device/UserTimer.h"

#include <cstdlib>

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/world/World.h"

using namespace Engine;
using testing::HasSubstr;

namespace {

/// Replaces systemctl with a script that records its arguments. It reports the timer as disabled if a file named
/// "disabled" exists.
struct UserTimerTest : testing::Test {
    World world;
    const std::filesystem::path folder = world.Options().data;
    // Copied before the constructor's body changes the variable, so that the destructor can put it
    // back.
    const std::string path = std::getenv("PATH");
    const std::filesystem::path timer = folder / "systemd/user/game.timer",
                                service = folder / "systemd/user/game.service";

    UserTimerTest() {
        std::filesystem::create_directories(folder / "bin");
        // The verb is the third argument, after --user and --quiet. For is-enabled the last test
        // sets the exit status, which is a failure if the file "disabled" exists. Other verbs
        // succeed.
        ReplaceFile(folder / "bin/systemctl",
                    "#!/bin/sh\necho \"$@\" >> " + (folder / "told").string() +
                        "\n[ \"$3\" != is-enabled ] || [ ! -e " + (folder / "disabled").string() + " ]\n",
                    0755);
        // The script's folder comes first so that it hides the real systemctl, while other
        // programs are still found.
        setenv("PATH", ((folder / "bin").string() + ":" + path).c_str(), 1);
        setenv("XDG_CONFIG_HOME", folder.c_str(), 1);
    }
    ~UserTimerTest() override {
        setenv("PATH", path.c_str(), 1);
        unsetenv("XDG_CONFIG_HOME");
    }
    std::string Told() const { return ReadFile(folder / "told").value_or(""); }
};

}  // namespace

TEST_F(UserTimerTest, SchedulesStartsOfTheProgram) {
    const DateTime noon(2026, 5, 1, 12);
    UserTimer::Set("game", {noon, noon.AddDays(1)}, {"--data", "/a \"b\" 100%"});
    const std::string plan = ReadFile(timer).value();
    EXPECT_THAT(plan, HasSubstr("OnCalendar=2026-05-01 12:00:00 UTC\nOnCalendar=2026-05-02 12:00:00 UTC\n"));
    // Quotes are escaped with a backslash, and the percent sign is doubled because systemd would
    // otherwise read it as the start of a placeholder.
    EXPECT_THAT(ReadFile(service).value(), HasSubstr(R"(" "--data" "/a \"b\" 100%%")"));
    // By default systemd would stop the remaining processes of the service too, such as a browser
    // that the game opened.
    EXPECT_THAT(ReadFile(service).value(), HasSubstr("\nKillMode=process\n")) << "a browser ends with the game";
    EXPECT_THAT(Told(), HasSubstr("enable game.timer\n--user --quiet restart game.timer\n"));
    UserTimer::Set("game", {}, {});
    EXPECT_FALSE(std::filesystem::exists(timer) || std::filesystem::exists(service));
}

TEST_F(UserTimerTest, KeepsATimerThatThePlayerDisabled) {
    UserTimer::Set("game", {DateTime(2026, 5, 1)}, {});
    ReplaceFile(folder / "disabled", "");
    // Neither new times nor an empty list may touch the files now. Otherwise the player's choice
    // would be undone, so the date of the first call has to remain.
    UserTimer::Set("game", {DateTime(2027, 5, 1)}, {});
    UserTimer::Set("game", {}, {});
    EXPECT_THAT(ReadFile(timer).value(), HasSubstr("2026-05-01"));
}
