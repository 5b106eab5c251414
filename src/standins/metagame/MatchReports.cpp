#include "data/match/GamemodesData.h"
#include "data/progress/MatchResultsData.h"
#include "data/progress/ScoreData.h"
#include "match/control/records/GamemodesUtils.h"
#include "match/control/rules/MatchReferee.h"
#include "standins/metagame/Account.h"
#include "standins/metagame/MatchSettlement.h"
#include "standins/metagame/Pilots.h"
#include "standins/metagame/ServerContent.h"

namespace Stratolance::Local {
namespace {

/// How often one pilot can have done what a match counts.
struct Limits {
    Limits(const Gamemode& mode, int jets, int64_t secondsFlown) {
        constexpr int64_t SecondsPerDeed = 5;
        // The last deeds may come at the same moment.
        const int possible = mode.maxScore > 0 ? mode.maxScore + jets : mode.jetLives * jets;
        deeds = int(std::min<int64_t>(possible, secondsFlown / SecondsPerDeed));
        targets = deeds * std::max(mode.shipNumberOfParts, 1);
    }
    int deeds, targets;
};

/// As the referee counts it.
int BestScore(const GameModeScores& rules, const protos::PlayerEndMatchResult& result, int ships, int damaged) {
    return Match::ScoreUtils::EvaluateKillsScore(result.kills(), rules) +
           (rules.revengeKillBonus + rules.scorePerStreak) * result.kills() + rules.scorePerFirstKill +
           rules.scorePerAssist * result.assists() + rules.scorePerTarget * result.targets() +
           rules.scorePerObjective * (result.objectives() + ships) + rules.scorePerMatch +
           rules.scorePerDamage * damaged;
}

int AmountCarried(const protos::MatchPlayer& pilot, const std::string& id) {
    for (auto slots : {&pilot.missiles(), &pilot.countermeasures(), &pilot.enhancements()}) {
        for (auto& item : *slots) {
            if (item.item_id() == id) return item.amount();
        }
    }
    return 0;
}

bool Wears(const protos::MatchPlayer& pilot, const std::string& id) {
    return id == pilot.paint_job_id() || std::ranges::find(pilot.decal_ids(), id) != pilot.decal_ids().end();
}

/// Of what the pilot had with him.
template <class Counts>
void Limit(const protos::MatchPlayer& pilot, int most, Counts& counts) {
    EraseIf(counts, [&](auto& count) {
        const std::string id(count.key());
        return count.value() <= 0 || (AmountCarried(pilot, id) == 0 && !Wears(pilot, id));
    });
    for (auto& count : counts) count.set_value(std::min(count.value(), most));
}

}  // namespace

std::optional<protos::PlayerEndMatchResult> CheckResult(const ServerContent& content,
                                                        const localserver::AccountRecord& record,
                                                        const protos::EndMatchArgs& report,
                                                        const protos::PlayerEndMatchResult& result) {
    const protos::MatchInfo& match = record.match();
    const protos::MatchPlayer& pilot = *PilotOf(match, record.player().player_id());
    const Gamemode& mode = content.configs.GamemodesData().GetGamemode(match.gamemode_key());
    // A clock that was put back since then is no fault of the player's.
    const int64_t passed = UnixNow() - record.match_began();
    const int64_t flown = passed < 0 ? int64_t(mode.matchDuration) : passed;
    if (float(flown) < mode.minimumPlayTimeToScoreInSeconds) return std::nullopt;

    protos::PlayerEndMatchResult checked = result;
    const Limits limits(mode, match.players_size(), flown);
    checked.set_kills(std::clamp(result.kills(), 0, limits.deeds));
    checked.set_assists(std::clamp(result.assists(), 0, limits.deeds));
    const int logged = checked.kill_log_size();
    if (logged > checked.kills()) checked.mutable_kill_log()->DeleteSubrange(checked.kills(), logged - checked.kills());
    checked.set_objectives(std::clamp(result.objectives(), 0, limits.deeds));
    checked.set_targets(std::clamp(result.targets(), 0, limits.targets));
    checked.set_total_evades(std::clamp(result.total_evades(), 0, limits.targets));
    checked.set_evades_with_countermeasure(std::clamp(result.evades_with_countermeasure(), 0, limits.targets));

    const Team team = Team(MatchResultsData(report).GetPlayerTeam(result.player_id()) + 1);
    const std::string rules = Match::GamemodesUtils::GetScoreKeyFromTeamAndGameModeKey(match.gamemode_key(), team);
    checked.set_score(std::clamp(result.score(), 0,
                                 BestScore(content.configs.Scores().ScoreConfigPerGameMode().at(rules), checked,
                                           mode.numberOfShips, limits.deeds + limits.targets)));

    checked.clear_consumables_used();
    for (auto& used : result.consumables_used()) {
        const int amount = std::clamp(used.value(), 0, AmountCarried(pilot, std::string(used.key())));
        if (amount > 0) Protocol::Set(*checked.mutable_consumables_used(), used.key(), amount);
    }
    Limit(pilot, checked.kills(), *checked.mutable_kill_by_missiles());
    Limit(pilot, limits.deeds, *checked.mutable_won_with_condition());
    Limit(pilot, limits.deeds, *checked.mutable_played_match_with_condition());
    checked.set_consumed_energy(pilot.consume_energy());
    checked.set_is_trial(pilot.is_trial());
    checked.set_trial_index(pilot.trial_index());
    return checked;
}

}  // namespace Stratolance::Local
