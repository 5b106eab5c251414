/*
 * Plays whole matches between bots to compare aircraft, missiles and countermeasures, and reports
 * shares of wins and kills as counters; the measured time matters less. The benchmarks at the end
 * collect ids of a tier from the default configuration and turn them into sides. Fight plays one
 * numbered match between two sides and adds to their scores, and Compare pairs up all sides of a
 * map. The match number alone decides seed, mode, map and seating, so each pairing meets the same
 * conditions.
 */
#include <benchmark/benchmark.h>

#include "data/ContentConfiguration.h"
#include "data/aircraft/AircraftData.h"
#include "data/items/ConsumableCollection.h"
#include "data/match/CountermeasureData.h"
#include "data/match/MissileData.h"
#include "engine/world/World.h"
#include "match/server/local/BotMatch.h"
#include "protocol/Message.h"

using namespace Stratolance;
using namespace Stratolance::Match;

namespace {

struct Side {
    std::string aircraft;
    int parts = 1;  // level of each part
    std::string missile = "missile_default", countermeasure = "flare_1";
};

// Wins are fractional because a match without a single winner counts as half a win for both sides.
struct Score {
    double wins = 0, kills = 0, matches = 0;
};

/// Lets three jets of one kind fight three of another, flown by equally skilled bots.
void Fight(const Side (&sides)[2], int number, Score (&scores)[2]) {
    constexpr const char* Maps[] = {"archipelago", "desert", "volcano"};
    constexpr const char* Modes[] = {"deathmatch", "skirmish"};
    // The sides swap teams with each match, the mode changes after two and the map after four, so
    // 12 matches cover each combination once. Number 7 is swapped, a skirmish (7 / 2 % 2 = 1) and
    // on the desert (7 / 4 % 3 = 1). Use multiples of 12 as the number of matches to keep the
    // comparison even.
    const bool swapped = number % 2 == 1;
    Engine::World world({.content = "content", .seed = uint64_t(number + 1)});
    BotMatch match(Modes[number / 2 % 2], Maps[number / 4 % 3], [&](protos::MatchInfo& info) {
        for (auto& pilot : *info.mutable_players()) {
            // Team 2 flies the second side, unless the match is swapped. In match 1 it therefore
            // flies sides[0].
            const Side& side = sides[(pilot.team_id() == 2) != swapped];
            pilot.set_aircraft_id(side.aircraft);
            for (auto& [part, level] : AircraftData::DefaultAircraftUpgrades()) {
                Protocol::Set(*pilot.mutable_upgrades(), part, side.parts);
            }
            auto& missiles = *pilot.add_missiles();
            missiles.set_item_id(side.missile);
            missiles.set_amount(6);
            pilot.mutable_countermeasures(0)->set_item_id(side.countermeasure);
        }
    });
    const MatchResult& result = match.Play();
    for (size_t team = 0; team < 2; ++team) {
        // Undoes the swap with the same rule as above, but here teams count from 0. Both places
        // must change together.
        Score& score = scores[(team == 1) != swapped];
        ++score.matches;
        score.wins += result.winners.size() == 1 ? double(size_t(result.winners[0]) == team) : 0.5;
        for (auto& player : result.teams[team].players) score.kills += player.kills;
    }
}

// The world is declared first, so it exists while the constructor fills the configuration and is
// destroyed after it.
struct Content {
    Content() { ContentConfiguration().SetDefaults(configs); }
    Engine::World world{{.content = "content"}};
    RemoteConfigCollection configs;
};

// Returns copies of the ids, because the configuration they come from ends with this function.
std::vector<std::string> ModelsOf(int tier) {
    std::vector<std::string> models;
    const Content content;
    for (const Aircraft* one : content.configs.Aircrafts().GetAircraftsByTier(tier)) models.push_back(one->id);
    return models;
}

std::vector<std::string> MissilesOf(int tier) {
    std::vector<std::string> missiles;
    const Content content;
    for (auto& [id, missile] : content.configs.Missile().RemoteConfig().missiles) {
        if (missile.tier == tier && id != MissileType::Default) missiles.push_back(id);
    }
    return missiles;
}

std::vector<std::string> CountermeasuresOf(int tier) {
    std::vector<std::string> countermeasures;
    const Content content;
    for (auto& [id, countermeasure] : content.configs.PlayerCountermeasure().Countermeasures()) {
        if (countermeasure.tier == tier) countermeasures.push_back(id);
    }
    return countermeasures;
}

/// Lets each side fight all others, and reports its share of the won matches and of the kills.
void Compare(benchmark::State& state, const std::map<std::string, Side>& all, int matches) {
    for (auto _ : state) {
        std::map<std::string, Score> sums;
        for (auto one = all.begin(); one != all.end(); ++one) {
            // Starting after the first side pairs each two sides once and never a side with
            // itself. Four sides make six pairs, or 432 matches at 72 per pair.
            for (auto other = std::next(one); other != all.end(); ++other) {
                Score scores[2];
                for (int n = 0; n < matches; ++n) Fight({one->second, other->second}, n, scores);
                for (size_t side = 0; side < 2; ++side) {
                    Score& sum = sums[(side == 0 ? one : other)->first];
                    sum.wins += scores[side].wins;
                    sum.matches += scores[side].matches;
                    // Weights the share of kills by the number of matches, so that the division
                    // below yields an average over all opponents. With 30 against 10 kills in 72
                    // matches, the first side gets 0.75 * 72 = 54, and 54 / 72 is 0.75 again.
                    sum.kills += scores[side].kills / (scores[0].kills + scores[1].kills) * matches;
                }
            }
        }
        for (auto& [id, sum] : sums) {
            state.counters[id] = sum.wins / sum.matches;
            state.counters[id + " kills"] = sum.kills / sum.matches;
        }
    }
}

/// Compares the aircraft of one tier. Use it to balance the game.
void Tier(benchmark::State& state) {
    std::map<std::string, Side> all;
    for (auto& model : ModelsOf(int(state.range(0)))) all[model] = {model, int(state.range(1))};
    Compare(state, all, 72);
}
// One iteration plays the complete tournament. Another would use the same seeds and overwrite the
// counters.
BENCHMARK(Tier)
    ->ArgNames({"tier", "parts"})
    ->ArgsProduct({{1, 2, 3, 4}, {1, 3}})
    ->Unit(benchmark::kSecond)
    ->Iterations(1);

/// Compares the missiles or the countermeasures of a tier, which cost about the same and should be equally strong.
void Loadouts(benchmark::State& state) {
    const int tier = int(state.range(0));
    // All sides fly the first aircraft of the tier with parts at level 2, so that only the loadout
    // differs. The tier must have at least one aircraft.
    const std::string aircraft = ModelsOf(tier).front(), flare = Consumable::AddTierToId("flare", tier);
    std::map<std::string, Side> missiles, countermeasures;
    for (const std::string& id : MissilesOf(tier)) missiles[id] = {aircraft, 2, id, flare};
    for (const std::string& id : CountermeasuresOf(tier)) countermeasures[id] = {aircraft, 2, "missile_default", id};
    Compare(state, state.range(1) ? countermeasures : missiles, state.range(1) ? 72 : 12);
}
BENCHMARK(Loadouts)
    ->ArgNames({"tier", "countermeasures"})
    ->ArgsProduct({{1, 2, 3, 4}, {0, 1}})
    ->Unit(benchmark::kSecond)
    ->Iterations(1);

/// Compares each aircraft of a tier, without upgrades, with the fully upgraded aircraft of the tier below.
void NextTier(benchmark::State& state) {
    constexpr int Matches = 24;
    const int tier = int(state.range(0));
    for (auto _ : state) {
        for (const std::string& model : ModelsOf(tier)) {
            Score sum;
            for (const std::string& lower : ModelsOf(tier - 1)) {
                Score scores[2];
                // Only the score of the higher tier is kept, summed over all lower models. A
                // result above 0.5 means that the new aircraft beats the upgraded old ones.
                for (int n = 0; n < Matches; ++n) Fight({{model, 1}, {lower, 3}}, n, scores);
                sum.wins += scores[0].wins;
                sum.matches += scores[0].matches;
            }
            state.counters[model] = sum.wins / sum.matches;
        }
    }
}
// Starts at 2, because each tier is compared with the one below.
BENCHMARK(NextTier)->ArgName("tier")->DenseRange(2, 4)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
