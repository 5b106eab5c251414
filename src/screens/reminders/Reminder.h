#pragma once

#include <functional>
#include <memory>
#include <string>

#include "screens/common/TopBarViewController.h"

namespace Stratolance {

/// A popup that opens by itself when a screen is shown, if there is a reason for it. Screens list their reminders in
/// View::Reminders. ReminderController owns the reminders and decides when each one is shown.
class Reminder : protected ScreenServices {
public:
    Reminder(std::string name, const ScreenServices& services) : ScreenServices(services), name(std::move(name)) {}
    virtual ~Reminder() = default;
    Reminder(const Reminder&) = delete;
    Reminder& operator=(const Reminder&) = delete;

    const std::string& Name() const { return name; }

    /// Calls check whenever there may be a reason to show the reminder: at once, or each time something relevant
    /// changes while the screen is open.
    virtual void Watch(const std::function<void()>& check, Engine::Subscriptions& whileOnScreen) {
        (void)whileOnScreen;
        check();
    }
    /// True if there is a reason to show the reminder. Called when it is added to the queue and again before it is
    /// shown. timesShown counts how often it was shown since the program started.
    virtual bool CanBeShown(int timesShown) const = 0;
    /// How many times in a row the reminder may be shown, each time with different content, such as another offer.
    virtual int Turns() const { return 1; }
    /// Creates the popup that the screen presents. Called right after CanBeShown has returned true. If it returns null,
    /// the turn counts without a popup.
    virtual std::unique_ptr<ViewController> CreatePopup(ViewController& screen) = 0;
    /// For developers: shows the popup at once, whatever the player has seen before. Most reminders do nothing.
    virtual void ForceDisplay() {}
    /// Called when the popup was closed.
    virtual void Completed() {}

private:
    std::string name;
};

/// Creates all reminders that the game has.
std::vector<std::unique_ptr<Reminder>> MakeReminders(const ScreenServices& services);

}  // namespace Stratolance
