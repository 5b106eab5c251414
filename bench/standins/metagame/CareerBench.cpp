/*
 * Simulates players against the local metagame and prints how often they win and what they gain.
 * Career follows one player day by day, Friends flies a fixed group through a series of battles,
 * and Arena covers the arena's seasons. Career and Friends send each battle through PlayMatch,
 * which lets bots fly it in a separate world and reports the results under the players' real ids.
 * Each simulation has its own Calendar, created before its metagame, and time passes by changing
 * the calendar's `now`.
 */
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
#include "standins/metagame/Request.h"

using namespace Stratolance;

namespace {

constexpr const char* Modes[] = {"deathmatch", "payload", "skirmish", "freeForAll"};

// Reads a whole number from the environment variable, or returns `otherwise` if it isn't set. Text
// that doesn't start with a number counts as 0, because that is what atoi returns.
int Wished(const char* name, int otherwise) {
    const char* wished = std::getenv(name);
    return wished ? std::atoi(wished) : otherwise;
}

// Returns the player's index in the match's list. For an id that isn't in the match, this is the
// number of players, which is no valid index, so callers have to pass a participant.
int JetOf(const protos::MatchInfo& match, const std::string& playerId) {
    const auto found = std::ranges::find(match.players(), playerId, &protos::MatchPlayer::id);
    return int(found - match.players().begin());
}

/// Plays a match in a world of its own. Bots fly for the players.
protos::EndMatchArgs PlayMatch(const protos::MatchInfo& info, const protos::ClientConfig& rules, uint64_t seed) {
    Engine::World world({.content = "content", .seed = seed});
    protos::MatchInfo bots = info;
    // Only the copy gets the bot id. `info` keeps the real ids, which are needed to translate the
    // report.
    for (auto& pilot : *bots.mutable_players()) pilot.set_id(BotPowerCalculationData::MatchBotPlayerId);
    Match::BotMatch match(info.gamemode_key(), info.environment_key(), [&](auto& described) { described = bots; });
    match.configs.SetupAuthenticationConfigs(rules);
    protos::EndMatchArgs report = match.Play().ToProto();
    // Maps the id that a jet has in the bots' match to the id of the real player in the same jet.
    // This relies on both descriptions listing the players in the same order.
    std::map<std::string, std::string> ids;
    for (int jet = 0; jet < info.players_size(); ++jet) {
        ids[Match::MatchResultBuilder::GetPlayerIdByJetIndex(bots, jet)] =
            Match::MatchResultBuilder::GetPlayerIdByJetIndex(info, jet);
    }
    for (auto& team : *report.mutable_teams()) {
        // at() throws if the report names an id that belongs to no jet of this match, so a result
        // can't silently go to the wrong player.
        for (auto& result : *team.mutable_players()) result.set_player_id(ids.at(std::string(result.player_id())));
    }
    return report;
}

// Counts how many of the observed cases were true. The percentage is rounded down: 2 of 3 gives
// "66% of 3". Without any cases, it is "0% of 0" instead of a division by zero.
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
        // The clock reads `now` at each call, so a change to `now` takes effect at once. The
        // lambda holds `this`, so a Calendar must stay where it was constructed.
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
        // The callback holds `this`, so a Career must not be moved or copied either.
        player.play = [this](const protos::MatchInfo& match) { return Play(match); };
    }

    void Live(int days) {
        for (day = 1; day <= days; ++day) {
            // The rank may have risen since yesterday, so the modes are chosen again before the
            // day's battles.
            ChooseModes();
            // The number of battles repeats every four days: 4, 5, 6, 3.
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
        // Looking before each battle records the first battle in which an aircraft was available,
        // not the one that paid for it.
        LookForAircraft();
        const protos::EndMatchArgs report = PlayMatch(match, metagame.Content().clientConfig, uint64_t(player.battles));
        const bool won = Match::MatchResult(report).IsPlayerWinner(player.playerId);
        wins.Count(won);
        winsByMode[match.gamemode_key()].Count(won);
        const auto& configs = metagame.Content().configs;
        // Only victories count here. The share is that of victories won while the box inventory
        // was already full.
        if (won) withoutBox.Count(player.player.lootboxes_size() >= configs.Lootbox().InventoryLimit());
        // Overrides in the match can change the mode's settings, so the duration to compare with
        // has to come from the resolved mode.
        const Gamemode mode = Match::ProtoMatchInfoExtensions::ResolveGamemodeWithOverrides(
            match, configs.GamemodesData().GetGamemode(match.gamemode_key()));
        // One second of tolerance: with a match duration of 180 seconds, a battle counts as ended
        // by the clock from 179 seconds on.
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
            // Keeps the first occasion only. Later calls with the same text change nothing.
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
        // Adds up everything that counts as news, so that one number shows a change. Rank index 2
        // and one aircraft with no star fragments and parts at 1 and 3 give 2 + 1 + 0 + 4 = 7.
        int possessions = metagame.Content().configs.Ranks().GetIndexByXP(player.player.player_xp());
        for (auto& aircraft : player.player.aircrafts()) {
            possessions += 1 + aircraft.star_fragments();
            for (auto& part : aircraft.upgrades()) possessions += part.value();
        }
        // exchange stores today's sum and returns the previous one, so each day is compared with
        // the last check.
        if (possessions != std::exchange(lastPossessions, possessions)) lastNews = day;
        // With news on day 10 and the next on day 14, the wait reaches 3 on day 13. Of equally
        // long waits, the first one is kept.
        if (day - lastNews > longestWait) longestWait = day - lastNews, waitedUntil = day;
    }
    void EndWeek() {
        // exchange also empties `wins`, so each week starts from zero. The counts by mode continue
        // over the whole career.
        std::cout << "week " << day / 7 << ": won " << std::exchange(wins, {}).Text() << " battles; "
                  << player.Describe() << std::endl;
    }
    void Summarize() {
        for (auto& [what, when] : firsts) std::cout << what << ": " << when << "\n";
        std::cout << "longest time without a new rank, aircraft or part: " << longestWait << " days, until day "
                  << waitedUntil << "\nmost coins at the end of a day: " << mostCoins
                  << "\nvictories without a box: " << withoutBox.Text() << "\n";
        for (auto& [mode, share] : winsByMode) {
            // Play fills these three maps together under the same key, so `all` is at least 1
            // here. The average drops fractions of a second.
            std::cout << mode << ": won " << share.Text() << "; " << byClock[mode].Text()
                      << " ended by the clock; average " << seconds[mode] / share.all << " seconds\n";
        }
        for (auto& [level, quests] : player.quests) {
            std::cout << level << " quests done on their day: " << quests.done << " of " << quests.offered << "\n";
        }
        for (auto& refusal : player.refusals) std::cout << "refused: " << refusal << "\n";
    }

    // The order matters: members are constructed from top to bottom, and the player needs both the
    // metagame and the calendar.
    Calendar calendar;
    Local::Metagame metagame;
    Local::DailyPlayer player{metagame, calendar.now};
    int day = 1, lastPossessions = 0, lastNews = 1, longestWait = 0, waitedUntil = 0;
    int64_t mostCoins = 0;
    Share wins, withoutBox;
    std::map<std::string, Share> winsByMode, byClock;
    std::map<std::string, int> seconds;
    std::map<std::string, std::string> firsts;
};

