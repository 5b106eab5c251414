#include <cmath>
#include <future>
#include <iostream>
#include <map>
#include <thread>

#include <benchmark/benchmark.h>

#include "data/items/LootboxData.h"
#include "data/match/BotPowerCalculationData.h"
#include "data/match/GamemodesData.h"
#include "data/progress/RankData.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "libs/logging/EngineLogger.h"
#include "match/control/records/GamemodeOverride.h"
#include "match/control/rules/MatchResultBuilder.h"
#include "match/server/local/BotMatch.h"
#include "standins/metagame/DailyPlayer.h"
#include "standins/metagame/Pilots.h"

using namespace Stratolance;

namespace {

constexpr const char* Modes[] = {"deathmatch", "payload", "skirmish", "freeForAll"};

int Wished(const char* name, int otherwise) {
    const char* wished = std::getenv(name);
    return wished ? std::atoi(wished) : otherwise;
}

int JetOf(const protos::MatchInfo& match, const std::string& playerId) {
    const auto found = std::ranges::find(match.players(), playerId, &protos::MatchPlayer::id);
    return int(found - match.players().begin());
}

/// Plays a match in a world of its own. A bot flies for the player.
protos::EndMatchArgs PlayMatch(protos::MatchInfo info, const std::string& playerId, const protos::ClientConfig& rules,
                               uint64_t seed) {
    Engine::World world({.content = "content", .seed = seed});
    const int jet = JetOf(info, playerId);
    info.mutable_players(jet)->set_id(BotPowerCalculationData::MatchBotPlayerId);
    Match::BotMatch match(info.gamemode_key(), info.environment_key(), [&](auto& described) { described = info; });
    match.configs.SetupAuthenticationConfigs(rules);
    protos::EndMatchArgs report = match.Play().ToProto();
    const std::string bot = Match::MatchResultBuilder::GetPlayerIdByJetIndex(info, jet);
    for (auto& team : *report.mutable_teams()) {
        for (auto& result : *team.mutable_players()) {
            if (result.player_id() == bot) result.set_player_id(playerId);
        }
    }
    return report;
}

/// Results of real matches. A match takes seconds, so only the first few of each stage are played: against the same
/// kind of opponents, in the same mode, with an aircraft that is about as strong. Later ones repeat their results.
class Battles {
public:
    Battles(const Local::ServerContent& content, int perStage) : content(content), perStage(perStage) {}

    protos::EndMatchArgs Play(const protos::MatchInfo& match, const std::string& playerId, int64_t power, int battles) {
        const protos::MatchPlayer& pilot = match.players(JetOf(match, playerId));
        if (perStage == 0) return PlayMatch(match, playerId, content.clientConfig, uint64_t(++played));
        const auto* opponents = content.configs.BotPowerCalculationData().GetBotParamsByXp(pilot.xp());
        const int strength = int(std::log(double(power)) / std::log(1.15));
        const int experience = std::min(battles / 10, 3);  // opponents are weaker in the first 30 battles
        const std::string rules = match.gamemode_key() + Protocol::Encode(match.override_gamemode());
        Stage& stage = stages[{rules, opponents->minXP, strength, experience}];
        if (stage.results.empty()) Explore(match.gamemode_key(), pilot, battles, stage);
        return stage.results[stage.next++ % stage.results.size()];
    }

    int played = 0;

private:
    struct Stage {
        std::vector<protos::EndMatchArgs> results;
        size_t next = 0;
    };

