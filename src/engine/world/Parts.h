#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <unordered_set>

#include "engine/world/World.h"

/// Internals of a world. Include this only in engine/world.
namespace Engine::Detail {

/// The components that take part in one step of the frame, such as OnFrame, in the order in which they were enabled.
/// Components may be added and removed while Run or Drain is visiting them.
class ActingList {
public:
    explicit ActingList(int slot) : slot(slot) {}
    void Add(Component& component);
    void Remove(Component& component);
    /// Visits all components except those that are added meanwhile.
    template <class Visit>
    void Run(Visit visit) {
        ++running;
        for (size_t i = 0, count = components.size(); i < count; ++i) {
            if (components[i]) visit(*components[i]);
        }
        if (--running == 0 && holes) Compact();
    }
    /// Visits all components, including those that are added meanwhile, and removes them from the list.
    template <class Visit>
    void Drain(Visit visit) {
        ++running;
        for (size_t i = 0; i < components.size(); ++i) {
            if (Component* component = components[i]) {
                Remove(*component);
                visit(*component);
            }
        }
        if (--running == 0) Compact();
    }

private:
    void Compact();

    int slot;
    int running = 0;
    int holes = 0;
    std::vector<Component*> components;
};

struct RoutineState {
    explicit RoutineState(Routine routine) : routine(std::move(routine)) {}
    Routine routine;
    std::vector<Routine::Handle> stack;  // this routine and those that it waits for, innermost last
    int frame = 0;                       // number of the frame in which the routine began to wait
    bool running = false;
    bool stopped = false;

    bool Finished() const { return stack.empty(); }
    void Advance();
    void End();
};

class RoutineScheduler {
public:
    void Add(std::shared_ptr<RoutineState> state) { routines.push_back(std::move(state)); }
    void Run(const Clock& clock, bool (*due)(const RoutineWait& wait, const Clock& clock));

private:
    std::vector<std::shared_ptr<RoutineState>> routines;
    int running = 0;
};

/// Up to four threads for slow work. They start when they are needed and end with the world.
class WorkerPool {
public:
    explicit WorkerPool(World& world) : world(world) {}
    ~WorkerPool();
    void Run(std::function<void()> work);

private:
    void Serve();

    World& world;
    std::mutex lock;
    std::condition_variable wake;
    std::deque<std::function<void()>> queue;
    std::vector<std::thread> threads;
    int idle = 0;
    bool ending = false;
};

/// All coroutines that are waiting, so that the world can destroy them when it ends.
class TaskRegistry final : public SuspendedTasks {
public:
    void Add(void* coroutine) override;
    void Remove(void* coroutine) override;
    void EndAll();

private:
    std::mutex lock;
    std::unordered_set<void*> coroutines;
};

struct Timer {
    bool scaled;
    double due;
    TaskSource<> source;
    CancelToken cancel;
};

struct WorldParts {
    explicit WorldParts(World& world) : workers(std::make_unique<WorkerPool>(world)) {}

    ActingList starting{0}, fixedStep{1}, frame{2}, lateFrame{3};
    std::vector<Ref<Entity>> dyingEntities;
    std::vector<Ref<Component>> dyingComponents;
    // Destroyed objects. Their memory is kept until the end of the frame, because their functions may still be running.
    std::vector<std::unique_ptr<Entity>> deadEntities;
    std::vector<std::unique_ptr<Component>> deadComponents;

    /// Clock::RealSinceStart() at the beginning of the last frame that followed real time.
    double frameBegan = 0;
    RoutineScheduler routines;
    std::vector<Timer> timers;
    std::shared_ptr<PostQueue> posts = std::make_shared<PostQueue>();
    std::shared_ptr<TaskRegistry> tasks = std::make_shared<TaskRegistry>();
    std::unique_ptr<WorkerPool> workers;

    /// Calls OnStart of all components that have been enabled for the first time.
    void StartWaiting();
    /// Destroys the objects for which Entity::Destroy was called.
    void DestroyMarked();
    /// Frees the memory of destroyed objects.
    void FreeDestroyed();
};

struct ComponentAccess {
    static WorldParts& Parts(World& world) { return *world.parts; }

    // Components
    static Component& Attach(Entity& entity, std::unique_ptr<Component> component, const ComponentType& type);
    static void Activate(Component& component);
    static void Deactivate(Component& component);
    static void SetActing(Component& component, bool acting);
    static void Start(Component& component);
    static int32_t& Place(Component& component, int slot) { return component.places[slot]; }
    static void Destroy(Component& component);

    // Entities
    static void UpdateActivity(Entity& entity);
    static void CallHook(Entity* entity, void (Component::*hook)());
    static void PlaceChanged(Entity& entity);
    static void SetScene(Entity& entity, Scene& scene);
    static std::vector<std::unique_ptr<Entity>>& Siblings(Entity& entity);
    static std::unique_ptr<Entity> Detach(Entity& entity);
    static Entity& Insert(std::unique_ptr<Entity> entity, Scene& scene, Entity* parent);
    static void Destroy(Entity& entity);
    static void RunDestroyHooks(Entity& entity);
    static void EndLives(Entity& entity);
};

}  // namespace Engine::Detail
