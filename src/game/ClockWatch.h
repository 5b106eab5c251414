#pragma once

#include <functional>

#include "core/ticks/TickSystem.h"
#include "engine/world/Ref.h"
#include "libs/clock/AppDateTime.h"

namespace Stratolance {

/// Calls back when the clock by which players wait is set back by more than a minute. The times that the game knows are
/// wrong then; it learns the right ones by logging in again.
class ClockWatch final : public Engine::Object, public ITickRunner {
public:
    explicit ClockWatch(std::function<void()> onSetBack) : onSetBack(std::move(onSetBack)) {}

    void ExecuteOnTick() override {
        constexpr double Adjustment = 60;  // seconds, as clocks are set right by themselves
        const Engine::DateTime before = std::exchange(last, AppDateTime::UtcNow());
        if (last.AddSeconds(Adjustment) < before) onSetBack();
    }

private:
    const std::function<void()> onSetBack;
    Engine::DateTime last = AppDateTime::UtcNow();
};

}  // namespace Stratolance
