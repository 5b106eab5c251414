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

protos::MatchHistory GetMatchHistory(Request& request, const protos::GetMatchHistoryArgs& args) {
    protos::MatchHistory history;
    for (auto& match : PlayedMatches::Of(request, FindPlayer(request, args.player_id()))) {
        *history.add_entries() = match.entry();
    }
    return history;
}

/// Returns the details of a match. Its id begins with that of the player in whose history it is.
protos::EndMatchArgs GetMatchDetails(Request& request, const protos::GetMatchDetailsArgs& args) {
    const std::string playerId = args.match_id().substr(0, args.match_id().find('/'));
    for (auto& match : PlayedMatches::Of(request, FindPlayer(request, playerId))) {
        if (match.entry().match_id() == args.match_id()) return match.report();
    }
    throw Refusal(Codes::BadRequest, "There is no match " + args.match_id());
}

bool HasName(Request& request, const std::string& name) {
    return request.Player().player.player_name() == name;
}

/// Shows the player's clan their new name or flag. Those who change them very often are shown later, with other news.
void TellClanOfLooks(Request& request) {
    const StoredClan clan(request, request.Player().player.clan_id());
    if (clan && request.budget.Allows(&ServerLimits::news, request.Player().Id())) clan.PushToMembers({});
}

/// Does nothing if the player already has this name, for example because the game has repeated the request.
protos::ChangeNameResponse Rename(Request& request, const std::string& name, const Price& price) {
    Account& player = request.Player();
    protos::ChangeNameResponse reply;
    if (HasName(request, name)) return reply;
    reply.set_error_code(CheckName(name, TextLengths::MaxPlayerName));
    if (reply.error_code().empty() && !player.CanPay(price)) {
        reply.set_error_code(Codes::NotEnoughCurrency);
    }
    if (!reply.error_code().empty()) return reply;
    player.Pay(price);
    player.player.set_player_name(name);
    player.player.set_name_changes(player.player.name_changes() + 1);
    TellClanOfLooks(request);
    return reply;
}

protos::ChangeNameResponse ChangeName(Request& request, const protos::ChangeNameArgs& args) {
    if (!HasName(request, args.name()) && request.Player().player.name_changes() >= NameChange::FreeChanges) {
        throw Refusal(Codes::BadRequest, "The player has no free change of name left");
    }
    return Rename(request, args.name(), Price());
}

protos::ChangeNameResponse PurchaseNameChange(Request& request, const protos::ChangeNameArgs& args) {
    const Product* product = request.content.configs.Purchasables().GetProductById(NameChange::ProductId);
    if (!product) throw Refusal(Codes::InvalidProduct, "Names can't be changed");
    return Rename(request, args.name(), product->price);
}

/// Accepts the codes of all flags, and any other two letters: other games write the codes in capital letters, and may
/// have more flags.
bool IsCountryCode(const FlagCollection& flags, std::string_view code) {
    const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
    return (code.size() == 2 && std::ranges::all_of(code, isLetter)) ||
           flags.GetByCountryCode(code).CountryCode() == code;
}

protos::Response ChangeFlag(Request& request, const protos::ChangeFlagArgs& args) {
    if (!IsCountryCode(request.content.collections.flags, args.country_code())) {
        throw Refusal(Codes::BadRequest, "There is no such country");
    }
    LeaveStandings(request, request.Player());
    request.Player().player.set_player_flag_id(args.country_code());
    UpdateStandings(request, request.Player());
    TellClanOfLooks(request);
    return {};
}

/// Returns the member of an object if it is a text, otherwise an empty one.
std::string TextOf(const Engine::Json& object, const char* name) {
    const auto found = object.is_object() ? object.find(name) : object.end();
    return found != object.end() && found->is_string() ? found->get<std::string>() : "";
}

struct ReportedMessage {
    std::string playerId, text;
    /// False if only the player who reports it says so.
    bool isStored = false;
};

/// Finds the sender and the text of a reported chat message. The report contains them, too, but a hostile game could
/// name an innocent player, so it is only used for messages that aren't stored, such as those of parties.
ReportedMessage FindMessage(Request& request, const protos::CreateReportArgs& args) {
    const std::string& id = args.reported_entity_id();
    for (auto rows = request.database.Run("SELECT payload FROM chat WHERE instr(payload, ?)", id); rows.Next();) {
        const Engine::Json message = Engine::ParseJson(rows.Text(0));
        if (TextOf(message, "id") != id || !message.contains("player")) continue;
        return {TextOf(message["player"], "publicID"), TextOf(message, "message"), true};
    }
    try {
        const Engine::Json told = Engine::ParseJson(args.metadata());
        return {TextOf(told, "PlayerId"), TextOf(told, "MessageText")};
    } catch (const Engine::JsonError&) {
        return {};
    }
}

/// Describes who or what was reported, so that the operator can ban the right player.
std::string DescribeReported(Request& request, const protos::CreateReportArgs& args) {
    const std::string& id = args.reported_entity_id();
    if (args.entity_type() == protos::ClanEntity) {
        StoredClan clan(request, id);
        return clan ? "the clan " + clan.Clan().name() : "an unknown clan";
    }
    const bool isMessage = args.entity_type() == protos::ChatMessageEntity;
    const ReportedMessage message = isMessage ? FindMessage(request, args) : ReportedMessage{id, ""};
    const Account* player = request.Find(message.playerId);
    const std::string name = player ? player->NameForLog() : "an unknown player";
    if (!isMessage) return name;
    return name + (message.isStored ? ", who wrote " : ", who is said to have written ") +
           Engine::JsonText(message.text) + ",";
}

/// Writes the report into the log, where the operator finds it.
protos::Response CreateReport(Request& request, const protos::CreateReportArgs& args) {
    if (!request.budget.Allows(&ServerLimits::reports, request.Player().Id())) return {};
    // What the player wrote is quoted, so that it can't look like another line of the log.
    Engine::Log(Engine::LogLevel::Info, request.Player().NameForLog() + " reports " + DescribeReported(request, args) +
                                            " for " + protos::Reason_Name(args.reason()) + ": " +
                                            Engine::JsonText(args.message()));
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
