#pragma once

#include <deque>
#include <map>

#include "screens/reminders/Reminder.h"

namespace Stratolance {

/// Shows reminders one after the other, in the order in which their screen names them, each once nothing else stands on
/// the screen. Most come once in a run of the game, which owns it.
class ReminderController {
public:
    explicit ReminderController(std::vector<std::unique_ptr<Reminder>> reminders) : reminders(std::move(reminders)) {}

    // For every screen that comes and goes

    void PresentReminders(ViewController& newScreen);
    void DismissReminders(const ViewController& oldScreen);

    /// Nothing comes until UnPauseReminders.
    void PauseReminders() { paused = true; }
    void UnPauseReminders() { paused = false; }

    int GetTimesDisplayedThisCycle(std::string_view reminder) const;
    /// As if it had not come yet.
    void RecycleReminder(std::string_view reminder);
    /// With its name.
    Engine::Event<const std::string&> ReminderCompleted;

private:
    void AddReminderToPresentationQueue(Reminder& reminder);
    void DisplayNextReminder();
    Engine::Routine WaitForTurn(Reminder& reminder);
    void DisplayReminder(Reminder& reminder);
    void OnReminderCompleted(Reminder& reminder);

    std::vector<std::unique_ptr<Reminder>> reminders;
    std::map<std::string, int, std::less<>> completedRemindersInCycle;
    bool paused = false;

    // On the one screen that has reminders
    Engine::Ref<ViewController> screen;
    std::deque<Reminder*> queue;
    /// Waits for its turn or is there.
    Reminder* displayed = nullptr;
    Engine::Subscriptions watching;
    Engine::Subscription popupGone;
};

}  // namespace Stratolance
