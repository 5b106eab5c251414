/*
 * Turns the events of a match into counts in the jets' ScoreComponents, and derives points, order
 * and results from these counts on demand. ScoreDestruction is the entry for a lost jet: it
 * resolves jet indices to jets, has IncrementScoreKill credit deaths, kills and assists, then adds
 * the count for the weapon. Points aren't stored. EvaluateScore works them out again at each call,
 * so sorting and end results reflect the counts at that moment. The subclasses for the game modes
 * supply the rules through EvaluateFinalScore.
 */
#include "match/control/rules/MatchReferee.h"

#include <algorithm>

#include "data/match/GamemodesUtils.h"
#include "match/jets/weapons/ConsumableSystem.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {
namespace {

// Null for a missing jet, which lets the small increment methods at the end ignore events that no
// jet caused.
ScoreComponent* ScoreOf(JetSystemsController* jet) {
    return jet ? jet->scoreComponent.Get() : nullptr;
}

void Add(const Counts& more, Counts& to) {
    for (auto& [id, count] : more) to[id] += count;
}

/// Counts the player's decals and paint job as used once. An id that was counted already keeps its number.
void AddLooks(const protos::MatchPlayer& player, Counts& to) {
    // A decal that is worn twice still counts once, since max(1, 1) stays 1.
    auto add = [&](const std::string& id) { to[id] = std::max<int32_t>(to[id], 1); };
    for (const std::string& id : player.decal_ids()) add(id);
    add(player.paint_job_id());
}

}  // namespace

// With 100 points per kill, a decrease of 10 and a minimum of 80, four kills give 100 + 90 + 80 +
// 80 = 350. No kills give 0.
int ScoreUtils::EvaluateKillsScore(int kills, const GameModeScores& rules) {
    int score = 0;
    for (int k = 0; k < kills; ++k) {
        score += std::max(rules.scorePerKill - k * rules.killScoreDeprecation, rules.minKillScore);
    }
    return score;
}

ScoreUtils::PayloadObjectives ScoreUtils::CalculatePayloadObjectivesAndTargets(const ScoreComponent& score, Team team,
                                                                               int numberOfShips) {
    // TeamId1 attacks. A defender's objectives count down from 0, so with 3 ships and one of them
    // lost, -1 + 3 leaves 2.
    return {score.Objectives() + (team == Team::TeamId1 ? 0 : numberOfShips), score.Targets()};
}

const MatchReferee::Jets& MatchReferee::GetPlayersSorted() {
    // Sorts the copy, because JetAt needs jets to stay in index order. The jet index breaks ties:
    // the sort isn't stable, so without it players with equal scores could swap places between
    // calls.
    std::ranges::sort(sortedJets, [this](auto a, auto b) {
        const int scoreA = EvaluateFinalScore(*a), scoreB = EvaluateFinalScore(*b);
        return scoreA != scoreB ? scoreA > scoreB : a->idComponent->jetIndex < b->idComponent->jetIndex;
    });
    return sortedJets;
}

int MatchReferee::EvaluateTeamScore(Team team) const {
    int kills = 0;
    for (auto jet : jets) kills += jet->teamComponent->team == team ? jet->scoreComponent->Kills() : 0;
    return kills;
}

const JetSystemsController* MatchReferee::GetFirstKiller() const {
    const JetSystemsController* first = nullptr;
    int32_t firstTime = 0;
    for (auto jet : jets) {
        auto& kills = jet->scoreComponent->KillLog();
        // A log grows at its end, so its front is the jet's first counted kill. If two jets have
        // the same time, >= keeps the one with the lower index.
        if (kills.empty() || (first && kills.front().time >= firstTime)) continue;
        first = jet;
        firstTime = kills.front().time;
    }
    return first;
}

// The caller passes objectives and targets because game modes count them differently; payload, for
// example, adds the number of ships for defenders. The bonus for the first kill makes each call
// search all jets.
int MatchReferee::EvaluateScore(const JetSystemsController& jet, const GameModeScores& rules, int objectives,
                                int targets) const {
    const ScoreComponent& score = *jet.scoreComponent;
    return ScoreUtils::EvaluateKillsScore(score.Kills(), rules) + rules.revengeKillBonus * score.RevengeKills() +
           rules.scorePerObjective * objectives + rules.scorePerTarget * targets +
           rules.scorePerStreak * score.MaxStreak() + rules.scorePerAssist * score.Assists() +
           (GetFirstKiller() == &jet ? rules.scorePerFirstKill : 0);
}

PlayerEndMatchResult MatchReferee::BuildEndMatchResult(const JetSystemsController& jet,
                                                       const protos::MatchPlayer& player, bool isWinner) const {
    const ScoreComponent& score = *jet.scoreComponent;
    PlayerEndMatchResult result;
    result.score = EvaluateFinalScore(jet);
    result.consumedEnergy = player.consume_energy();
    result.kills = score.Kills();
    result.deaths = score.Deaths();
    result.assists = score.Assists();
    result.objectives = score.Objectives();
    result.targets = score.Targets();
    result.totalEvades = score.EvadesWithCountermeasure() + score.EvadesWithoutCountermeasure();
    result.evadesWithCountermeasure = score.EvadesWithCountermeasure();
    result.validMatch = score.ValidMatch();
    result.maxStreak = score.MaxStreak();
    result.revangeKill = score.RevengeKills();
    result.killLog = score.KillLog();
    if (auto consumables = jet.consumableSystem.Get()) result.consumablesUsed = consumables->UsedConsumables();
    result.killByMissiles = score.ScorePerMissileType();
    result.isTrial = player.is_trial();
    result.trialIndex = player.trial_index();
    if (isWinner) {
        // consumablesUsed must be filled by now. Add also has to run before AddLooks: an id that
        // is in both keeps its count, such as 3, while the opposite order would make it 4.
        Add(result.consumablesUsed, result.wonWithCondition);
        AddLooks(player, result.wonWithCondition);
    }
    Add(result.killByMissiles, result.playedMatchWithCondition);
    AddLooks(player, result.playedMatchWithCondition);
    return result;
}