    /// Plays the stage's matches, one on each core. The player is in each team equally often.
    void Explore(const std::string& mode, const protos::MatchPlayer& pilot, int battles, Stage& stage) {
        const size_t cores = std::max(std::thread::hardware_concurrency(), 1u);
        std::vector<std::future<protos::EndMatchArgs>> running;
        const auto finish = [&](size_t most) {
            for (; running.size() > most; running.erase(running.begin())) {
                stage.results.push_back(running.front().get());
            }
        };
        for (int i = 0; i < perStage; ++i) {
            protos::MatchPlayer newcomer = pilot;
            newcomer.clear_team_id();
            protos::MatchInfo match;
            do match = Local::DescribeMatch(content, mode, {newcomer}, battles);
            while (match.players(JetOf(match, pilot.id())).team_id() != i % 2 + 1);
            finish(cores - 1);
            running.push_back(std::async(std::launch::async, PlayMatch, match, pilot.id(),
                                         std::cref(content.clientConfig), uint64_t(++played)));
        }
        finish(0);
    }

    const Local::ServerContent& content;
    const int perStage;
    std::map<std::tuple<std::string, int64_t, int, int>, Stage> stages;
};

struct Share {
    int part = 0, all = 0;
    void Count(bool is) { part += is, ++all; }
    std::string Text() const {
        return Engine::Format("{0}%", all ? 100 * part / all : 0) + " of " + std::to_string(all);
    }
};

/// Leaves out the log lines about each login.
struct Warnings final : Engine::LogSink {
    void Write(Engine::LogLevel level, std::string_view message) override {
        if (level >= Engine::LogLevel::Warning) std::cerr << message << "\n";
    }
};

/// A world whose clock the player advances.
struct Calendar {
    Calendar() {
        world.SetSink(std::make_unique<Warnings>());
        world.Time().SetWallClock([this] { return Engine::DateTime::FromUnixSeconds(now); });
        Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
    }
    int64_t now = 1'709'251'200;  // 2024-03-01
    Engine::World world{{.content = "content"}};
};

/// Follows a player through their first months and prints what they find on the way.
class Career {
public:
    explicit Career(const char* economy) : metagame("", economy) {
        player.play = [this](const protos::MatchInfo& match) { return Play(match); };
    }

    void Live(int days) {
        for (day = 1; day <= days; ++day) {
            ChooseModes();
            player.PlayDay(3 + day % 4);
            player.LogIn();
            LookForNews();
            mostCoins = std::max(mostCoins, player.player.player_soft_currency());
            if (day % 7 == 0) EndWeek();
        }
        Summarize();
    }

private:
    protos::EndMatchArgs Play(const protos::MatchInfo& match) {
        LookForAircraft();
        const protos::EndMatchArgs report = battles.Play(match, player.playerId, player.Power(), player.battles);
        const bool won = Match::MatchResult(report).IsPlayerWinner(player.playerId);
        wins.Count(won);
        winsByMode[match.gamemode_key()].Count(won);
        const auto& configs = metagame.Content().configs;
        if (won) withoutBox.Count(player.player.lootboxes_size() >= configs.Lootbox().InventoryLimit());
        const Gamemode mode = Match::ProtoMatchInfoExtensions::ResolveGamemodeWithOverrides(
            match, configs.GamemodesData().GetGamemode(match.gamemode_key()));
        byClock[match.gamemode_key()].Count(float(report.duration()) >= mode.matchDuration - 1);
        seconds[match.gamemode_key()] += report.duration();
        return report;
    }
    void ChooseModes() {
        const auto& configs = metagame.Content().configs;
        const int rank = configs.Ranks().GetIndexByXP(player.player.player_xp());
        player.modes.clear();
        for (const char* mode : Modes) {
            if (rank >= configs.GamemodesData().GetGamemode(mode).minimumPlayerRank) player.modes.push_back(mode);
        }
    }
    void LookForAircraft() {
        const auto note = [&](const std::string& what) {
            if (!firsts.contains(what)) firsts[what] = Engine::Format("battle {0}, day {1}", player.battles, day);
        };
        if (player.player.aircrafts_size() > 1) note("second aircraft");
        for (auto& aircraft : player.player.aircrafts()) {
            const auto* model = metagame.Content().configs.Aircrafts().GetAircraftById(aircraft.aircraft_id());
            if (model->tier > 1) note("first aircraft of tier " + std::to_string(model->tier));
        }
    }
    /// A new rank, aircraft or part is news.
    void LookForNews() {
        int possessions = metagame.Content().configs.Ranks().GetIndexByXP(player.player.player_xp());
        for (auto& aircraft : player.player.aircrafts()) {
            possessions += 1 + aircraft.star_fragments();
            for (auto& part : aircraft.upgrades()) possessions += part.value();
        }
        if (possessions != std::exchange(lastPossessions, possessions)) lastNews = day;
        if (day - lastNews > longestWait) longestWait = day - lastNews, waitedUntil = day;
    }
    void EndWeek() {
        std::cout << "week " << day / 7 << ": won " << std::exchange(wins, {}).Text() << " battles; "
                  << player.Describe() << std::endl;
    }
    void Summarize() {
        for (auto& [what, when] : firsts) std::cout << what << ": " << when << "\n";
        std::cout << "longest time without a new rank, aircraft or part: " << longestWait << " days, until day "
                  << waitedUntil << "\nmost coins at the end of a day: " << mostCoins
                  << "\nvictories without a box: " << withoutBox.Text() << "\n";
        for (auto& [mode, share] : winsByMode) {
            std::cout << mode << ": won " << share.Text() << "; " << byClock[mode].Text()
                      << " ended by the clock; average " << seconds[mode] / share.all << " seconds\n";
        }
        for (auto& [level, quests] : player.quests) {
            std::cout << level << " quests done on their day: " << quests.done << " of " << quests.offered << "\n";
        }
        for (auto& refusal : player.refusals) std::cout << "refused: " << refusal << "\n";
        std::cout << battles.played << " matches were played for this" << std::endl;
    }

