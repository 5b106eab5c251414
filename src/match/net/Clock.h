#pragma once

#include <functional>

#include "engine/base/Event.h"
#include "engine/world/Entity.h"
#include "match/net/NetTime.h"

namespace Stratolance::Match {

/// Cuts the match into ticks of 25 ms; there is one in every match scene. Match systems work in its events, never in
/// the engine's frames.
class Clock : public Engine::Component {
public:
    /// Seconds per tick.
    static constexpr float DeltaTime = 0.025f;
    /// Seconds that the match may lag behind the wall clock before it jumps.
    static constexpr float Tolerance = 0.075f;

    /// At most once per frame, with the number of ticks that have passed. NetTime already tells the last of them.
    Engine::Event<int> OnTick;
    /// Right after OnTick, for work that needs the results of all its handlers.
    Engine::Event<int> OnLateTick;

    /// When match time 0 is on our wall clock. 0 means the moment at which the clock is first enabled.
    int64_t StartUnixTime() const { return startUnixTime; }
    void SetStartUnixTime(int64_t value) { startUnixTime = value; }
    /// A match that nobody else flies in waits for a machine that has slept.
    void SetWaitsForMachine(bool value) { waitsForMachine = value; }
    bool IsPaused() const { return paused; }
    void SetPause(bool isPaused);

    /// The nearest number of ticks, halves going to the even one.
    static int ToTicks(float seconds);
    /// Calls step once per OnTick, from the next one on, until it returns false.
    void StartTickRoutine(std::function<bool()> step);

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    int64_t startUnixTime = 0;
    bool paused = false, waitsForMachine = false;
};

}  // namespace Stratolance::Match
