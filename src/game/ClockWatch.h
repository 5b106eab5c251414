#pragma once

#include <functional>

#include "core/ticks/TickSystem.h"
#include "engine/world/Ref.h"
#include "libs/clock/AppDateTime.h"

namespace Stratolance {

/// Where the game brings its server, players may set the clock by which they wait. When that is set back the server
/// mends its times, and the game learns them as it begins anew.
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
