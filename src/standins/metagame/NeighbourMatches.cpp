/*
 * Invents the recent matches of a neighbour, as if they had been fought. LastMatches walks back
 * through whole hours and decides from the experience gained in each whether a match ended there.
 * For such an hour, InventMatch picks the mode, map and pilots, and InventedFight writes kills,
 * ships, winners and scores into the same report. One random generator, made from the neighbour's
 * id and the hour, is passed by reference through these steps, so adding, removing or reordering a
 * draw changes what is drawn after it.
 */
#include "standins/metagame/NeighbourMatches.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "data/aircraft/AircraftData.h"
#include "data/match/GamemodesData.h"
#include "data/match/GamemodesUtils.h"
#include "data/progress/ScoreData.h"
#include "match/control/rules/MatchReferee.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Neighbours.h"
#include "standins/metagame/Pilots.h"
#include "standins/metagame/PlayedMatches.h"

namespace Stratolance::Local::Neighbours {
namespace {

constexpr int JetsPerTeam = 3;

/// Returns random neighbours of similar skill.
std::vector<std::string> ChooseOthers(Request& request, const std::string& id, int count, Engine::Random& random) {
    // The 15 nearest in skill are shuffled before the final cut, so a caller who wants 5 gets a
    // varying choice among them instead of the same closest 5.
    constexpr size_t Candidates = 15;
    std::vector<std::string> ids = Choose(request, "", Count);
    // With a skill distance of 0, the neighbour would sort to the front and could meet themselves
    // in the match.
    std::erase(ids, id);
    std::ranges::stable_sort(ids, {}, [&](const std::string& one) { return std::abs(SkillOf(one) - SkillOf(id)); });
    // The minimum matters here and below: resize would pad a shorter list with empty ids.
    ids.resize(std::min(ids.size(), Candidates));
    random.Shuffle(ids);
    ids.resize(std::min(ids.size(), size_t(count)));
    return ids;
}

protos::PlayerEndMatchResult DescribePilot(Request& request, const Account& neighbour) {
    protos::PlayerEndMatchResult result;
    result.set_player_id(neighbour.Id());
    result.set_valid_match(true);
    protos::PlayerDisplayInfo& shown = *result.mutable_display_info();
    shown.set_name(neighbour.player.player_name());
    shown.set_flag_id(neighbour.player.player_flag_id());
    shown.set_xp(neighbour.XP());
    shown.set_clan_badge(ClanTagOf(request, neighbour));
    const auto& owned = neighbour.player.aircrafts();
    const auto selected = std::ranges::find_if(owned, [](const auto& one) { return one.selected(); });
    // If no aircraft is selected, the first owned one is shown.
    const std::string aircraft((selected == owned.end() ? *owned.begin() : *selected).aircraft_id());
    result.mutable_load_out()->set_aircraft(aircraft);
    if (const Aircraft* model = request.content.configs.Aircrafts().GetAircraftById(aircraft)) {
        result.set_aircraft_tier(model->tier);
    }
    return result;
}

/// Fills a report with a random fight. Its numbers are consistent (every death is somebody's kill), and the rules of
/// the mode decide who wins.
class InventedFight {
public:
    // The mode is looked up here, so the report needs its game mode beforehand. It also needs a
    // pilot in both teams, because AnyOf picks from either.
    InventedFight(const ServerContent& content, protos::EndMatchArgs& report, Engine::Random& random)
        : content(content),
          mode(content.configs.GamemodesData().GetGamemode(std::string(report.game_mode()))),
          report(report),
          random(random) {}

