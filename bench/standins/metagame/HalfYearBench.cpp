#include <iostream>

#include <benchmark/benchmark.h>

#include "libs/logging/EngineLogger.h"
#include "standins/metagame/DailyPlayer.h"

using namespace Stratolance;

/// Plays an hour a day for half a year. Prints for each week what the player has, can buy and wants next.
static void HalfYear(benchmark::State& state, const char* profile) {
    constexpr int Weeks = 26;
    for (auto _ : state) {
        int64_t now = 1'709'251'200;  // 2024-03-01
        Engine::World world{{.content = "content"}};
        world.Time().SetWallClock([&] { return Engine::DateTime::FromUnixSeconds(now); });
        Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
        Local::Metagame metagame("", profile);
        Local::DailyPlayer player(metagame, now);
        for (int week = 1; week <= Weeks; ++week) {
            for (int day = 0; day < 7; ++day) player.PlayDay();
            player.LogIn();
            std::cout << "week " << week << ": " << player.Describe() << "\n";
        }
    }
}
BENCHMARK_CAPTURE(HalfYear, coins, "")->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(HalfYear, shards, "new-economy")->Iterations(1)->Unit(benchmark::kSecond);
