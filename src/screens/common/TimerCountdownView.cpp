/*
 * Runs a countdown that finishes by itself. SetupWithTimer stores the end and the callback, and
 * OnFrame updates the text until the end has passed, then hides the view and runs the callback.
 * dateUntil tells whether a countdown is running.
 */
#include "screens/common/TimerCountdownView.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "libs/clock/AppDateTime.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<TimerCountdownView> registered;
}

void TimerCountdownView::SetupWithTimer(Engine::DateTime endTime, std::function<void()> timeFinished) {
    if (endTime <= AppDateTime::UtcNow()) return Disable();
    onTimeFinished = std::move(timeFinished);
    dateUntil = endTime;
    Owner().SetActive(true);
}

void TimerCountdownView::OnFrame() {
    if (dateUntil == Engine::DateTime()) return;
    const Engine::TimeSpan left = dateUntil - AppDateTime::UtcNow();
    // Exactly zero still counts as running, so the end comes on a later frame.
    if (left >= Engine::TimeSpan()) {
        timerText->SetText(TextUtils::GetIconMesh(TextUtils::IconClock) + " " + Remaining(left));
        return;
    }
    // Reset everything first, because the callback may start the next countdown.
    dateUntil = {};
    Disable();
    // The member is emptied before the call, so a new callback stored during the call survives,
    // and the old one can't run twice. An empty callback is allowed.
    if (auto finished = std::exchange(onTimeFinished, {})) finished();
}

std::string TimerCountdownView::Remaining(Engine::TimeSpan left) const {
    switch (format) {
        case TimerCountdownFormat::Days:
            return FormatUtils::TimeSpanShortest(left);
        case TimerCountdownFormat::DaysHoursMinutes:
            return FormatUtils::TimeSpanLong(left);
        case TimerCountdownFormat::DaysHoursMinutesSeconds:
            return FormatUtils::TimeSpanLongest(left);
        // DaysHours, the default format, is handled here.
        default:
            return FormatUtils::TimeSpanShort(left);
    }
}

void TimerCountdownView::Describe(Engine::Fields& fields) {
    fields("timerText", timerText)("Format", format);
}

}  // namespace Stratolance
