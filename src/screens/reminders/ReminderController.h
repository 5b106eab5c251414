#pragma once

#include <deque>
#include <map>

#include "screens/reminders/Reminder.h"

namespace Stratolance {

/// Shows the reminders of a screen one after the other, in the order in which its view lists them. Those that get a
/// reason later come last. Waits until nothing else is open on the screen. Skips reminders that there is no reason to
/// show, and shows most reminders only once until the program ends.
class ReminderController : public Engine::Object {
public:
    /// How many times each reminder was shown, by its name.
    using Counts = std::map<std::string, int, std::less<>>;

    /// `completed` must outlive the controller. The game keeps it when it restarts itself, because players would have
    /// to close the same popups again otherwise.
    ReminderController(std::vector<std::unique_ptr<Reminder>> reminders, Counts& completed);

    // Called for every screen that is presented or dismissed

    void PresentReminders(ViewController& newScreen);
    void DismissReminders(const ViewController& oldScreen);

    /// Shows no reminders until UnPauseReminders is called, except the question for the player's consent.
    void PauseReminders() { paused = true; }
    void UnPauseReminders() { paused = false; }

    int GetTimesDisplayedThisCycle(std::string_view reminder) const;
    /// Lets a reminder be shown as if it hadn't been shown before.
    void RecycleReminder(std::string_view reminder);
    /// Raised with a reminder's name when its popup was closed.
    Engine::Event<const std::string&> ReminderCompleted;

    // For developers. Both log an error if there are no reminders, because the game isn't running.

    /// Shows a reminder at once, if its ForceDisplay does that.
    static void DisplayReminder(std::string_view name);
    static void ExecuteOfferReminder() { DisplayReminder("OfferReminder"); }

private:
    /// Logs an error and returns null if there is no such reminder.
    Reminder* GetReminder(std::string_view name) const;
    void Forget();
    bool HasReason(const Reminder& reminder) const;
    void AddReminderToPresentationQueue(Reminder& reminder);
    void DisplayNextReminder();
    /// True while the reminders are paused or a character speaks on the screen.
    bool IsHeld() const;
    Engine::Routine WaitForTurn();
    void DisplayNext();
    void OnReminderCompleted(Reminder& reminder);

    std::vector<std::unique_ptr<Reminder>> reminders;
    Counts& completedRemindersInCycle;
    bool paused = false;

    // State for the current screen. Only one screen at a time has reminders.
    Engine::Ref<ViewController> screen;
    std::deque<Reminder*> queue;
    bool waiting = false;
    Reminder* displayed = nullptr;
    Engine::Subscriptions watching;
    Engine::Subscription popupGone;
};

}  // namespace Stratolance
