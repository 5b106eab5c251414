#pragma once

#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "match/control/records/MatchResult.h"
#include "match/jets/scene/GameComponent.h"

namespace Stratolance::Match {

/// What a jet has achieved in this match; counts only, which the referee turns into points. Match control writes it.
class ScoreComponent : public GameComponent<ScoreComponent> {
public:
    /// Set just before its kill is counted, for the first one of the whole match.
    bool firstKill = false;
    /// The jet that got credit for its last end and was not punished yet; -1 for none.
    int32_t killerJetIndex = -1;

    Engine::Event<> OnIncrementedAssists;
    Engine::Event<> OnIncrementedDeaths;
    /// The streak, whether it is revenge, and whether it is the first kill of the match.
    Engine::Event<int, bool, bool> OnIncrementedKills;
    /// Also when they become fewer.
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
    /// The first wave is 1.
    void IncrementObjectivesByWave(int waveIndex);
    void IncrementEnemyPlanesDestroyedWithMachineGun() { ++enemyPlanesDestroyedWithMachineGun; }
    void IncrementEvadesWithCountermeasure() { ++evadesWithCountermeasure; }
    void IncrementEvadesWithoutCountermeasure() { ++evadesWithoutCountermeasure; }
    void IncrementEnhancementsUsed() { ++enhancementsUsed; }
    /// As a share of the health that the target has when it is whole.
    void AddDamage(float share) { damage += share; }
    void IncrementScorePerMissile(const std::string& missileId) { ++scorePerMissileType[missileId]; }
    /// The match doesn't count for this jet any more.
    void InvalidateMatchScore() { validMatch = false; }

    int Assists() const { return assists; }
    int Deaths() const { return deaths; }
    int Kills() const { return kills; }
    /// Of the jet that had last killed this one.
    int RevengeKills() const { return revengeKills; }
    /// Below 0 for those who only lose them.
    int Objectives() const { return objectives; }
    int Targets() const { return targets; }
    int OvertimeKills() const { return overtimeKills; }
    int OvertimeObjectives() const { return overtimeObjectives; }
    /// By wave of ships; the first entry is their sum.
    const std::vector<int>& ObjectivesByWave() const { return objectivesByWave; }
    int EnemyPlanesDestroyedWithMachineGun() const { return enemyPlanesDestroyedWithMachineGun; }
    int EvadesWithCountermeasure() const { return evadesWithCountermeasure; }
    int EvadesWithoutCountermeasure() const { return evadesWithoutCountermeasure; }
    int EnhancementsUsed() const { return enhancementsUsed; }
    /// Done to enemies, in whole jets and parts of ships.
    float Damage() const { return damage; }
    /// Kills by missile id.
    const Counts& ScorePerMissileType() const { return scorePerMissileType; }
    bool ValidMatch() const { return validMatch; }
    const std::vector<Match::KillLog>& KillLog() const { return killLogs; }

    /// Kills since the last death, and the most that it was.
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
    float damage = 0;
    Counts scorePerMissileType;
    bool validMatch = true;
    std::vector<Match::KillLog> killLogs;
    int streak = 0, maxStreak = 0;
};

}  // namespace Stratolance::Match
