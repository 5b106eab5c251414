/*
 * A player's bank collects points, notes when it became full, and is emptied either by being
 * opened for a prize or by expiring. Its state is the piggy_bank message in the account's record:
 * the level picks the configuration, and a full_at of 0 means that the bank isn't full yet.
 * AddPiggyBankPoints sets full_at, IsExpired reads it, and ResetBank and OpenPiggyBank clear it so
 * that the next filling can begin. The routes answer with a copy of the stored bank, made by
 * BankReply.
 */
#include "data/game/IAPPiggyBankData.h"
#include "protocol/account_match/base.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

protos::GetIAPPiggyBankResponse BankReply(Account& player) {
    protos::GetIAPPiggyBankResponse reply;
    player.record.mutable_piggy_bank()->set_player_id(player.Id());
    *reply.mutable_bank() = player.record.piggy_bank();
    // Only the copy gets Never. The stored 0 has to stay, because IsExpired and AddPiggyBankPoints
    // take it to mean "not full".
    if (reply.bank().full_at() == 0) reply.mutable_bank()->set_full_at(Never);
    return reply;
}

bool IsExpired(const Request& request, const protos::IAPPiggyBank& bank) {
    const int patience = request.content.configs.IAPPiggyBanks().TimeToExpireWhenFullInSeconds();
    // With full_at 1000 and a patience of 600, the bank is still kept at 1600 and has expired at
    // 1601.
    return bank.full_at() != 0 && bank.full_at() + patience < UnixNow();
}

protos::GetIAPPiggyBankResponse GetBank(Request& request, const protos::Response&) {
    return BankReply(request.Player());
}

/// Empties a full bank that the player didn't open in time. The game requests this after it has shown the bank a last
/// time.
protos::GetIAPPiggyBankResponse ResetBank(Request& request, const protos::Response&) {
    protos::IAPPiggyBank& bank = *request.Player().record.mutable_piggy_bank();
    // The server's own time decides, so a request that comes too early gets the unchanged bank
    // back. The level stays in either case.
    if (IsExpired(request, bank)) {
        bank.clear_points();
        bank.clear_full_at();
    }
    return BankReply(request.Player());
}

/// Opens the first bank, which costs nothing.
protos::GetIAPPiggyBankResponse ClaimFreeBank(Request& request, const protos::Response&) {
    protos::IAPPiggyBank& bank = *request.Player().record.mutable_piggy_bank();
    const auto* config = request.content.configs.IAPPiggyBanks().GetBankConfigByLevel(bank.level());
    // OpenPiggyBank checks neither the price nor the points, so both have to be checked before it
    // is called. An empty sku marks a free bank.
    if (!config || !config->sku.empty() || bank.points() < config->pointsMinAmount) {
        throw Refusal(Codes::BadRequest, "The bank isn't free, or not full enough");
    }
    OpenPiggyBank(request, request.Player());
    return BankReply(request.Player());
}

}  // namespace

void AddPiggyBankPoints(const Request& request, Account& player, int points) {
    protos::IAPPiggyBank& bank = *player.record.mutable_piggy_bank();
    const auto* config = request.content.configs.IAPPiggyBanks().GetBankConfigByLevel(bank.level());
    if (!config) return;
    bank.set_points(std::min(bank.points() + points, config->pointsMaxAmount));
    // The time is set only once per filling. Points that arrive later must not move it, or the
    // bank would never expire for somebody who keeps playing.
    if (bank.full_at() == 0 && bank.points() >= config->pointsMaxAmount) bank.set_full_at(UnixNow());
}

protos::Rewards OpenPiggyBank(const Request& request, Account& player) {
    protos::IAPPiggyBank& bank = *player.record.mutable_piggy_bank();
    const IAPPiggyBankData& banks = request.content.configs.IAPPiggyBanks();
    protos::Rewards prize;
    // Without a configuration, or with a maximum of 0 that can't be divided by, the prize stays
    // empty, but the bank is still emptied below.
    if (auto config = banks.GetBankConfigByLevel(bank.level()); config && config->pointsMaxAmount > 0) {
        // A player who paid gets at least the minimum, even if another device opened the bank first.
        const int points = std::min(std::max(bank.points(), config->pointsMinAmount), config->pointsMaxAmount);
        prize.set_hard(points * (config->hardCurrencyPrizeMax / config->pointsMaxAmount));
    }
    player.Grant(prize);
    // At the last level there is no next configuration, so that level repeats.
    if (banks.GetBankConfigByLevel(bank.level() + 1)) bank.set_level(bank.level() + 1);
    bank.clear_points();
    bank.clear_full_at();
    return prize;
}

void KeepPiggyBank(const ServerContent&, Account& player, const PlayersClock& clock) {
    protos::IAPPiggyBank& bank = *player.record.mutable_piggy_bank();
    // IsExpired compares full_at with the server's time, so a value ahead of it would keep a full
    // bank longer than intended.
    bank.set_full_at(clock.NotAhead(bank.full_at()));
}

void AddPiggyBankTests(Routes& routes) {
    routes.Add(
        "iapPiggyBankCheatsHandler.addPoints", +[](Request& request, const protos::AddDeltaPiggyBankArgs& args) {
            AddPiggyBankPoints(request, request.Player(), args.points());
            return BankReply(request.Player());
        });
    routes.Add(
        "iapPiggyBankCheatsHandler.changeLevel", +[](Request& request, const protos::ChangeLevelPiggyBankArgs& args) {
            request.Player().record.mutable_piggy_bank()->set_level(args.level());
            return BankReply(request.Player());
        });
}

void AddPiggyBankRoutes(Routes& routes) {
    routes.Add("iapPiggyBankHandler.get", GetBank);
    routes.Add("iapPiggyBankHandler.resetBankDueToExpiration", ResetBank);
    routes.Add("iapPiggyBankHandler.claimFreeBank", ClaimFreeBank);
}

}  // namespace Stratolance::Local