    Calendar calendar;
    Local::Metagame metagame;
    Local::DailyPlayer player{metagame, calendar.now};
    Battles battles{metagame.Content(), Wished("BATTLES", 8)};
    int day = 1, lastPossessions = 0, lastNews = 1, longestWait = 0, waitedUntil = 0;
    int64_t mostCoins = 0;
    Share wins, withoutBox;
    std::map<std::string, Share> winsByMode, byClock;
    std::map<std::string, int> seconds;
    std::map<std::string, std::string> firsts;
};

/// Shows what the numbers in content/configuration mean for a player who pays nothing and flies three to six battles a
/// day. Compare the output before and after you change one. Set DAYS to simulate a longer or shorter time. BATTLES is
/// the number of matches that are really played for each stage of the career: with more, the result depends less on
/// chance; with 0, all are, which takes longest.
void Months(benchmark::State& state, const char* economy) {
    constexpr int Days = 182;
    for (auto _ : state) Career(economy).Live(Wished("DAYS", Days));
}
BENCHMARK_CAPTURE(Months, coins, "")->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(Months, shards, "new-economy")->Iterations(1)->Unit(benchmark::kSecond);

/// Shows how often the same player wins in the arena, in each of its seasons. They use up their free battles every day.
/// Their other battles aren't simulated: they win every second one.
void Arena(benchmark::State& state, const char* economy) {
    constexpr int SeasonDays = 28, Seasons = 6;
    for (auto _ : state) {
        Calendar calendar;
        constexpr int64_t Season = SeasonDays * Local::Day;
        calendar.now += Season - calendar.now % Season - Local::Day;  // PlayDay ends on the evening of the next day
        Local::Metagame metagame("", economy);
        Local::DailyPlayer player(metagame, calendar.now);
        for (int season = 1; season <= Seasons; ++season) {
            Share wins;
            for (int day = 1; day <= SeasonDays; ++day) {
                player.PlayDay(3 + day % 4);
                for (const bool won : player.FightInArena()) wins.Count(won);
            }
            std::cout << "season " << season << ": won " << wins.Text() << "; " << player.DescribeArena() << std::endl;
        }
    }
}
BENCHMARK_CAPTURE(Arena, coins, "")->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(Arena, shards, "new-economy")->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
