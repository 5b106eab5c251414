#pragma once

#include <optional>

#include "engine/ui/text/Text.h"

namespace Harrowen::Platform::Popups {

/// Shows a countdown in the text of the same entity. It starts when the popup is first visible.
class Timer final : public Engine::Component {
public:
    /// Counts down to the deadline or, if that is unset or DateTime::MinValue(), for countdownTime seconds. The timer
    /// disappears at the end if endBehavior is "hide". The format "seconds" shows only seconds; any other format shows
    /// days, hours, minutes and seconds.
    Timer& Initialize(std::optional<Engine::DateTime> deadline, int countdownTime, std::string endBehavior,
                      std::string format);

    void OnStart() override;
    /// Continues after the page was hidden, for example while the player was paying.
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
