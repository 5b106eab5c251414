#pragma once

#include <vector>

#include "match/control/MatchEvents.h"
#include "match/control/records/MatchResult.h"
#include "match/control/records/MatchRewards.h"
#include "match/jets/sync/DueActions.h"
#include "match/net/Router.h"

namespace Stratolance::Match {

/// Handles the match server's events. Called at the moment at which the game should show them. Jet indices are always
/// valid.
class IServerEvents {
public:
    virtual void JetDestroyed(const JetDestroyedArgs& args) = 0;
    virtual void JetEvaded(const JetEvadedArgs& args) = 0;
    virtual void JetEnhancementUsed(const JetEnhancementArgs& args) = 0;
    virtual void JetRespawned(const RespawnJetArgs& args, int32_t tick) = 0;
    /// Called with true when an enemy starts to aim missiles at the player, and with false when nobody does any more.
    virtual void AimedAt(bool now) = 0;
    virtual void ShipPartDestroyed(const DamageSource& source) = 0;
    virtual void ShipDestroyed(const ShipDestroyArgs& args) = 0;
    virtual void PlayerDisconnected(int32_t jetIndex) = 0;

    virtual void MatchReported(const MatchResult& result) = 0;
    virtual void ServerEnded() = 0;
    virtual void ForceDisconnected(const std::string& reason) = 0;

    virtual void LootboxGiven(const GiveLootboxArgs& lootbox) = 0;
    virtual void SoftCurrencyGiven(const MatchSoftCurrencyEarnings& earnings) = 0;
    virtual void EnergySet(const SetEnergyArgs& energy) = 0;
    virtual void StratoCupScoreGiven(int32_t points) = 0;
    virtual void BattlePassStatusGiven(const BattlePassStatus& passes) = 0;
    virtual void ExtraRewardsGiven(const SimpleRewardListArgs& rewards) = 0;

protected:
    ~IServerEvents() = default;
};

/// Subscribes to the match server's messages for as long as it exists. Delays events of jets and ships until the game
/// shows the tick at which they happened.
class ServerEvents {
public:
    ServerEvents(Router& router, IServerEvents& target, int jetCount);
    ServerEvents(const ServerEvents&) = delete;
    ServerEvents& operator=(const ServerEvents&) = delete;

    /// Passes on all delayed events up to this tick.
    void RunDue(int32_t tick) { events.Run(tick); }

private:
    template <class T, class Handler>
    void Listen(const char* route, Handler handler);
    template <class T, class Handler>
    void ListenLate(const char* route, Handler handler);
    bool IsJet(int32_t index) const;

    Router& router;
    IServerEvents& target;
    int jetCount;
    Engine::Subscriptions subscriptions;
    DueActions events;
};

}  // namespace Stratolance::Match
