#pragma once

#include <string>

#include "match/control/records/MatchData.h"
#include "match/control/records/MatchResult.h"
#include "match/control/records/MatchRewards.h"
#include "match/jets/state/Damage.h"

namespace Stratolance::Match {

class TargetableComponent;

/// What a match asks of its player's account and tells it. By itself it is nobody's.
class IPlayerAccount {
public:
    virtual ~IPlayerAccount() = default;
    /// Before this match.
    virtual int TotalBattles() const { return 1; }
    virtual void ConsumePvPEnergy() {}
    /// What the match server says is left.
    virtual void UpdateEnergy(const SetEnergyArgs& energy) { (void)energy; }
    /// Where the match servers stand that are nearest to him.
    virtual std::string RegionName() const { return "default"; }
    /// Tells the metagame server of one in a match that it has assigned.
    virtual void InstantRespawn() {}
};

/// Whoever counts what happens in matches. All facts of the match itself stand in the MatchControllerClient.
class IMatchAnalytics {
public:
    virtual ~IMatchAnalytics() = default;
    virtual void MatchConnectionSuccess() {}
    virtual void MatchConnectionError() {}
    virtual void MatchStarted() {}
    /// Every twenty seconds.
    virtual void MatchStatusReport(float framesPerSecond) { (void)framesPerSecond; }
    virtual void MatchAbortDueForceTermination(const std::string& reason) { (void)reason; }
    /// The error is the operating system's; 0 when it reported none.
    virtual void PlayerDisconnectedDuringMatch(const std::string& reason, int socketError) {
        (void)reason, (void)socketError;
    }
    virtual void PlayerReceivedServerEndMatch(MatchStatus status) { (void)status; }
    virtual void MatchResults(const MatchResult& result, int dogTags) { (void)result, (void)dogTags; }

    virtual void TargetDestroyed(const DamageSource& source) { (void)source; }
    virtual void PlayerDied(const DamageSource& source) { (void)source; }
    // With the consumable's id
    virtual void EnhancementUsed(const std::string& id) { (void)id; }
    virtual void CountermeasureUsed(const std::string& id) { (void)id; }
    virtual void MissileUsed(const std::string& id, TargetableComponent* target) { (void)id, (void)target; }
    virtual void MissileHit(const std::string& id, TargetableComponent* target, const DamageReport& report) {
        (void)id, (void)target, (void)report;
    }
};

}  // namespace Stratolance::Match
