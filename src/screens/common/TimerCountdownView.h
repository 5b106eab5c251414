#pragma once

#include <functional>

#include "engine/base/Time.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

/// Units in which a countdown shows the remaining time.
enum class TimerCountdownFormat { Days, DaysHours, DaysHoursMinutes, DaysHoursMinutesSeconds };

/// Counts down to a point in time, then hides itself.
class TimerCountdownView final : public Engine::Component {
public:
    /// Starts the countdown and calls timeFinished at its end. If endTime has already passed, hides the view and never
    /// calls timeFinished.
    void SetupWithTimer(Engine::DateTime endTime, std::function<void()> timeFinished);
    void Disable() { Owner().SetActive(false); }
    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    std::string Remaining(Engine::TimeSpan left) const;

    Engine::Ref<Engine::Text> timerText;
    TimerCountdownFormat format = TimerCountdownFormat::DaysHours;
    /// End of the countdown. The smallest DateTime if no countdown is running.
    Engine::DateTime dateUntil;
    std::function<void()> onTimeFinished;
};

}  // namespace Stratolance
