#include "screens/reminders/ReminderController.h"

#include <algorithm>

#include "analytics/AnalyticsEvent.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "libs/clock/AppDateTime.h"
#include "screens/onboarding/DialogViewController.h"

namespace Stratolance {

void ReminderController::PresentReminders(ViewController& newScreen) {
    const auto names = newScreen.View() ? newScreen.View()->Reminders() : std::vector<std::string>();
    if (names.empty()) return;
    screen = &newScreen;
    queue.clear();
    displayed = nullptr;
    watching.Clear();
    for (const std::string& name : names) {
        const auto found = std::ranges::find_if(reminders, [&](const auto& one) { return one->Name() == name; });
        // Of something that this version of the game doesn't have
        if (found == reminders.end()) continue;
        const auto check = [this, reminder = found->get()] {
            if (reminder->CanBeShown(GetTimesDisplayedThisCycle(reminder->Name()))) {
                AddReminderToPresentationQueue(*reminder);
            }
        };
        (*found)->Watch(check, watching);
    }
}

void ReminderController::DismissReminders(const ViewController& oldScreen) {
    if (screen.Get() != &oldScreen) return;
    screen = nullptr;
    queue.clear();
    displayed = nullptr;
    watching.Clear();
}

void ReminderController::AddReminderToPresentationQueue(Reminder& reminder) {
    if (displayed == &reminder || std::ranges::find(queue, &reminder) != queue.end()) return;
    queue.insert(queue.end(), size_t(reminder.Turns()), &reminder);
    if (!displayed) DisplayNextReminder();
}

void ReminderController::DisplayNextReminder() {
    displayed = nullptr;
    if (!screen || screen->Dismissed() || queue.empty()) return;
    displayed = queue.front();
    queue.pop_front();
    // Ends with the screen.
    screen->View()->StartRoutine(WaitForTurn(*displayed));
}

/// Attached dialogues leave the screen free to present something, but that would cover them.
static bool IsSomebodySpeaking(const ViewController& screen) {
    return std::ranges::any_of(screen.AttachedViewControllers(),
                               [](auto& child) { return dynamic_cast<DialogViewController*>(child.get()); });
}

Engine::Routine ReminderController::WaitForTurn(Reminder& reminder) {
    // Who leads newcomers speaks first.
    co_await Engine::NextFrame();
    Engine::Until unpaused{[this] { return !paused && !IsSomebodySpeaking(*screen); }};
    co_await unpaused;
    auto free = screen->WaitUntilNoViewIsPresented([this, &reminder] { DisplayReminder(reminder); });
    co_await std::move(free);
}

void ReminderController::DisplayReminder(Reminder& reminder) {
    auto popup = reminder.CreatePopup(*screen);
    if (!popup) return OnReminderCompleted(reminder);
    AnalyticsEvent("Reminder-" + reminder.Name())("ReminderName", reminder.Name()).Send();
    EnvPlayerPrefs::SetReminderLastSeenTimestamp(reminder.Name(), AppDateTime::UtcNow().ToUnixSeconds());
    popupGone = popup->AfterDismiss.Subscribe([this, &reminder] { OnReminderCompleted(reminder); });
    screen->PresentViewController(std::move(popup));
}

void ReminderController::OnReminderCompleted(Reminder& reminder) {
    ++completedRemindersInCycle[reminder.Name()];
    reminder.Completed();
    ReminderCompleted(reminder.Name());
    DisplayNextReminder();
}

int ReminderController::GetTimesDisplayedThisCycle(std::string_view reminder) const {
    const auto found = completedRemindersInCycle.find(reminder);
    return found == completedRemindersInCycle.end() ? 0 : found->second;
}

void ReminderController::RecycleReminder(std::string_view reminder) {
    const auto found = completedRemindersInCycle.find(reminder);
    if (found != completedRemindersInCycle.end()) completedRemindersInCycle.erase(found);
}

}  // namespace Stratolance
