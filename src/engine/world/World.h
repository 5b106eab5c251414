#pragma once

#include <atomic>
#include <deque>
#include <filesystem>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Preferences.h"
#include "engine/base/Random.h"
#include "engine/world/Clock.h"
#include "engine/world/FrameLoop.h"
#include "engine/world/Scene.h"

namespace Engine {

namespace Detail {
struct WorldParts;
}

struct WorldOptions {
    /// Folder of the read-only files that come with the program.
    std::filesystem::path content;
    /// Folder in which the world may write. If empty, the world creates a temporary folder and deletes it when it ends.
    std::filesystem::path data;
    /// Start value of the world's random numbers.
    uint64_t seed = 1;
    /// If true, frames follow the system clock. If false, each frame has the length that is passed to RunFrame, and
    /// background work is done at once, so that every run gives exactly the same frames.
    bool realTime = false;
    /// If true, each frame begins only when all awaited answers have arrived, for example from servers in other
    /// threads. This makes runs repeatable if realTime is false. See AwaitAnswer.
    bool waitsForAnswers = false;
    /// Seconds for which the program ran before this world began. Not 0 if an application has restarted itself.
    double secondsBefore = 0;
};

/// One running instance of the engine, with its scenes, frame loop, clock, random numbers and everything that would
/// otherwise be static. So a client and a server, or a thousand tests, can run in one process. The thread that creates
/// a world uses it as World::Current.
class World {
public:
    explicit World(WorldOptions options = {});
    ~World();
    World(const World&) = delete;
    World& operator=(const World&) = delete;

    /// Returns the world of this thread. Throws std::logic_error if it has none.
    static World& Current();
    static World* CurrentOrNull();
    /// Makes a world current on this thread for as long as this object exists. Use it on threads that work for several
    /// worlds.
    class Use {
    public:
        explicit Use(World& world);
        ~Use();

    private:
        World* before;
        LogSink* sinkBefore;
    };

    const WorldOptions& Options() const { return options; }
    Clock& Time() { return clock; }
    Random& Randoms() { return random; }
    Scenes& GetScenes() { return *scenes; }
    /// Returns settings that are kept between runs of the program. Main thread only.
    Preferences& GetPreferences();
    /// Returns the steps of the frame. Change the tree to insert or replace steps; changes take effect in the next
    /// frame.
    LoopSystem& Loop() {
        loopChanged = true;
        return loop;
    }

    /// Runs one frame: in real time if WorldOptions::realTime is true, otherwise with a length of 1/60 s.
    void RunFrame();
    /// Runs one frame of the given length.
    void RunFrame(double seconds);
    /// Runs frames of 1/60 s until the given time has passed.
    void RunFor(double seconds);
    /// Runs frames until Quit is called.
    void Run();
    void Quit();
    bool Quitting() const { return quitting; }

    /// Returns a token to hold while you wait for an answer from another program or thread. With
    /// WorldOptions::waitsForAnswers, the next frame begins only when all tokens are released.
    std::shared_ptr<const void> AwaitAnswer() const { return answers; }

    /// Runs the action on the main thread at the beginning of the next frame. May be called from any thread.
    void Post(std::function<void()> action);

    /// Returns the first component that is a T, in the order of the scenes' trees; null if there is none. Finds
    /// components even while their OnCreate is running.
    template <class T>
    T* FindFirst(bool includeInactive = false) const {
        return static_cast<T*>(
            FindFirst([](Component& component) -> void* { return dynamic_cast<T*>(&component); }, includeInactive));
    }
    template <class T>
    std::vector<T*> FindAll(bool includeInactive = false) const {
        std::vector<T*> found;
        for (Component* component : EveryComponent(includeInactive)) {
            if (auto one = dynamic_cast<T*>(component)) found.push_back(one);
        }
        return found;
    }
    Entity* FindEntity(std::string_view path) const;

