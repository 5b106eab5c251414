/*
 * Counts down to a fixed moment, rewrites the owner's text about once a second and finally may
 * hide it. Initialize has to come before OnStart, which sets that moment.
 */
#include "platform/services/popups/page/Timer.h"
#include "engine/world/World.h"

#include <algorithm>

namespace Harrowen::Platform::Popups {

Timer& Timer::Initialize(std::optional<Engine::DateTime> deadline, int seconds, std::string endBehavior,
                         std::string format) {
    // The smallest date stands for no deadline, so the countdown time is used instead.
    timerDeadline = deadline == Engine::DateTime::MinValue() ? std::nullopt : deadline;
    countdownTime = std::max(seconds, 0);
    endTimeBehavior = std::move(endBehavior);
    timerFormat = std::move(format);
    return *this;
}

void Timer::OnStart() {
    end = timerDeadline.value_or(GetWorld().Time().UtcNow().AddSeconds(countdownTime));
    StartRoutine(Run());
}

// Does nothing before OnStart has set `end`, so the first routine isn't started twice. Enabling
// the timer later resumes towards the same moment.
void Timer::OnEnable() {
    if (end) StartRoutine(Run());
}

Engine::Routine Timer::Run() {
    const Engine::Clock& clock = GetWorld().Time();
    for (;;) {
        const double left = (*end - clock.UtcNow()).TotalSeconds();
        if (left <= 0) break;
        // Rounds to the nearest second: 4.6 shows as 5.
        if (auto* text = Owner().Get<Engine::Text>()) text->SetText(Write(int64_t(left + 0.5)));
        co_await Engine::Seconds{1};
    }
    End();
}

std::string Timer::Write(int64_t seconds) const {
    if (timerFormat == "seconds") return std::to_string(seconds);
    std::string text;
    const auto add = [&text](int64_t value, const char* unit) {
        if (value > 0) text += std::to_string(value) + unit + " ";
    };
    // Units of zero are left out, except seconds: 3605 gives "1h 5s".
    add(seconds / 86400 % 365, "d");
    add(seconds / 3600 % 24, "h");
    add(seconds / 60 % 60, "m");
    return text + std::to_string(seconds % 60) + "s";
}

void Timer::End() const {
    if (endTimeBehavior != "hide") return;
    Engine::Entity* holder = Owner().Parent();
    // Hides the whole element if the text is its child.
    const bool isPartOfIt = holder && (holder->Name() == "timer" || holder->Name() == "span");
    (isPartOfIt ? *holder : Owner()).SetActive(false);
}

}  // namespace Harrowen::Platform::Popups
