#pragma once

#include <functional>
#include <typeindex>
#include <vector>

namespace Engine {

/// One step of the frame: an identity, something to run and steps of its own, run afterwards.
struct LoopSystem {
    std::type_index id = typeid(void);
    std::function<void()> update;
    std::vector<LoopSystem> systems;
};

/// Identities of the frame's phases, in order, and of the engine's own steps in them.
namespace Phase {
struct TimeUpdate {};  // waits for the frame limiter, then advances the clock
struct Initialization {};
struct EarlyUpdate {};     // received packets, input, posted actions
struct FixedUpdate {};     // its steps run once for every fixed step that is due
struct PreUpdate {};       // OnStart of new components
struct Update {};          // OnFrame, then routines and tweens
struct PreLateUpdate {};   // OnLateFrame
struct PostLateUpdate {};  // layout, drawing, end-of-frame routines, deferred destruction

struct WaitForFrame {};
struct AdvanceClock {};
struct ReceivePackets {};
struct PollInput {};
struct RunPostedActions {};
struct StepComponents {};
struct StepPhysics {};  // moves bodies and reports contacts
struct RunFixedRoutines {};
struct StartComponents {};
struct UpdateComponents {};
struct RunRoutines {};
struct RunTweens {};
struct LateUpdateComponents {};
struct UpdateInterface {};
struct FinishRendering {};
struct RunEndOfFrameRoutines {};
struct DestroyObjects {};
}  // namespace Phase

enum class LoopPlace { Before, After, Beginning, End };

/// Inserts into the list that holds reference (Before, After) or into the list of reference itself (Beginning, End).
/// False when there is no such system.
bool InsertSystem(LoopSystem& root, std::type_index reference, LoopPlace place, LoopSystem system);
/// Breadth first; null when there is none.
LoopSystem* FindSystem(LoopSystem& root, std::type_index id);

}  // namespace Engine
