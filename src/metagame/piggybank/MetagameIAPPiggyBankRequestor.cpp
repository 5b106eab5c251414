/*
 * Synchronizes the piggy bank cache with the server. Each request is answered with a complete
 * bank, which replaces the cached one. Success callbacks run after that, except in ClaimFreeBank,
 * where they run before. A tick runner fetches again once the cached bank has expired, and the
 * requests that give no reward share the helper Change.
 */
#include "metagame/piggybank/MetagameIAPPiggyBankRequestor.h"

#include "data/RemoteConfigCollection.h"
#include "data/economy/Reward.h"
#include "data/game/IAPPiggyBankData.h"
#include "engine/world/World.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/piggybank/MetagameIAPPiggyBankCache.h"
#include "metagame/rewards/MetagameRewardApplier.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/iap_piggy_bank.pb.h"

namespace Stratolance {

MetagameIAPPiggyBankRequestor::MetagameIAPPiggyBankRequestor(const MetagameServices& services)
    : MetagameRequestor(services) {
    ticks.AddRunner(*this);
}

// Looks for a successor of an expired bank at most once in 60 seconds: after a look at 100, the
// next one comes at 160 or later. Ticks without a connection or an expired bank don't use up the
// wait, because nextLook is set only just before Get.
void MetagameIAPPiggyBankRequestor::ExecuteOnTick() {
    // The server keeps an expired bank until the player has seen it once more, so a fetch may return the same one.
    constexpr double SecondsBetweenLooks = 60;
    const int timeToExpire = configs.IAPPiggyBanks().TimeToExpireWhenFullInSeconds();
    if (!client.IsConnected() || !caches.iapPiggyBank->IsBankExpired(timeToExpire)) return;
    const double now = Engine::World::Current().Time().UnscaledNow();
    if (now < nextLook) return;
    nextLook = now + SecondsBetweenLooks;
    Get();
}

void MetagameIAPPiggyBankRequestor::Get(OnSuccess<> success, OnFailure failure) {
    auto received = [=, this](const protos::GetIAPPiggyBankResponse& reply) {
        caches.iapPiggyBank->UpdateCache(reply.bank());
        success();
    };
    // One pace serves both the ticks and other callers, so a fetch started by one also holds back
    // the other.
    Fetch<protos::GetIAPPiggyBankResponse>(pace, 2, "metagame.iapPiggyBankHandler.get", protos::Response(), received,
                                           std::move(failure));
}

void MetagameIAPPiggyBankRequestor::ClaimFreeBank(OnSuccess<Reward> success, OnFailure failure) {
    auto claimed = [=, this](const protos::GetIAPPiggyBankResponse& reply) {
        const auto& bank = caches.iapPiggyBank->Bank();
        // The prize is calculated from the cached bank before the reply replaces it: 250 points
        // worth 3 each give 750. Without a bank or a configuration for its level the reward is 0,
        // but success still runs.
        const IAPPiggyBankConfig* level = bank ? configs.IAPPiggyBanks().GetBankConfigByLevel(bank->level) : nullptr;
        Reward reward{.currency = {.hard = level ? bank->GetCurrentPrize(*level) : 0}};
        rewardApplier.ApplyReward(reward, "iapPiggyBank");
        success(reward);
        caches.iapPiggyBank->UpdateCache(reply.bank());  // last, because the caller reports the bank that was opened
    };
    Request<protos::GetIAPPiggyBankResponse>("metagame.iapPiggyBankHandler.claimFreeBank", protos::Response(), claimed,
                                             std::move(failure), {.shouldHandleError = false});
}

void MetagameIAPPiggyBankRequestor::Change(const std::string& route, const Quenza::Body& argument, OnSuccess<> success,
                                           OnFailure failure) {
    // The cache is updated first, so that success already sees the new bank.
    auto changed = [=, this](const protos::GetIAPPiggyBankResponse& reply) {
        caches.iapPiggyBank->UpdateCache(reply.bank());
        success();
    };
    Request<protos::GetIAPPiggyBankResponse>(route, argument, changed, std::move(failure));
}
void MetagameIAPPiggyBankRequestor::ResetBankDueToExpiration() {
    Change("metagame.iapPiggyBankHandler.resetBankDueToExpiration", protos::Response(), {}, {});
}
void MetagameIAPPiggyBankRequestor::AddPoints(int points, OnSuccess<> success, OnFailure failure) {
    protos::AddDeltaPiggyBankArgs args;
    args.set_points(points);
    Change("metagame.iapPiggyBankCheatsHandler.addPoints", args, std::move(success), std::move(failure));
}
void MetagameIAPPiggyBankRequestor::ChangeLevel(int level, OnSuccess<> success, OnFailure failure) {
    protos::ChangeLevelPiggyBankArgs args;
    args.set_level(level);
    Change("metagame.iapPiggyBankCheatsHandler.changeLevel", args, std::move(success), std::move(failure));
}

}  // namespace Stratolance
