#include <gmock/gmock.h>

#include <set>

#include "core/preferences/EnvPlayerPrefs.h"
#include "engine/base/Event.h"
#include "screens/ScreenTest.h"
#include "screens/reminders/ReminderController.h"
#include "ui/framework/RegularView.h"

using namespace Stratolance;
using testing::ElementsAre;

namespace {

class RemindingView final : public RegularView {
public:
    std::vector<std::string> Reminders() const override { return {"First", "Unknown", "Second", "Late"}; }
};
class PlainPopupView final : public RegularView {
public:
    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
};
const Engine::RegisterComponents<RemindingView, PlainPopupView> registered;

class RemindingScreen final : public ViewControllerImplementation<RemindingView> {};
class PlainPopup final : public ViewControllerImplementation<PlainPopupView> {};

/// Records the reminders that are shown, and contains settings for the fake ones.
struct Notes {
    std::vector<std::string> shown;
    Engine::Event<> news;
    bool isFirstUndecided = false;
    /// Reminders whose page the player has already opened without a reminder.
    std::set<std::string> done;
};

class PageOfFirstView final : public RegularView {};
const Engine::RegisterComponents<PageOfFirstView> registeredPage;
class PageOfFirst final : public ViewControllerImplementation<PageOfFirstView> {};

class FakeReminder final : public Reminder {
public:
    FakeReminder(std::string name, const ScreenServices& services, Notes& notes)
        : Reminder(std::move(name), services), notes(notes) {}

    void Watch(const std::function<void()>& check, Engine::Subscriptions& whileOnScreen) override {
        if (Name() != "Late" && !IsUndecided()) return check();
        whileOnScreen += notes.news.Subscribe(check);
    }
    bool CanBeShown(int timesShown) const override { return timesShown == 0 && !notes.done.contains(Name()); }
    bool IsAbout(const ViewController& screen) const override {
        return Name() == "First" && dynamic_cast<const PageOfFirst*>(&screen);
    }
    bool IsUndecided() const override { return Name() == "First" && notes.isFirstUndecided; }
    std::unique_ptr<ViewController> CreatePopup(ViewController&) override {
        notes.shown.push_back(Name());
        return std::make_unique<PlainPopup>();
    }

private:
    Notes& notes;
};

struct ReminderControllerTest : ScreenTest {
    std::vector<std::unique_ptr<Reminder>> Fakes() {
        const ScreenServices services{wireframe, factory, caches, &requestors, configs, collections};
        std::vector<std::unique_ptr<Reminder>> all;
        // The order differs from the one on the screen.
        for (const char* name : {"Late", "Second", "First"}) {
            all.push_back(std::make_unique<FakeReminder>(name, services, notes));
        }
        return all;
    }
    ViewController& ShowScreen() {
        auto made = std::make_unique<RemindingScreen>();
        ViewController& screen = *made;
        wireframe.PresentViewController(std::move(made));
        reminders.PresentReminders(screen);
        return screen;
    }

    Notes notes;
    ReminderController reminders{Fakes()};
};

TEST_F(ReminderControllerTest, RemindersAreShownInOrderAndOnlyOnce) {
    ViewController* screen = &ShowScreen();
    screen->PresentViewController(std::make_unique<PlainPopup>());
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre()) << "another popup is open";

    screen->DismissPresentedViewController();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre("First"));
    EXPECT_GT(EnvPlayerPrefs::GetReminderLastSeenEpoch("First"), 0);
    notes.news();
    screen->DismissPresentedViewController();
    Run(10);
    screen->DismissPresentedViewController();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre("First", "Second", "Late"));

    screen->DismissPresentedViewController();
    reminders.RecycleReminder("Second");
    ShowScreen();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre("First", "Second", "Late", "Second"));
}

TEST_F(ReminderControllerTest, ADelayedReminderStillComesBeforeLaterOnes) {
    notes.isFirstUndecided = true;
    ViewController& screen = ShowScreen();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre());
    notes.isFirstUndecided = false;
    notes.news();
    Run(10);
    screen.DismissPresentedViewController();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre("First", "Second"));
}

TEST_F(ReminderControllerTest, SkipsAReminderThatIsNoLongerNeeded) {
    ViewController& screen = ShowScreen();
    notes.news();
    Run(10);
    notes.done = {"Second"};
    screen.DismissPresentedViewController();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre("First", "Late"));
    EXPECT_EQ(reminders.GetTimesDisplayedThisCycle("Second"), 0);
}

TEST_F(ReminderControllerTest, SkipsAReminderWhosePageThePlayerHasOpened) {
    ViewController& screen = ShowScreen();
    screen.PresentViewController(std::make_unique<PageOfFirst>());
    reminders.PresentReminders(*screen.PresentedViewController());
    Run(10);
    screen.DismissPresentedViewController();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre("Second"));
}

TEST_F(ReminderControllerTest, WaitsWhilePausedAndEndsWithItsScreen) {
    reminders.PauseReminders();
    ViewController& screen = ShowScreen();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre());
    reminders.DismissReminders(screen);
    reminders.UnPauseReminders();
    notes.news();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre());
}

}  // namespace
