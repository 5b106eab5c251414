#pragma once

#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "match/control/records/MatchResult.h"
#include "match/jets/scene/GameComponent.h"

namespace Stratolance::Match {

/// Counts what a jet has achieved in this match. MatchReferee updates the counts and turns them into points.
class ScoreComponent : public GameComponent<ScoreComponent> {
public:
    /// Set just before a kill is counted if it is the first of the whole match.
    bool firstKill = false;
    /// Index of the jet that got credit for this jet's last destruction. -1 if there is none, or after revenge was
    /// taken.
    int32_t killerJetIndex = -1;

    Engine::Event<> OnIncrementedAssists;
    Engine::Event<> OnIncrementedDeaths;
    /// Passes the streak, whether the kill was revenge, and whether it was the first of the match.
    Engine::Event<int, bool, bool> OnIncrementedKills;
    /// Also raised when the numbers decrease.
    Engine::Event<> OnIncrementedObjectives, OnIncrementedTargets;
    Engine::Event<int> OnTargetAmountChange;

    void IncrementAssists();
    void IncrementDeaths();
    void IncrementKills(Match::KillLog killLog, bool isRevengeKill, bool isOvertime);
    void IncrementObjectives(bool isOvertime);
    void DecrementObjectives();
    void IncrementTargets() { ChangeTargets(1); }
    void DecrementTargets() { ChangeTargets(-1); }
    void SetTargets(int value);
    /// waveIndex starts at 1.
    void IncrementObjectivesByWave(int waveIndex);
    void IncrementEnemyPlanesDestroyedWithMachineGun() { ++enemyPlanesDestroyedWithMachineGun; }
    void IncrementEvadesWithCountermeasure() { ++evadesWithCountermeasure; }
    void IncrementEvadesWithoutCountermeasure() { ++evadesWithoutCountermeasure; }
    void IncrementEnhancementsUsed() { ++enhancementsUsed; }
    void IncrementScorePerMissile(const std::string& missileId) { ++scorePerMissileType[missileId]; }
    /// Call it if the player shouldn't get rewards for the match, for example because they left early.
    void InvalidateMatchScore() { validMatch = false; }

    int Assists() const { return assists; }
    int Deaths() const { return deaths; }
    int Kills() const { return kills; }
    /// Number of times that this jet destroyed the jet that had last destroyed it.
    int RevengeKills() const { return revengeKills; }
    /// Negative for players who only lose objectives, such as the escorts of ships.
    int Objectives() const { return objectives; }
    int Targets() const { return targets; }
    int OvertimeKills() const { return overtimeKills; }
    int OvertimeObjectives() const { return overtimeObjectives; }
    /// Objectives by wave of ships. Index 0 contains their sum.
    const std::vector<int>& ObjectivesByWave() const { return objectivesByWave; }
    int EnemyPlanesDestroyedWithMachineGun() const { return enemyPlanesDestroyedWithMachineGun; }
    int EvadesWithCountermeasure() const { return evadesWithCountermeasure; }
    int EvadesWithoutCountermeasure() const { return evadesWithoutCountermeasure; }
    int EnhancementsUsed() const { return enhancementsUsed; }
    /// Kills by missile id.
    const Counts& ScorePerMissileType() const { return scorePerMissileType; }
    bool ValidMatch() const { return validMatch; }
    const std::vector<Match::KillLog>& KillLog() const { return killLogs; }

    /// Number of kills since the last death, and its highest value in this match.
    int Streak() const { return streak; }
    void SetStreak(int value) { streak = value; }
    int MaxStreak() const { return maxStreak; }
    void SetMaxStreak(int value) { maxStreak = value; }

private:
    void ChangeTargets(int change);

    int assists = 0, deaths = 0, kills = 0, revengeKills = 0, objectives = 0, targets = 0;
    int overtimeKills = 0, overtimeObjectives = 0;
    std::vector<int> objectivesByWave;
    int enemyPlanesDestroyedWithMachineGun = 0;
    int evadesWithCountermeasure = 0, evadesWithoutCountermeasure = 0;
    int enhancementsUsed = 0;
    Counts scorePerMissileType;
    bool validMatch = true;
    std::vector<Match::KillLog> killLogs;
    int streak = 0, maxStreak = 0;
};

}  // namespace Stratolance::Match
