#include <tuple>

#include "data/aircraft/AircraftData.h"
#include "data/game/GameUtils.h"
#include "data/social/ChatPassword.h"
#include "engine/base/Crypto.h"
#include "engine/base/Uuid.h"
#include "engine/base/Version.h"
#include "engine/net/Turns.h"
#include "libs/installation/BuildInfo.h"
#include "protocol/account_match/aircraft_table.pb.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/create_account.pb.h"
#include "protocol/platform/login/HookContainer.h"
#include "protocol/platform/login/authenticate_args.pb.h"
#include "protocol/platform/login/authenticate_response.pb.h"
#include "protocol/platform/login/create_account_args.pb.h"
#include "protocol/platform/login/create_account_response.pb.h"
#include "protocol/platform/store/authenticate_or_create_hook_response.pb.h"
#include "standins/metagame/Clans.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/NeighbourClans.h"
#include "standins/metagame/Neighbours.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

/// Returns the hash of a login token. The database has only the hashes.
std::string TokenHash(std::string_view token) {
    return Engine::Sha256(token);
}

bool IsTokenOf(Request& request, const std::string& playerId, const std::string& token) {
    auto rows = request.database.Run("SELECT token FROM account WHERE id = ?", playerId);
    auto devices = request.database.Run("SELECT 1 FROM device WHERE player = ? AND token = ?", playerId,
                                        Engine::Hex(TokenHash(token)));
    return rows.Next() && (rows.Text(0) == TokenHash(token) || devices.Next());
}

std::string NewToken(Request& request) {
    request.hasSecretReply = true;
    return Engine::Hex(Engine::RandomBytes(32));
}

localserver::AccountRecord NewAccount(const ServerContent& content, const std::string& region) {
    localserver::AccountRecord record;
    protos::AuthenticateResponse& player = *record.mutable_player();
    player.set_player_id(Engine::NewUuid());
    player.set_player_name(GameUtils::GenerateRandomName());
    player.set_player_flag_id(content.collections.flags.GetByCountryCode(region).CountryCode());
    player.set_created_at_unix(UnixNow());
    return record;
}

/// In the new economy, events are scheduled by the days since a start date. Each player's calendar begins with their
/// account. Games that get one replace the event JetRush by JetRushSplitServer, so the old economy deletes it.
void JoinServer(const ServerContent& content, Account& account) {
    if (!content.configs.IsNewEconomyOn()) return account.player.clear_server_data();
    if (account.player.has_server_data()) return;
    protos::SplitServer& server = *account.player.mutable_server_data();
    server.set_id(ServerId);
    server.set_is_active(true);
    server.set_creation_timestamp_unix(account.CreatedAtUnix());
    server.set_liveops_reference_unix(account.CreatedAtUnix());
}

/// Corrects the creation dates of the account and of the neighbours if the clock was ahead at that time. Until those
/// dates, the neighbours would gain no experience, and the new economy would offer no further aircraft.
void CorrectCreation(Request& request, Account& account) {
    constexpr int64_t Week = 7 * Day;
    const localserver::ClockRecord& clock = account.record.clock();
    if (account.CreatedAtUnix() <= UnixNow() || !WasClockAhead(clock, Week)) return;
    // After more than a week of use, it's more likely that the date is right and the clock is behind now.
    if (clock.latest() - account.CreatedAtUnix() > Week) return;
    account.player.set_created_at_unix(clock.set_back_to());
    account.player.clear_server_data();  // JoinServer sets it again
    Neighbours::BeginAnew(request);
}

void GiveStarterKit(Account& account, const ServerContent& content) {
    protos::AuthenticateResponse kit = content.newPlayer;
    google::protobuf::RepeatedPtrField<protos::Aircraft> aircrafts;
    google::protobuf::RepeatedPtrField<protos::Lootbox> lootboxes;
    kit.mutable_aircrafts()->Swap(&aircrafts);
    kit.mutable_lootboxes()->Swap(&lootboxes);
    Protocol::Merge(kit, account.player);
    // The shop offers all new players the bonus for their first purchase, without asking the server.
    account.player.set_first_hard_currency_pack(true);
    account.player.set_first_soft_currency_pack(true);
    for (auto& aircraft : aircrafts) {
        if (!content.configs.Aircrafts().GetAircraftById(aircraft.aircraft_id())) continue;
        account.AddAircraft(aircraft.aircraft_id()).set_selected(aircraft.selected());
    }
    account.FlyKnownAircraft();
    for (auto& box : lootboxes) account.AddLootbox(box.quality());
    account.RefillEnergy();
    account.CatchUp();
}

