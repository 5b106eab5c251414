/*
 * Sends cheat requests that change the player's own account on the server. Where the new state is
 * known beforehand (XP, currencies, pass, reward multipliers), the player cache is changed first
 * and the request follows, so the game shows the result without waiting for the answer. Generic
 * currency, server id and unlocking everything leave the caches alone. Switching the account is
 * the one cheat that uses the data of the reply.
 */
#include "libs/clock/AppDateTime.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/player/MetagamePlayerRequestor.h"
#include "metagame/requests/AuthFile.h"
#include "platform/services/metagameconnection/authentication/MetagameAuthenticationClient.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/change_hard_currency.pb.h"
#include "protocol/account_match/change_serverid.pb.h"
#include "protocol/account_match/change_soft_currency.pb.h"
#include "protocol/account_match/change_xp.pb.h"
#include "protocol/account_match/set_ace_club_expiration.pb.h"
#include "protocol/account_match/switch_account.pb.h"
#include "protocol/economy/new_economy.pb.h"

// Cheats of MetagamePlayerRequestor, for testing
namespace Stratolance {

void MetagamePlayerRequestor::GiveGenericCurrency(const std::string& currencyId, int amount, OnSuccess<> success,
                                                  OnFailure failure) {
    // Reuses the message of a purchase, so the amount to give travels in its cost field.
    protos::PurchaseGenericCurrencyInfo args;
    args.set_currency_id(currencyId);
    args.set_cost(amount);
    Request("metagame.playerCheatsHandler.giveGenericCurrency", args, std::move(success), std::move(failure));
}

void MetagamePlayerRequestor::ChangeXP(int64_t xp, OnSuccess<> success, OnFailure failure) {
    // The cache gets the same number as the server, a new total and not a difference.
    caches.player->UpdatePlayerXP(xp);
    protos::ChangeXPArgs args;
    args.set_xp(xp);
    Request("metagame.playerCheatsHandler.changeXP", args, std::move(success), std::move(failure));
}

void MetagamePlayerRequestor::SetDivAduzExpiration(Engine::DateTime end, OnSuccess<> success, OnFailure failure) {
    // The cache takes a duration to add, while the server takes the end date. The duration
    // therefore counts from the end of a running pass, or from now without one. With a pass that
    // ends in 2 days and a wanted end in 5 days, 3 days or 259200 seconds are added.
    Engine::DateTime start =
        caches.player->HasDivAduzPass() ? caches.player->DivAduzPassUntil() : AppDateTime::UtcNow();
    caches.player->AddDivAduzPassTime(int64_t((end - start).TotalSeconds()));
    protos::SetDivAduzExpiration args;
    args.set_expiration_date(end.ToUnixSeconds());
    Request("metagame.playerCheatsHandler.setDivAduzExpiration", args, std::move(success), std::move(failure));
}

void MetagamePlayerRequestor::ChangeHardCurrency(int64_t value, OnSuccess<> success, OnFailure failure) {
    caches.player->UpdatePlayerHardCurrency(value);
    protos::ChangeHardCurrencyArgs args;
    args.set_hard_currency(value);
    Request("metagame.playerCheatsHandler.changeHardCurrency", args, std::move(success), std::move(failure));
}
void MetagamePlayerRequestor::ChangeSoftCurrency(int64_t value, OnSuccess<> success, OnFailure failure) {
    caches.player->UpdatePlayerSoftCurrency(value);
    protos::ChangeSoftCurrencyArgs args;
    args.set_soft_currency(value);
    Request("metagame.playerCheatsHandler.changeSoftCurrency", args, std::move(success), std::move(failure));
}

void MetagamePlayerRequestor::ChangeServerID(int64_t serverId, OnSuccess<> success, OnFailure failure) {
    protos::ChangeServerIdArgs args;
    // The message carries the id as text.
    args.set_server_id(std::to_string(serverId));
    Request("metagame.playerCheatsHandler.changeServerId", args, std::move(success), std::move(failure));
}

void MetagamePlayerRequestor::SwitchAccount(const std::string& playerId, OnSuccess<> success, OnFailure failure) {
    // Runs after this method has returned, so it holds copies of the player id and both callbacks.
    auto answered = [=](const protos::SwitchAccountResponse& reply) {
        // Without a token, the player would lose their own account and get no other.
        if (reply.token().empty()) return Fail(failure, MetagameClientErrors::BadRequest);
        // Must be written before success is called, so that the caller can log in again with the
        // new credentials. The current session and the caches aren't touched here.
        AuthFile::GetAuthFilePersistency().Write(Harrowen::Authentication::Player{playerId, reply.token()});
        success();
    };
    protos::SwitchAccountArgs args;
    args.set_player_id(playerId);
    Request<protos::SwitchAccountResponse>("metagame.playerCheatsHandler.preSwitchAccountStep", args, answered,
                                           failure);
}

void MetagamePlayerRequestor::UnlockAll(OnSuccess<> success, OnFailure failure) {
    Request("metagame.playerCheatsHandler.unlockAll", nullptr, std::move(success), std::move(failure));
}

void MetagamePlayerRequestor::AddRewardsMultiplierDouble5Min(OnSuccess<> success, OnFailure failure) {
    // The request carries neither factor nor duration. Both are implied by the handler's name, so
    // these values have to agree with it.
    caches.player->UpdateRewardsMultiplier(2, Engine::TimeSpan::FromMinutes(5));
    Request("metagame.playerCheatsHandler.addRewardsMultiplierDoubleFor5Minutes", protos::Response(),
            std::move(success), std::move(failure));
}
void MetagamePlayerRequestor::AddRewardsMultiplierTriple1Hour(OnSuccess<> success, OnFailure failure) {
    caches.player->UpdateRewardsMultiplier(3, Engine::TimeSpan::FromHours(1));
    Request("metagame.playerCheatsHandler.addRewardsMultiplierTripleFor1Hour", protos::Response(), std::move(success),
            std::move(failure));
}
void MetagamePlayerRequestor::AddRewardsMultiplierDouble1Hour(OnSuccess<> success, OnFailure failure) {
    caches.player->UpdateRewardsMultiplier(2, Engine::TimeSpan::FromHours(1));
    Request("metagame.playerCheatsHandler.addRewardsMultiplierDoubleFor1Hour", protos::Response(), std::move(success),
            std::move(failure));
}

}  // namespace Stratolance
