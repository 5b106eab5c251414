#pragma once

#include <memory>
#include <span>
#include <vector>

#include "data/progress/ScoreData.h"
#include "match/control/score/ScoreComponent.h"
#include "match/jets/JetSystemsController.h"

namespace protos {
class MatchInfo;
class MatchPlayer;
}  // namespace protos
namespace Stratolance {
struct Gamemode;
}

namespace Stratolance::Match {

class GameplayShipsController;

struct ScoreUtils {
    struct PayloadObjectives {
        int objectives, targets;
    };

    /// Returns the points for this number of kills. Each further kill is worth a little less, down to minKillScore.
    static int EvaluateKillsScore(int kills, const GameModeScores& rules);
    /// Returns the numbers of objectives and targets that earn a player points in payload. Attackers gain an objective
    /// for each ship that they destroy. Defenders start with one for each ship and lose it when the ship is destroyed.
    static PayloadObjectives CalculatePayloadObjectivesAndTargets(const ScoreComponent& score, Team team,
                                                                  int numberOfShips);
};

/// Counts what the jets achieve in a match, and determines points, ranks and winners. Each match has one referee. The
/// counts are stored in the jets' ScoreComponents, so the results are available after the match, too.
class MatchReferee {
public:
    using Jets = std::vector<JetSystemsController*>;

    /// jets must be in the order of jet indices.
    explicit MatchReferee(Jets jets) : jets(std::move(jets)), sortedJets(this->jets) {}
    virtual ~MatchReferee() = default;

    /// Raised when a score has changed that may affect the players' ranks.
    Engine::Event<> ScoresOrderChanged;

    // Results

    /// Returns the winners if the match is over, otherwise an empty list. timeLeft is 0 or less in overtime.
    virtual std::vector<Team> GetWinnerTeams(float timeLeft) = 0;
    /// Returns the winners of a match that ends now, without overtime.
    virtual std::vector<Team> GetWinnerTeamsNow() { return GetWinnerTeams(0); }
    /// Returns the jets, best first. Valid until the next call.
    virtual const Jets& GetPlayersSorted();
    virtual int EvaluateFinalScore(const JetSystemsController& jet) const = 0;
    virtual int EvaluateTeamScore(Team team) const;
    virtual PlayerEndMatchResult BuildEndMatchResult(const JetSystemsController& jet, const protos::MatchPlayer& player,
                                                     bool isWinner) const;
    bool HasFirstKiller() const { return GetFirstKiller() != nullptr; }
    /// Returns the jet with the first kill of the match. Null if there were no kills.
    const JetSystemsController* GetFirstKiller() const;

    // Events of the match. A jet is null if no jet caused the event.

    /// Counts everything that follows from a jet's destruction. killCount is the match's number of kills that players
    /// got credit for.
    void ScoreDestruction(const DamageSource& source, JetSystemsController& target, bool isOvertime, int& killCount,
                          KillLog killLog);
    void IncrementScoreKill(JetSystemsController* killer, JetSystemsController* assistant, JetSystemsController& target,
                            bool isOvertime, int& killCount, KillLog killLog);
    /// Counts a destroyed part of a ship.
    virtual void IncrementScoreTargets(JetSystemsController* jet);
    /// Counts a destroyed ship.
    virtual void IncrementScoreObjectives(JetSystemsController* jet, bool isOvertime);
    void IncrementScoreEnemyPlanesDestroyedWithMachineGun(JetSystemsController* killer);
    void IncrementScoreEvadesWithCountermeasure(JetSystemsController* jet);
    void IncrementScoreEvadesWithoutCountermeasure(JetSystemsController* jet);
    void IncrementScoreEnhancementsUsed(JetSystemsController* jet);
    void IncrementScorePerMissileType(JetSystemsController* jet, const std::string& missileType);

protected:
    /// Returns the sum of all points for a jet.
    int EvaluateScore(const JetSystemsController& jet, const GameModeScores& rules, int objectives, int targets) const;

    /// Null if there is no jet with this index.
    JetSystemsController* JetAt(int32_t jetIndex) const;

    const Jets jets;
    Jets sortedJets;
};

struct MatchRefereeFactory {
    /// Creates the referee for a match's game mode. gamemode must include the match's own changes (see
    /// GamemodeOverride). If the mode is unknown, logs an error and returns null.
    static std::unique_ptr<MatchReferee> CreateMatchReferee(const protos::MatchInfo& matchInfo,
                                                            const Gamemode& gamemode, const Scores& scores,
                                                            MatchReferee::Jets jets, GameplayShipsController& ships);
};

}  // namespace Stratolance::Match
