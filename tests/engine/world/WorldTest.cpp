/*
 * Checks the life of entities, components, events, scenes and coroutines in a world, mostly by
 * running single frames and comparing what happened. Recorder and Framed write each hook call to a
 * shared list, which Take empties, so every comparison covers only the calls since the last one.
 * Entities are created without naming a world, so each test that needs them creates its world
 * first. Time passes only through RunFrame and RunFor, except in the two tests that ask for real
 * time.
 */
#include "engine/world/World.h"

#include <fstream>

#include <gtest/gtest.h>

#include "engine/world/EntityLoader.h"
#include "support/TemporaryFolder.h"

using namespace Engine;

namespace {
using Calls = std::vector<std::string>;
const WorldLocal<Calls> calls;

class Recorder : public Component {
public:
    Ref<Recorder> other;
    std::vector<Ref<Entity>> entities;
    int number = 0;

    // These names are also the keys that the scene in LoadsScenesFromContent uses for its values.
    void Describe(Fields& fields) override { fields("other", other)("entities", entities)("number", number); }
    void Note(const char* what) { calls->push_back(Name() + "." + what); }
    void OnCreate() override { Note("create"); }
    void OnEnable() override { Note("enable"); }
    void OnStart() override { Note("start"); }
    void OnDisable() override { Note("disable"); }
    void OnDestroy() override { Note("destroy"); }
};

// Kept apart from Recorder, so that a test can mix components with and without calls in every
// frame.
class Framed : public Recorder {
public:
    void OnFixedStep() override { Note("fixed"); }
    void OnFrame() override { Note("frame"); }
    void OnLateFrame() override { Note("late"); }
};

// The scene below names its components by type, which needs Recorder to be registered.
const RegisterComponents<Recorder, Framed> registered;

Calls Take() {
    return std::exchange(*calls, {});
}

// The world owns the sink, so the messages go to a vector that the test can still read.
class Captured : public LogSink {
public:
    explicit Captured(std::vector<std::string>& lines) : lines(lines) {}
    void Write(LogLevel, std::string_view message) override { lines.emplace_back(message); }
    std::vector<std::string>& lines;
};
}  // namespace

TEST(World, CallsComponentHooksInOrder) {
    World world;
    Entity& parent = Entity::Create("p");
    parent.SetActive(false);
    parent.Add<Recorder>();
    Entity::Create("c", &parent).Add<Framed>();
    // Under an inactive parent, even OnCreate waits until the parent becomes active.
    EXPECT_EQ(Take(), Calls{});
    parent.SetActive(true);
    EXPECT_EQ(Take(), (Calls{"p.create", "p.enable", "c.create", "c.enable"}));
    world.RunFrame(0.03);
    EXPECT_EQ(Take(), (Calls{"p.start", "c.start", "c.fixed", "c.frame", "c.late"}));
    world.RunFrame(0.03);
    // Time that a fixed step didn't use is carried over. With steps of 0.02 s, the first 0.03 s
    // give one step and leave 0.01 s, and the next 0.03 s make that 0.04 s, enough for two.
    EXPECT_EQ(Take(), (Calls{"c.fixed", "c.fixed", "c.frame", "c.late"}));
    parent.SetActive(false);
    EXPECT_EQ(Take(), (Calls{"p.disable", "c.disable"}));
    world.RunFrame();
    parent.DestroyNow();
    // The inactive frame before added no calls, and there is no second disable, because both
    // components were disabled already.
    EXPECT_EQ(Take(), (Calls{"p.destroy", "c.destroy"}));
}

TEST(World, StartsEveryComponentBeforeItsFirstFrame) {
    World world;
    constexpr int Many = 500;
    for (int i = 0; i < Many; ++i) Entity::Create("c").Add<Framed>();
    Take();
    // Too short for a fixed step, so each component adds three calls: start, frame and late.
    world.RunFrame(0.001);
    const Calls seen = Take();
    ASSERT_EQ(seen.size(), size_t(Many) * 3);
    for (int i = 0; i < Many; ++i) ASSERT_EQ(seen[size_t(i)], "c.start");
}

TEST(World, ReferencesToDestroyedObjectsTestFalse) {
    World world;
    Entity& entity = Entity::Create("e");
    Ref<Recorder> component = &entity.Add<Recorder>();
    Ref<Entity> reference = &entity;
    entity.Destroy();
    // Destroy only marks the entity, which stays usable until the frame has run. DestroyNow, used
    // in other tests, doesn't wait.
    EXPECT_TRUE(reference);
    world.RunFrame();
    EXPECT_FALSE(reference);
    EXPECT_FALSE(component);
    // Access through a dead reference throws instead of touching freed memory, and so does an
    // empty one below.
    EXPECT_THROW(component->number = 1, std::logic_error);
    EXPECT_THROW(*Ref<Entity>(), std::logic_error);
}

