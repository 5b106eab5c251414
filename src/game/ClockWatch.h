#pragma once

#include <functional>

#include "core/ticks/TickSystem.h"
#include "engine/world/Ref.h"
#include "libs/clock/AppDateTime.h"

namespace Stratolance {

/// Calls a callback if the application clock is set back by more than a minute. The times that the game has stored are
/// wrong in that case, and a new login fetches the right ones.
class ClockWatch final : public Engine::Object, public ITickRunner {
public:
    explicit ClockWatch(std::function<void()> onSetBack) : onSetBack(std::move(onSetBack)) {}

    void ExecuteOnTick() override {
        constexpr double Adjustment = 60;  // seconds; clocks often correct themselves by less
        const Engine::DateTime before = std::exchange(last, AppDateTime::UtcNow());
        if (last.AddSeconds(Adjustment) < before) onSetBack();
    }

private:
    const std::function<void()> onSetBack;
    Engine::DateTime last = AppDateTime::UtcNow();
};

}  // namespace Stratolance
