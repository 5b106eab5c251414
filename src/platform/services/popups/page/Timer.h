#pragma once

#include <optional>

#include "engine/ui/text/Text.h"

namespace Harrowen::Platform::Popups {

/// Counts down in the text beside it, from the moment when the popup is first seen.
class Timer final : public Engine::Component {
public:
    /// Counts to the deadline, else through the seconds. A deadline at the beginning of time is none. The behaviour
    /// "hide" hides it at the end; the format is "seconds", or any other for days, hours, minutes and seconds.
    Timer& Initialize(std::optional<Engine::DateTime> deadline, int countdownTime, std::string endBehavior,
                      std::string format);

    void OnStart() override;
    /// The page is switched off while the player pays.
    void OnEnable() override;

private:
    Engine::Routine Run();
    std::string Write(int64_t seconds) const;
    void End() const;

    std::optional<Engine::DateTime> timerDeadline, end;
    int countdownTime = 0;
    std::string endTimeBehavior, timerFormat;
};

}  // namespace Harrowen::Platform::Popups
