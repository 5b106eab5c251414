/*
 * Checks how often an action is counted over a window of days or sessions, and what is left on
 * disk. A manager reads the folder when it is built and writes it in Save, so building another one
 * on the same folder plays the part of the next run. The wall clock follows a variable or stands
 * still, which makes the days predictable.
 */
#include "platform/services/remoteactions/CounterManager.h"

#include <gtest/gtest.h>

#include "engine/base/Files.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::RemoteActions;

TEST(CounterManagerTest, CountsPerDayAndSession) {
    Engine::World world;
    const PlatformLogger logger{PlatformThreading(), {}, [] { return LogIdentity(); }};
    const std::filesystem::path folder = world.Options().data;
    int day = 1;
    world.Time().SetWallClock([&] { return Engine::DateTime(2026, 1, 1).AddDays(day); });
    const auto play = [&](const char* run, int times) {
        CounterManager counters(folder, logger, run);
        for (int i = 0; i < times; ++i) counters.Actions.Store("é");
        counters.Save();
        return counters;
    };
    play("a", 3);
    play("a", 1);  // The game has restarted itself, which doesn't start a new session.
    day = 2;
    const CounterManager now = play("b", 1);
    // A window of 0 days means today alone, but it takes 1 session to mean the current one alone.
    // Session a stored 3 + 1 on day 1 and b stored 1 on day 2, so 1 day or 2 sessions give 5.
    const std::pair<int, int> days[] = {{-1, 0}, {0, 1}, {1, 5}}, sessions[] = {{0, 0}, {1, 1}, {2, 5}};
    for (const auto& [window, count] : days) EXPECT_EQ(now.Actions.CountOverDays("é", window), count) << window;
    for (const auto& [window, count] : sessions) EXPECT_EQ(now.Actions.CountOverSessions("é", window), count) << window;

    day = 40;
    for (int i = 0; i < 31; ++i, ++day) play("c", 1);
    // By now 5 + 31 actions were stored and the clock stands at day 71. Thirty remain, so even a
    // window of 1000 doesn't bring back those of days 1 and 2.
    EXPECT_EQ(play("c", 0).Actions.CountOverDays("é", 1000), 30) << "older days are deleted";

    const std::filesystem::path file = folder / "ra_counterstorage_actions_v2.bin";
    Engine::ReplaceFile(file, Engine::ReadFile(file)->substr(0, 100));
    EXPECT_EQ(play("c", 1).Actions.CountOverDays("é", 1000), 1) << "a damaged file counts as empty";
    EXPECT_EQ(Engine::ReadFile(folder / "ra_counterstorage_events_v2.bin"), "");
}

TEST(CounterManagerTest, KeepsCountingIntoTheDayOnWhichItStarted) {
    Engine::World world;
    const PlatformLogger logger{PlatformThreading(), {}, [] { return LogIdentity(); }};
    int day = 1;
    world.Time().SetWallClock([&] { return Engine::DateTime(2026, 1, 1).AddDays(day); });
    CounterManager counters(world.Options().data, logger, "a");
    counters.Actions.Store("12");
    day = 2;
    counters.Actions.Store("12");
    // The day is fixed when the manager is built, so both actions belong to day 1, which this
    // manager still takes for today. The one built below on day 2 finds none for its own today.
    EXPECT_EQ(counters.Actions.CountOverDays("12", 0), 2);
    counters.Save();
    EXPECT_EQ(CounterManager(world.Options().data, logger, "a").Actions.CountOverDays("12", 0), 0);
}

TEST(CounterManagerTest, KeepsItsFileFormat) {
    Engine::World world;
    const PlatformLogger logger{PlatformThreading(), {}, [] { return LogIdentity(); }};
    world.Time().SetWallClock([] { return Engine::DateTime(1970, 1, 3); });
    CounterManager counters(world.Options().data, logger, "a");
    counters.Actions.Store("12");
    counters.Save();
    using namespace std::string_literals;
    // The suffix s keeps the zero bytes, at which a plain C string would end. The literal is split
    // because a hex escape takes in the hex digits that follow it, so the text 12 can't stand
    // directly behind one.
    EXPECT_EQ(Engine::ReadFile(world.Options().data / "ra_counterstorage_actions_v2.bin"),
              "\x25\x02"
              "12"
              "\x3E\x02\0\0\0\0\0\0\0\x01\0\0\0\0\0\0\0\x4D"
              "\x92\x01\0\0\0\0\0\0\0\x01\0\0\0\0\0\0\0\xC9\x8B"s);
}