/// Shows what the numbers in content/configuration mean for a player who pays nothing and flies three to six battles a
/// day. Compare the output before and after you change one. It takes about ten minutes; set DAYS to simulate a shorter
/// time.
void Months(benchmark::State& state, const char* economy) {
    // 26 full weeks, so the last day also ends a week.
    constexpr int Days = 182;
    for (auto _ : state) Career(economy).Live(Wished("DAYS", Days));
}
BENCHMARK_CAPTURE(Months, coins, "")->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(Months, shards, "new-economy")->Iterations(1)->Unit(benchmark::kSecond);

/// Friends who always fly together. They have the equipment of bots with the same experience.
class Friends {
public:
    struct Battle {
        std::string kind;
        bool won = false;
        int seconds = 0;
    };
    struct Habits {
        /// How much damage each friend can deal and take, compared with a bot. Beginners hit rarely, but still take at
        /// least half as much.
        std::vector<float> skills;
        /// True if the players leave every battle that they would lose. Only for players without friends.
        bool giveUp = false;
        std::vector<const char*> modes{std::begin(Modes), std::end(Modes)};
    };

    // Multiplying by 1000 gives each group its own range of seeds. Fly increments before use, so
    // 60 battles of group 2 take 2001 to 2060.
    Friends(Habits habits, int64_t xp, uint64_t seed) : habits(std::move(habits)), xp(xp), seed(seed * 1000) {
        // The parameter `habits` has been moved from, so the member has to be read through `this`.
        for (size_t i = 0; i < this->habits.skills.size(); ++i) {
            ids.push_back("friend " + std::to_string(i));
            // Each friend needs an account, because Fly looks it up to store the results.
            metagame.Change([&](Local::Request& request) {
                localserver::AccountRecord record;
                record.mutable_player()->set_player_id(ids.back());
                request.Add(std::move(record));
            });
        }
    }