void MatchReferee::IncrementScoreKill(JetSystemsController* killer, JetSystemsController* assistant,
                                      JetSystemsController& target, bool isOvertime, int& killCount, KillLog killLog) {
    auto isEnemy = [&](JetSystemsController* jet) {
        return jet && jet->teamComponent->team != target.teamComponent->team;
    };
    target.scoreComponent->IncrementDeaths();
    // A crash or a hit by the own team stores -1, which also replaces an earlier killer, so that
    // one can no longer be a target for revenge.
    target.scoreComponent->killerJetIndex = isEnemy(killer) ? killer->idComponent->jetIndex : -1;
    if (isEnemy(killer)) {
        // Don't use the jets' last killers: if two jets shoot each other down, both are destroyed before the first kill
        // is counted.
        int32_t& wanted = killer->scoreComponent->killerJetIndex;
        // If jet 2 destroyed jet 4, jet 4 holds index 2 here, and its next kill of jet 2 is
        // revenge. The result must be stored before wanted is reset below, because wanted refers
        // to the killer's own field.
        const bool isRevenge = target.idComponent->jetIndex == wanted;
        // The flag has to be set before IncrementKills, which reports it in its event. killCount
        // is shared by all jets, so one kill in the match finds it at 0.
        if (killCount++ == 0) killer->scoreComponent->firstKill = true;
        killer->scoreComponent->IncrementKills(std::move(killLog), isRevenge, isOvertime);
        if (isRevenge) {
            // Revenge is used up: destroying the same jet again is an ordinary kill until that jet
            // scores against this one once more.
            wanted = -1;
            killer->healthComponent->ResetLastKiller();
        }
        // An assist needs a credited kill, so nobody gets one when the target crashes. A killer
        // who also did the earlier damage gets the kill alone.
        if (isEnemy(assistant) && assistant != killer) assistant->scoreComponent->IncrementAssists();
    }
    // Raised last, so that a listener that sorts the players sees all counts of this destruction.
    ScoresOrderChanged();
}

JetSystemsController* MatchReferee::JetAt(int32_t jetIndex) const {
    return jetIndex >= 0 && size_t(jetIndex) < jets.size() ? jets[size_t(jetIndex)] : nullptr;
}

void MatchReferee::ScoreDestruction(const DamageSource& source, JetSystemsController& target, bool isOvertime,
                                    int& killCount, KillLog killLog) {
    JetSystemsController* killer = JetAt(source.jetIndex);
    // Without an assistant, -1 goes through JetAt and becomes null, the same as for a source that
    // isn't a jet.
    JetSystemsController* assistant = JetAt(target.healthComponent->GetAssistantJetIndex().value_or(-1));
    IncrementScoreKill(killer, assistant, target, isOvertime, killCount, std::move(killLog));
    if (source.damageType == DamageType::MachineGun) {
        IncrementScoreEnemyPlanesDestroyedWithMachineGun(killer);
    } else if (source.damageType == DamageType::Missile || source.damageType == DamageType::AreaExplosion) {
        IncrementScorePerMissileType(killer, source.missileConsumableId);
    }
}

void MatchReferee::IncrementScoreTargets(JetSystemsController* jet) {
    if (!jet) return;
    jet->scoreComponent->IncrementTargets();
    ScoresOrderChanged();
}

void MatchReferee::IncrementScoreObjectives(JetSystemsController* jet, bool isOvertime) {
    if (jet) jet->scoreComponent->IncrementObjectives(isOvertime);
}

void MatchReferee::IncrementScoreEnemyPlanesDestroyedWithMachineGun(JetSystemsController* killer) {
    if (auto score = ScoreOf(killer)) score->IncrementEnemyPlanesDestroyedWithMachineGun();
}
void MatchReferee::IncrementScoreEvadesWithCountermeasure(JetSystemsController* jet) {
    if (auto score = ScoreOf(jet)) score->IncrementEvadesWithCountermeasure();
}
void MatchReferee::IncrementScoreEvadesWithoutCountermeasure(JetSystemsController* jet) {
    if (auto score = ScoreOf(jet)) score->IncrementEvadesWithoutCountermeasure();
}
void MatchReferee::IncrementScoreEnhancementsUsed(JetSystemsController* jet) {
    if (auto score = ScoreOf(jet)) score->IncrementEnhancementsUsed();
}
void MatchReferee::IncrementScorePerMissileType(JetSystemsController* jet, const std::string& missileType) {
    if (auto score = ScoreOf(jet)) score->IncrementScorePerMissile(missileType);
}

}  // namespace Stratolance::Match
