#pragma once

#include <functional>
#include <memory>
#include <string>

#include "screens/common/TopBarViewController.h"

namespace Stratolance {

/// A popup that comes by itself when a screen is shown, if there is a reason. Screens name theirs in
/// View::Reminders; the ReminderController owns them and decides when each has its turn.
class Reminder : protected ScreenServices {
public:
    Reminder(std::string name, const ScreenServices& services) : ScreenServices(services), name(std::move(name)) {}
    virtual ~Reminder() = default;
    Reminder(const Reminder&) = delete;
    Reminder& operator=(const Reminder&) = delete;

    const std::string& Name() const { return name; }

    /// Calls check when there may be a reason: at once, or whenever something changes while the screen is there.
    virtual void Watch(const std::function<void()>& check, Engine::Subscriptions& whileOnScreen) {
        (void)whileOnScreen;
        check();
    }
    /// Returns whether there is a reason to show it. Asked when the reminder queues up and again when its turn comes.
    /// `timesShown` counts how often it came in this run of the game.
    virtual bool CanBeShown(int timesShown) const = 0;
    /// The server hasn't told yet whether there is a reason. Until then all that come after it wait.
    virtual bool IsUndecided() const { return false; }
    /// How often in a row it may come, with something else each time.
    virtual int Turns() const { return 1; }
    /// Creates the popup that `screen` presents. Called right after CanBeShown returned true.
    virtual std::unique_ptr<ViewController> CreatePopup(ViewController& screen) = 0;
    /// The popup is gone.
    virtual void Completed() {}

private:
    std::string name;
};

/// All that the game has.
std::vector<std::unique_ptr<Reminder>> MakeReminders(const ScreenServices& services);

}  // namespace Stratolance
