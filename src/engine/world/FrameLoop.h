#pragma once

#include <functional>
#include <typeindex>
#include <vector>

namespace Engine {

/// A step of the frame loop: first runs update, then its nested systems in order.
struct LoopSystem {
    std::type_index id = typeid(void);
    std::function<void()> update;
    std::vector<LoopSystem> systems;
};

/// Types that identify the phases of a frame, in order, and the engine's systems in them.
namespace Phase {
struct TimeUpdate {};  // waits until the next frame is due, then advances the clock
struct Initialization {};
struct EarlyUpdate {};     // received packets, input, actions from World::Post
struct FixedUpdate {};     // runs its systems once for every fixed step that is due
struct PreUpdate {};       // OnStart of components that have been enabled for the first time
struct Update {};          // OnFrame, then routines and tweens
struct PreLateUpdate {};   // OnLateFrame
struct PostLateUpdate {};  // layout, drawing, end-of-frame routines, destruction of what Entity::Destroy marked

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

/// Inserts a system beside the reference (Before, After) or among its nested systems (Beginning, End). Returns false if
/// the reference doesn't exist.
bool InsertSystem(LoopSystem& root, std::type_index reference, LoopPlace place, LoopSystem system);
/// Searches breadth first. Returns null if there is no such system.
LoopSystem* FindSystem(LoopSystem& root, std::type_index id);

}  // namespace Engine
