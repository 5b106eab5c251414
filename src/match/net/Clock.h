#pragma once

#include <functional>

#include "engine/base/Event.h"
#include "engine/world/Entity.h"
#include "match/net/NetTime.h"

namespace Stratolance::Match {

/// Divides the match into ticks of 25 ms. Every match scene has one. Jets, ships and missiles move when it raises its
/// events, not once per frame.
class Clock : public Engine::Component {
public:
    /// Seconds per tick.
    static constexpr float DeltaTime = 0.025f;
    /// Seconds that match time may lag behind the wall clock before it jumps forward.
    static constexpr float Tolerance = 0.075f;

    /// Raised at most once per frame, with the number of ticks that have passed. NetTime::tick is already the newest of
    /// them.
    Engine::Event<int> OnTick;
    /// Raised right after OnTick, for work that needs the results of all its handlers.
    Engine::Event<int> OnLateTick;

    /// Wall-clock time at which the match begins, in Unix milliseconds. If it is 0, the match begins when the clock
    /// starts.
    int64_t StartUnixTime() const { return startUnixTime; }
    void SetStartUnixTime(int64_t value) { startUnixTime = value; }
    /// Set it for matches without other players: after the computer has slept, the match then continues where it was
    /// instead of jumping forward.
    void SetWaitsForMachine(bool value) { waitsForMachine = value; }
    bool IsPaused() const { return paused; }
    void SetPause(bool isPaused);

    /// Converts to the nearest number of ticks. Halves are rounded to the even number.
    static int ToTicks(float seconds);
    /// Calls step once per OnTick, starting with the next one, until it returns false.
    void StartTickRoutine(std::function<bool()> step);

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    int64_t startUnixTime = 0;
    bool paused = false, waitsForMachine = false;
};

}  // namespace Stratolance::Match
