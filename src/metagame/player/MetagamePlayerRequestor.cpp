/*
 * Sends account requests for the local player and lookups about other players, and carries the
 * answers into the metagame caches. Where a cache or a flag must change first, the caller's
 * callbacks are wrapped in lambdas that make the change and then call them. A new name reaches the
 * caches only after the server accepts it, while a new flag or an ad reward is written before the
 * request goes out. Onboarding steps need no caller, because the tick sends them when the player
 * cache is marked dirty.
 */
#include "metagame/player/MetagamePlayerRequestor.h"

#include "data/RemoteConfigCollection.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/player/MetagameProfile.h"
#include "protocol/Message.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/change_flag.pb.h"
#include "protocol/account_match/change_name.pb.h"
#include "protocol/account_match/end_match.pb.h"
#include "protocol/account_match/match_history.pb.h"
#include "protocol/account_match/profile.pb.h"
#include "protocol/account_match/update_onboarding.pb.h"
#include "protocol/economy/ads_placement.pb.h"
#include "protocol/economy/new_economy.pb.h"

namespace Stratolance {

// Without this registration ExecuteOnTick wouldn't run, and onboarding steps would wait for an
// explicit UpdateOnboardingSteps.
MetagamePlayerRequestor::MetagamePlayerRequestor(const MetagameServices& services) : MetagameRequestor(services) {
    ticks.AddRunner(*this);
}

void MetagamePlayerRequestor::ChangeName(const std::string& name, OnSuccess<> success, OnFailure failure) {
    // An answer can arrive and still carry a refusal in its error code. That case must return
    // before the caches are touched, since UpdatePlayerName also counts the name change.
    auto answered = [=, this](const protos::ChangeNameResponse& reply) {
        if (!reply.error_code().empty()) return Fail(failure, reply.error_code());
        caches.player->UpdatePlayerName(name);
        if (caches.clan->HasClan()) caches.clan->UpdatePlayerName(caches.player->PlayerId(), name);
        caches.leaderboards->InvalidateAll();
        caches.arena->Invalidate();
        success();
    };
    protos::ChangeNameArgs args;
    args.set_name(name);
    Request<protos::ChangeNameResponse>("metagame.playerHandler.changeName", args, answered, failure);
}

void MetagamePlayerRequestor::ChangeFlag(const std::string& countryCode, OnSuccess<> success, OnFailure failure) {
    // Every BeginFlagChange needs its EndFlagChange, so both the success and the failure callback
    // call it before anything else. The arena cache is invalidated only if the server accepts the
    // flag.
    caches.leaderboards->BeginFlagChange();
    caches.player->UpdatePlayerCountry(countryCode);
    protos::ChangeFlagArgs args;
    args.set_country_code(countryCode);
    auto changed = [=, this] {
        caches.leaderboards->EndFlagChange();
        caches.arena->Invalidate();
        success();
    };
    auto refused = [=, this](const MetagameError& error) {
        caches.leaderboards->EndFlagChange();
        failure(error);
    };
    Request("metagame.playerHandler.changeFlag", args, changed, refused);
}

void MetagamePlayerRequestor::IncreaseHardCurrencyWithAds(int64_t amount, const std::string& placement,
                                                          OnSuccess<> success, OnFailure failure) {
    // The setter takes a whole balance, not a difference: with 120 in the cache and an amount of 5
    // it gets 125. The server is told only the placement, not the amount.
    caches.player->UpdatePlayerHardCurrency(caches.player->HardCurrency() + amount);
    protos::AdsPlacementArgs args;
    args.set_placement(placement);
    Request("metagame.playerHandler.increaseHardCurrencyWithAds", args, std::move(success), std::move(failure));
}

void MetagamePlayerRequestor::UpdateOnboardingSteps(OnSuccess<> success, OnFailure failure) {
    protos::UpdateOnboardingArgs args;
    // Sends the whole map instead of the latest changes, so a repeated request also covers steps
    // from an earlier one that failed.
    for (auto& [step, value] : caches.player->Onboarding()) Protocol::Set(*args.mutable_onboarding(), step, value);
    Request("metagame.playerHandler.updateOnboarding", args, std::move(success), std::move(failure));
}

void MetagamePlayerRequestor::DeleteAccount(OnSuccess<> success, OnFailure failure) {
    Request("metagame.playerHandler.disableAccount", nullptr, std::move(success), std::move(failure));
}

// Requests about any player

void MetagamePlayerRequestor::GetProfile(const std::string& playerId, OnSuccess<MetagameProfile> success,
                                         OnFailure failure) {
    auto received = [success](const protos::Profile& reply) { success(MetagameProfile(reply)); };
    protos::GetProfileArgs args;
    args.set_player_id(playerId);
    Request<protos::Profile>("metagame.playerHandler.getProfile", args, received, std::move(failure));
}

void MetagamePlayerRequestor::GetMatchHistory(const std::string& playerId, OnSuccess<> success, OnFailure failure) {
    // The history goes to the cache under the requested id, and success gets no data. Callers read
    // it with GetMatchHistoryByPlayerId.
    auto received = [=, this](const protos::MatchHistory& reply) {
        caches.player->UpdateMatchHistory(playerId, reply);
        success();
    };
    protos::GetMatchHistoryArgs args;
    args.set_player_id(playerId);
    Request<protos::MatchHistory>("metagame.matchHistory.getMatchHistory", args, received, std::move(failure));
}

void MetagamePlayerRequestor::GetMatchDetails(const std::string& matchId, OnSuccess<protos::EndMatchArgs> success,
                                              OnFailure failure) {
    // The exchange sets the lock and returns its old value in one step. A call during a pending
    // request ends here, and neither of its callbacks is called.
    if (std::exchange(getMatchDetailsLocked, true)) return;
    auto received = [=, this](const protos::EndMatchArgs& reply) {
        // The lock is released before the callback, here and on failure, so that the callback can
        // ask for another match at once.
        getMatchDetailsLocked = false;
        success(reply);
    };
    auto failed = [=, this](const MetagameError& error) {
        getMatchDetailsLocked = false;
        failure(error);
    };
    protos::GetMatchDetailsArgs args;
    args.set_match_id(matchId);
    Request<protos::EndMatchArgs>("metagame.matchHistory.getMatchDetails", args, received, failed,
                                  {.shouldHandleError = false});
}

void MetagamePlayerRequestor::RefreshNewEconomyConfig() {
    if (isNewEconomyUpdated) return;
    auto received = [this](const protos::NewEconomyConfig& reply) {
        configs.UpdateNewEconomyConfig(reply);
        // Set only when the config arrives, so after a failed request the next call tries again.
        isNewEconomyUpdated = true;
    };
    Request<protos::NewEconomyConfig>(
        "metagame.playerHandler.getNewEconomyConfig", protos::Response(), received,
        LogFailure({}, "<PlayerRequestor> Failed to get new economy config details: {0} / {1}"));
}

void MetagamePlayerRequestor::ExecuteOnTick() {
    if (!caches.player->OnboardingDirty() || !client.IsConnected()) return;
    // Cleared before sending, so the next tick doesn't send the same steps again while the answer
    // is pending. A step that marks the cache dirty in the meantime stays marked and goes out on a
    // later tick. Clearing the flag on success instead would lose that mark.
    caches.player->SetOnboardingDirty(false);
    UpdateOnboardingSteps({}, [this](const MetagameError&) { caches.player->SetOnboardingDirty(true); });
}

}  // namespace Stratolance
