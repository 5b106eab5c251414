/*
 * Turns what the game tells about a finished match into a report that can be paid, measured by the
 * stored match record and the server's clock. CheckReport works out how long the match can have
 * lasted, and from that time Limits derives the most deeds, targets and shots for a player.
 * MatchChecker cuts the reported results down to these limits and takes equipment, energy and
 * trial data from the record instead. The teams are filled in first, since the winners are checked
 * against them. UseUpItems then takes the consumables in such a result from the account.
 */
#include <climits>
#include <map>

#include "data/aircraft/AircraftData.h"
#include "data/game/ConstantsData.h"
#include "data/match/GamemodesData.h"
#include "data/match/GamemodesUtils.h"
#include "data/progress/ScoreData.h"
#include "match/control/rules/MatchResultBuilder.h"
#include "standins/metagame/Account.h"
#include "standins/metagame/MatchSettlement.h"
#include "standins/metagame/Pilots.h"
#include "standins/metagame/ServerContent.h"

namespace Stratolance::Local {
namespace {

/// The highest numbers that a single player can reach in a match.
struct Limits {
    // The rules and the clock both bound the deeds, and the smaller bound counts. Six jets that
    // play to 10 points for 60 seconds could make 10 + 6 = 16 deeds by the rules, but only 60 / 5
    // = 12 by the clock: deeds is 12 and shots is 60 / 2 = 30. The time must not be negative,
    // because std::clamp in LimitCounts needs upper bounds of at least 0.
    Limits(const Gamemode& mode, int jets, int64_t secondsFlown) {
        constexpr int64_t SecondsPerDeed = 5, SecondsPerShot = 2, MostShots = 1000;
        // Several jets may score at the moment in which the match is won.
        const int possible = mode.maxScore > 0 ? mode.maxScore + jets : std::max(mode.jetLives, 1) * jets;
        deeds = int(std::min<int64_t>(possible, secondsFlown / SecondsPerDeed));
        targets = deeds * std::max(mode.shipNumberOfParts, 1);
        shots = int(std::min<int64_t>(MostShots, secondsFlown / SecondsPerShot));
    }
    int deeds, targets, shots;
};

/// Returns the highest possible score, by the same rules as the match itself.
int BestScore(const GameModeScores& rules, const protos::PlayerEndMatchResult& result, int ships) {
    // Needs counts that LimitCounts has already cut. Every kill is granted the revenge and streak
    // bonuses, so the sum is an upper bound rather than the score of a likely match.
    return Match::ScoreUtils::EvaluateKillsScore(result.kills(), rules) +
           (rules.revengeKillBonus + rules.scorePerStreak) * result.kills() + rules.scorePerFirstKill +
           rules.scorePerAssist * result.assists() + rules.scorePerTarget * result.targets() +
           rules.scorePerObjective * (result.objectives() + ships);
}

int AmountCarried(const protos::MatchPlayer& pilot, const std::string& id) {
    if (id == ConstantsData::FixedConsumableMissile) return INT_MAX;  // every jet has it, and never runs out of it
    for (auto slots : {&pilot.missiles(), &pilot.countermeasures(), &pilot.enhancements()}) {
        for (auto& item : *slots) {
            if (item.item_id() == id) return item.amount();
        }
    }
    return 0;
}

void LimitConsumables(const protos::MatchPlayer& pilot, int most, protos::PlayerEndMatchResult& result) {
    // This is a copy, not a reference: the next line empties the field that the loop still has to
    // read.
    const auto told = result.consumables_used();
    result.clear_consumables_used();
    for (auto& used : told) {
        // With 3 pieces carried and a limit of 30, a reported 5 becomes 3. A negative count
        // becomes 0 and is left out.
        const int carried = std::min(most, AmountCarried(pilot, std::string(used.key())));
        const int amount = std::clamp(used.value(), 0, carried);
        if (amount > 0) Protocol::Set(*result.mutable_consumables_used(), used.key(), amount);
    }
}

bool Wears(const protos::MatchPlayer& pilot, const std::string& id) {
    return id == pilot.paint_job_id() || std::ranges::find(pilot.decal_ids(), id) != pilot.decal_ids().end();
}

/// Removes counts for equipment that the player didn't have, and limits the others.
template <class Counts>
void Limit(const protos::MatchPlayer& pilot, int most, Counts& counts) {
    // Wears is asked as well because paint jobs and decals have ids but no amounts, so
    // AmountCarried returns 0 for them.
    EraseIf(counts, [&](auto& count) {
        const std::string id(count.key());
        return count.value() <= 0 || (AmountCarried(pilot, id) == 0 && !Wears(pilot, id));
    });
    for (auto& count : counts) count.set_value(std::min(count.value(), most));
}

/// Limits a reported result to what a player can achieve in a match of this length.
class MatchChecker {
public:
    MatchChecker(const ServerContent& content, const protos::MatchInfo& match, const Gamemode& mode, int64_t flown)
        : content(content), match(match), mode(mode), flown(flown), limits(mode, match.players_size(), flown) {}