    std::vector<Battle> Fly(int battles) {
        std::vector<Battle> career;
        // The modes take turns. With the default four, 60 battles make 15 of each.
        for (int i = 0; i < battles; ++i) career.push_back(Fly(habits.modes[size_t(i) % habits.modes.size()]));
        return career;
    }

private:
    Battle Fly(const char* mode) {
        protos::MatchInfo match = Local::DescribeMatch(metagame.Content(), mode, Pilots());
        metagame.Change([&](Local::Request& request) { Local::SuitOpponents(request, match); });
        // Only the friends get a setup for their skill. The other pilots stay as the match
        // describes them.
        for (size_t i = 0; i < ids.size(); ++i) {
            protos::DumbBotSetup& setup = *match.mutable_players(JetOf(match, ids[i]))->mutable_dumb_bot_setup();
            setup.set_enabled(true);
            setup.set_can_shoot(true);
            // A skill of 0.05 gives 5% damage but 50% life; a skill of 2 gives 200% of both.
            setup.set_life_percent(std::max(habits.skills[i], 0.5f));
            setup.set_damage_percent(habits.skills[i]);
        }
        const protos::EndMatchArgs report = PlayMatch(match, metagame.Content().clientConfig, ++seed);
        const Match::MatchResult result(report);
        // The battle is simulated to its end even for players who give up, because only the result
        // tells whether they would have lost.
        if (habits.giveUp && !result.IsPlayerWinner(ids[0])) {
            GiveUp(match, result.duration);
        } else {
            metagame.Change([&](Local::Request& request) {
                for (const std::string& id : ids) {
                    Local::RememberResult(match, *request.Find(id), result.IsPlayerWinner(id));
                }
            });
        }
        // One XP value stands for the whole group and grows by twice the first friend's score,
        // after lost and abandoned battles too. Pilots uses it for the next battle.
        xp += 2 * result.GetPlayerResultById(ids[0])->score;
        const int team = match.players(JetOf(match, ids[0])).team_id();
        // This compares pointers, not text, so the mode has to come from Modes, as it does in the
        // default list. Modes[1] must remain "payload", the mode whose two sides are counted
        // separately.
        return {mode == Modes[1] ? std::string(mode) + (team == 1 ? " attack" : " defence") : mode,
                result.IsPlayerWinner(ids[0]), result.duration};
    }
    /// Leaves a match against bots without a result. The server notices it when the player searches for the next one.
    void GiveUp(const protos::MatchInfo& match, int seconds) {
        metagame.Change([&](Local::Request& request) {
            localserver::AccountRecord& record = request.Find(ids[0])->record;
            *record.mutable_match() = match;
            // The start time has to be stored before the clock moves on by the length of the
            // battle. The search that follows then takes place after it.
            record.set_match_began(calendar.now);
        });
        calendar.now += seconds;
        const std::string cancelledSearch = Protocol::Encode(protos::FindMatchArgs());
        const auto reply =
            metagame.Answer(ids[0], {"metagame.matchmakingHandler.findMatch", cancelledSearch, false, {}});
        if (reply.error) std::cerr << reply.error->msg << "\n";
    }
    // Describes each friend by copying a bot from a match made for a pilot with the same XP, then
    // replacing its identity. The match must contain at least one bot, since the search result is
    // used directly.
    std::vector<protos::MatchPlayer> Pilots() const {
        std::vector<protos::MatchPlayer> pilots;
        for (const std::string& id : ids) {
            protos::MatchPlayer pilot;
            pilot.set_xp(xp);
            const protos::MatchInfo match = Local::DescribeMatch(metagame.Content(), Modes[0], {pilot});
            const auto isBot = [](auto& one) { return BotPowerCalculationData::IsMatchBot(&one); };
            pilot = *std::ranges::find_if(match.players(), isBot);
            pilot.set_id(id);
            pilot.set_xp(xp);
            // The same team for everyone keeps the friends on one side.
            pilot.set_team_id(1);
            pilots.push_back(std::move(pilot));
        }
        return pilots;
    }

    Calendar calendar;
    Local::Metagame metagame{""};
    std::vector<std::string> ids;
    const Habits habits;
    int64_t xp;
    uint64_t seed;
};

