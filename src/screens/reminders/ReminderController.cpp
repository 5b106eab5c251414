/*
 * Runs the popup queue of one screen at a time. PresentReminders lets each listed reminder watch
 * for a reason, and a check that finds one puts the reminder in the queue. WaitForTurn then waits
 * until nothing holds the reminders back and no view is open, and DisplayNext takes the front
 * entry. When its popup closes, OnReminderCompleted counts it and starts the wait for the next
 * entry.
 */
#include "screens/reminders/ReminderController.h"

#include <algorithm>

#include "analytics/AnalyticsEvent.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "engine/world/World.h"
#include "libs/clock/AppDateTime.h"
#include "libs/installation/GDPRHelper.h"
#include "libs/logging/Logger.h"
#include "screens/onboarding/DialogViewController.h"

namespace Stratolance {

// Set by the constructor, so that the static DisplayReminder can find the controller.
static const Engine::WorldLocal<Engine::Ref<ReminderController>> reminderInstance;

ReminderController::ReminderController(std::vector<std::unique_ptr<Reminder>> reminders, Counts& completed)
    : reminders(std::move(reminders)), completedRemindersInCycle(completed) {
    *reminderInstance = this;
}

Reminder* ReminderController::GetReminder(std::string_view name) const {
    const auto found = std::ranges::find_if(reminders, [&](const auto& one) { return one->Name() == name; });
    if (found != reminders.end()) return found->get();
    Logger::LogError("{0} - Reminder {1} not found", "ReminderController", name);
    return nullptr;
}

void ReminderController::DisplayReminder(std::string_view name) {
    const ReminderController* controller = reminderInstance->Get();
    if (!controller) return Logger::LogError("Must be executed in play mode.");
    if (Reminder* reminder = controller->GetReminder(name)) reminder->ForceDisplay();
}

void ReminderController::PresentReminders(ViewController& newScreen) {
    const auto names = newScreen.View() ? newScreen.View()->Reminders() : std::vector<std::string>();
    // A screen that lists no reminders leaves the queue and the subscriptions of the current one
    // untouched.
    if (names.empty()) return;
    Forget();
    // Must be set before Watch, which may call check at once. Without a screen,
    // DisplayNextReminder does nothing.
    screen = &newScreen;
    for (const std::string& name : names) {
        Reminder* reminder = GetReminder(name);
        if (!reminder) continue;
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
    queue.clear();
    // If this stayed true, DisplayNextReminder would return early for the next screen and its
    // queue would never start.
    waiting = false;
    displayed = nullptr;
    watching.Clear();
}

bool ReminderController::HasReason(const Reminder& reminder) const {
    return reminder.CanBeShown(GetTimesDisplayedThisCycle(reminder.Name()));
}

void ReminderController::AddReminderToPresentationQueue(Reminder& reminder) {
    // A cache may report several changes in a row. The reminder is still queued only once, and not
    // at all while its own popup is open.
    if (displayed == &reminder || std::ranges::find(queue, &reminder) != queue.end()) return;
    // With three turns, the reminder gets three entries in a row. DisplayNext checks the reason
    // again for each of them.
    queue.insert(queue.end(), size_t(reminder.Turns()), &reminder);
    if (!displayed) DisplayNextReminder();
}

void ReminderController::DisplayNextReminder() {
    displayed = nullptr;
    // The exchange comes last, so waiting becomes true only if a routine really starts.
    if (!screen || screen->Dismissed() || queue.empty() || std::exchange(waiting, true)) return;
    // The routine ends with the screen's view.
    screen->View()->StartRoutine(WaitForTurn());
}

/// True if a dialog is attached to the screen. The screen could still present a popup, but that would cover the dialog.
static bool IsSomebodySpeaking(const ViewController& screen) {
    return std::ranges::any_of(screen.AttachedViewControllers(),
                               [](auto& child) { return dynamic_cast<DialogViewController*>(child.get()); });
}

bool ReminderController::IsHeld() const {
    // Onboarding steps that pause the reminders may themselves wait until the player was asked for their consent.
    return (paused && !Dravo::GDPRHelper::ShouldAskForConsent()) || IsSomebodySpeaking(*screen);
}

Engine::Routine ReminderController::WaitForTurn() {
    // Onboarding steps begin in the same frame, and go first.
    co_await Engine::NextFrame();
    co_await Engine::Until{[this] { return screen && !IsHeld(); }};
    auto free = screen->WaitUntilNoViewIsPresented([this] { DisplayNext(); });
    co_await std::move(free);
}

void ReminderController::DisplayNext() {
    // Reset first, because the early exits below call DisplayNextReminder, which would otherwise
    // refuse to start a new wait.
    waiting = false;
    if (queue.empty()) return;
    // A character may have begun to speak while another popup was open.
    if (IsHeld()) return DisplayNextReminder();
    Reminder& reminder = *queue.front();
    queue.pop_front();
    // The reason may be gone by now, for example because the player has opened the page themselves.
    if (!HasReason(reminder)) return DisplayNextReminder();
    // Set before the popup is created, so that a change in a cache can't queue the same reminder
    // again meanwhile.
    displayed = &reminder;
    auto popup = reminder.CreatePopup(*screen);
    if (!popup) return OnReminderCompleted(reminder);
    AnalyticsEvent("Reminder-" + reminder.Name())("ReminderName", reminder.Name()).Send();
    EnvPlayerPrefs::SetReminderLastSeenTimestamp(reminder.Name(), AppDateTime::UtcNow().ToUnixSeconds());
    // Subscribes before the popup is moved to the screen, because the pointer is empty after that.
    popupGone = popup->AfterDismiss.Subscribe([this, &reminder] { OnReminderCompleted(reminder); });
    screen->PresentViewController(std::move(popup));
}

void ReminderController::OnReminderCompleted(Reminder& reminder) {
    // The count rises before anything else, so that Completed, the event's listeners and the next
    // check of the reason see the new value. A missing entry starts at 0 and becomes 1.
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
    // Erases by iterator, because std::map can't erase by a string_view key before C++23. A
    // missing entry counts as 0 again.
    const auto found = completedRemindersInCycle.find(reminder);
    if (found != completedRemindersInCycle.end()) completedRemindersInCycle.erase(found);
}

}  // namespace Stratolance