    protos::PlayerEndMatchResult Check(const protos::PlayerEndMatchResult& result, int jet, Team team) const;
    /// True if the match lasted long enough for the team to win it, by points or by time.
    bool CanBeWon(Team team) const;

private:
    void ShowAsInMatch(const protos::MatchPlayer& pilot, protos::PlayerEndMatchResult& result) const;
    void LimitCounts(protos::PlayerEndMatchResult& result) const;

    // The checker only refers to the content, the match and the mode, so they must outlive it.
    const ServerContent& content;
    const protos::MatchInfo& match;
    const Gamemode& mode;
    const int64_t flown;
    const Limits limits;
};

void MatchChecker::ShowAsInMatch(const protos::MatchPlayer& pilot, protos::PlayerEndMatchResult& result) const {
    const Aircraft* aircraft = content.configs.Aircrafts().GetAircraftById(pilot.aircraft_id());
    result.set_aircraft_tier(aircraft ? aircraft->tier : 0);
    *result.mutable_load_out() = Match::MatchResultBuilder::LoadOutOf(pilot).ToProto();
    *result.mutable_display_info() = Match::MatchResultBuilder::DisplayInfoOf(pilot).ToProto();
}

void MatchChecker::LimitCounts(protos::PlayerEndMatchResult& result) const {
    // Kills come first, because the streak, the revenge kills and the log are measured by the new
    // number. If 7 kills are reported and logged but the limit is 4, the log loses its last three
    // entries.
    result.set_kills(std::clamp(result.kills(), 0, limits.deeds));
    result.set_assists(std::clamp(result.assists(), 0, limits.deeds));
    result.set_deaths(std::clamp(result.deaths(), 0, limits.deeds));
    result.set_max_streak(std::clamp(result.max_streak(), 0, result.kills()));
    result.set_revange_kill(std::clamp(result.revange_kill(), 0, result.kills()));
    const int logged = result.kill_log_size();
    if (logged > result.kills()) result.mutable_kill_log()->DeleteSubrange(result.kills(), logged - result.kills());
    result.clear_objective_log();
    result.set_objectives(std::clamp(result.objectives(), 0, limits.deeds));
    result.set_targets(std::clamp(result.targets(), 0, limits.targets));
    result.set_total_evades(std::clamp(result.total_evades(), 0, limits.shots));
    result.set_evades_with_countermeasure(std::clamp(result.evades_with_countermeasure(), 0, limits.shots));
}

// The order matters: the counts are limited before BestScore adds them up, and the kills before
// they bound the counts for each missile.
protos::PlayerEndMatchResult MatchChecker::Check(const protos::PlayerEndMatchResult& result, int jet, Team team) const {
    const protos::MatchPlayer& pilot = match.players(jet);
    protos::PlayerEndMatchResult checked = result;
    ShowAsInMatch(pilot, checked);
    LimitCounts(checked);
    const std::string rules = GamemodesUtils::GetScoreKeyFromTeamAndGameModeKey(match.gamemode_key(), team);
    checked.set_score(std::clamp(
        result.score(), 0,
        BestScore(content.configs.Scores().ScoreConfigPerGameMode().at(rules), checked, mode.numberOfShips)));

    LimitConsumables(pilot, limits.shots, checked);
    Limit(pilot, checked.kills(), *checked.mutable_kill_by_missiles());
    Limit(pilot, limits.deeds, *checked.mutable_won_with_condition());
    Limit(pilot, limits.deeds, *checked.mutable_played_match_with_condition());
    checked.set_consumed_energy(pilot.consume_energy());
    checked.set_is_trial(pilot.is_trial());
    checked.set_trial_index(pilot.trial_index());
    return checked;
}

bool MatchChecker::CanBeWon(Team team) const {
    // Not even a team of three that never misses against weak bots is that fast. Weak cargo planes lose a part every
    // two seconds.
    constexpr float SecondsToMeet = 10, SecondsPerPoint = 4;
    const bool defends = match.gamemode_key() == GamemodesUtils::PayloadKey && team == Team::Defender;
    // Defenders need as many points as half of the players have lives; others need the mode's top
    // score or, without one, half of all ship parts. Six players with 3 lives each give 3 * 6 / 2
    // = 9 points, so that defence takes at least 10 + 9 * 4 = 46 seconds.
    const int points = defends             ? std::max(mode.jetLives, 1) * match.players_size() / 2
                       : mode.maxScore > 0 ? mode.maxScore
                                           : mode.numberOfShips * mode.shipNumberOfParts / 2;
    // The match duration caps the time needed, so a match that ran its full length can be won with
    // few points.
    return float(flown) >= std::min(mode.matchDuration, SecondsToMeet + float(points) * SecondsPerPoint);
}

/// Adds the checked result of each player, once, to the team that the game reported.
void AddPilots(const MatchChecker& checker, const protos::MatchInfo& match, const protos::EndMatchArgs& told,
               protos::EndMatchArgs& report) {
    constexpr int MostPoints = 1000;
    std::map<std::string, int> jets;
    for (int jet = 0; jet < match.players_size(); ++jet)
        jets[Match::MatchResultBuilder::GetPlayerIdByJetIndex(match, jet)] = jet;
    // A team is added even if none of its players is known, so that team indices mean the same in
    // both reports and the winners still fit.
    for (int team = 0; team < std::min(told.teams_size(), match.players_size()); ++team) {
        protos::TeamResult& checked = *report.add_teams();
        checked.set_final_match_score(std::clamp(told.teams(team).final_match_score(), 0, MostPoints));
        for (auto& result : told.teams(team).players()) {
            // Taking the entry out of the map makes a second result with the same id find nothing,
            // whichever team it is in. Ids that aren't in the match are skipped the same way.
            const auto jet = jets.extract(std::string(result.player_id()));
            if (jet) *checked.add_players() = checker.Check(result, jet.mapped(), Team(team + 1));
        }
    }
}

}  // namespace

std::optional<protos::EndMatchArgs> CheckReport(const ServerContent& content, const localserver::AccountRecord& record,
                                                const protos::EndMatchArgs& told) {
    const protos::MatchInfo& match = record.match();
    const Gamemode mode = GamemodeOf(content, match);
    // If the clock was set back since the match began, its length is unknown. Assume the full length, in the player's
    // favour.
    const int64_t passed = UnixNow() - record.match_began();
    const int64_t flown = passed < 0 ? int64_t(mode.matchDuration) : passed;
    if (float(flown) < mode.minimumPlayTimeToScoreInSeconds) return std::nullopt;

    const MatchChecker checker(content, match, mode, flown);
    protos::EndMatchArgs report;
    report.set_game_mode(match.gamemode_key());
    report.set_map(match.environment_key());
    report.set_ended_at(UnixNow());
    report.set_duration(int32_t(std::clamp<int64_t>(told.duration(), 0, flown)));
    AddPilots(checker, match, told, report);
    const auto isTeam = [&](int team) { return team >= 0 && team < report.teams_size(); };
    // Uses the teams that AddPilots has added. A team listed twice counts once, and one that can't
    // have won yet is dropped, so the report may have no winner at all.
    for (const int team : told.winners()) {
        const bool isNew = std::ranges::find(report.winners(), team) == report.winners().end();
        if (isTeam(team) && isNew && checker.CanBeWon(Team(team + 1))) report.add_winners(team);
    }
    // Repeated teams are kept here, so the number of players caps the length of the list.
    for (const int team : told.team_result_sorted()) {
        if (isTeam(team) && report.team_result_sorted_size() < match.players_size())
            report.add_team_result_sorted(team);
    }
    return report;
}

// Expects a result that went through LimitConsumables, where each amount lies between 1 and what
// the jet carried. The fixed missile never runs out, so it isn't taken from the account.
void UseUpItems(Account& player, const protos::PlayerEndMatchResult& result) {
    for (auto& used : result.consumables_used()) {
        if (used.key() != ConstantsData::FixedConsumableMissile) player.AddItems(used.key(), -used.value());
    }
}

}  // namespace Stratolance::Local