struct HalfMade final : Component {
    int frames = 0;
    void OnCreate() override { throw std::runtime_error("no such file"); }
    void OnFrame() override { ++frames; }
};

TEST(World, AComponentThatFailsToInitializeStaysDisabled) {
    World world;
    // The exception from OnCreate doesn't leave Add, which still returns the component.
    auto& component = Entity::Create("half made").Add<HalfMade>();
    world.RunFrame();
    EXPECT_FALSE(component.Enabled());
    EXPECT_EQ(component.frames, 0);
}

// Removes its entity from the parent's children while the parent is still going through them.
struct Fleeting final : Component {
    void OnDisable() override { Owner().DestroyNow(); }
};

TEST(World, DeactivatesAllChildrenThoughSomeDestroyThemselves) {
    World world;
    Entity& parent = Entity::Create("parent");
    for (int i = 0; i < 2; ++i) {
        Entity::Create("fleeting", &parent).Add<Fleeting>();
        Entity::Create("staying", &parent);
    }
    // The children are fleeting, staying, fleeting, staying. A plain loop by index would skip both
    // staying ones: each removal moves the next child to the index that the loop has just left.
    parent.SetActive(false);
    ASSERT_EQ(parent.ChildCount(), 2);
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(parent.Child(i).ActiveInHierarchy());
}

struct Listener final : Component {
    Subscriptions subscriptions;
    void OnDisable() override { subscriptions.Clear(); }
};

TEST(World, PendingEventsReachDisabledButNotDestroyedComponents) {
    World world;
    Event<> event;
    std::string heard;
    auto& disabled = Entity::Create("disabled").Add<Listener>();
    auto& destroyed = Entity::Create("destroyed").Add<Listener>();
    // Subscribed first, so it runs before the other two and changes their components while the
    // event is still being delivered.
    auto first = event.Subscribe([&] {
        disabled.SetEnabled(false);
        destroyed.Owner().DestroyNow();
    });
    disabled.subscriptions += event.Subscribe([&] { heard += "disabled "; });
    destroyed.subscriptions += event.Subscribe([&] { heard += "destroyed "; });
    event.Raise();
    // Without this, the second event would run the handler again and use the destroyed component.
    // That event reaches nobody, as OnDisable has cleared the other subscription, so "disabled "
    // is heard once.
    first.Reset();
    event.Raise();
    EXPECT_EQ(heard, "disabled ");
}

TEST(World, ReferencesInsideAClonePointIntoTheClone) {
    World world;
    Entity& outside = Entity::Create("outside");
    Entity& original = Entity::Create("original");
    Entity& child = Entity::Create("child", &original);
    auto& recorder = original.Add<Recorder>();
    recorder.number = 5;
    recorder.other = &child.Add<Recorder>();
    recorder.entities = {&child, &outside};
    auto copy = original.Clone().Get<Recorder>();
    EXPECT_EQ(copy->number, 5);
    EXPECT_EQ(copy->other.Get(), copy->Owner().Child(0).Get<Recorder>());
    EXPECT_EQ(copy->entities[0].Get(), &copy->Owner().Child(0));
    // Only references to something within the cloned entity are redirected. This one still points
    // to the original target.
    EXPECT_EQ(copy->entities[1].Get(), &outside);
}

