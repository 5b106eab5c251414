/*
 * Decides, for the game modes, when a match is over, who has won and what the teams and players
 * score. GetWinnerTeams is the central question: an empty list means that the match goes on,
 * anything else ends it. The answers are worked out anew from the score and health components of
 * the jets and, in payload, from the ships, so they follow the current state of the match. The
 * Increment methods feed the counters that the score methods read later. MatchRefereeFactory picks
 * the referee from the gamemode key.
 */
#include "match/control/rules/GamemodeReferees.h"

#include <algorithm>

#include "data/match/GamemodesData.h"
#include "data/match/GamemodesUtils.h"
#include "match/control/ships/GameplayShipsController.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {
namespace {

bool IsOfTeam1(const JetSystemsController* jet) {
    return jet->teamComponent->team == Team::TeamId1;
}

bool CanFly(const JetSystemsController* jet) {
    return jet->healthComponent->lives > 0;
}

/// True if a ranks higher than b.
bool RanksHigher(const JetSystemsController* a, const JetSystemsController* b) {
    // More kills win, then fewer deaths, then the earlier first kill: 5 kills and 2 deaths rank
    // above 5 kills and 3 deaths.
    const ScoreComponent &scoreA = *a->scoreComponent, &scoreB = *b->scoreComponent;
    if (scoreA.Kills() != scoreB.Kills()) return scoreA.Kills() > scoreB.Kills();
    if (scoreA.Deaths() != scoreB.Deaths()) return scoreA.Deaths() < scoreB.Deaths();
    // Players without kills have no first entry to compare, so they go straight on to the jet
    // index.
    if (!scoreA.KillLog().empty() && !scoreB.KillLog().empty()) {
        const int timeA = scoreA.KillLog()[0].time, timeB = scoreB.KillLog()[0].time;
        if (timeA != timeB) return timeA < timeB;
    }
    // Separates jets that are equal in everything else. The sort isn't stable, so without this
    // their order could change from one call to the next.
    return a->idComponent->jetIndex < b->idComponent->jetIndex;
}

}  // namespace

// PayloadMatchReferee

int PayloadMatchReferee::AliveShips() const {
    return int(
        std::ranges::count_if(ships.PayloadShips(), [](auto& ship) { return ship && ship->AlivePartCount() > 0; }));
}

std::vector<Team> PayloadMatchReferee::GetWinnerTeams(float timeLeft) {
    // Comes before the check of the time, so attackers who destroy the last ship just as time runs
    // out still win. An empty list of ships also counts as 0 alive, so the ships must be there
    // before the first call.
    if (AliveShips() == 0) return {Team::Attacker};
    auto canAttack = [](auto jet) { return IsOfTeam1(jet) && CanFly(jet); };
    // Only the attackers' lives matter: once none of them can fly, no more ships can fall.
    // Defenders without lives don't end the match.
    if (timeLeft <= 0 || std::ranges::none_of(jets, canAttack)) return {Team::Defender};
    return {};
}

int PayloadMatchReferee::EvaluateTeamScore(Team team) const {
    // The two scores add up to the number of ships. With 3 ships and 1 alive, the attackers have 2
    // and the defenders 1.
    return team == Team::Attacker ? ships.NumberOfShips() - AliveShips() : AliveShips();
}

int PayloadMatchReferee::EvaluateFinalScore(const JetSystemsController& jet) const {
    const Team team = jet.teamComponent->team;
    const auto done =
        ScoreUtils::CalculatePayloadObjectivesAndTargets(*jet.scoreComponent, team, ships.NumberOfShips());
    return EvaluateScore(jet, team == Team::Attacker ? attackerRules : defenderRules, done.objectives, done.targets);
}

PlayerEndMatchResult PayloadMatchReferee::BuildEndMatchResult(const JetSystemsController& jet,
                                                              const protos::MatchPlayer& player, bool isWinner) const {
    PlayerEndMatchResult result = MatchReferee::BuildEndMatchResult(jet, player, isWinner);
    // Defenders' objectives are counted down by IncrementScoreObjectives, so the number of ships
    // is added to get those they kept. With 3 ships, a counter at -1 becomes 2.
    if (jet.teamComponent->team == Team::Defender) result.objectives += ships.NumberOfShips();
    return result;
}

void PayloadMatchReferee::IncrementScoreObjectives(JetSystemsController* jet, bool isOvertime) {
    // The jet may be null or a defender. Then nobody is credited, but the defenders below still
    // lose the objective.
    if (jet && IsOfTeam1(jet)) MatchReferee::IncrementScoreObjectives(jet, isOvertime);
    for (auto defender : jets) {
        if (defender->teamComponent->team == Team::Defender) defender->scoreComponent->DecrementObjectives();
    }
}

void PayloadMatchReferee::IncrementScoreTargets(JetSystemsController* jet) {
    // Works like IncrementScoreObjectives: credit for an attacker, if there is one, and a loss for
    // every defender in any case.
    if (jet && IsOfTeam1(jet)) MatchReferee::IncrementScoreTargets(jet);
    for (auto defender : jets) {
        if (defender->teamComponent->team == Team::Defender) defender->scoreComponent->DecrementTargets();
    }
}

// DeathmatchMatchReferee

int DeathmatchMatchReferee::EvaluateTeamScore(Team team) const {
    int score = 0;
    for (auto jet : jets) {
        // A team scores the objectives of its own jets plus the deaths of the other team's jets.
        // Own objectives of 2 and 1 and 4 enemy deaths make 7.
        const bool own = IsOfTeam1(jet) == (team == Team::TeamId1);
        score += own ? jet->scoreComponent->Objectives() : jet->scoreComponent->Deaths();
    }
    return score;
}

