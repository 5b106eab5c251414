#pragma once

#include <string>

#include "match/control/records/MatchData.h"
#include "match/control/records/MatchResult.h"
#include "match/control/records/MatchRewards.h"
#include "match/jets/state/Damage.h"

namespace Stratolance::Match {

class TargetableComponent;

/// What a match needs from the player's account. The default functions do nothing.
class IPlayerAccount {
public:
    virtual ~IPlayerAccount() = default;
    /// Number of battles before this match.
    virtual int TotalBattles() const { return 1; }
    virtual void ConsumePvPEnergy() {}
    /// Sets the remaining energy, as reported by the match server.
    virtual void UpdateEnergy(const SetEnergyArgs& energy) { (void)energy; }
    /// Region of the match servers nearest to the player.
    virtual std::string RegionName() const { return "default"; }
    /// Reports an instant respawn to the metagame server. Called only in matches of type OnlineLocal.
    virtual void InstantRespawn() {}
};

/// Receives events of a match and sends analytics about them. Everything else about the match can be read from
/// MatchControllerClient.
class IMatchAnalytics {
public:
    virtual ~IMatchAnalytics() = default;
    virtual void MatchConnectionSuccess() {}
    virtual void MatchConnectionError() {}
    virtual void MatchStarted() {}
    /// Called every twenty seconds.
    virtual void MatchStatusReport(float framesPerSecond) { (void)framesPerSecond; }
    virtual void MatchAbortDueForceTermination(const std::string& reason) { (void)reason; }
    /// socketError is the operating system's error code; 0 if there is none.
    virtual void PlayerDisconnectedDuringMatch(const std::string& reason, int socketError) {
        (void)reason, (void)socketError;
    }
    virtual void PlayerReceivedServerEndMatch(MatchStatus status) { (void)status; }
    virtual void MatchResults(const MatchResult& result, int dogTags) { (void)result, (void)dogTags; }

    virtual void TargetDestroyed(const DamageSource& source) { (void)source; }
    virtual void PlayerDied(const DamageSource& source) { (void)source; }
    // These receive the consumable's id
    virtual void EnhancementUsed(const std::string& id) { (void)id; }
    virtual void CountermeasureUsed(const std::string& id) { (void)id; }
    virtual void MissileUsed(const std::string& id, TargetableComponent* target) { (void)id, (void)target; }
    virtual void MissileHit(const std::string& id, TargetableComponent* target, const DamageReport& report) {
        (void)id, (void)target, (void)report;
    }
};

}  // namespace Stratolance::Match
