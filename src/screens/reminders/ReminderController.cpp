#include "screens/reminders/ReminderController.h"

#include <algorithm>

#include "analytics/AnalyticsEvent.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "libs/clock/AppDateTime.h"
#include "libs/logging/Logger.h"
#include "screens/onboarding/DialogViewController.h"

namespace Stratolance {

void ReminderController::PresentReminders(ViewController& newScreen) {
    for (const auto& reminder : reminders) {
        if (reminder.get() != displayed && reminder->IsAbout(newScreen)) ++completedRemindersInCycle[reminder->Name()];
    }
    const auto names = newScreen.View() ? newScreen.View()->Reminders() : std::vector<std::string>();
    if (names.empty()) return;
    Forget();
    screen = &newScreen;
    for (const std::string& name : names) {
        const auto found = std::ranges::find_if(reminders, [&](const auto& one) { return one->Name() == name; });
        if (found != reminders.end()) {
            order.push_back(found->get());
        } else {
            Logger::LogError("ReminderController - Reminder {0} not found", name);
        }
    }
    for (Reminder* reminder : order) {
        const auto check = [this, reminder] {
            if (HasReason(*reminder)) AddReminderToPresentationQueue(*reminder);
        };
        reminder->Watch(check, watching);
    }
}

void ReminderController::DismissReminders(const ViewController& oldScreen) {
    if (screen.Get() == &oldScreen) Forget();
}

void ReminderController::Forget() {
    screen = nullptr;
    order.clear();
    queue.clear();
    waiting = false;
    displayed = nullptr;
    watching.Clear();
}

bool ReminderController::HasReason(const Reminder& reminder) const {
    return reminder.CanBeShown(GetTimesDisplayedThisCycle(reminder.Name()));
}

size_t ReminderController::PlaceOf(const Reminder& reminder) const {
    return size_t(std::ranges::find(order, &reminder) - order.begin());
}

void ReminderController::AddReminderToPresentationQueue(Reminder& reminder) {
    if (displayed == &reminder || std::ranges::find(queue, &reminder) != queue.end()) return;
    const auto later = std::ranges::find_if(queue, [&](auto* one) { return PlaceOf(*one) > PlaceOf(reminder); });
    queue.insert(later, size_t(reminder.Turns()), &reminder);
    if (!displayed) DisplayNextReminder();
}

void ReminderController::DisplayNextReminder() {
    displayed = nullptr;
    if (!screen || screen->Dismissed() || queue.empty() || std::exchange(waiting, true)) return;
    // The routine ends with the screen's view.
    screen->View()->StartRoutine(WaitForTurn());
}

/// True if a dialog is attached to the screen. The screen could still present a popup, but that would cover the dialog.
static bool IsSomebodySpeaking(const ViewController& screen) {
    return std::ranges::any_of(screen.AttachedViewControllers(),
                               [](auto& child) { return dynamic_cast<DialogViewController*>(child.get()); });
}

bool ReminderController::IsNextUndecided() const {
    if (queue.empty()) return false;
    return std::any_of(order.begin(), order.begin() + ptrdiff_t(PlaceOf(*queue.front())),
                       [](const Reminder* earlier) { return earlier->IsUndecided(); });
}

Engine::Routine ReminderController::WaitForTurn() {
    // Onboarding steps begin in the same frame, and go first.
    co_await Engine::NextFrame();
    Engine::Until unpaused{[this] { return screen && !paused && !IsSomebodySpeaking(*screen) && !IsNextUndecided(); }};
    co_await unpaused;
    auto free = screen->WaitUntilNoViewIsPresented([this] { DisplayNext(); });
    co_await std::move(free);
}

void ReminderController::DisplayNext() {
    waiting = false;
    if (queue.empty()) return;
    Reminder& reminder = *queue.front();
    queue.pop_front();
    // The player may have opened the page themselves in the meantime.
    if (!HasReason(reminder)) return DisplayNextReminder();
    displayed = &reminder;
    auto popup = reminder.CreatePopup(*screen);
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
