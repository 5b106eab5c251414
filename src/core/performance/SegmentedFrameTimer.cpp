/*
 * Splits the time of a frame into parts by inserting six small systems into the frame loop, which
 * note the time at the borders of its phases. The stopwatch restarts at the end of TimeUpdate, so
 * a measured frame runs from there to the same point in the next one. Update and render times are
 * ready at the end of PostLateUpdate, the others only during the next TimeUpdate.
 */
#include "core/performance/SegmentedFrameTimer.h"

#include <chrono>

#include "core/performance/PlayerLoopHelper.h"
#include "engine/world/World.h"

namespace Stratolance {
namespace {
// These empty types only give each inserted system an id of its own.
struct TessalStartOfFrameTimer {};
struct TessalInitializationTimer {};
struct TessalEarlyUpdateTimer {};
struct TessalRenderBeginTimer {};
struct TessalRenderEndTimer {};
struct TessalEndOfFrameTimer {};

double SecondsOfStopwatch() {
    // The steady clock never runs backwards, so a change of the system time can't make an interval
    // negative.
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
}  // namespace

// The inserted systems keep a pointer to this object, so it must stay at its address as long as
// the loop runs them.
SegmentedFrameTimer::SegmentedFrameTimer(Engine::World& world) {
    using namespace Engine;
    using enum PlayerLoopInsertionPoint;
    ResetTimer();
    auto stamp = [this]<class Id>(Id, void (SegmentedFrameTimer::*stamped)()) {
        return LoopSystem{typeid(Id), [this, stamped] { (this->*stamped)(); }, {}};
    };
    using Self = SegmentedFrameTimer;
    LoopSystem& root = world.Loop();
    PlayerLoopHelper::InsertPlayerLoopSystemsInto(
        typeid(Phase::TimeUpdate), root,
        {{stamp(TessalStartOfFrameTimer(), &Self::OnBeginTimeUpdate), Beginning},
         {stamp(TessalInitializationTimer(), &Self::OnEndTimeUpdate), End}});
    PlayerLoopHelper::InsertPlayerLoopSystemsInto(
        typeid(Phase::EarlyUpdate), root, {{stamp(TessalEarlyUpdateTimer(), &Self::OnEndInitialization), Beginning}});
    const std::type_index drawing = typeid(Phase::FinishRendering);
    PlayerLoopHelper::InsertPlayerLoopSystemsInto(
        typeid(Phase::PostLateUpdate), root,
        {{stamp(TessalRenderBeginTimer(), &Self::OnBeginFrameRendering), BeforeReference, drawing},
         {stamp(TessalRenderEndTimer(), &Self::OnEndFrameRendering), AfterReference, drawing},
         {stamp(TessalEndOfFrameTimer(), &Self::OnEndFrame), End}});
}

void SegmentedFrameTimer::ResetTimer() {
    restartedAt = SecondsOfStopwatch();
}

double SegmentedFrameTimer::CurrentTime() const {
    return SecondsOfStopwatch() - restartedAt;
}

void SegmentedFrameTimer::OnBeginTimeUpdate() {
    const double now = CurrentTime();
    // Adds what lies outside updating and drawing: with rendering ended at 12 ms, now at 14 and
    // initialization taking 1, the result is 3. Both stored values still belong to the frame that
    // is ending.
    lastOtherInterval = now - endRenderTime + initializationTime;
    lastTotalCPUInterval = now;
}

void SegmentedFrameTimer::OnEndTimeUpdate() {
    // Must be read before the reset, which sets the time back to 0.
    lastFrameRoundtripInterval = CurrentTime();
    ResetTimer();
}

void SegmentedFrameTimer::OnEndInitialization() {
    initializationTime = CurrentTime();
}

void SegmentedFrameTimer::OnBeginFrameRendering() {
    beginRenderTime = CurrentTime();
}

void SegmentedFrameTimer::OnEndFrameRendering() {
    endRenderTime = CurrentTime();
}

void SegmentedFrameTimer::OnEndFrame() {
    // Stamps at 1, 6 and 10 ms give 5 for updating and 4 for rendering.
    lastUpdateInterval = beginRenderTime - initializationTime;
    lastRenderInterval = endRenderTime - beginRenderTime;
}

}  // namespace Stratolance