/// Shows how often friends win in their first and in their next 30 battles, and how many they lose in a row. With
/// different skills, it shows the victories of the first one. Set CAREERS to follow more than three such groups.
void ShowVictories(benchmark::State& state, const Friends::Habits& habits, int64_t xp) {
    for (auto _ : state) {
        std::vector<std::future<std::vector<Friends::Battle>>> careers;
        for (int i = 0; i < Wished("CAREERS", 3); ++i) {
            // Each group runs on its own thread with its own calendar and metagame. The lambda
            // copies its inputs, so it doesn't depend on the loop variable.
            careers.push_back(std::async(std::launch::async, [=] { return Friends(habits, xp, uint64_t(i)).Fly(60); }));
        }
        Share first, next;
        int longest = 0;
        std::map<std::string, Share> wins;
        std::map<std::string, int> quickest;
        for (auto& career : careers) {
            // Both start again for each group, so a losing streak never runs from one group into
            // the next.
            int defeats = 0, battles = 0;
            // get() waits for the group to finish. Battles 0 to 29 go to `first`, the others to
            // `next`.
            for (auto& [kind, won, seconds] : career.get()) {
                (battles++ < 30 ? first : next).Count(won);
                // A victory resets the streak: won, lost, lost, won, lost gives 2.
                longest = std::max(longest, defeats = won ? 0 : defeats + 1);
                wins[kind].Count(won);
                // emplace adds the time if this kind has none yet and otherwise returns the stored
                // one. Victories after 200 and then 150 seconds leave 150.
                if (won) quickest[kind] = std::min(quickest.emplace(kind, seconds).first->second, seconds);
            }
        }
        std::cout << "skill";
        for (const float skill : habits.skills) std::cout << " " << skill;
        std::cout << " from " << xp << " XP on: won " << first.Text() << " battles, then " << next.Text()
                  << "; lost at most " << longest << " in a row";
        for (auto& [kind, share] : wins) {
            // A kind without a victory has no entry yet, so the lookup creates one and prints 0 s.
            std::cout << "; " << kind << " " << share.Text() << ", quickest " << quickest[kind] << " s";
        }
        std::cout << std::endl;
    }
}

void Opponents(benchmark::State& state) {
    // Every friend has the same skill, given in percent: 3 friends with skill 50 become {0.5, 0.5,
    // 0.5}.
    const std::vector<float> skills(size_t(state.range(0)), float(state.range(1)) / 100);
    ShowVictories(state, {.skills = skills}, state.range(2));
}
BENCHMARK(Opponents)
    ->ArgNames({"friends", "skill", "xp"})
    ->ArgsProduct({{1, 2, 3}, {50, 100, 200}, {0, 130'000}})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

void OpponentsOfThoseWhoGiveUp(benchmark::State& state) {
    ShowVictories(state, {.skills = {float(state.range(0)) / 100}, .giveUp = true}, 0);
}
BENCHMARK(OpponentsOfThoseWhoGiveUp)->ArgName("skill")->Arg(50)->Arg(100)->Iterations(1)->Unit(benchmark::kSecond);

/// Without a friend, `friend` is 0.
void OpponentsInFreeForAll(benchmark::State& state) {
    Friends::Habits habits{.skills = {float(state.range(0)) / 100}, .modes = {"freeForAll"}};
    // The friend's skill may differ from the player's. ShowVictories still counts the victories of
    // the player, who comes first.
    if (state.range(1) > 0) habits.skills.push_back(float(state.range(1)) / 100);
    ShowVictories(state, habits, 0);
}
BENCHMARK(OpponentsInFreeForAll)
    ->ArgNames({"skill", "friend"})
    ->ArgsProduct({{5, 50, 100, 200}, {0, 200}})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

/// Shows how often the same player wins in the arena, in each of its seasons. They use up their free battles every day.
/// Their other battles aren't simulated: they win every second one.
void Arena(benchmark::State& state, const char* economy) {
    constexpr int SeasonDays = 28, Seasons = 6;
    for (auto _ : state) {
        Calendar calendar;
        constexpr int64_t Season = SeasonDays * Local::Day;
        // Moves the clock to one day before a season begins. March 1 is day 19,783 since 1970, 15
        // days into a 28-day period, so 28 - 15 - 1 = 12 days are added; day 19,796 = 707 * 28
        // then starts the season.
        calendar.now += Season - calendar.now % Season - Local::Day;  // PlayDay ends on the evening of the next day
        Local::Metagame metagame("", economy);
        Local::DailyPlayer player(metagame, calendar.now);
        for (int season = 1; season <= Seasons; ++season) {
            Share wins;
            for (int day = 1; day <= SeasonDays; ++day) {
                player.PlayDay(3 + day % 4);
                // The arena comes after PlayDay, which has already moved the clock into the day
                // that counts.
                for (const bool won : player.FightInArena()) wins.Count(won);
            }
            std::cout << "season " << season << ": won " << wins.Text() << "; " << player.DescribeArena() << std::endl;
        }
    }
}
BENCHMARK_CAPTURE(Arena, coins, "")->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(Arena, shards, "new-economy")->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