/// Returns the account as the game gets it at login. Aircraft that the configuration lacks are left out, but stay in
/// the account until it has them again.
protos::AuthenticateResponse DescribePlayer(Request& request, const Account& account) {
    protos::AuthenticateResponse player = account.player;
    EraseIf(*player.mutable_aircrafts(), [&](const protos::Aircraft& one) {
        return !request.content.configs.Aircrafts().GetAircraftById(one.aircraft_id());
    });
    *player.mutable_feature_toggles() = request.content.featureToggles;
    player.mutable_feature_toggles()->mutable_leaderboards();  // games expect it, even if all are off
    *player.mutable_client_config() = request.content.clientConfig;
    *player.mutable_clan() = ClanOf(request, account);
    // The game accepts only items with the same multiplier as this one, so an expired one must go. 1 stands for none.
    if (player.rewards_multiplier().active_until_unix() <= UnixNow()) {
        player.clear_rewards_multiplier();
        player.mutable_rewards_multiplier()->set_multiplier(1);
    }
    // The game offers the club's free trial only to players who never were members.
    if (player.div_aduz_pass_until() == 0) player.set_div_aduz_pass_until(Never);
    return player;
}

/// Both replies have the same fields, but with different numbers.
protos::CreateAccountResponse AsCreateReply(protos::AuthenticateResponse player) {
    protos::CreateAccountResponse reply;
    reply.set_player_id(player.player_id());
    reply.set_player_name(player.player_name());
    reply.set_player_flag_id(player.player_flag_id());
    reply.set_player_hard_currency(player.player_hard_currency());
    reply.set_player_soft_currency(player.player_soft_currency());
    reply.set_player_xp(player.player_xp());
    reply.set_tier(player.tier());
    reply.set_league_index(player.league_index());
    reply.set_created_at_unix(player.created_at_unix());
    reply.mutable_aircrafts()->Swap(player.mutable_aircrafts());
    reply.mutable_consumables()->Swap(player.mutable_consumables());
    reply.mutable_pending_deliveries()->Swap(player.mutable_pending_deliveries());
    reply.mutable_decals()->Swap(player.mutable_decals());
    reply.mutable_lootboxes()->Swap(player.mutable_lootboxes());
    *reply.mutable_player_energy() = player.player_energy();
    *reply.mutable_free_item() = player.free_item();
    *reply.mutable_feature_toggles() = player.feature_toggles();
    *reply.mutable_client_config() = player.client_config();
    if (player.has_server_data()) *reply.mutable_server_data() = player.server_data();
    for (auto& step : player.player_onboarding()) {
        Protocol::Set(*reply.mutable_player_onboarding(), step.key(), step.value());
    }
    for (auto& currency : player.player_currencies()) {
        Protocol::Set(*reply.mutable_player_currencies(), currency.key(), currency.value());
    }
    return reply;
}

std::string WithStore(const Protocol::Message& reply, const Request& request, const Account& player) {
    protos::v1::AuthenticateOrCreateHookResponse store;
    *store.mutable_store_content() = DescribeStore(request, player);
    const Protocol::Message* messages[] = {&reply, &store};
    return Protocol::Marshal(messages);
}

/// Decodes the details that the game sends about itself. All fields are empty if it sends none.
template <class Details>
Details ReadDetails(const std::string& sent) {
    try {
        return Protocol::Unmarshal<Details>(sent).value_or(Details());
    } catch (const std::invalid_argument& error) {
        throw Refusal(Codes::BadRequest, error.what());
    }
}

/// Refuses a login. The game shows its own message about the problem, if it knows the name.
[[noreturn]] void RefuseGame(const char* code, const std::string& reason, const char* problem = "") {
    Engine::Log(Engine::LogLevel::Warning, "[LocalServer] A player can't log in: " + reason);
    throw Refusal(code, reason, {{"problem", problem}});
}

/// Refuses games whose land or aircraft differ from the server's. Every game generates the land by itself: in another
/// version, players would hit rocks that they can't see. With another table of aircraft, they would pay other prices
/// than they are shown.
void CheckGame(const ServerContent& content, const std::string& version, const std::string& loginArguments) {
    const auto theirs = Engine::Version::Parse(version);
    const auto ours = Engine::Version::Parse(Dravo::BuildInfo::AppVersion());
    if (theirs && ours) {
        const auto land = std::tie(theirs->major, theirs->minor), ourLand = std::tie(ours->major, ours->minor);
        const std::string versions = version + ", the server " + Dravo::BuildInfo::AppVersion();
        if (land < ourLand) RefuseGame(Codes::UpdateRequired, "the game is too old. It is " + versions);
        if (land > ourLand)
            RefuseGame(Codes::Maintenance, "this server is older than the game. That is " + versions, "serverOutdated");
    }
    const std::string hash = ReadDetails<protos::AircraftTable>(loginArguments).hash();
    if (hash.empty() || hash == content.aircraftHash) return;
    RefuseGame(Codes::Maintenance, "the game has another content/configuration/aircraftdata.json than the server",
               "otherAircraft");
}

/// The steps that creating an account and logging in share. The account has to be in the database already.
void FinishLogin(Request& request, Account& account, const std::string& token) {
    TakeNoteOfChatBan(request, account);
    JoinServer(request.content, account);
    account.record.set_last_seen(UnixNow());
    SettleRank(request.content, account);
    SettleLeague(request, account);
    request.LogIn(account);
    request.ChangeLobby().chatPasswords[account.Id()] = ChatPassword(token);
    Engine::Log(Engine::LogLevel::Info, account.NameForLog() + " joined from " + request.address);
    FoundNeighbourClans(request);
}

