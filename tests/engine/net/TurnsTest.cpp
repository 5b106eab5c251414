#include "engine/net/Turns.h"

#include <chrono>
#include <thread>

#include <gtest/gtest.h>

#include "engine/world/World.h"

using namespace Engine;

namespace {

void WorkFor(int milliseconds) {
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

TEST(TurnsTest, AClientWithManyRequestsWaitsForTheOthers) {
    World world;
    const auto turns = Turns::Current();
    // The greedy client uses two connections. The second one counts for it only after CountFor has named its owner.
    const auto first = turns->Open("greedy"), second = turns->Open("10.0.0.1"), modest = turns->Open("modest");
    turns->Add(second, [&] { turns->CountFor("greedy"); });
    turns->Add(first, [] { WorkFor(300); });
    while (turns->IsBusy()) world.RunFrame();

    std::string order;
    const auto ask = [&](const auto& line, char name) { turns->Add(line, [&order, name] { order += name; }); };
    for (const char name : {'a', 'b', 'c'}) ask(first, name);
    ask(second, 'x');
    for (const char name : {'1', '2', '3'}) ask(modest, name);
    while (turns->IsBusy()) world.RunFrame();
    EXPECT_EQ(order, "123axbc");
}

TEST(TurnsTest, ManyNewcomersDoNotDelayAKnownClient) {
    World world;
    const auto turns = Turns::Current();
    const auto known = turns->Open("known");
    turns->Add(known, [] { WorkFor(30); });
    while (turns->IsBusy()) world.RunFrame();

    int before = 0;
    bool served = false;
    for (int i = 0; i < 10; ++i) {
        const auto newcomer = turns->Open("newcomer " + std::to_string(i));
        for (int k = 0; k < 5; ++k) turns->Add(newcomer, [&] { WorkFor(1), before += !served; });
    }
    turns->Add(known, [&] { served = true; });
    while (turns->IsBusy()) world.RunFrame();
    EXPECT_EQ(before, 10) << "one request of each newcomer";
}

TEST(TurnsTest, LeavesTimeForOtherWorkInAFrame) {
    World world;
    const auto turns = Turns::Current();
    const auto line = turns->Open("somebody");
    int done = 0;
    for (int i = 0; i < 20; ++i) {
        turns->Add(line, [&] {
            WorkFor(2);
            ++done;
        });
    }
    turns->Add(line, [] { throw std::runtime_error("a bug"); });
    turns->Add(line, [&] { EXPECT_EQ(turns->WhoseTurn(), "somebody"); });
    world.RunFrame();
    EXPECT_GT(done, 0);
    EXPECT_LT(done, 20);
    while (turns->IsBusy()) world.RunFrame();
    EXPECT_EQ(done, 20);
    EXPECT_EQ(turns->WhoseTurn(), "");
}

}  // namespace
