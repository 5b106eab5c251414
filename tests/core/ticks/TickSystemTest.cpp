/*
 * Checks when the tick system calls its runners and in which order. Runners append their names to
 * a shared log, so one string shows order and number of calls.
 */
#include "core/ticks/TickSystem.h"

#include <gtest/gtest.h>

#include "engine/world/World.h"

using namespace Stratolance;

namespace {

struct Runner final : Engine::Object, ITickRunner {
    explicit Runner(std::string name, std::string& log) : name(std::move(name)), log(log) {}
    void ExecuteOnTick() override {
        log += name;
        if (onTick) onTick();
    }
    std::string name;
    std::string& log;
    std::function<void()> onTick;
};

TEST(TickSystem, CallsItsRunnersInOrderAfterInitialization) {
    Engine::World world;
    auto& ticks = Engine::Entity::Create("Ticks").Add<TickSystem>();
    std::string log;
    Runner a("a", log), b("b", log), c("c", log);
    // The second entry for a is ignored, so it runs once per frame.
    for (Runner* runner : {&a, &b, &a, &c}) ticks.AddRunner(*runner);
    world.RunFrame(0.02);
    EXPECT_EQ(log, "");

    ticks.Initialize();
    // Removes b during its own call. That frame must still reach c, giving abc, and the next gives
    // ac.
    b.onTick = [&] { ticks.RemoveRunner(b); };
    world.RunFrame(0.02);
    world.RunFrame(0.02);
    EXPECT_EQ(log, "abcac");

    ticks.SetEnabled(false);
    world.RunFrame(0.02);
    ticks.SetEnabled(true);
    ticks.ClearRunners();
    world.RunFrame(0.02);
    EXPECT_EQ(log, "abcac");
}

}  // namespace
