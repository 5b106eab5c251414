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
    /// Read-only files that come with the program.
    std::filesystem::path content;
    /// Where the world may write; empty means a temporary folder that ends with the world.
    std::filesystem::path data;
    uint64_t seed = 1;
    /// Follows the machine's clock. Otherwise time passes only by RunFrame(seconds), and what is done in the background
    /// is done at once, so that the same frames follow each other every time.
    bool realTime = false;
    /// For such a world whose servers run beside it: a frame begins only when all answers are there that somebody
    /// awaits, so that they come in the same frame every time.
    bool waitsForAnswers = false;
};

/// One running instance: scenes, frame loop, clocks, random numbers and everything that others would make static. A
/// client and a server, or a thousand tests, each have their own in one process. It is current on the thread that made
/// it.
class World {
public:
    explicit World(WorldOptions options = {});
    ~World();
    World(const World&) = delete;
    World& operator=(const World&) = delete;

    /// Of this thread.
    static World& Current();
    static World* CurrentOrNull();
    /// Makes a world current for a while, for threads that serve several.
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
    /// Small values that this installation keeps between runs. Main thread only.
    Preferences& GetPreferences();
    /// The frame's steps; change the tree to insert or replace some. Takes effect in the next frame.
    LoopSystem& Loop() {
        loopChanged = true;
        return loop;
    }

    /// One frame in real time, or one that lasts the given seconds.
    void RunFrame();
    void RunFrame(double seconds);
    /// Frames of 1/60 s until the seconds are over.
    void RunFor(double seconds);
    /// Frames until Quit is called.
    void Run();
    void Quit();
    bool Quitting() const { return quitting; }

    /// Keep it while you wait for the answer of another program or thread.
    std::shared_ptr<const void> AwaitAnswer() const { return answers; }

    /// Runs at the beginning of the next frame; any thread may call it.
    void Post(std::function<void()> action);

    /// The first live component of a type, in the order of the scenes' trees, also one whose OnCreate is still running.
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

    // Events of the application
    Event<bool> OnPause;
    Event<bool> OnFocus;
    Event<> OnQuit;
    Event<> OnLowMemory;
    Event<const std::string&> OnOpenedByLink;
    /// The link that started the program; empty when none did.
    std::string launchUrl;

    LogSink* Sink() const { return sink.get(); }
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
    /// Long enough from the start, so that other threads can read it.
    std::deque<LocalValue> locals;
    std::recursive_mutex localsLock;
    std::vector<int> localOrder;
    std::unique_ptr<Preferences> preferences;
    std::unique_ptr<Scenes> scenes;
    std::shared_ptr<const void> answers;
    bool lostPatience = false;
    double frameSeconds = 0;
    bool quitting = false;
    World* before = nullptr;
    LogSink* sinkBefore = nullptr;
};

/// Something that is one per world behind a static-looking name: made at first use (with the world if its constructor
/// takes one), destroyed with the world in reverse order. The world's other threads may use it too, if the value itself
/// allows it. Declare it as a static variable:
///     static Engine::WorldLocal<TickList> tickList;   tickList->Add(…);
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
            throw std::logic_error("nothing was set for this world");
        }
    }
    T& operator*() const { return Get(); }
    T* operator->() const { return &Get(); }
    bool Exists(World& world) const { return Find(world) != nullptr; }

    /// Puts another object in its place, perhaps of a derived type; the old one is destroyed.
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
