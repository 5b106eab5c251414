#pragma once

#include <deque>
#include <map>

#include "screens/reminders/Reminder.h"

namespace Stratolance {

/// Shows the reminders of a screen one after the other, in the order in which its view lists them. Waits until nothing
/// else is open on the screen. Skips reminders that there is no reason to show, and shows most reminders only once per
/// run of the game.
class ReminderController {
public:
    explicit ReminderController(std::vector<std::unique_ptr<Reminder>> reminders) : reminders(std::move(reminders)) {}

    // Called for every screen that is presented or dismissed

    void PresentReminders(ViewController& newScreen);
    void DismissReminders(const ViewController& oldScreen);

    /// Shows no reminders until UnPauseReminders is called.
    void PauseReminders() { paused = true; }
    void UnPauseReminders() { paused = false; }

    int GetTimesDisplayedThisCycle(std::string_view reminder) const;
    /// Lets a reminder be shown again in this run of the game.
    void RecycleReminder(std::string_view reminder);
    /// Raised with a reminder's name when its popup was closed.
    Engine::Event<const std::string&> ReminderCompleted;

private:
    void Forget();
    bool HasReason(const Reminder& reminder) const;
    void AddReminderToPresentationQueue(Reminder& reminder);
    void DisplayNextReminder();
    /// Position of the reminder in the screen's list.
    size_t PlaceOf(const Reminder& reminder) const;
    bool IsNextUndecided() const;
    Engine::Routine WaitForTurn();
    void DisplayNext();
    void OnReminderCompleted(Reminder& reminder);

    std::vector<std::unique_ptr<Reminder>> reminders;
    std::map<std::string, int, std::less<>> completedRemindersInCycle;
    bool paused = false;

    // State for the current screen. Only one screen at a time has reminders.
    Engine::Ref<ViewController> screen;
    std::vector<Reminder*> order;
    std::deque<Reminder*> queue;
    bool waiting = false;
    Reminder* displayed = nullptr;
    Engine::Subscriptions watching;
    Engine::Subscription popupGone;
};

}  // namespace Stratolance
