/*
 * Changes a jet's counts and tells listeners through events, which run inside the call, after the
 * count that they report has changed.
 */
#include "match/control/score/ScoreComponent.h"

#include <algorithm>

namespace Stratolance::Match {

const Engine::RegisterComponents<ScoreComponent> registered;

void ScoreComponent::IncrementAssists() {
    ++assists;
    OnIncrementedAssists();
}

void ScoreComponent::IncrementDeaths() {
    streak = 0;
    ++deaths;
    OnIncrementedDeaths();
}

void ScoreComponent::IncrementKills(Match::KillLog killLog, bool isRevengeKill, bool isOvertime) {
    killLogs.push_back(std::move(killLog));
    // The streak grows before the comparison: 2 and 2 become 3 and 3. A death resets only the
    // streak.
    maxStreak = std::max(maxStreak, ++streak);
    if (isRevengeKill) ++revengeKills;
    ++kills;
    // firstKill stays set after the match's first kill, so kills == 1 limits the report to that
    // one.
    OnIncrementedKills(streak, isRevengeKill, firstKill && kills == 1);
    if (isOvertime) ++overtimeKills;
}

void ScoreComponent::IncrementObjectives(bool isOvertime) {
    ++objectives;
    OnIncrementedObjectives();
    if (isOvertime) ++overtimeObjectives;
}

void ScoreComponent::DecrementObjectives() {
    --objectives;
    OnIncrementedObjectives();
}

void ScoreComponent::ChangeTargets(int change) {
    targets += change;
    OnIncrementedTargets();
    OnTargetAmountChange(targets);
}

void ScoreComponent::SetTargets(int value) {
    // OnIncrementedTargets isn't raised, since a set value is no gain.
    targets = value;
    OnTargetAmountChange(targets);
}

void ScoreComponent::IncrementObjectivesByWave(int waveIndex) {
    if (waveIndex >= 0 && objectivesByWave.size() <= size_t(waveIndex)) objectivesByWave.resize(size_t(waveIndex) + 1);
    if (waveIndex < 1) return Logger::LogError("ScoreComponent :: Invalid waveIndex {0}", waveIndex);
    // Index 0 is the sum. Wave 2 on an empty list gives 1, 0, 1.
    ++objectivesByWave[0];
    ++objectivesByWave[size_t(waveIndex)];
}

}  // namespace Stratolance::Match
