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

    /// Each further kill is worth a little less.
    static int EvaluateKillsScore(int kills, const GameModeScores& rules);
    /// Defenders begin with every ship and lose one after the other.
    static PayloadObjectives CalculatePayloadObjectivesAndTargets(const ScoreComponent& score, Team team,
                                                                  int numberOfShips);
};

/// Turns what happens in a match into counts of the jets that did it, and these into points, places and winners. Match
/// control has one per match. It keeps nothing of its own, so it answers after the match as well.
class MatchReferee {
public:
    using Jets = std::vector<JetSystemsController*>;

    /// By jet index.
    explicit MatchReferee(Jets jets) : jets(std::move(jets)), sortedJets(this->jets) {}
    virtual ~MatchReferee() = default;

    /// A score that may have changed the players' places.
    Engine::Event<> ScoresOrderChanged;

    // Answers

    /// Empty while it is undecided; any others end the match. The time left is 0 or less in overtime.
    virtual std::vector<Team> GetWinnerTeams(float timeLeft) = 0;
    /// The best first. Lasts until the next call.
    virtual const Jets& GetPlayersSorted();
    virtual int EvaluateFinalScore(const JetSystemsController& jet) const = 0;
    virtual int EvaluateTeamScore(Team team) const;
    virtual PlayerEndMatchResult BuildEndMatchResult(const JetSystemsController& jet, const protos::MatchPlayer& player,
                                                     bool isWinner) const;
    bool HasFirstKiller() const { return GetFirstKiller() != nullptr; }
    /// Null when nobody has shot anybody down.
    const JetSystemsController* GetFirstKiller() const;

    // What has happened. Jets are null when it was nobody's doing.

    /// A jet or a part of a ship has lost health. The source may be absent.
    void ScoreDamage(const DamageSource* source, Team targetTeam, const HealthComponent& target, float amount);
    /// Everything that the end of a jet counts for. The counter is the match's, of kills that somebody got credit for.
    void ScoreDestruction(const DamageSource& source, JetSystemsController& target, bool isOvertime, int& killCount,
                          KillLog killLog);
    void IncrementScoreKill(JetSystemsController* killer, JetSystemsController* assistant, JetSystemsController& target,
                            bool isOvertime, int& killCount, KillLog killLog);
    /// A part of a ship was destroyed.
    virtual void IncrementScoreTargets(JetSystemsController* jet);
    /// A whole ship.
    virtual void IncrementScoreObjectives(JetSystemsController* jet, bool isOvertime);
    void IncrementScoreEnemyPlanesDestroyedWithMachineGun(JetSystemsController* killer);
    void IncrementScoreEvadesWithCountermeasure(JetSystemsController* jet);
    void IncrementScoreEvadesWithoutCountermeasure(JetSystemsController* jet);
    void IncrementScoreEnhancementsUsed(JetSystemsController* jet);
    void IncrementScorePerMissileType(JetSystemsController* jet, const std::string& missileType);

protected:
    /// Everything that a jet gets points for.
    int EvaluateScore(const JetSystemsController& jet, const GameModeScores& rules, int objectives, int targets) const;

    /// Null for none of them.
    JetSystemsController* JetAt(int32_t jetIndex) const;

    const Jets jets;
    Jets sortedJets;
};

struct MatchRefereeFactory {
    /// Null, with an error in the log, for an unknown game mode. The game mode is the one with the match's own changes.
    static std::unique_ptr<MatchReferee> CreateMatchReferee(const protos::MatchInfo& matchInfo,
                                                            const Gamemode& gamemode, const Scores& scores,
                                                            MatchReferee::Jets jets, GameplayShipsController& ships);
};

}  // namespace Stratolance::Match
