#pragma once

#include <vector>

#include "match/control/MatchEvents.h"
#include "match/control/records/MatchResult.h"
#include "match/control/records/MatchRewards.h"
#include "match/jets/sync/DueActions.h"
#include "match/net/Router.h"

namespace Stratolance::Match {

/// What a match server tells the games of its players, as it is to be shown: jet indices are those of jets.
class IServerEvents {
public:
    virtual void JetDestroyed(const JetDestroyedArgs& args) = 0;
    virtual void JetEvaded(const JetEvadedArgs& args) = 0;
    virtual void JetEnhancementUsed(const JetEnhancementArgs& args) = 0;
    virtual void JetRespawned(const RespawnJetArgs& args, int32_t tick) = 0;
    /// Somebody's missiles would follow the player, or nobody's any more.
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

/// Listens to the match server for as long as it lives. What happens to jets and ships waits until the game shows that
/// moment.
class ServerEvents {
public:
    ServerEvents(Router& router, IServerEvents& target, int jetCount);
    ServerEvents(const ServerEvents&) = delete;
    ServerEvents& operator=(const ServerEvents&) = delete;

    /// What is shown at this tick or before.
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