std::vector<Team> DeathmatchMatchReferee::GetWinnerTeams(float timeLeft) {
    const int first = EvaluateTeamScore(Team::TeamId1), second = EvaluateTeamScore(Team::TeamId2);
    // Checked first, so the first team wins if both have reached maxScore by the same call.
    if (first >= maxScore) return {Team::TeamId1};
    if (second >= maxScore) return {Team::TeamId2};
    const bool canGoOn = std::ranges::any_of(jets, CanFly);
    // A tie outlasts the clock while any jet can fly: 5 to 5 at time 0 goes on, and 6 to 5 then
    // ends it. If no jet can fly, the match ends even with time left.
    if (canGoOn && (timeLeft > 0 || first == second)) return {};
    if (first != second) return {first > second ? Team::TeamId1 : Team::TeamId2};
    // Reached only on a tie in which no jet has lives left.
    return {BetterTeam()};
}

std::vector<Team> DeathmatchMatchReferee::GetWinnerTeamsNow() {
    // With no time left, the list is empty only on a tie with jets that can still fly. BetterTeam
    // settles that, so the result is always one team.
    const std::vector<Team> winners = GetWinnerTeams(0);
    return winners.empty() ? std::vector{BetterTeam()} : winners;
}

Team DeathmatchMatchReferee::BetterTeam() const {
    // If the sums are equal too, the first team wins, so that there is always an answer.
    return SumOfScores(Team::TeamId1) >= SumOfScores(Team::TeamId2) ? Team::TeamId1 : Team::TeamId2;
}

int DeathmatchMatchReferee::SumOfScores(Team team) const {
    int sum = 0;
    for (auto jet : jets) sum += jet->teamComponent->team == team ? EvaluateFinalScore(*jet) : 0;
    return sum;
}

int DeathmatchMatchReferee::EvaluateFinalScore(const JetSystemsController& jet) const {
    // Objectives are passed as 0 and so don't earn the player points here, although they do count
    // in EvaluateTeamScore.
    return EvaluateScore(jet, rules, 0, jet.scoreComponent->Targets());
}

// SkirmishMatchReferee

int SkirmishMatchReferee::EvaluateFinalScore(const JetSystemsController& jet) const {
    return EvaluateScore(jet, rules, jet.scoreComponent->Objectives(), jet.scoreComponent->Targets());
}

void SkirmishMatchReferee::IncrementScoreObjectives(JetSystemsController* jet, bool isOvertime) {
    MatchReferee::IncrementScoreObjectives(jet, isOvertime);
    // Also books the objective under the wave of the last ship. This needs a jet to book it on,
    // hence the check.
    if (jet) jet->scoreComponent->IncrementObjectivesByWave(ships.WaveOfLastShip());
}

// FreeForAllMatchReferee

const MatchReferee::Jets& FreeForAllMatchReferee::GetPlayersSorted() {
    // Sorts the member in place, since scores change between calls. The returned reference shows
    // the new order after the next call, so copy the list to keep a ranking.
    std::ranges::sort(sortedJets, RanksHigher);
    return sortedJets;
}

std::vector<Team> FreeForAllMatchReferee::GetWinnerTeams(float timeLeft) {
    auto isDone = [this](auto jet) { return jet->scoreComponent->Kills() >= maxScore; };
    // The match goes on only while all three hold: time is left, nobody has maxScore kills and
    // some jet can fly.
    if (timeLeft > 0 && std::ranges::none_of(jets, isDone) && std::ranges::any_of(jets, CanFly)) return {};
    // Without at least one place for a winner, the match would never end.
    std::vector<Team> winners(size_t(std::max(amountOfWinners, 1)), Team::None);
    // Called for its effect on sortedJets, which the next line reads; without it, the winners
    // would come from an outdated ranking.
    GetPlayersSorted();
    // Places beyond the number of jets keep Team::None: with 3 places and 2 jets, the third stays
    // empty.
    for (size_t i = 0; i < std::min(winners.size(), jets.size()); ++i) winners[i] = sortedJets[i]->teamComponent->team;
    return winners;
}

int FreeForAllMatchReferee::EvaluateFinalScore(const JetSystemsController& jet) const {
    return EvaluateScore(jet, rules, 0, jet.scoreComponent->Targets());
}

// MatchRefereeFactory

std::unique_ptr<MatchReferee> MatchRefereeFactory::CreateMatchReferee(const protos::MatchInfo& matchInfo,
                                                                      const Gamemode& gamemode, const Scores& scores,
                                                                      MatchReferee::Jets jets,
                                                                      GameplayShipsController& ships) {
    // At most one branch runs, so jets is moved only once. The payload referee gets no maxScore,
    // because ships, time and lives decide that mode.
    const std::string& key = matchInfo.gamemode_key();
    if (key == GamemodesUtils::PayloadKey) {
        return std::make_unique<PayloadMatchReferee>(std::move(jets), ships, scores.payloadAttacker,
                                                     scores.payloadDefender);
    }
    if (key == GamemodesUtils::SkirmishKey) {
        return std::make_unique<SkirmishMatchReferee>(std::move(jets), ships, gamemode.maxScore, scores.skirmish);
    }
    if (key == GamemodesUtils::DeathmatchKey) {
        return std::make_unique<DeathmatchMatchReferee>(std::move(jets), gamemode.maxScore, scores.deathmatch);
    }
    if (key == GamemodesUtils::FreeForAllKey) {
        return std::make_unique<FreeForAllMatchReferee>(std::move(jets), gamemode.maxScore, gamemode.amountOfWinners,
                                                        scores.freeForAll);
    }
    Logger::LogError("Attempt to create MatchReferee with invalid gamemodeKey {0}", key);
    // Callers must be ready for null when the key is unknown.
    return nullptr;
}

}  // namespace Stratolance::Match