    void Run() {
        constexpr int FewestDeeds = 8, MostDeeds = 26;
        const bool hasShips = report.game_mode() == GamemodesUtils::SkirmishKey;
        // Draws 8 to 25 deeds, but stops early at the maximum score and goes on while the points
        // are equal. Each deed is worth exactly one point, so a 4:4 after the last planned deed is
        // settled by one more.
        for (int left = random.Range(FewestDeeds, MostDeeds); !IsOver() && (left > 0 || Points(0) == Points(1));
             --left) {
            const int team = random.Range(0, 2);
            if (hasShips && random.Range(0, 4) == 0) {
                SinkShip(team);
            } else {
                ShootDown(team);
            }
        }
        // A fight that reaches the maximum score ends early: a matchDuration of 300 becomes 180 to
        // 300. Otherwise the whole time is used.
        report.set_duration(int(mode.matchDuration * (IsOver() ? random.Range(0.6f, 1.0f) : 1)));
        if (report.game_mode() == GamemodesUtils::PayloadKey) {
            AttackShips();
        } else {
            Decide(Points(0), Points(1));
        }
        // Scores come last because AttackShips still adds objectives and targets.
        for (int team = 0; team < 2; ++team) CountScores(team);
    }

private:
    protos::PlayerEndMatchResult& AnyOf(int team) {
        return *report.mutable_teams(team)->mutable_players(random.Range(0, report.teams(team).players_size()));
    }
    void ShootDown(int team) {
        protos::PlayerEndMatchResult &pilot = AnyOf(team), &helper = AnyOf(team), &victim = AnyOf(1 - team);
        pilot.set_kills(pilot.kills() + 1);
        victim.set_deaths(victim.deaths() + 1);
        // Both draws can give the same pilot, who then gets the kill but no assist.
        if (&helper != &pilot) helper.set_assists(helper.assists() + 1);
        if (!firstKiller) {
            firstKiller = &pilot;
            pilot.add_kill_log();  // the game recognises the first kill by it
        }
        pilot.set_max_streak(std::max(pilot.max_streak(), ++streaks[&pilot]));
        streaks[&victim] = 0;
        // If B shot A down last, A's next kill of B counts as revenge. Clearing the entry makes a
        // second kill in a row an ordinary one, until B shoots A down again.
        if (enemies[&pilot] == &victim) {
            pilot.set_revange_kill(pilot.revange_kill() + 1);
            enemies[&pilot] = nullptr;
        }
        enemies[&victim] = &pilot;
    }
    void SinkShip(int team) {
        protos::PlayerEndMatchResult& pilot = AnyOf(team);
        pilot.set_objectives(pilot.objectives() + 1);
        pilot.set_targets(pilot.targets() + mode.shipNumberOfParts);
    }
    int Points(int team) const {
        int points = 0;
        for (auto& pilot : report.teams(team).players()) points += pilot.objectives();
        // Counts the opponents' deaths, which equal this team's kills because ShootDown raises
        // both together.
        for (auto& opponent : report.teams(1 - team).players()) points += opponent.deaths();
        return points;
    }
    bool IsOver() const { return mode.maxScore > 0 && std::max(Points(0), Points(1)) >= mode.maxScore; }

    /// The first team attacks the ships. It wins if all of them are sunk.
    void AttackShips() {
        const int sunk = random.Range(0, mode.numberOfShips + 1);
        for (int ship = 0; ship < sunk; ++ship) SinkShip(0);
        // The upper bound is exclusive, so the next ship loses at most all parts but one and never
        // counts as sunk.
        const int damaged = sunk < mode.numberOfShips ? random.Range(0, mode.shipNumberOfParts) : 0;
        for (int part = 0; part < damaged; ++part) {
            protos::PlayerEndMatchResult& pilot = AnyOf(0);
            pilot.set_targets(pilot.targets() + 1);
        }
        Decide(sunk, mode.numberOfShips - sunk);
        // Decide names the team with more points, which is wrong for a partial success: with 3 of
        // 4 ships sunk, 3:1 would favour the attackers. This replaces the winner that Decide has
        // just added, so it must come after it.
        if (sunk < mode.numberOfShips) report.set_winners(0, 1);
    }
    void Decide(int first, int second) {
        report.mutable_teams(0)->set_final_match_score(first);
        report.mutable_teams(1)->set_final_match_score(second);
        report.add_winners(first > second ? 0 : 1);
    }
    void CountScores(int team) {
        // Teams are counted from 0 in the report, but from 1 in the Team value.
        const std::string key = GamemodesUtils::GetScoreKeyFromTeamAndGameModeKey(report.game_mode(), Team(team + 1));
        const GameModeScores& rules = content.configs.Scores().ScoreConfigPerGameMode().at(key);
        for (auto& pilot : *report.mutable_teams(team)->mutable_players()) {
            pilot.set_score(Match::ScoreUtils::EvaluateKillsScore(pilot.kills(), rules) +
                            rules.scorePerAssist * pilot.assists() + rules.scorePerObjective * pilot.objectives() +
                            rules.scorePerTarget * pilot.targets() + rules.scorePerStreak * pilot.max_streak() +
                            rules.revengeKillBonus * pilot.revange_kill() +
                            (&pilot == firstKiller ? rules.scorePerFirstKill : 0));
        }
    }

