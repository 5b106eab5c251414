#pragma once

#include "match/control/rules/MatchReferee.h"

namespace Stratolance::Match {

/// Payload: one team attacks ships that the other escorts.
class PayloadMatchReferee : public MatchReferee {
public:
    PayloadMatchReferee(Jets jets, GameplayShipsController& ships, GameModeScores attacker, GameModeScores defender)
        : MatchReferee(std::move(jets)),
          ships(ships),
          attackerRules(std::move(attacker)),
          defenderRules(std::move(defender)) {}

    std::vector<Team> GetWinnerTeams(float timeLeft) override;
    int EvaluateFinalScore(const JetSystemsController& jet) const override;
    int EvaluateTeamScore(Team team) const override;
    PlayerEndMatchResult BuildEndMatchResult(const JetSystemsController& jet, const protos::MatchPlayer& player,
                                             bool isWinner) const override;
    void IncrementScoreTargets(JetSystemsController* jet) override;
    void IncrementScoreObjectives(JetSystemsController* jet, bool isOvertime) override;

private:
    int AliveShips() const;

    GameplayShipsController& ships;
    GameModeScores attackerRules, defenderRules;
};

/// Deathmatch: a team scores for destroyed ships, and for each jet that the other team loses, however it is lost.
class DeathmatchMatchReferee : public MatchReferee {
public:
    DeathmatchMatchReferee(Jets jets, int maxScore, GameModeScores rules)
        : MatchReferee(std::move(jets)), rules(std::move(rules)), maxScore(maxScore) {}

    std::vector<Team> GetWinnerTeams(float timeLeft) override;
    std::vector<Team> GetWinnerTeamsNow() override;
    int EvaluateFinalScore(const JetSystemsController& jet) const override;
    int EvaluateTeamScore(Team team) const override;

protected:
    GameModeScores rules;

private:
    int SumOfScores(Team team) const;
    /// Returns the team whose players have the higher sum of scores. It wins a tied match that can't go on.
    Team BetterTeam() const;

    int maxScore;
};

/// Skirmish: a deathmatch with ships that come in waves.
class SkirmishMatchReferee : public DeathmatchMatchReferee {
public:
    SkirmishMatchReferee(Jets jets, GameplayShipsController& ships, int maxScore, GameModeScores rules)
        : DeathmatchMatchReferee(std::move(jets), maxScore, std::move(rules)), ships(ships) {}

    int EvaluateFinalScore(const JetSystemsController& jet) const override;
    void IncrementScoreObjectives(JetSystemsController* jet, bool isOvertime) override;

private:
    GameplayShipsController& ships;
};

/// Free-for-all: everybody fights alone, and the best players win.
class FreeForAllMatchReferee : public MatchReferee {
public:
    FreeForAllMatchReferee(Jets jets, int maxScore, int amountOfWinners, GameModeScores rules)
        : MatchReferee(std::move(jets)),
          rules(std::move(rules)),
          maxScore(maxScore),
          amountOfWinners(amountOfWinners) {}

    /// Always returns the same number of winners. The last ones are Team::None if the match has fewer players.
    std::vector<Team> GetWinnerTeams(float timeLeft) override;
    const Jets& GetPlayersSorted() override;
    int EvaluateFinalScore(const JetSystemsController& jet) const override;

private:
    GameModeScores rules;
    int maxScore, amountOfWinners;
};

}  // namespace Stratolance::Match
