/*
 * Runs one instance of the engine frame by frame and makes it the current world of its thread. The
 * constructor builds a tree of phases; RunFrame copies the tree if it was changed and walks it
 * through RunSystem, which repeats the fixed-step phase until it has caught up with the clock. The
 * phases share state through parts: lists of acting components, routines, timers, posted actions
 * and objects to destroy. Posted actions come out either in WaitForAnswers, before the phases, or
 * in RunPostedActions, inside them. Destruction has two stages, marked objects first and then the
 * memory of dead ones.
 */
#include "engine/world/World.h"

#include <chrono>

#include "engine/world/FramePacer.h"
#include "engine/world/Parts.h"

namespace Engine {
namespace {
// Set by the constructor and by Use, and put back by their destructors. Each thread has its own
// value, so a thread that neither created a world nor holds a Use finds null here.
thread_local World* currentWorld = nullptr;

int64_t SteadyNow() {
    return std::chrono::steady_clock::now().time_since_epoch().count();
}

/// Longer frames are shortened. Otherwise a suspended machine or a debugger would cause hundreds of fixed steps.
constexpr double LongestFrame = 1.0 / 3;
/// Marks a frame that lasts as long as it takes in real time.
constexpr double RealFrame = -1;

/// Sleeps until the next frame is due. Returns the seconds since the last frame began.
double WaitForFrame(World& world, double lastBegan) {
    // The result is measured after the sleep, so it includes the time slept. Without a target
    // frame rate the function doesn't sleep at all.
    const Clock& clock = world.Time();
    if (clock.TargetFrameRate() > 0) {
        const double now = clock.RealSinceStart();
        const double rest = FramePacer::Of(world).NextFrame(now, clock.TargetFrameRate()) - now;
        if (rest > 0) std::this_thread::sleep_for(std::chrono::duration<double>(rest));
    }
    return clock.RealSinceStart() - lastBegan;
}
}  // namespace

using Detail::ComponentAccess;
using Detail::RoutineWait;
using Detail::WorldParts;

World& World::Current() {
    if (!currentWorld) throw std::logic_error("no world runs on this thread");
    return *currentWorld;
}

World* World::CurrentOrNull() {
    return currentWorld;
}

// Both former values are stored here, so uses can be nested: each destructor puts back what it
// found. This requires that they end in reverse order on the thread that began them, as local
// variables do.
World::Use::Use(World& world)
    : before(std::exchange(currentWorld, &world)), sinkBefore(SetThreadLogSink(world.Sink())) {}
World::Use::~Use() {
    currentWorld = before;
    SetThreadLogSink(sinkBefore);
}

// The seed is read from the member options, because given has been moved from by then. parts is
// built before this world becomes current, so its constructor must use the reference it gets and
// not World::Current. answers starts with one owner, the world itself; a use_count above 1
// therefore means that somebody holds a token.
World::World(WorldOptions given)
    : options(std::move(given)),
      random(options.seed),
      parts(std::make_unique<WorldParts>(*this)),
      locals(size_t(LocalCount())),
      answers(std::make_shared<const char>()) {
    before = std::exchange(currentWorld, this);
    sinkBefore = ThreadLogSink();
    // mkdtemp replaces the X's in the string's own buffer, so pattern holds the real path
    // afterwards. temporaryFolder is set only here, which keeps the destructor from deleting a
    // folder that the caller passed in.
    if (options.data.empty()) {
        std::string pattern = (std::filesystem::temp_directory_path() / "stratolance-XXXXXX").string();
        if (!mkdtemp(pattern.data())) throw std::runtime_error("can't create a temporary folder");
        options.data = temporaryFolder = pattern;
    }
    clock.manual = !options.realTime;
    clock.startedAt = SteadyNow();
    scenes = std::make_unique<Scenes>(*this);
    BuildLoop();
}

World::~World() {
    quitting = true;
    {
        // Destructors that ask for World::Current must get this world, even if another one is
        // current on the thread. The order below matters: the workers go first, then the scenes
        // and tasks, and the world's values only after the objects that may use them. parts goes
        // last because the steps before it still need it.
        Use use(*this);
        parts->workers.reset();
        scenes->Clear();
        parts->tasks->EndAll();
        parts->posts->Close();
        parts->FreeDestroyed();
        while (!localOrder.empty()) {  // destructors may create new values
            // The index is removed and the value set to null before destroy runs. If that
            // destructor uses a WorldLocal without a value, a new one is created and its index
            // appended, and the next round destroys it. The reference stays valid meanwhile, as a
            // deque that grows at its end doesn't move its elements.
            LocalValue& local = Local(localOrder.back());
            localOrder.pop_back();
            local.destroy(local.value.exchange(nullptr));
        }
        preferences.reset();
        scenes.reset();
        parts->timers.clear();
        parts.reset();
    }
    // If another world has become current since, it stays current.
    if (currentWorld == this) currentWorld = before;
    SetThreadLogSink(sinkBefore);
    std::error_code ignored;
    // The overload with an error code is used because an exception that leaves a destructor would
    // end the program.
    if (!temporaryFolder.empty()) std::filesystem::remove_all(temporaryFolder, ignored);
}

void World::SetSink(std::unique_ptr<LogSink> value) {
    // The thread is switched to the new sink before the assignment below deletes the old one;
    // otherwise it would briefly point to a deleted sink. Null leads back to the sink that was
    // active before this world.
    if (currentWorld == this) SetThreadLogSink(value ? value.get() : sinkBefore);
    sink = std::move(value);
}

// The frame

void World::BuildLoop() {
    // A system without a function still has its id and its place in the order. RunSystem skips the
    // empty update.
    auto system = [](std::type_index id, std::function<void()> update = {}) {
        return LoopSystem{id, std::move(update), {}};
    };
    auto phase = [](std::type_index id, std::vector<LoopSystem> systems) {
        return LoopSystem{id, {}, std::move(systems)};
    };
    auto runRoutines = [this](bool (*due)(const RoutineWait&, const Clock&)) {
        return [this, due] { parts->routines.Run(clock, due); };
    };
    loop.systems = {
        phase(typeid(Phase::TimeUpdate), {system(typeid(Phase::WaitForFrame),
                                                 [this] {
                                                     // A frame with a given length neither sleeps nor is
                                                     // shortened.
                                                     if (frameSeconds != RealFrame) return;
                                                     const double elapsed = WaitForFrame(*this, parts->frameBegan);
                                                     // The full time is added here, although the frame
                                                     // itself may be shortened. After a pause of 10 s,
                                                     // frameBegan moves on by 10 s but the frame lasts
                                                     // 1/3 s, so the rest is dropped and not made up for
                                                     // in later frames.
                                                     parts->frameBegan += elapsed;
                                                     frameSeconds = std::min(elapsed, LongestFrame);
                                                 }),
                                          system(typeid(Phase::AdvanceClock), [this] { AdvanceClock(); })}),
        phase(typeid(Phase::Initialization), {}),
        phase(typeid(Phase::EarlyUpdate), {system(typeid(Phase::ReceivePackets)), system(typeid(Phase::PollInput)),
                                           system(typeid(Phase::RunPostedActions),
                                                  [this] {
                                                      // Input may just have sent a request to a server. A fast answer
                                                      // would arrive in this frame, a slow one in the next. So all
                                                      // answers are handled in the next.
                                                      const bool asks =
                                                          options.waitsForAnswers && answers.use_count() > 1;
                                                      if (!asks || hasStoppedWaiting) RunPostedActions();
                                                  })}),
        phase(typeid(Phase::FixedUpdate),
              {system(typeid(Phase::StepComponents),
                      [this] {
                          // Components that still wait for their start get it before their first
                          // step. The same call stands before the Update and late phases, so that
                          // components created in between aren't left out.
                          parts->StartWaiting();
                          parts->fixedStep.Run([](Component& component) {
                              // Caught for each component, because an exception that reached
                              // RunSystem would end the step for the remaining components too.
                              try {
                                  component.OnFixedStep();
                              } catch (...) {
                                  LogCurrentException("in OnFixedStep of " + component.Type().name);
                              }
                          });
                      }),
               system(typeid(Phase::StepPhysics)),
               system(typeid(Phase::RunFixedRoutines),
                      runRoutines([](auto& wait, auto&) { return wait.kind == RoutineWait::FixedStep; }))}),
        phase(typeid(Phase::PreUpdate), {system(typeid(Phase::StartComponents), [this] { parts->StartWaiting(); })}),
        phase(typeid(Phase::Update), {system(typeid(Phase::UpdateComponents),
                                             [this] {
                                                 parts->frame.Run([](Component& component) {
                                                     try {
                                                         component.OnFrame();
                                                     } catch (...) {
                                                         LogCurrentException("in OnFrame of " + component.Type().name);
                                                     }
                                                 });
                                             }),
                                      system(typeid(Phase::RunRoutines), runRoutines([](auto& wait, auto& clock) {
                                                 // ScaledTime follows the game's clock and stands
                                                 // still while its scale is 0; RealTime goes on.
                                                 // FixedStep and FrameEnd end in the default case, as
                                                 // two other systems resume those routines.
                                                 switch (wait.kind) {
                                                     case RoutineWait::Frame:
                                                         return true;
                                                     case RoutineWait::ScaledTime:
                                                         return clock.Now() >= wait.until;
                                                     case RoutineWait::RealTime:
                                                         return clock.UnscaledNow() >= wait.until;
                                                     case RoutineWait::Condition:
                                                         return wait.condition();
                                                     default:
                                                         return false;
                                                 }
                                             })),
                                      system(typeid(Phase::RunTweens))}),
        phase(typeid(Phase::PreLateUpdate), {system(typeid(Phase::LateUpdateComponents),
                                                    [this] {
                                                        parts->StartWaiting();
                                                        parts->lateFrame.Run([](Component& component) {
                                                            try {
                                                                component.OnLateFrame();
                                                            } catch (...) {
                                                                LogCurrentException("in OnLateFrame of " +
                                                                                    component.Type().name);
                                                            }
                                                        });
                                                    })}),
        phase(typeid(Phase::PostLateUpdate),
              {system(typeid(Phase::UpdateInterface)), system(typeid(Phase::FinishRendering)),
               system(typeid(Phase::RunEndOfFrameRoutines),
                      runRoutines([](auto& wait, auto&) { return wait.kind == RoutineWait::FrameEnd; })),
               system(typeid(Phase::DestroyObjects),
                      [this] {
                          // This is the last step of the frame, so objects marked earlier still
                          // exist for the routines and late updates before it.
                          parts->DestroyMarked();
                          parts->FreeDestroyed();
                      })}),
    };
}

// A system's own update runs before its children, and they run even if it throws. The fixed phase
// is recognized by its id, not by its place, so it may be moved within the tree.
void World::RunSystem(const LoopSystem& system) {
    if (system.update) {
        try {
            system.update();
        } catch (...) {
            LogCurrentException("in the frame loop");
        }
    }
    if (system.id == typeid(Phase::FixedUpdate)) return RunFixedSteps(system);
    for (auto& step : system.systems) RunSystem(step);
}

void World::RunFixedSteps(const LoopSystem& phase) {
    clock.inFixedStep = true;
    // With a fixedDelta of 0.02 and frames of 1/60 s, the first frame (0.0167) has no step, the
    // second (0.0333) has one, to 0.02, and six frames (0.1) have five. The 1e-9 keeps a step from
    // slipping into the next frame when the sums are off by rounding. fixedDelta must be above 0,
    // or the loop wouldn't end.
    while (clock.fixedNow + double(clock.fixedDelta) <= clock.now + 1e-9) {
        clock.fixedNow += double(clock.fixedDelta);
        for (auto& step : phase.systems) RunSystem(step);
    }
    clock.inFixedStep = false;
}

// Returns whether there was anything to run, even if each action failed. WaitForAnswers uses this
// to follow chains of actions.
static bool RunAll(const std::vector<std::function<void()>>& actions) {
    for (auto& action : actions) {
        try {
            action();
        } catch (...) {
            LogCurrentException("in a posted action");
        }
    }
    return !actions.empty();
}

void World::RunPostedActions() {
    RunAll(parts->posts->Take());
}

void World::WaitForAnswers() {
    auto waiting = [this] { return answers.use_count() > 1; };
    // Some answers only come after something else has happened, so waiting must end. The limit is a number of checks,
    // not a time, so that a slow or suspended machine doesn't change what happens in the game.
    constexpr int Patience = 5000;
    // The actions that answers cause run in the same frame, whether the answers arrive one by one or all at once.
    constexpr int LongestChain = 100;
    int looks = 0, links = 0;
    // While tokens are out, each pass runs what has arrived and sleeps 1 ms, up to 5000 times.
    // Once they are released, passes go on without sleep only as long as the last one ran
    // something. If an action releases the last token, links becomes 1; if the next pass runs a
    // follow-up it becomes 2, and an empty pass sets it to 0 and ends the loop. Without tokens at
    // the start there is no pass, and RunPostedActions does the work.
    while (waiting() ? looks < Patience && !hasStoppedWaiting : links > 0 && links < LongestChain) {
        const bool hasRun = RunAll(parts->posts->Take());
        links = !hasRun ? 0 : waiting() ? 1 : links + 1;
        if (!waiting()) continue;
        ++looks;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    // After giving up, later frames don't wait again and RunPostedActions runs actions despite
    // open tokens. The first call that finds the tokens released resets this.
    hasStoppedWaiting = waiting();
}

void World::AdvanceClock() {
    ++clock.frameCount;
    clock.unscaledDelta = float(frameSeconds);
    clock.delta = float(frameSeconds * double(clock.scale));
    // With a scale of 0.5, a frame of 1/60 s adds 0.0167 to unscaledNow and 0.0083 to now. The
    // sums are doubles, because floats would lose precision in long runs.
    clock.unscaledNow += frameSeconds;
    clock.now += frameSeconds * double(clock.scale);

    auto due = [this](Detail::Timer& timer) {
        // A cancelled timer is completed and removed in the next frame, however far off its due
        // time is.
        if (!timer.cancel.Cancelled() && timer.due > (timer.scaled ? clock.now : clock.unscaledNow)) return false;
        timer.source.Complete();  // if the timer was cancelled, awaiting it throws
        return true;
    };
    std::erase_if(parts->timers, due);
}

void World::RunFrame() {
    RunFrame(options.realTime ? RealFrame : 1.0 / 60);
}

void World::RunFrame(double seconds) {
    Use use(*this);
    if (options.waitsForAnswers) WaitForAnswers();
    frameSeconds = seconds;
    // The frame walks a copy, so a step may change the tree through Loop() without breaking the
    // iteration. Only the call of Loop() sets the flag, so call it again for each change and don't
    // keep the reference.
    if (std::exchange(loopChanged, false)) runningLoop = loop;
    for (auto& phase : runningLoop.systems) RunSystem(phase);
}

void World::RunFor(double seconds) {
    constexpr double Frame = 1.0 / 60;
    // RunFor(0.04) runs two frames of 1/60 s and one of 0.0067 s. The 1e-9 prevents an extra,
    // almost empty frame from rounding. The lengths are passed explicitly, so this doesn't follow
    // the system clock even if realTime is true.
    for (; seconds > 1e-9 && !quitting; seconds -= Frame) RunFrame(std::min(seconds, Frame));
}

void World::Run() {
    while (!quitting) RunFrame();
}

void World::Quit() {
    // The flag is set before the event, so handlers already see Quitting() as true, and a second
    // call raises nothing. The current frame still runs to its end.
    if (!std::exchange(quitting, true)) OnQuit();
}

void World::Post(std::function<void()> action) {
    parts->posts->Post(std::move(action));
}

// Searches

namespace {
template <class Visit>
bool VisitComponents(Entity& entity, bool includeInactive, Visit& visit) {
    // Skips the whole subtree, not just this entity. A result of true means that the visitor has
    // what it wants, and it ends the recursion at all levels.
    if (!includeInactive && !entity.ActiveInHierarchy()) return false;
    for (size_t i = 0; i < entity.Components().size(); ++i) {
        if (visit(*entity.Components()[i])) return true;
    }
    for (int i = 0; i < entity.ChildCount(); ++i) {
        if (VisitComponents(entity.Child(i), includeInactive, visit)) return true;
    }
    return false;
}

// Kept objects come before those of the scenes, so they win in FindFirst.
template <class Visit>
void VisitScenes(Scenes& scenes, bool includeInactive, Visit visit) {
    for (auto& root : scenes.Kept().Roots()) {
        if (VisitComponents(*root, includeInactive, visit)) return;
    }
    for (auto& scene : scenes.All()) {
        for (auto& root : scene->Roots()) {
            if (VisitComponents(*root, includeInactive, visit)) return;
        }
    }
}
}  // namespace

void* World::FindFirst(void* (*cast)(Component&), bool includeInactive) const {
    void* found = nullptr;
    // The cast goes through T* before it becomes void*, so the pointer is already adjusted for T
    // and the template may cast it straight back.
    VisitScenes(*scenes, includeInactive, [&](Component& component) { return (found = cast(component)) != nullptr; });
    return found;
}

std::vector<Component*> World::EveryComponent(bool includeInactive) const {
    std::vector<Component*> all;
    VisitScenes(*scenes, includeInactive, [&](Component& component) {
        all.push_back(&component);
        return false;
    });
    return all;
}

Entity* World::FindEntity(std::string_view path) const {
    if (Entity* found = scenes->Kept().Find(path)) return found;
    for (auto& scene : scenes->All()) {
        if (Entity* found = scene->Find(path)) return found;
    }
    return nullptr;
}

// Values of the world

Preferences& World::GetPreferences() {
    if (!preferences) preferences = std::make_unique<Preferences>(options.data / "preferences.json");
    return *preferences;
}

std::atomic<int>& World::LocalCount() {
    // A static variable inside the function is created on first use. WorldLocals are static
    // objects in other source files, and one of them may be constructed before a global counter
    // here would be.
    static std::atomic<int> count{0};
    return count;
}

int World::NextLocalIndex() {
    return LocalCount()++;
}

// Adds places for WorldLocals that were constructed after this world: with 12 places, index 12
// makes it grow to 13.
World::LocalValue& World::Local(int index) {
    while (locals.size() <= size_t(index)) locals.emplace_back();
    return locals[size_t(index)];
}

void World::SetLocal(int index, void* value, void (*destroy)(void*)) {
    // The lock must be recursive, since WorldLocal::Get already holds it when it stores a new
    // value. A value whose constructor uses other WorldLocals is stored after them, so it is
    // destroyed before them.
    std::lock_guard guard(localsLock);
    LocalValue& local = Local(index);
    local.destroy = destroy;
    // A replaced value keeps its place in the order of destruction. The new destroy function also
    // fits the old value, as an index belongs to one WorldLocal and so to one type.
    if (void* old = local.value.exchange(value)) {
        destroy(old);
    } else {
        localOrder.push_back(index);
    }
}

namespace Detail {

void ActingList::Add(Component& component) {
    // The component itself remembers its index in this list, and a negative one means that it
    // isn't in it. So adding twice has no effect, and removing needs no search.
    int32_t& place = ComponentAccess::Place(component, slot);
    if (place >= 0) return;
    place = int32_t(components.size());
    components.push_back(&component);
}

void ActingList::Remove(Component& component) {
    int32_t& place = ComponentAccess::Place(component, slot);
    if (place < 0) return;
    // Leaves a hole, because closing the gap would shift the places of later components and
    // disturb a pass over the list.
    components[size_t(place)] = nullptr;
    place = -1;
    ++holes;
    // 65 holes among 100 entries lead to compaction, as 130 > 100; among 200 entries they don't.
    if (running == 0 && holes > 64 && size_t(holes) * 2 > components.size()) Compact();
}

void ActingList::Compact() {
    size_t next = 0;
    for (Component* component : components) {
        if (!component) continue;
        // Keeps the order of the components. next never passes the entry being read, so nothing
        // unread is overwritten.
        ComponentAccess::Place(*component, slot) = int32_t(next);
        components[next++] = component;
    }
    components.resize(next);
    holes = 0;
}

void WorldParts::StartWaiting() {
    starting.Drain([](Component& component) { ComponentAccess::Start(component); });
}

void WorldParts::DestroyMarked() {
    // The size is read in each round, so entries added during the loop are handled too. Get gives
    // null for objects that are already gone.
    for (size_t i = 0; i < dyingComponents.size(); ++i) {
        if (auto component = dyingComponents[i].Get()) ComponentAccess::Destroy(*component);
    }
    dyingComponents.clear();
    for (size_t i = 0; i < dyingEntities.size(); ++i) {
        if (auto entity = dyingEntities[i].Get()) ComponentAccess::Destroy(*entity);
    }
    dyingEntities.clear();
}

void WorldParts::FreeDestroyed() {
    // Destructors may destroy further objects.
    while (!deadEntities.empty() || !deadComponents.empty()) {
        // Emptying the members first lets destructors add to them while these local lists are
        // freed at the end of the round. The loop then takes the additions.
        auto entities = std::exchange(deadEntities, {});
        auto components = std::exchange(deadComponents, {});
    }
}

}  // namespace Detail
}  // namespace Engine