TEST(World, LoadsScenesFromContent) {
    const Support::TemporaryFolder folder;
    std::filesystem::create_directories(folder / "scenes");
    // The stream is a temporary that closes at the end of this statement, so the file is complete
    // before the scene loads.
    std::ofstream(folder / "scenes/Test.json") << R"({"entities": [
        {"name": "A", "position": [1, 2, 3], "components": [{"type": "Recorder", "number": 3, "other": "B", "entities": ["/A/B"]}],
         "children": [{"name": "B", "position": [0, 1, 0], "components": ["Recorder"]}]},
        {"name": "Off", "active": false, "components": [{"type": "Missing"}]}]})";
    World world({.content = folder});
    std::vector<std::string> lines;
    world.SetSink(std::make_unique<Captured>(lines));
    Ref<Entity> old = &Entity::Create("old");
    Entity& kept = Entity::Create("kept");
    world.GetScenes().Keep(kept);
    Task<> load = world.GetScenes().Load("Test");
    // The old scene stays until the next frame, in which it is replaced. Only entities passed to
    // Keep survive that.
    EXPECT_TRUE(old);
    world.RunFrame();
    EXPECT_FALSE(old);
    EXPECT_TRUE(load.Done());
    EXPECT_EQ(world.FindEntity("kept"), &kept);
    Entity* b = world.FindEntity("A/B");
    ASSERT_TRUE(b);
    // Positions in the file are relative to the parent: (1, 2, 3) + (0, 1, 0).
    EXPECT_EQ(b->Position(), (Vector3{1, 3, 3}));
    auto a = world.FindFirst<Recorder>();
    EXPECT_EQ(a->number, 3);
    // "B" is found from A, the entity that has the component, while "/A/B" starts at the root.
    EXPECT_EQ(a->other.Get(), b->Get<Recorder>());
    EXPECT_EQ(a->entities[0].Get(), b);
    // An unknown component type is only logged, with the line in the file, and the rest of the
    // scene still loads.
    EXPECT_EQ(lines, (std::vector<std::string>{"scenes/Test.json:4, Off: there is no component type \"Missing\""}));
    EXPECT_TRUE(world.GetScenes().Load("Nowhere").Failed());
}

namespace {
Routine Steps(Calls& log, Clock& clock) {
    log.push_back("first");
    co_await NextFrame();
    log.push_back("frame " + std::to_string(clock.FrameCount()));
    co_await Seconds(0.1f);
    log.push_back("after 0.1 s");
}
Routine Outer(Calls& log, Clock& clock) {
    // A routine can wait for another one. It goes on only after the last line of Steps.
    co_await Steps(log, clock);
    log.push_back("outer");
    co_await Until{[&] { return clock.FrameCount() > 20; }};
    log.push_back("never");
}
Task<int> Add(Task<int> a, int b) {
    int value = co_await a;
    co_return value + b;
}
// The coroutine keeps its own copy of the pointer, so the use count tells whether the coroutine
// still exists.
Task<> Forever(std::shared_ptr<int> held) {
    co_await Delay(TimeSpan::FromDays(1));
    ++*held;
}
class Waiter : public Component {
public:
    // The task belongs to the component it is called on. If that is destroyed while the task
    // waits, the lines after co_await never run and held isn't increased.
    Task<int> Double(Task<int> number, std::shared_ptr<int> held) const {
        int value = co_await number;
        ++*held;
        co_return 2 * value;
    }
};
const RegisterComponents<Waiter> registeredWaiter;
}  // namespace

TEST(World, RoutinesRunOverFramesAndStopWithTheirOwner) {
    World world;
    Calls log;
    auto& recorder = Entity::Create("e").Add<Recorder>();
    RoutineHandle routine = recorder.StartRoutine(Outer(log, world.Time()));
    // A routine runs up to its first wait as soon as it is started, without a frame.
    EXPECT_EQ(log, Calls{"first"});
    world.RunFrame();
    EXPECT_EQ(log.back(), "frame 1");
    world.RunFor(0.15);
    EXPECT_EQ(log.back(), "outer");
    recorder.SetEnabled(false);
    // Disabling the component isn't enough to stop its routines, but deactivating its entity is.
    EXPECT_TRUE(routine.Running());
    recorder.Owner().SetActive(false);
    EXPECT_FALSE(routine.Running());
    world.RunFor(1);
    EXPECT_EQ(log.back(), "outer");
}

TEST(World, TasksResumeInALaterFrame) {
    auto held = std::make_shared<int>(0);
    {
        World world;
        TaskSource<int> source;
        source.Complete(2);
        Task<int> sum = Add(source.GetTask(), 3);
        // The source is complete already, yet the waiting task goes on only in the next frame.
        EXPECT_FALSE(sum.Done());
        world.RunFrame();
        ASSERT_TRUE(sum.Done());
        EXPECT_EQ(sum.Result(), 5);

        Task<int> more = Add(RunOnWorker([] { return 7; }), 1);
        world.RunFrame();
        ASSERT_TRUE(more.Done()) << "without real time, a worker's result always arrives in the next frame";
        EXPECT_EQ(more.Result(), 8);

        CancelSource cancel;
        Task<> delay = Delay(TimeSpan::FromSeconds(1), cancel.Token());
        cancel.Cancel();
        // Cancelling ends the delay at once, with no frame in between.
        EXPECT_THROW(delay.Result(), TaskCancelled);
        // Nobody keeps the returned task, but it goes on waiting. The end of the world must
        // release it, which brings the use count back to 1.
        Forever(held);
        EXPECT_EQ(held.use_count(), 2);
    }
    EXPECT_EQ(held.use_count(), 1);
}

