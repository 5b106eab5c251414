/*
 * Provides the common ground for data tests: a fixture that owns a world with the game's content,
 * and a player whose answers are plain fields. The fixture installs a logger and stops the clock
 * at a fixed time before a test body runs. Tests then move the clock with SetTime and collect
 * logged errors with Errors, which also empties the log.
 */
#pragma once

#include <gtest/gtest.h>

#include "data/PlayerState.h"
#include "libs/logging/EngineLogger.h"
#include "protocol/account_match/split_server.pb.h"
#include "support/LogLines.h"

namespace Stratolance {

/// Creates a world with the game's content, a clock that stands still, and a log that tests can read.
class DataTest : public testing::Test {
protected:
    static constexpr int64_t Now = 1'709'251'200;  // 2024-03-01

    DataTest() {
        Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
        SetTime(Now);
    }
    void SetTime(int64_t unixSeconds) { SetTime(Engine::DateTime::FromUnixSeconds(unixSeconds)); }
    void SetTime(Engine::DateTime time) {
        // The time is captured by value, so the clock keeps returning it until the next call
        // replaces the function.
        world.Time().SetWallClock([time] { return time; });
    }

    /// Returns the errors logged since the last call, without the fields that the logger adds.
    std::vector<std::string> Errors() {
        std::vector<std::string> errors;
        for (const std::string& line : log.Take()) {
            // The prefix "error: " has 7 characters, which are taken off both the start and the
            // length. If there are no fields, find returns the largest size, and substr then takes
            // the rest of the line.
            if (line.starts_with("error: ")) errors.push_back(line.substr(7, line.find("\n Fields") - 7));
        }
        return errors;
    }

    Engine::World world{{.content = "content"}};
    // Refers to an object obtained from the world, so the world has to be declared first.
    Support::LogLines& log = Support::LogLines::Of(world);
};

/// A player whose progress the test sets.
struct TestPlayer : IPlayerState {
    int64_t xp = 0, createdAt = 0;
    int tier = 1;
    // Not owned: the test must keep the rank alive. Null stands for a player without a rank.
    const Stratolance::Rank* rank = nullptr;
    std::optional<protos::SplitServer> server;
    bool divAduz = false, needsEnergy = true, energyFull = false, lootboxRunning = false, upgradeRunning = false;
    double multiplier = 1;
    std::vector<std::string> aircrafts;

    int64_t XP() const override { return xp; }
    int Tier() const override { return tier; }
    const Stratolance::Rank* Rank() const override { return rank; }
    int64_t CreatedAtUnix() const override { return createdAt; }
    // The pointer leads into the optional, so it is good until the test changes or clears the
    // server.
    const protos::SplitServer* Server() const override { return server ? &*server : nullptr; }
    bool HasDivAduzPass() const override { return divAduz; }
    bool CanExtendDivAduz() const override { return !divAduz; }
    double RewardsMultiplier() const override { return multiplier; }
    std::vector<std::string> OwnedAircrafts() const override { return aircrafts; }
    bool IsOwned(std::string_view id) const override {
        return std::find(aircrafts.begin(), aircrafts.end(), id) != aircrafts.end();
    }
    bool NeedsEnergy() const override { return needsEnergy; }
    bool IsEnergyFull() const override { return energyFull; }
    bool IsLootboxDeliveryRunning() const override { return lootboxRunning; }
    bool IsUpgradeDeliveryRunning() const override { return upgradeRunning; }
};

}  // namespace Stratolance
