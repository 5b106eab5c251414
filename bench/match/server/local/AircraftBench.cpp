#include <benchmark/benchmark.h>

#include "data/ContentConfiguration.h"
#include "data/aircraft/AircraftData.h"
#include "engine/world/World.h"
#include "match/server/local/BotMatch.h"
#include "protocol/Message.h"

using namespace Stratolance;
using namespace Stratolance::Match;

namespace {

struct Side {
    std::string aircraft;
    int parts = 1;  // the level of each
};

struct Score {
    double wins = 0, kills = 0, matches = 0;
};

/// Three jets of a kind against three of another, flown by equal bots.
void Fight(const Side (&sides)[2], int number, Score (&scores)[2]) {
    constexpr const char* Maps[] = {"archipelago", "desert", "volcano"};
    constexpr const char* Modes[] = {"deathmatch", "skirmish"};
    const bool swapped = number % 2 == 1;
    Engine::World world({.content = "content", .seed = uint64_t(number + 1)});
    BotMatch match(Modes[number / 2 % 2], Maps[number / 4 % 3], [&](protos::MatchInfo& info) {
        for (auto& pilot : *info.mutable_players()) {
            const Side& side = sides[(pilot.team_id() == 2) != swapped];
            pilot.set_aircraft_id(side.aircraft);
            for (auto& [part, level] : AircraftData::DefaultAircraftUpgrades()) {
                Protocol::Set(*pilot.mutable_upgrades(), part, side.parts);
            }
            auto& missiles = *pilot.add_missiles();
            missiles.set_item_id("missile_default");
            missiles.set_amount(6);
        }
    });
    const MatchResult& result = match.Play();
    for (size_t team = 0; team < 2; ++team) {
        Score& score = scores[(team == 1) != swapped];
        ++score.matches;
        score.wins += result.winners.size() == 1 ? double(size_t(result.winners[0]) == team) : 0.5;
        for (auto& player : result.teams[team].players) score.kills += player.kills;
    }
}

std::vector<std::string> ModelsOf(int tier) {
    Engine::World world({.content = "content"});
    RemoteConfigCollection configs;
    ContentConfiguration().SetDefaults(configs);
    std::vector<std::string> models;
    for (const Aircraft* one : configs.Aircrafts().GetAircraftsByTier(tier)) models.push_back(one->id);
    return models;
}

/// Which aircraft of a tier is better than its equals, for those who balance the game: its share of the matches against
/// all others of its tier, and of what was shot down.
void Tier(benchmark::State& state) {
    constexpr int Matches = 72;
    const int tier = int(state.range(0)), parts = int(state.range(1));
    const auto models = ModelsOf(tier);
    for (auto _ : state) {
        std::map<std::string, Score> sums;
        for (size_t i = 0; i < models.size(); ++i) {
            for (size_t k = i + 1; k < models.size(); ++k) {
                Score scores[2];
                for (int n = 0; n < Matches; ++n) Fight({{models[i], parts}, {models[k], parts}}, n, scores);
                for (size_t side = 0; side < 2; ++side) {
                    Score& sum = sums[models[side == 0 ? i : k]];
                    sum.wins += scores[side].wins;
                    sum.matches += scores[side].matches;
                    sum.kills += scores[side].kills / (scores[0].kills + scores[1].kills) * Matches;
                }
            }
        }
        for (auto& [id, sum] : sums) {
            state.counters[id] = sum.wins / sum.matches;
            state.counters[id + " kills"] = sum.kills / sum.matches;
        }
    }
}
BENCHMARK(Tier)
    ->ArgNames({"tier", "parts"})
    ->ArgsProduct({{1, 2, 3, 4}, {1, 3}})
    ->Unit(benchmark::kSecond)
    ->Iterations(1);

/// How much a tier is worth: each of its aircraft, new, against each of the tier below with all its parts.
void NextTier(benchmark::State& state) {
    constexpr int Matches = 24;
    const int tier = int(state.range(0));
    for (auto _ : state) {
        for (const std::string& model : ModelsOf(tier)) {
            Score sum;
            for (const std::string& lower : ModelsOf(tier - 1)) {
                Score scores[2];
                for (int n = 0; n < Matches; ++n) Fight({{model, 1}, {lower, 3}}, n, scores);
                sum.wins += scores[0].wins;
                sum.matches += scores[0].matches;
            }
            state.counters[model] = sum.wins / sum.matches;
        }
    }
}
BENCHMARK(NextTier)->ArgName("tier")->DenseRange(2, 4)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
