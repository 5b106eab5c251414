/*
 * Runs countdown labels in a simulated world whose wall clock follows the world's own time, so
 * that the waits are exact and need no real time. It covers the choice between a deadline and a
 * number of seconds, both text formats, hiding at the end and counting on while inactive.
 */
#include "engine/world/World.h"
#include "platform/services/popups/page/Timer.h"

#include <gtest/gtest.h>

using namespace Harrowen::Platform::Popups;

TEST(PopupTimerTest, CountsDown) {
    Engine::World world;
    const Engine::DateTime start(2026, 1, 1);
    world.Time().SetWallClock([&] { return start.AddSeconds(world.Time().UnscaledNow()); });
    Engine::Entity& holder = Engine::Entity::Create("timer");
    const auto make = [&](auto deadline, int seconds, const char* behavior, const char* format) {
        // A label with a behavior is placed under the holder, because "hide" switches off the
        // parent and not just the label.
        Engine::Entity& entity = Engine::Entity::Create("label", behavior[0] ? &holder : nullptr);
        entity.Add<Timer>().Initialize(deadline, seconds, behavior, format);
        // The text is added after Initialize, so the timer can't depend on finding it during that
        // call.
        return &entity.Add<Engine::Text>();
    };
    // A real deadline wins over the 5 seconds: 90061 = 86400 + 3600 + 60 + 1. The smallest date
    // counts as no deadline, just like the empty value, and the seconds are used instead.
    const Engine::Text* untilTomorrow = make(std::optional(start.AddSeconds(90061)), 5, "", "");
    const Engine::Text* fiveMinutes = make(std::optional(Engine::DateTime::MinValue()), 300, "", "");
    const Engine::Text* short_ = make(std::optional<Engine::DateTime>(), 3, "hide", "seconds");
    world.RunFrame(0.01);
    EXPECT_EQ(untilTomorrow->GetText(), "1d 1h 1m 1s");
    EXPECT_EQ(fiveMinutes->GetText(), "5m 0s");
    EXPECT_EQ(short_->GetText(), "3");
    world.RunFor(1.5);
    EXPECT_EQ(fiveMinutes->GetText(), "4m 59s");
    EXPECT_EQ(short_->GetText(), "2");
    EXPECT_TRUE(holder.ActiveSelf());
    // The page is inactive while the player pays, but the countdown continues.
    fiveMinutes->Owner().SetActive(false);
    holder.SetActive(false);
    world.RunFor(1.2);
    fiveMinutes->Owner().SetActive(true);
    holder.SetActive(true);
    // About 2.7 of the 300 seconds are over, which leaves 297 whole ones. No frame runs after the
    // label is switched on again, so its text has to be right already.
    EXPECT_EQ(fiveMinutes->GetText(), "4m 57s");
    // The three seconds aren't quite over yet, so the holder may disappear only during the next
    // wait.
    EXPECT_TRUE(holder.ActiveSelf());
    world.RunFor(2);
    EXPECT_FALSE(holder.ActiveSelf());
}