TEST(World, TasksAreCancelledWithTheirObject) {
    World world;
    auto held = std::make_shared<int>(0);
    for (bool isGone : {false, true}) {
        auto& waiter = Entity::Create("e").Add<Waiter>();
        TaskSource<int> source;
        Task<int> sum = Add(waiter.Double(source.GetTask(), held), 1);
        if (isGone) waiter.Owner().DestroyNow();
        world.RunFrame();
        source.Complete(3);
        // Two frames leave time for both tasks in turn: Double gets its number, then Add gets the
        // result of Double, 2 * 3 + 1 = 7.
        world.RunFrame();
        world.RunFrame();
        ASSERT_TRUE(sum.Done()) << "a task that waits for a cancelled one ends too";
        if (isGone) {
            EXPECT_THROW(sum.Result(), TaskCancelled);
        } else {
            EXPECT_EQ(sum.Result(), 7);
        }
    }
    // Only the round with a living component got past co_await, and both rounds have released
    // their copies of the pointer.
    EXPECT_EQ(*held, 1);
    EXPECT_EQ(held.use_count(), 1);
}

TEST(World, ACancelledTaskDoesNotResumeThoughItsResultIsReady) {
    World world;
    CancelSource cancel;
    TaskSource<int> source(cancel.Token());
    Task<int> sum = Add(source.GetTask(), 3);
    source.Complete(2);
    // The result is there, but the task hasn't resumed yet, so the cancellation still wins.
    cancel.Cancel();
    world.RunFrame();
    ASSERT_TRUE(sum.Done());
    EXPECT_THROW(sum.Result(), TaskCancelled);
}

TEST(World, ACancelTokenForgetsActionsWithoutOwner) {
    CancelSource cancel;
    const CancelToken token = cancel.Token();
    const auto held = std::make_shared<int>(0);
    auto first = std::make_shared<int>(1), second = std::make_shared<int>(2);
    std::vector<std::string> ran;
    // The first action removes the owner of the second while the token is being cancelled, so the
    // second must be checked just before it would run.
    token.OnCancel(first, [&] { ran.push_back("first"), second.reset(); });
    token.OnCancel(second, [&] { ran.push_back("second, which is gone"); });
    for (int i = 0; i < 1000; ++i) {
        // The owner is a temporary that is gone after this statement. If the token kept all these
        // actions, held would have 1001 users below instead of 1.
        token.OnCancel(std::make_shared<int>(i), [&, held] { ran.push_back("gone for long"); });
    }
    token.OnCancel([&] { ran.push_back("last"); });
    EXPECT_EQ(held.use_count(), 1);
    cancel.Cancel();
    // The token is cancelled already, so the action runs immediately.
    token.OnCancel(first, [&] { ran.push_back("too late"); });
    EXPECT_EQ(ran, (std::vector<std::string>{"first", "last", "too late"}));
}

TEST(World, WorkersOfARealTimeWorldUseThreadsOfTheirOwn) {
    World world({.realTime = true});
    auto worker = RunOnWorker([] { return std::this_thread::get_id(); });
    // The limit makes the test fail instead of running forever if the worker never finishes.
    for (int i = 0; i < 1000 && !worker.Done(); ++i) world.RunFrame();
    ASSERT_TRUE(worker.Done());
    EXPECT_NE(worker.Result(), std::this_thread::get_id());
}

TEST(World, MeasuresSlowFramesInFull) {
    World world({.realTime = true});
    // This frame comes before the measurement, so that the pause falls between two frames.
    world.RunFrame();
    const double before = world.Time().RealSinceStart(), gameTime = world.Time().UnscaledNow();
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    world.RunFrame();
    EXPECT_GE(world.Time().RealSinceStart() - before, 0.5);
    EXPECT_LT(world.Time().UnscaledNow() - gameTime, 0.4);  // games skip the rest of a long frame
}

TEST(World, AnErrorInOneHandlerDoesNotStopOthers) {
    World world;
    std::vector<std::string> lines;
    world.SetSink(std::make_unique<Captured>(lines));
    Event<int> event;
    int sum = 0;
    Subscription first = event.Subscribe([](int) { throw std::runtime_error("broken"); });
    Subscription second = event.Subscribe([&](int value) {
        sum += value;
        // Removes the failing handler while the event is being delivered. The first event still
        // adds 1 after the error, the second adds 2 without one, so the sum is 3 and one line is
        // logged.
        first.Reset();
    });
    event(1);
    event(2);
    EXPECT_EQ(sum, 3);
    EXPECT_EQ(lines, (std::vector<std::string>{"std::runtime_error: broken (in an event handler)"}));
}
