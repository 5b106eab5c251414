#pragma once

#include <functional>

#include "engine/base/Time.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

/// How much of the remaining time a countdown tells.
enum class TimerCountdownFormat { Days, DaysHours, DaysHoursMinutes, DaysHoursMinutesSeconds };

/// Counts down to a moment and is gone after it.
class TimerCountdownView final : public Engine::Component {
public:
    /// Stays hidden, and never calls back, when the moment has passed already.
    void SetupWithTimer(Engine::DateTime endTime, std::function<void()> timeFinished);
    void Disable() { Owner().SetActive(false); }
    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    std::string Remaining(Engine::TimeSpan left) const;

    Engine::Ref<Engine::Text> timerText;
    TimerCountdownFormat format = TimerCountdownFormat::DaysHours;
    /// The smallest date while nothing is counted.
    Engine::DateTime dateUntil;
    std::function<void()> onTimeFinished;
};

}  // namespace Stratolance
