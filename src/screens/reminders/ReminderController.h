#pragma once

#include <deque>
#include <map>

#include "screens/reminders/Reminder.h"

namespace Stratolance {

/// Shows reminders one after the other, in the order in which their screen names them, whenever their reasons come, and
/// each once nothing else stands on the screen. Most come once in a run of the game, which owns it.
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
    void Forget();
    bool HasReason(const Reminder& reminder) const;
    void AddReminderToPresentationQueue(Reminder& reminder);
    void DisplayNextReminder();
    /// In the screen's order.
    size_t PlaceOf(const Reminder& reminder) const;
    bool IsNextUndecided() const;
    Engine::Routine WaitForTurn();
    void DisplayNext();
    void OnReminderCompleted(Reminder& reminder);

    std::vector<std::unique_ptr<Reminder>> reminders;
    std::map<std::string, int, std::less<>> completedRemindersInCycle;
    bool paused = false;

    // On the one screen that has reminders
    Engine::Ref<ViewController> screen;
    std::vector<Reminder*> order;
    std::deque<Reminder*> queue;
    bool waiting = false;
    Reminder* displayed = nullptr;
    Engine::Subscriptions watching;
    Engine::Subscription popupGone;
};

}  // namespace Stratolance