    // Events of the application.
    /// Raised with true when the program goes to the background, for example because its window is minimized, and with
    /// false when it returns.
    Event<bool> OnPause;
    /// Raised with true when the window receives the keyboard's focus, and with false when it loses it.
    Event<bool> OnFocus;
    Event<> OnQuit;
    Event<> OnLowMemory;
    /// Raised with the link that the player opened while the program was running.
    Event<const std::string&> OnOpenedByLink;
    /// Link that started the program; empty if it was started without one.
    std::string launchUrl;

    LogSink* Sink() const { return sink.get(); }
    /// Sets the destination of log lines that are written on this world's threads. Null means the program's log.
    void SetSink(std::unique_ptr<LogSink> value);

private:
    friend struct Detail::ComponentAccess;
    friend class RoutineList;
    friend class Scenes;
    template <class T>
    friend class WorldLocal;
    struct LocalValue {
        std::atomic<void*> value{nullptr};
        void (*destroy)(void*) = nullptr;
    };
    LocalValue& Local(int index);
    void SetLocal(int index, void* value, void (*destroy)(void*));
    static int NextLocalIndex();
    static std::atomic<int>& LocalCount();

    void* FindFirst(void* (*cast)(Component&), bool includeInactive) const;
    std::vector<Component*> EveryComponent(bool includeInactive) const;
    void BuildLoop();
    void RunSystem(const LoopSystem& system);
    void RunFixedSteps(const LoopSystem& phase);
    void AdvanceClock();
    void RunPostedActions();
    void WaitForAnswers();

    WorldOptions options;
    std::filesystem::path temporaryFolder;
    Clock clock;
    Random random;
    LoopSystem loop, runningLoop;
    bool loopChanged = true;
    std::unique_ptr<LogSink> sink;
    std::unique_ptr<Detail::WorldParts> parts;
    /// Values of all WorldLocals. Has its full size from the start, so that other threads can read it without a lock.
    std::deque<LocalValue> locals;
    std::recursive_mutex localsLock;
    /// Indices of the WorldLocals that have a value, in order of creation.
    std::vector<int> localOrder;
    std::unique_ptr<Preferences> preferences;
    std::unique_ptr<Scenes> scenes;
    std::shared_ptr<const void> answers;
    /// True after WaitForAnswers gave up, until the awaited answers have arrived.
    bool hasStoppedWaiting = false;
    double frameSeconds = 0;
    bool quitting = false;
    World* before = nullptr;
    LogSink* sinkBefore = nullptr;
};

/// A value that exists once per world but is used like a static variable. It is created when it is first used, and
/// receives the world if its constructor takes one. The world destroys its values in reverse order of creation. Other
/// threads of the world may use it too, if the value itself allows that. Declare it as a static variable:
///     static Engine::WorldLocal<TickList> tickList; tickList->Add(…);
template <class T>
class WorldLocal {
public:
    WorldLocal() : index(World::NextLocalIndex()) {}

    T& Get() const { return Get(World::Current()); }
    T& Get(World& world) const {
        if (T* value = Find(world)) return *value;
        std::lock_guard guard(world.localsLock);
        if (T* value = Find(world)) return *value;
        if constexpr (std::is_constructible_v<T, World&>) {
            return Keep(world, new T(world));
        } else if constexpr (std::is_default_constructible_v<T>) {
            return Keep(world, new T());
        } else {
            throw std::logic_error("WorldLocal: this world has no value yet");
        }
    }
    T& operator*() const { return Get(); }
    T* operator->() const { return &Get(); }
    bool Exists(World& world) const { return Find(world) != nullptr; }

    /// Replaces the world's value, for example with one of a derived type. The old value is destroyed.
    T& Replace(World& world, std::unique_ptr<T> value) const { return Keep(world, value.release()); }

private:
    T& Keep(World& world, T* value) const {
        world.SetLocal(index, value, [](void* p) { delete static_cast<T*>(p); });
        return *value;
    }
    T* Find(World& world) const { return static_cast<T*>(world.Local(index).value.load(std::memory_order_acquire)); }

    int index;
};

}  // namespace Engine
