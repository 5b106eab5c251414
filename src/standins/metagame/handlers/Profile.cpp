#include "data/economy/PurchasableData.h"
#include "data/social/NameChange.h"
#include "data/social/TextLengths.h"
#include "engine/base/Log.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/change_flag.pb.h"
#include "protocol/account_match/change_name.pb.h"
#include "protocol/account_match/profile.pb.h"
#include "protocol/account_match/reports.pb.h"
#include "standins/metagame/Clans.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/NeighbourMatches.h"
#include "standins/metagame/PlayedMatches.h"
#include "standins/metagame/PlayerTexts.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

Account& FindPlayer(Request& request, const std::string& playerId) {
    if (Account* player = request.Find(playerId)) return *player;
    throw Refusal(Codes::BadRequest, "There is no player " + playerId);
}

protos::Profile GetProfile(Request& request, const protos::GetProfileArgs& args) {
    const Account& account = FindPlayer(request, args.player_id());
    const protos::AuthenticateResponse& player = account.player;
    protos::Profile profile;
    profile.set_player_id(player.player_id());
    profile.set_player_name(player.player_name());
    profile.set_player_flag_id(player.player_flag_id());
    profile.set_player_xp(player.player_xp());
    profile.set_wins(player.wins());
    profile.set_losses(player.losses());
    profile.set_created_at_unix(player.created_at_unix());
    profile.set_league_index(player.league_index());
    profile.set_has_div_aduz_pass(account.HasDivAduzPass());
    profile.set_div_aduz_pass_renews(player.div_aduz_pass_renews());
    *profile.mutable_aircrafts() = player.aircrafts();
    *profile.mutable_decals() = player.decals();
    EraseIf(*profile.mutable_decals(), &Account::HasRunOut);
    *profile.mutable_paint_jobs() = player.paint_jobs();
    // Everybody with an account here is on the same server as the player who sent the request.
    profile.set_server_id(request.Player().player.server_data().id());
    *profile.mutable_clan() = ClanOf(request, account);
    return profile;
}

/// Returns the player's match history. Neighbours don't play real matches, so theirs are generated.
std::vector<localserver::PlayedMatch> MatchesOf(Request& request, Account& account) {
    auto neighbour = request.database.Run("SELECT 1 FROM account WHERE id = ? AND token IS NULL", account.Id());
    if (neighbour.Next()) return Neighbours::LastMatches(request, account);
    return PlayedMatches::Of(request, account);
}

protos::MatchHistory GetMatchHistory(Request& request, const protos::GetMatchHistoryArgs& args) {
    protos::MatchHistory history;
    for (auto& match : MatchesOf(request, FindPlayer(request, args.player_id()))) {
        *history.add_entries() = match.entry();
    }
    return history;
}

/// Returns the details of a match. Its id begins with that of the player in whose history it is.
protos::EndMatchArgs GetMatchDetails(Request& request, const protos::GetMatchDetailsArgs& args) {
    const std::string playerId = args.match_id().substr(0, args.match_id().find('/'));
    for (auto& match : MatchesOf(request, FindPlayer(request, playerId))) {
        if (match.entry().match_id() == args.match_id()) return match.report();
    }
    throw Refusal(Codes::BadRequest, "There is no match " + args.match_id());
}

bool HasName(Request& request, const std::string& name) {
    return request.Player().player.player_name() == name;
}

/// Does nothing if the player already has this name, for example because the game has repeated the request.
protos::ChangeNameResponse Rename(Request& request, const std::string& name, int64_t price) {
    Account& player = request.Player();
    protos::ChangeNameResponse reply;
    if (HasName(request, name)) return reply;
    reply.set_error_code(CheckName(name, TextLengths::MaxPlayerName));
    if (reply.error_code().empty() && player.Balance(CurrencyType::Hard) < price) {
        reply.set_error_code(Codes::NotEnoughCurrency);
    }
    if (!reply.error_code().empty()) return reply;
    player.Debit(CurrencyType::Hard, price);
    player.player.set_player_name(name);
    player.player.set_name_changes(player.player.name_changes() + 1);
    return reply;
}

protos::ChangeNameResponse ChangeName(Request& request, const protos::ChangeNameArgs& args) {
    if (!HasName(request, args.name()) && request.Player().player.name_changes() >= NameChange::FreeChanges) {
        throw Refusal(Codes::BadRequest, "The player has no free change of name left");
    }
    return Rename(request, args.name(), 0);
}

protos::ChangeNameResponse PurchaseNameChange(Request& request, const protos::ChangeNameArgs& args) {
    const Product* product = request.content.configs.Purchasables().GetProductById(NameChange::ProductId);
    if (!product) throw Refusal(Codes::InvalidProduct, "Names can't be changed");
    return Rename(request, args.name(), product->price.hard);
}

protos::Response ChangeFlag(Request& request, const protos::ChangeFlagArgs& args) {
    if (request.content.collections.flags.GetByCountryCode(args.country_code()).CountryCode() != args.country_code()) {
        throw Refusal(Codes::BadRequest, "There is no such country");
    }
    LeaveStandings(request, request.Player());
    request.Player().player.set_player_flag_id(args.country_code());
    UpdateStandings(request, request.Player());
    return {};
}

/// Writes the report into the log, where the operator finds it.
protos::Response CreateReport(Request& request, const protos::CreateReportArgs& args) {
    if (!request.budget.Allows(&ServerLimits::reports, request.Player().Id())) return {};
    Engine::Log(Engine::LogLevel::Info,
                "[LocalServer] " + request.Player().Id() + " reports " + Protocol::ToText(args));
    return {};
}

}  // namespace

void AddProfileRoutes(Routes& routes) {
    routes.Add("playerHandler.getProfile", GetProfile);
    routes.Add("matchHistory.getMatchHistory", GetMatchHistory);
    routes.Add("matchHistory.getMatchDetails", GetMatchDetails);
    routes.Add("playerHandler.changeName", ChangeName);
    routes.Add("purchaseHandler.purchaseNameChange", PurchaseNameChange);
    routes.Add("playerHandler.changeFlag", ChangeFlag);
    routes.Add("reportsHandler.createReport", CreateReport);
}

}  // namespace Stratolance::Local
