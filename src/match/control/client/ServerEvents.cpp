/*
 * Turns the match server's messages into calls of an IServerEvents target. The constructor
 * registers one handler for each route, and messages take one of two paths: they reach the target
 * on arrival, or they wait in a queue under the tick at which the game shows them. RunDue empties
 * that queue up to a given tick, so delayed events arrive only if it is called regularly. Events
 * that name a jet by index are dropped when IsJet rejects it.
 */
#include "match/control/client/ServerEvents.h"

#include <limits>

#include "libs/logging/Logger.h"

namespace Stratolance::Match {

/// Calls the handler at once.
template <class T, class Handler>
void ServerEvents::Listen(const char* route, Handler handler) {
    subscriptions += router.RegisterRoute<T>(route, [handler](const Peer&, int, const T& args) { handler(args); });
}

/// Calls the handler when the game shows the other jets as they were at that moment. The handler also gets that tick.
template <class T, class Handler>
void ServerEvents::ListenLate(const char* route, Handler handler) {
    subscriptions += router.RegisterRoute<T>(route, [this, handler](const Peer&, int tick, const T& args) {
        // The sum is formed in double, so a tick near the limit of int32_t can't overflow before
        // it is brought back into that type.
        const int32_t shown = Engine::Saturate<int32_t>(double(tick) + NetConstants::DelayRemote);
        // The action runs after this message handler has returned, so it captures a copy of args
        // instead of the reference.
        events.Add(shown, [handler, args, shown] { handler(args, shown); });
    });
}

ServerEvents::ServerEvents(Router& matchRouter, IServerEvents& eventTarget, int jets)
    : router(matchRouter), target(eventTarget), jetCount(jets) {
    ListenLate<JetDestroyedArgs>("jetDestroyed", [this](auto& args, int32_t) {
        // The index is checked when the event is shown, not when it arrives, so the error for a
        // bad one is logged late too.
        if (IsJet(args.jetIndex)) target.JetDestroyed(args);
    });
    ListenLate<RespawnJetArgs>("respawnJet", [this](auto& args, int32_t tick) {
        if (IsJet(args.jetIndex)) target.JetRespawned(args, tick);
    });
    ListenLate<DamageSource>("shipPartDestroyed", [this](auto& source, int32_t) { target.ShipPartDestroyed(source); });
    ListenLate<ShipDestroyArgs>("shipDestroyed", [this](auto& args, int32_t) { target.ShipDestroyed(args); });

    Listen<JetEvadedArgs>("jetEvaded", [this](auto& args) {
        if (IsJet(args.jetIndex)) target.JetEvaded(args);
    });
    Listen<JetEnhancementArgs>("jetEnhancementUsed", [this](auto& args) {
        if (IsJet(args.jetIndex)) target.JetEnhancementUsed(args);
    });
    Listen<Bool>("aimedAt", [this](auto& now) { target.AimedAt(now.value); });
    Listen<Int>("playerDisconnected", [this](auto& jetIndex) {
        if (IsJet(jetIndex)) target.PlayerDisconnected(jetIndex);
    });

    // The largest tick makes all waiting events due, so a kill that is still delayed reaches the
    // target before the result does.
    Listen<MatchResult>("reportEndMatch", [this](auto& result) {
        // First pass on what decided the match
        RunDue(std::numeric_limits<int32_t>::max());
        target.MatchReported(result);
    });
    Listen<NoPayload>("serverEndMatch", [this](auto&) { target.ServerEnded(); });
    Listen<String>("forceDisconnect", [this](auto& reason) { target.ForceDisconnected(reason); });

    Listen<GiveLootboxArgs>("giveLootbox", [this](auto& lootbox) { target.LootboxGiven(lootbox); });
    Listen<MatchSoftCurrencyEarnings>("giveMatchSoftCurrency",
                                      [this](auto& earnings) { target.SoftCurrencyGiven(earnings); });
    Listen<SetEnergyArgs>("setEnergy", [this](auto& energy) { target.EnergySet(energy); });
    Listen<Int>("giveStratoCupScore", [this](auto& points) { target.StratoCupScoreGiven(points); });
    Listen<BattlePassStatus>("giveBattlePassStatus", [this](auto& passes) { target.BattlePassStatusGiven(passes); });
    Listen<SimpleRewardListArgs>("giveExtraRewards", [this](auto& rewards) { target.ExtraRewardsGiven(rewards); });
}

// With 8 jets, 0 to 7 pass. Other indices are logged, and the caller then skips the event.
bool ServerEvents::IsJet(int32_t index) const {
    if (index >= 0 && index < jetCount) return true;
    Logger::LogError("The match server sent an event about jet {index}, which doesn't exist", index);
    return false;
}

}  // namespace Stratolance::Match
