/*
 * Runs the notification service against a simulated desktop and a clock that the tests set.
 * Notifications go from Schedule into notifications.json and, once due, over the bus to the
 * desktop, while clicks come back as events. The desktop and the data folder belong to the
 * fixture, so several runs of the program can follow one another in a test and share what is
 * stored. A run has to end before the next one opens the folder.
 */
#include "engine/device/DesktopNotifications.h"

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/LogLines.h"
#include "support/TemporaryFolder.h"
#include "support/desktop/Desktop.h"

using namespace Engine;

namespace {

const DateTime Noon(2026, 5, 1, 12);

// Holds what outlives a single run: the desktop with the messages it received, and the folder with
// the stored file.
struct DesktopNotificationsTest : testing::Test {
    Support::Desktop desktop;
    const Support::TemporaryFolder folder;

    /// One run of the program, with a clock that starts at the given time.
    struct Run {
        // The world's clock reads this member by reference, so assigning to it moves the time. It
        // is declared before the world so that it is initialised earlier and destroyed later.
        DateTime now;
        World world;
        DesktopNotifications& notifications;
        Run(const DesktopNotificationsTest& test, DateTime start)
            : now(start), world({.data = test.folder}), notifications(At(world, now)) {
            notifications.SetBusAddress(test.desktop.BusAddress());
        }
        // Sets the clock before it asks for the service, so that the service doesn't see the real
        // time first.
        static DesktopNotifications& At(World& world, const DateTime& now) {
            world.Time().SetWallClock([&now] { return now; });
            return DesktopNotifications::Of(world);
        }
    };
    // Waits in two steps, because the desktop can have a message before the program has stored
    // that it was shown. Ending a run between the two would leave "shownAt":null in the file. The
    // second step looks at the whole file, so the callers use it when nothing is left that is
    // scheduled for later.
    void RunUntilShown(Run& run, size_t count) {
        Support::RunUntil(run.world, [&] { return desktop.Notifications().size() >= count; });
        Support::RunUntil(run.world, [&] {
            desktop.Notifications();
            const auto stored = ReadFile(folder / "notifications.json");
            return stored && stored->find(R"("shownAt":null)") == stored->npos;
        });
    }
};

TEST_F(DesktopNotificationsTest, ShowsNotificationsOnTimeAndReportsClicks) {
    Run run(*this, Noon);
    Support::HttpServer pictures;
    pictures.Answer("/jet.png", {.body = "picture"});
    std::vector<std::string> heard;
    run.notifications.Shown.Add([&](const DesktopNotification& one) { heard.push_back("shown " + one.title); });
    run.notifications.Clicked.Add([&](const DesktopNotification& one) { heard.push_back("clicked " + one.title); });

    run.notifications.Schedule({.title = "Jet", .text = "<b> & co", .picture = "/a.png", .fireTime = Noon});
    // The desktop gets the path of a local file, not this address: the service downloads the
    // picture first, and the test later reads "picture" from that path. A local path such as
    // /a.png is passed on unchanged.
    run.notifications.Schedule({.title = "Web", .picture = pictures.Url("/jet.png"), .fireTime = Noon.AddMinutes(1)});
    const int cancelled = run.notifications.Schedule({.title = "Never", .fireTime = Noon.AddMinutes(1)});
    run.notifications.Cancel(cancelled);
    Support::RunUntil(run.world, [&] { return !desktop.Notifications().empty() && !heard.empty(); });
    EXPECT_EQ(desktop.Notifications()[0].text, "&lt;b&gt; &amp; co");
    EXPECT_EQ(desktop.Notifications()[0].picture, "/a.png");
    // The clock still stands at noon, so the notification for 12:01 has to wait however many
    // frames have run.
    EXPECT_EQ(desktop.Notifications().size(), 1u);

    run.now = Noon.AddMinutes(1);
    RunUntilShown(run, 2);
    EXPECT_EQ(ReadFile(desktop.Notifications()[1].picture), "picture");
    desktop.Click(desktop.Notifications()[0].id);
    // Clicks arrive through the bus, so frames have to run until the third event is heard.
    Support::RunUntil(run.world, [&] { return heard.size() == 3; });
    EXPECT_THAT(heard, testing::ElementsAre("shown Jet", "shown Web", "clicked Jet"));
    EXPECT_TRUE(run.notifications.AreShown());
    run.notifications.Close("");
    Support::RunUntil(run.world, [&] { return desktop.Closed().size() == 2 && !run.notifications.AreShown(); });
}

TEST_F(DesktopNotificationsTest, ShowsMissedNotificationsAtTheNextStart) {
    {
        Run run(*this, Noon);
        // The hours are out of order to show that missed notifications appear by their fire time.
        // At the next start 24 hours later, 1 to 5 are overdue and 48 is still to come.
        for (int hour : {5, 1, 2, 4, 3, 48}) {
            run.notifications.Schedule(
                {.sender = "game", .title = std::to_string(hour), .fireTime = Noon.AddHours(hour)});
        }
        run.notifications.Schedule({.title = "Come back!", .fireTime = Noon.AddHours(6), .isOnlyForItsTime = true});
        run.notifications.Schedule({.title = "Ends soon!", .fireTime = Noon.AddHours(6), .endTime = Noon.AddHours(7)});
    }
    Run run(*this, Noon.AddDays(1));
    // CancelAll removes the one for hour 48 but spares those already due. Of these five the latest
    // three remain: 3, 4 and 5. "Come back!" is dropped because its time has passed, and "Ends
    // soon!" because it ended at hour 7.
    run.notifications.CancelAll("game");  // Games cancel everything at their start and schedule anew.
    RunUntilShown(run, 3);
    // Extra frames give a surplus notification the chance to appear, which waiting for a count of
    // three wouldn't reveal.
    for (int frame = 0; frame < 5; ++frame) run.world.RunFrame(0.01);
    std::vector<std::string> titles;
    for (const auto& one : desktop.Notifications()) titles.push_back(one.title);
    EXPECT_THAT(titles, testing::ElementsAre("3", "4", "5"));
}

TEST_F(DesktopNotificationsTest, DropsMostOfWhatWasMissedWhileTheComputerSlept) {
    Run run(*this, Noon);
    for (int day : {4, 1, 2, 3}) {
        run.notifications.Schedule({.title = std::to_string(day), .fireTime = Noon.AddDays(day)});
        run.notifications.Schedule({.title = "Come back!", .fireTime = Noon.AddDays(day), .isOnlyForItsTime = true});
    }
    run.notifications.Schedule({.title = "Ends soon!", .fireTime = Noon.AddDays(4), .endTime = Noon.AddDays(5)});
    // One frame at noon makes the service run before the clock jumps. The six days then pass
    // within a single run, unlike in the test of the next start, yet the same limit of three
    // applies.
    run.world.RunFrame(0.01);
    run.now = Noon.AddDays(6);
    RunUntilShown(run, 3);
    for (int frame = 0; frame < 5; ++frame) run.world.RunFrame(0.01);
    std::vector<std::string> titles;
    for (const auto& one : desktop.Notifications()) titles.push_back(one.title);
    EXPECT_THAT(titles, testing::ElementsAre("2", "3", "4"));
}

TEST_F(DesktopNotificationsTest, ShowsTheLatestReminderWhileTheGameIsClosed) {
    {
        Run run(*this, Noon);
        for (int day : {1, 2, 5}) {
            run.notifications.Schedule(
                {.title = std::to_string(day), .fireTime = Noon.AddDays(day), .isOnlyForItsTime = true});
        }
    }
    // Times are listed if they lie after the given one, so the notification for exactly that
    // moment is left out.
    EXPECT_THAT(DesktopNotifications::TimesIn(folder, Noon.AddDays(1)),
                testing::ElementsAre(Noon.AddDays(2), Noon.AddDays(5)));
    World world({.data = folder});
    world.Time().SetWallClock([] { return Noon.AddDays(3); });
    // The second argument selects the behaviour for a closed game. On day 3 the reminders of days
    // 1 and 2 are overdue. A normal run would drop both, as they are only for their time, but here
    // the latest is shown and the older one is discarded.
    DesktopNotifications notifications(world, true);
    notifications.SetBusAddress(desktop.BusAddress());
    Support::RunUntil(world, [&] { return !desktop.Notifications().empty() && !notifications.AreDue(); });
    ASSERT_EQ(desktop.Notifications().size(), 1u) << "only the latest one that is due is shown";
    EXPECT_EQ(desktop.Notifications()[0].title, "2");
}

TEST_F(DesktopNotificationsTest, KeepsNotificationsIfThereIsNoDesktop) {
    // The notification is scheduled in the first round and has to survive in the file through the
    // failing runs below. The first round may log nothing. The second can't reach its address and
    // may log one line, although five frames run.
    for (int start = 0; start < 2; ++start) {
        Run run(*this, Noon);
        auto& lines = Support::LogLines::Of(run.world);
        run.notifications.SetBusAddress(start == 0 ? "" : "tcp:host=127.0.0.1,port=1");
        if (start == 0) run.notifications.Schedule({.title = "Jet", .fireTime = Noon});
        for (int frame = 0; frame < 5; ++frame) run.world.RunFrame(0.01);
        EXPECT_EQ(lines.Take().size(), size_t(start));
    }
    {
        // This desktop has a bus but no notification service. The failure is logged once: Take
        // empties the list, and it has to stay empty during the next five frames.
        const Support::Desktop silent(false);
        Run run(*this, Noon);
        auto& lines = Support::LogLines::Of(run.world);
        run.notifications.SetBusAddress(silent.BusAddress());
        Support::RunUntil(run.world, [&] { return !lines.Take().empty(); });
        for (int frame = 0; frame < 5; ++frame) run.world.RunFrame(0.01);
        EXPECT_THAT(lines.Take(), testing::IsEmpty());
    }
    Run run(*this, Noon);
    RunUntilShown(run, 1);
    EXPECT_EQ(desktop.Notifications()[0].title, "Jet");
}

TEST_F(DesktopNotificationsTest, WaitsAfterTheLoginUntilTheDesktopShowsMessages) {
    // The temporary run ends with this statement, so its world is gone before the next one opens
    // the same folder.
    Run(*this, Noon).notifications.Schedule({.title = "Jet", .fireTime = Noon.AddHours(1)});
    World world({.data = folder});
    world.Time().SetWallClock([] { return Noon.AddDays(1); });
    auto& lines = Support::LogLines::Of(world);
    Support::Desktop late(false);
    DesktopNotifications notifications(world, true);
    notifications.SetBusAddress(late.BusAddress());
    // The first logged line shows that an attempt has failed. Starting the service after it proves
    // that the program tries again and that the message isn't lost or doubled.
    Support::RunUntil(world, [&] { return !lines.Take().empty(); });
    late.StartNotifications();
    Support::RunUntil(world, [&] { return !late.Notifications().empty() && !notifications.AreDue(); });
    EXPECT_EQ(late.Notifications().size(), 1u);
}

TEST_F(DesktopNotificationsTest, IgnoresFloods) {
    const auto isWaiting = [](const Run& run, int id) { return run.notifications.Find(id) != nullptr; };
    {
        Run run(*this, Noon);
        // Ids count up from 1, and the limit is 500 waiting notifications per sender. Number 501
        // is refused but still uses up its id: if the other sender's notification got 501, the
        // check below would contradict itself.
        for (int i = 0; i < 501; ++i) run.notifications.Schedule({.sender = "game", .fireTime = Noon.AddDays(1)});
        const int other = run.notifications.Schedule({.sender = "platform", .fireTime = Noon.AddDays(1)});
        EXPECT_TRUE(isWaiting(run, 500) && !isWaiting(run, 501) && isWaiting(run, other));
    }
    // The file of an earlier version, which had no limit.
    Json stored = ParseJson(*ReadFile(folder / "notifications.json"));
    stored["notifications"].push_back(stored["notifications"][0]);
    // The copy needs an id of its own to be told apart. It is the 501st of its sender in the file,
    // so loading has to apply the limit as well.
    stored["notifications"].back()["id"] = 600;
    ReplaceFile(folder / "notifications.json", JsonText(stored));
    const Run run(*this, Noon);
    EXPECT_TRUE(isWaiting(run, 500) && !isWaiting(run, 600));
}

TEST_F(DesktopNotificationsTest, StartsEmptyIfItsFileIsDamaged) {
    ReplaceFile(folder / "notifications.json", R"({"lastId": 7, "notific)");
    Run run(*this, Noon);
    // The text breaks off in the middle, so nothing of it is used, not even the readable lastId.
    // The first id is therefore 1 and not 8.
    EXPECT_EQ(run.notifications.Schedule({.fireTime = Noon}), 1);
}

}  // namespace