protos::login::CreateAccountResponse CreateAccount(Request& request, const protos::login::CreateAccountArgs& args) {
    const auto game = ReadDetails<protos::CreateAccountArgs>(args.additional_args());
    CheckGame(request.content, game.version(), args.additional_args());
    Account& account = request.Add(NewAccount(request.content, game.locale()));
    GiveStarterKit(account, request.content);
    Neighbours::MoveIn(request, account.player.player_flag_id());
    UpdateStandings(request, account);

    const std::string token = NewToken(request);
    request.Save();
    request.database.Run("UPDATE account SET token = ? WHERE id = ?", TokenHash(token), account.Id());
    FinishLogin(request, account, token);

    protos::login::CreateAccountResponse reply;
    reply.set_id(account.Id());
    reply.set_security_token(token);
    reply.set_additional_payload(WithStore(AsCreateReply(DescribePlayer(request, account)), request, account));
    reply.set_time(UnixNow());
    return reply;
}

protos::login::AuthenticateResponse Authenticate(Request& request, const protos::login::AuthenticateArgs& args) {
    const std::string version = ReadDetails<protos::AuthenticateArgs>(args.additional_args()).version();
    CheckGame(request.content, version, args.additional_args());
    Account& account = CheckIdentity(request, args.id(), args.security_token());
    account.CatchUp();
    account.FlyKnownAircraft();
    ReturnEnergy(request, account);
    request.ChangeLobby().localMatches.erase(account.Id());  // the player's game has restarted
    CorrectCreation(request, account);
    Neighbours::LiveOn(request);
    FinishLogin(request, account, args.security_token());
    AnswerApplications(request, account);
    KeepClanLed(request, account);

    protos::login::AuthenticateResponse reply;
    reply.set_additional_payload(WithStore(DescribePlayer(request, account), request, account));
    reply.set_time(UnixNow());
    // A game repeats a request whose reply it missed, perhaps days later if the laptop was closed meanwhile. This
    // deletes the old replies of all players, because some never log in again.
    request.database.Run("DELETE FROM reply WHERE at < ?", UnixNow() - 7 * Day);
    // The game is told about these only once.
    account.player.clear_deliver_results();
    account.player.clear_league_progress_result();
    return reply;
}

}  // namespace

Account& CheckIdentity(Request& request, const std::string& playerId, const std::string& token) {
    if (!IsTokenOf(request, playerId, token)) {
        Engine::Log(Engine::LogLevel::Warning,
                    "A game from " + request.address + " can't log in, because its account isn't in the database");
        throw Refusal(Codes::NotLoggedIn, "There is no player with this id and token");
    }
    Account* account = request.Find(playerId);
    if (!account) throw Refusal(Codes::NotLoggedIn, "The account can't be read");
    if (account->record.disabled()) throw Refusal(Codes::AccountDeleted, "The account was deleted");
    request.shutOut.Check(playerId);
    Engine::Turns::Current()->CountFor(playerId);
    return *account;
}

bool TakeNoteOfChatBan(Request& request, Account& player) {
    auto ban = request.shutOut.ChatBanOf(player.Id());
    if (!ban) ban = request.shutOut.ChatBanOf(request.address);
    const int64_t until = ban ? ban->until.ToUnixSeconds() : 0;
    const std::string reason = ban ? ban->reason : "";
    protos::AuthenticateResponse& told = player.player;
    if (told.banned_from_chat_until_unix() == until && told.banned_from_chat_abuse_type() == reason) return false;
    told.set_banned_from_chat_until_unix(until);
    told.set_banned_from_chat_abuse_type(reason);
    return true;
}

std::string AddDevice(Request& request, const std::string& playerId) {
    std::string token = NewToken(request);
    request.database.Run("INSERT INTO device(player, token) VALUES(?, ?)", playerId, Engine::Hex(TokenHash(token)));
    return token;
}

LocalServer::Login FindLogin(Request& request, const LocalServer::Login& known) {
    // If that account is deleted or can't be decoded, logging in reports it.
    if (IsTokenOf(request, known.playerId, known.token)) return known;
    std::vector<std::string> ids;
    for (auto rows = request.database.Run("SELECT id FROM account WHERE token IS NOT NULL"); rows.Next();)
        ids.push_back(rows.Text(0));
    const Account* last = nullptr;
    for (const std::string& id : ids) {
        const Account* player = request.Find(id);
        if (player && (!last || player->record.last_seen() > last->record.last_seen())) last = player;
    }
    if (!last || last->record.disabled()) return {};
    return {last->Id(), AddDevice(request, last->Id())};
}

void AddAuthenticationRoutes(Routes& routes) {
    routes.AddForStrangers("authenticationHandler.createAccount", CreateAccount);
    routes.AddForStrangers("authenticationHandler.authenticate", Authenticate);
}

}  // namespace Stratolance::Local