    const ServerContent& content;
    const Gamemode& mode;
    protos::EndMatchArgs& report;
    Engine::Random& random;

    using Pilot = const protos::PlayerEndMatchResult*;
    // This pointer and the map keys below are addresses of pilots in the report, so its teams must
    // stay unchanged during the fight.
    Pilot firstKiller = nullptr;
    /// Number of kills since each pilot was last shot down.
    std::map<Pilot, int> streaks;
    /// The opponent who shot each pilot down last. Null after the pilot has taken revenge.
    std::map<Pilot, Pilot> enemies;
};

protos::EndMatchArgs InventMatch(Request& request, const Account& neighbour, Engine::Random& random) {
    constexpr std::string_view Modes[] = {GamemodesUtils::PayloadKey, GamemodesUtils::SkirmishKey,
                                          GamemodesUtils::DeathmatchKey};
    const std::vector<std::string> maps = EnabledMaps(request.content);
    protos::EndMatchArgs report;
    report.set_game_mode(std::string(Modes[random.Range(0, int(std::size(Modes)))]));
    report.set_map(maps[size_t(random.Range(0, int(maps.size())))]);
    const int ownTeam = random.Range(0, 2);
    for (int team = 0; team < 2; ++team) report.add_teams();
    *report.mutable_teams(ownTeam)->add_players() = DescribePilot(request, neighbour);
    for (const std::string& id : ChooseOthers(request, neighbour.Id(), 2 * JetsPerTeam - 1, random)) {
        // A tie goes to the second team. The first pilot found always lands opposite the
        // neighbour, and five of them make it 3 against 3.
        const int smaller = report.teams(0).players_size() < report.teams(1).players_size() ? 0 : 1;
        const Account* other = request.Find(id);
        if (other) *report.mutable_teams(smaller)->add_players() = DescribePilot(request, *other);
    }
    const bool hasOpponents = report.teams(1 - ownTeam).players_size() > 0;
    // If nobody else was found, the report keeps its mode, map and one pilot, but has no winner or
    // scores.
    if (hasOpponents) InventedFight(request.content, report, random).Run();
    return report;
}

}  // namespace

std::vector<localserver::PlayedMatch> LastMatches(Request& request, const Account& neighbour) {
    // At most one match ends in each hour, and never in its first minutes, so that two matches can't overlap.
    constexpr int64_t Turn = 3600, EarliestEnd = 1200;
    const int remembered = std::min(5, neighbour.player.wins() + neighbour.player.losses());
    std::vector<localserver::PlayedMatch> matches;
    // Starts with the last completed hour, so no match ends in the future, and lists the newest
    // first. Hours that began before the account was created are left out.
    for (int64_t turn = UnixNow() / Turn - 1;
         int(matches.size()) < remembered && turn * Turn >= neighbour.CreatedAtUnix(); --turn) {
        const std::string id = neighbour.Id() + "/" + std::to_string(turn);
        Engine::Random random = RandomFor(id);
        const int64_t gained = ExperienceGained(neighbour, turn * Turn, (turn + 1) * Turn);
        // The chance of a match is the share of a battle's experience gained in that hour: a
        // quarter of ExperiencePerBattle gives a match in about one hour of four, and no gain
        // gives none.
        if (double(random.Value()) >= double(gained) / double(ExperiencePerBattle)) continue;
        const int64_t endedAt = turn * Turn + random.Range(int(EarliestEnd), int(Turn));
        protos::EndMatchArgs report = InventMatch(request, neighbour, random);
        report.set_ended_at(endedAt);
        matches.push_back(PlayedMatches::Describe(id, report, neighbour.Id()));
    }
    return matches;
}

}  // namespace Stratolance::Local::Neighbours
