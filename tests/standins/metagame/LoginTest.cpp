/*
 * Drives a metagame server inside the test process and checks how it answers new games, old games,
 * banned players, wrong tokens, linked identities and requests for configurations. NewPlayer
 * returns a client that is logged in and knows its id and token, while `Client{*this, {}, {}}` is
 * a stranger with neither. Requests go out by route name: Ask decodes the answer, and ErrorOf
 * returns the error code, which is empty on success. Change gives a test direct access to accounts
 * and the database. The clock `now`, the `database` path and `metagame` belong to the fixture, so
 * a new path has an effect only after the server has been started again.
 */
#include <gmock/gmock.h>

#include "data/economy/EnergyData.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Version.h"
#include "libs/installation/BuildInfo.h"
#include "protocol/account_match/aircraft_table.pb.h"
#include "protocol/account_match/create_account.pb.h"
#include "protocol/account_match/profile.pb.h"
#include "protocol/account_match/reports.pb.h"
#include "protocol/platform/account_recovery/associate_account_response.pb.h"
#include "protocol/platform/account_recovery/associate_account_to_player_args.pb.h"
#include "protocol/platform/account_recovery/dissociate_account_from_player_args.pb.h"
#include "protocol/platform/account_recovery/get_player_by_provider_args.pb.h"
#include "protocol/platform/account_recovery/player_info_response.pb.h"
#include "protocol/platform/account_recovery/simple_response.pb.h"
#include "protocol/platform/configuration/get_configs_args.pb.h"
#include "protocol/platform/configuration/get_configs_response.pb.h"
#include "protocol/platform/store/authenticate_or_create_hook_response.pb.h"
#include "standins/metagame/ChatGuests.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/ShutOut.h"
#include "standins/metagame/Support.h"

namespace Stratolance::Local {
namespace {

using LoginTest = MetagameTest;

TEST_F(LoginTest, ANewPlayerCanBegin) {
    Client client = NewPlayer();
    const protos::AuthenticateResponse player = client.LogIn();
    EXPECT_TRUE(Engine::IsUuid(player.player_id()));
    // The client has kept the id from the creation of the account, so this fails if the login
    // opens or creates a different one.
    EXPECT_EQ(player.player_id(), client.playerId);
    // ASSERT, not EXPECT, because the next lines read element 0, which doesn't exist in an empty
    // list.
    ASSERT_EQ(player.aircrafts_size(), 1);
    EXPECT_TRUE(player.aircrafts(0).selected());
    EXPECT_EQ(player.aircrafts(0).upgrades_size(), 5);
    EXPECT_GT(player.player_soft_currency(), 0);
    EXPECT_EQ(player.player_energy().charges(), metagame->Content().configs.Energy().MaxCharges());
    ASSERT_EQ(player.lootboxes_size(), 1);
    EXPECT_FALSE(player.lootboxes(0).lootbox_id().empty());
    EXPECT_FALSE(player.free_item().type().empty());
    EXPECT_TRUE(player.feature_toggles().leaderboards().league());
    EXPECT_GT(player.client_config().gamemodes().modes_size(), 0);
    EXPECT_EQ(player.rewards_multiplier().multiplier(), 1);
    EXPECT_TRUE(player.first_hard_currency_pack()) << "the shop promises a bonus for it";
    EXPECT_TRUE(player.first_soft_currency_pack());
}

TEST_F(LoginTest, ThePlayersOwnCalendarEndsWithTheNewEconomy) {
    // The account has to be in a file, since the loop below replaces the server three times and
    // logs the same client in each time.
    database = world.Options().data / "accounts.db";
    StartMetagame();
    Client client = NewPlayer();
    // The profile is on, off and on again. The third pass shows that a login without server data
    // leaves nothing behind that would hold it back later.
    for (const char* profile : {"new-economy", "", "new-economy"}) {
        metagame.emplace(database, profile);
        // `*profile` is the first character, so the comparison is false just for the empty string:
        // server data is expected in the first and third pass, not in the second.
        EXPECT_EQ(client.LogIn().has_server_data(), *profile != 0) << profile;
    }
}

TEST_F(LoginTest, TheLoginReportsAChatBan) {
    const std::filesystem::path file = world.Options().data / "shut-out.txt";
    metagame.emplace(database, std::string_view(), ServerLimits(), file);
    Client client = NewPlayer(), other = NewPlayer();
    // The result says whether the player still has to be told of a chat ban: false without a ban,
    // true once the file has been read, and false again after the login below has told them.
    EXPECT_FALSE(metagame->TakeNoteOfChatBan(client.playerId, ""));
    // A line holds the first eight characters of the id, the end of the ban, the word for its kind
    // and a reason. The second space before the reason must not become part of it, as the
    // comparison below shows.
    Engine::ReplaceFile(file, client.playerId.substr(0, 8) + " 2024-03-05 chat  spam and insults\n");
    ASSERT_TRUE(metagame->shutOut.Refresh());
    EXPECT_TRUE(metagame->TakeNoteOfChatBan(client.playerId, ""));
    const protos::AuthenticateResponse told = client.LogIn();
    EXPECT_EQ(told.banned_from_chat_until_unix(), 1'709'596'800);
    EXPECT_EQ(told.banned_from_chat_abuse_type(), "spam and insults");
    EXPECT_FALSE(metagame->TakeNoteOfChatBan(client.playerId, "")) << "the login has reported it";
    EXPECT_EQ(other.LogIn().banned_from_chat_until_unix(), 0);
    // The ban ends when its day begins in UTC: 2024-03-05 is day 19787 since 1970, and 19787 *
    // 86400 = 1709596800. A week later the line is still in the file but has run out.
    now += 7 * 86400;
    EXPECT_EQ(client.LogIn().banned_from_chat_until_unix(), 0);
    ChatGuests guests(*metagame);
    // The second argument is a moment in the past, as the clock is already beyond the ban. One
    // second before the end still counts as banned, the end itself doesn't.
    EXPECT_TRUE(guests.Hides(client.playerId, 1'709'596'799)) << "the insults stay hidden";
    EXPECT_FALSE(guests.Hides(client.playerId, 1'709'596'800));
    EXPECT_FALSE(guests.Hides(other.playerId, 1'709'596'799));
}

TEST_F(LoginTest, RefusesGamesOfOtherVersions) {
    const auto ours = Engine::Version::Parse(Dravo::BuildInfo::AppVersion()).value();
    // Builds versions by their distance from our own, so that the table needs no change when the
    // version is raised. If ours were 2.5.1, the rows would be 2.5.1, 2.5.2, nothing, 2.4.6, 1.8.1
    // and 2.6.1.
    const auto version = [&](int major, int minor, int patch) {
        return Engine::Format("{0}.{1}.{2}", ours.major + major, ours.minor + minor, ours.patch + patch);
    };
    // The patch number is ignored, and so is a missing version. An older game must update, even if
    // a smaller number in it is higher, as in 1.8.1 against 2.5.1. A newer game is told to wait,
    // because here it is the server that is behind.
    const std::pair<std::string, const char*> games[] = {
        {version(0, 0, 0), ""},
        {version(0, 0, 1), ""},
        {"", ""},
        {version(0, -1, 5), Codes::UpdateRequired},
        {version(-1, 3, 0), Codes::UpdateRequired},
        {version(0, 1, 0), Codes::Maintenance},
    };
    Client client = NewPlayer();
    for (auto& [game, answer] : games) {
        protos::AuthenticateArgs known;
        known.set_version(game);
        protos::login::AuthenticateArgs login;
        login.set_id(client.playerId);
        login.set_security_token(client.token);
        // Marshal takes an array of pointers to messages. The array is used again for the second
        // request below, which is possible because the first one has been encoded by then.
        const Protocol::Message* one[] = {&known};
        login.set_additional_args(Protocol::Marshal(one));
        EXPECT_EQ(client.ErrorOf("authenticationHandler.authenticate", login), answer) << game;

        protos::CreateAccountArgs unknown;
        unknown.set_version(game);
        one[0] = &unknown;
        protos::login::CreateAccountArgs beginning;
        beginning.set_additional_args(Protocol::Marshal(one));
        // Creating an account follows the same table as logging in. The parentheses around the
        // client are needed because the preprocessor would otherwise take the commas between the
        // braces for separators of macro arguments.
        EXPECT_EQ((Client{*this, {}, {}}.ErrorOf("authenticationHandler.createAccount", beginning)), answer) << game;
    }
}

TEST_F(LoginTest, RefusesGamesWithOtherAircraftData) {
    Client client = NewPlayer();
    // A game that sends no hash is let in, as is one with the hash of the server's content. A
    // different hash means that both sides would calculate with different aircraft, and is refused
    // although id and token are right.
    const std::pair<std::string, const char*> tables[] = {
        {"", ""}, {metagame->Content().aircraftHash, ""}, {"another", Codes::Maintenance}};
    for (const auto& [hash, answer] : tables) {
        protos::AircraftTable table;
        table.set_hash(hash);
        protos::login::AuthenticateArgs login;
        login.set_id(client.playerId);
        login.set_security_token(client.token);
        const Protocol::Message* one[] = {&table};
        login.set_additional_args(Protocol::Marshal(one));
        EXPECT_EQ(client.ErrorOf("authenticationHandler.authenticate", login), answer) << hash;
    }
}

TEST_F(LoginTest, BansWorkDespiteMistakesInTheFile) {
    const std::filesystem::path file = world.Options().data / "shut-out.txt";
    // The mark needs a string literal of its own. A hexadecimal escape takes in all the
    // hexadecimal digits that follow, so in one literal the 7 of the first id would become part of
    // \xBF.
    Engine::ReplaceFile(file,
                        "\xEF\xBB\xBF"
                        "7c9e6679 2099-01-01\n"               // behind a mark that some editors write
                        "8f14e45\n"                           // too short
                        "8f14e45g 2099-01-01\n"               // has a letter that isn't part of any id
                        "0A1B2C3D 2099-31-01 Chat insults\n"  // not a date
                        "192.168.2.0/24\n"                    // not one address
                        "192.168.1.7 2099-01-31 cheats\n");
    const ShutOut shutOut(file);
    EXPECT_TRUE(shutOut.BanOf("7c9e6679-1"));
    // The id in question begins with the seven characters that the short line and the line with
    // the g have in common with it. Neither may count as a ban.
    EXPECT_FALSE(shutOut.BanOf("8f14e45f-1"));
    EXPECT_FALSE(shutOut.BanOf("0a1b2c3d-1"));
    // The unreadable date doesn't cost the line its meaning: it remains a chat ban and not a full
    // one, "Chat" and the id match in spite of their capitals, and the date doesn't get into the
    // reason.
    ASSERT_TRUE(shutOut.ChatBanOf("0a1b2c3d-1"));
    EXPECT_EQ(shutOut.ChatBanOf("0a1b2c3d-1")->reason, "insults");
    EXPECT_TRUE(shutOut.BanOf("192.168.1.7"));
    // The operator has to learn which line had no effect, so the log quotes it. Reading went on
    // after it, or the address in the last line wouldn't be banned.
    EXPECT_THAT(log.Take(), testing::Contains(testing::HasSubstr("192.168.2.0/24")));
}

TEST_F(LoginTest, BansStayWhileTheirFileIsOutOfReach) {
    const std::filesystem::path folder = world.Options().data / "bans", file = folder / "shut-out.txt";
    std::filesystem::create_directories(folder);
    Engine::ReplaceFile(file, "7c9e6679\n");
    ShutOut shutOut(file);
    // Moves the folder away with the file in it, which frees its path for a link that leads to
    // itself. Looking up the file then ends in an error other than "not found".
    std::filesystem::rename(folder, folder.string() + "-moved");
    std::filesystem::create_symlink(folder, folder);  // as if a disk failed: the file can neither be found nor missed
    EXPECT_FALSE(shutOut.Refresh());
    // A refresh that fails keeps the list read before. With an empty list instead, everybody who
    // is banned could come back for as long as the disk is out of order.
    EXPECT_TRUE(shutOut.BanOf("7c9e6679-1"));
    EXPECT_THAT(log.Take(), testing::Contains(testing::HasSubstr("may not read")));
    // This removes the link, not the folder that was moved. From now on the file is plainly
    // missing, which is a valid state: the refresh succeeds and the list is empty.
    std::filesystem::remove(folder);
    EXPECT_TRUE(shutOut.Refresh());
    EXPECT_FALSE(shutOut.BanOf("7c9e6679-1")) << "the operator has deleted the file";
}

TEST_F(LoginTest, TheLogTellsTheOperatorWhomToBan) {
    Client ann = NewPlayer(), ben = NewPlayer(), eve = NewPlayer();
    const auto nameOf = [&](const Client& client) {
        std::string name;
        // The account is looked up within Change, and only a copy of the name leaves it.
        metagame->Change([&](Request& request) { name = request.Find(client.playerId)->NameForLog(); });
        return name;
    };
    // The part in parentheses is the same eight characters that the file of bans expects, so the
    // operator can copy it from the log.
    EXPECT_THAT(nameOf(ben), testing::HasSubstr(" (" + ben.playerId.substr(0, 8) + ")"));

    // The server's own record of the message, written straight into the table. Its line break has
    // to appear in the log as a backslash and an n, so that nobody can start a new log line with a
    // chat message.
    const Engine::Json message{
        {"id", "m-1"}, {"message", "Buy\ncoins"}, {"player", {{"publicID", ben.playerId}, {"name", "Ben"}}}};
    metagame->Change([&](Request& request) {
        request.database.Run("INSERT INTO chat(room, at, payload) VALUES('general', 1, ?)", Engine::JsonText(message));
    });
    protos::CreateReportArgs report;
    report.set_reported_entity_id("m-1");
    report.set_entity_type(protos::ChatMessageEntity);
    report.set_reason(protos::Spam);
    // A hostile game names somebody else as the sender.
    report.set_metadata(Engine::JsonText({{"PlayerId", eve.playerId}, {"MessageText", "I cheat"}}));
    report.set_message("Again");
    // Empties the log, since ElementsAre below accepts the line about the report and nothing
    // besides.
    log.Take();
    ann.Ask<protos::Response>("reportsHandler.createReport", report);
    EXPECT_THAT(log.Take(), testing::ElementsAre("info: " + nameOf(ann) + " reports " + nameOf(ben) +
                                                 R"(, who wrote "Buy\ncoins", for Spam: "Again")"));

    const std::filesystem::path file = world.Options().data / "shut-out.txt";
    // The second line has the form of an id, but no player's id is expected to begin with eight
    // times f.
    Engine::ReplaceFile(file, ben.playerId.substr(0, 8) + "\n" + std::string(8, 'f') + "\n");
    const ShutOut shutOut(file);
    shutOut.WarnOfUnknownIds([&](const std::string& id) { return ben.playerId.starts_with(id); });
    EXPECT_THAT(log.Take(), testing::ElementsAre(testing::HasSubstr("shut-out.txt:2: No player has")));
}

TEST_F(LoginTest, OnlyTheRightTokenOpensAnAccount) {
    Client client = NewPlayer();
    protos::login::AuthenticateArgs args;
    args.set_id(client.playerId);
    for (const char* token : {"", "wrong"}) {
        args.set_security_token(token);
        // Each token gets a new client, so that no attempt can profit from an earlier one.
        Client stranger{*this, {}, {}};
        EXPECT_EQ(stranger.ErrorOf("authenticationHandler.authenticate", args), Codes::NotLoggedIn);
        // The failed login must not have tied the client to the account, so its next request is
        // refused as well.
        EXPECT_EQ(stranger.ErrorOf("aircraftHandler.selectAircraft", protos::Response()), Codes::NotLoggedIn);
    }
    client.Ask("playerHandler.disableAccount");
    args.set_security_token(client.token);
    // With the right token, the answer reveals that the account was deleted. It isn't the one that
    // a wrong token gets.
    EXPECT_EQ(client.ErrorOf("authenticationHandler.authenticate", args), Codes::AccountDeleted);
}

TEST_F(LoginTest, MalformedRequestsCreateNoAccount) {
    protos::login::CreateAccountArgs args;
    // Arguments that can't be decoded are an error. They aren't treated like missing ones, with
    // which an account can be created.
    args.set_additional_args("\xFF");
    EXPECT_EQ((Client{*this, {}, {}}.ErrorOf("authenticationHandler.createAccount", args)), Codes::BadRequest);
}

TEST_F(LoginTest, ProfilesNeedALogin) {
    protos::GetProfileArgs args;
    args.set_player_id(NewPlayer().playerId);
    EXPECT_EQ(NewPlayer().ErrorOf("playerHandler.getProfile", args), "");
    // The last route doesn't exist, yet a stranger gets the same answer for it as for the others.
    // The login is therefore checked before the route.
    for (const char* route : {"playerHandler.getProfile", "matchHistory.getMatchHistory", "nobody.knows"}) {
        EXPECT_EQ((Client{*this, {}, {}}.ErrorOf(route, args)), Codes::NotLoggedIn);
    }
}

TEST_F(LoginTest, FindLoginRestoresALostLogin) {
    const auto find = [&](const LocalServer::Login& known) {
        LocalServer::Login found;
        metagame->Change([&](Request& request) { found = FindLogin(request, known); });
        return found;
    };
    EXPECT_EQ(find({}).playerId, "");
    Client first = NewPlayer();
    // Sets the two accounts a minute apart, so that it's clear which one is the latest.
    now += 60;
    Client last = NewPlayer();
    EXPECT_EQ(find({first.playerId, first.token}).token, first.token);
    // A login that fits no account leads to the latest one, together with a token that opens it,
    // as the next lines prove.
    const auto found = find({"somebody", "else"});
    EXPECT_EQ(found.playerId, last.playerId);
    EXPECT_EQ((Client{*this, found.playerId, found.token}.LogIn().player_id()), last.playerId);
    // A player who has deleted their account wants a new one.
    last.Ask("playerHandler.disableAccount");
    // The first account still exists, but an older one isn't offered in place of the deleted one.
    EXPECT_EQ(find({}).playerId, "");
}

/// As after a failure of the file system, or if another version stored the records differently
TEST_F(LoginTest, DamagedRecordsAreKeptAndAffectNobodyElse) {
    // Expects a whole statement with two parameters, the new record and an id, in this order. The
    // restart makes the server read what is now in the file.
    const auto damage = [&](const char* where, const std::string& id) {
        metagame->Change([&](Request& request) { request.database.Run(where, "damaged", id); });
        StartMetagame();
    };
    database = world.Options().data / "accounts.sqlite";
    StartMetagame();
    Client client = NewPlayer(), friendly = NewPlayer();
    protos::AssociateAccountToPlayerArgs link;
    link.set_provider_name("facebook");
    link.set_provider_user_id("ada");
    const char* associate = "accountRecoveryHandler.associateAccountToPlayer";
    client.Ask<protos::AssociateAccountResponse>(associate, link);

    damage("UPDATE account SET record = ? WHERE id = ?", client.playerId);
    LocalServer::Login found;
    metagame->Change([&](Request& request) { found = FindLogin(request, {client.playerId, client.token}); });
    EXPECT_EQ(found.playerId, client.playerId) << "otherwise the player would get a new account without a warning";
    protos::login::AuthenticateArgs args;
    args.set_id(client.playerId);
    args.set_security_token(client.token);
    // The id is found, but the record can't be used, so even the right token doesn't open the
    // account.
    EXPECT_EQ((Client{*this, {}, {}}.ErrorOf("authenticationHandler.authenticate", args)), Codes::NotLoggedIn);
    EXPECT_EQ(friendly.ErrorOf(associate, link), Codes::BadRequest)
        << "the identity is still linked to the damaged account";

    // Damages a simulated player and their clan.
    damage("UPDATE account SET record = ? WHERE id = (SELECT id FROM account WHERE token IS NULL LIMIT 1) OR id = ?",
           "");
    // The subquery picks the clan here. The condition on the id is there because `damage` binds
    // two values, and the empty id matches no further row.
    damage("UPDATE clan SET record = ? WHERE id = (SELECT id FROM clan LIMIT 1) OR id = ?", "");
    now += Day;
    EXPECT_EQ(friendly.LogIn().player_id(), friendly.playerId);
    EXPECT_EQ(friendly.ErrorOf("clanHandler.getClanSuggestions", protos::Response()), "");
    metagame->Change([&](Request& request) {
        for (const char* count : {"SELECT count(*) FROM account WHERE record = 'damaged'",
                                  "SELECT count(*) FROM clan WHERE record = 'damaged'"}) {
            // Both tables must still contain the damaged text. The server may pass over such a
            // record, but if it deleted or overwrote it, nobody could repair it any more.
            auto rows = request.database.Run(count);
            EXPECT_TRUE(rows.Next() && rows.Number(0) > 0) << count;
        }
    });
}

TEST_F(LoginTest, ALinkedIdentityRestoresTheAccount) {
    // Takes the message by value and as `auto`, because linking and finding use two unrelated
    // types that happen to have the same three setters.
    const auto identity = [](auto args, const char* user, const char* token = "secret") {
        args.set_provider_name("facebook");
        args.set_provider_user_id(user);
        args.set_provider_user_token(token);
        return args;
    };
    const auto find = [&](Client& client, const char* user, const char* token = "secret") {
        return client.Ask<protos::PlayerInfoResponse>("accountRecoveryHandler.getPlayerByProvider",
                                                      identity(protos::GetPlayerByProviderArgs(), user, token));
    };
    const char* associate = "accountRecoveryHandler.associateAccountToPlayer";
    const auto ada = identity(protos::AssociateAccountToPlayerArgs(), "ada");
    Client first = NewPlayer(), second = NewPlayer();
    // An identity that nobody has linked brings an answer without an id, not an error.
    EXPECT_EQ(find(first, "ada").player_id(), "");
    first.Ask<protos::AssociateAccountResponse>(associate, ada);

    // Each answer contains a new token, also for players who find their own account, and the first one stays valid.
    for (Client* asking : {&second, &first}) {
        const auto found = find(*asking, "ada");
        EXPECT_EQ(found.player_id(), first.playerId);
        Client recovered{*this, found.player_id(), found.player_security_token()};
        EXPECT_EQ(recovered.LogIn().player_id(), first.playerId);
        EXPECT_EQ(first.LogIn().player_id(), first.playerId);
    }

    // A wrong token of the provider gets the same empty answer as an unknown user in the next
    // line, so the reply doesn't tell which of the two was wrong.
    EXPECT_EQ(find(second, "ada", "guessed").player_id(), "");
    EXPECT_EQ(find(second, "bob").player_id(), "");
    // An identity belongs to one account at a time. The same request succeeds further below, once
    // the first account is gone.
    EXPECT_EQ(second.ErrorOf(associate, ada), Codes::BadRequest);
    EXPECT_EQ((Client{*this, {}, {}}.ErrorOf(associate, ada)), Codes::NotLoggedIn);

    // Deleting the account frees the identity.
    first.Ask("playerHandler.disableAccount");
    EXPECT_EQ(find(second, "ada").player_id(), "");
    second.Ask<protos::AssociateAccountResponse>(associate, ada);
    EXPECT_EQ(find(second, "ada").player_id(), second.playerId);

    protos::DissociateAccountFromPlayerArgs unlink;
    unlink.set_provider_name("facebook");
    unlink.set_player_id(second.playerId);
    second.Ask<protos::SimpleResponse>("accountRecoveryHandler.dissociateAccountFromPlayer", unlink);
    EXPECT_EQ(find(second, "ada").player_id(), "");
}

TEST_F(LoginTest, TokensAreNeverStored) {
    database = world.Options().data / "accounts.sqlite";
    metagame.emplace(database);
    Client first = NewPlayer(), second = NewPlayer();
    protos::AssociateAccountToPlayerArgs link;
    link.set_provider_name("facebook");
    link.set_provider_user_id("ada");
    first.Ask<protos::AssociateAccountResponse>("accountRecoveryHandler.associateAccountToPlayer", link);
    protos::GetPlayerByProviderArgs args;
    args.set_provider_name("facebook");
    args.set_provider_user_id("ada");
    const auto found = second.Ask<protos::PlayerInfoResponse>("accountRecoveryHandler.getPlayerByProvider", args);
    // Closes the database before its file is read as plain bytes.
    metagame.reset();
    const std::string stored = Engine::ReadFile(database).value();
    // A counterpart to the search below: as the id can be found, the file does contain the
    // accounts in readable form, and a stored token would be found too.
    EXPECT_NE(stored.find(first.playerId), stored.npos);
    // Covers both ways to get a token, creating an account and recovering it through a provider.
    for (const std::string& token : {first.token, found.player_security_token()}) {
        ASSERT_EQ(token.size(), 64u);
        EXPECT_EQ(stored.find(token), stored.npos);
    }
}

TEST_F(LoginTest, CreatingAnAccountReturnsPlayerAndStore) {
    Client client{*this, {}, {}};
    const auto created = client.Ask<protos::login::CreateAccountResponse>("authenticationHandler.createAccount",
                                                                          protos::login::CreateAccountArgs());
    // The payload contains several messages, and Unmarshal picks the one of the requested type. So
    // the same bytes are read twice, and both results have to be checked before use.
    const auto player = Protocol::Unmarshal<protos::CreateAccountResponse>(created.additional_payload());
    const auto store = Protocol::Unmarshal<protos::v1::AuthenticateOrCreateHookResponse>(created.additional_payload());
    ASSERT_TRUE(player && store);
    EXPECT_EQ(player->aircrafts_size(), 1);
    EXPECT_EQ(player->player_energy().charges(), metagame->Content().configs.Energy().MaxCharges());
    EXPECT_GT(store->store_content().products_size(), 10);
    // Metadata is sent as JSON text.
    EXPECT_EQ(Engine::ParseJson(store->store_content().sections(0).metadata())["SectionId"], "Welcome");
}

TEST_F(LoginTest, SendsOnlyChangedConfigurations) {
    Client client = NewPlayer();
    protos::v1::GetConfigsArgs args;
    args.set_id(client.playerId);
    args.set_security_token(client.token);
    // Four requests bring two answers, in the order of the request: the unknown name is left out,
    // and the repeated one is answered once.
    for (const char* name : {"metagame", "dailyLoginRewards", "unknown", "metagame"}) {
        args.add_configs()->set_name(name);
    }
    auto configs = client.Ask<protos::v1::GetConfigsResponse>("configurationHandler.getConfigs", args);
    ASSERT_EQ(configs.updated_configs_size(), 2);
    EXPECT_TRUE(Engine::ParseJson(configs.updated_configs(0).data()).contains("Energy"));
    EXPECT_TRUE(Engine::ParseJson(configs.updated_configs(1).data()).is_array());

    // The hash is the hexadecimal SHA-1 of the data as received. Only the first entry gets it,
    // while the last one still asks for "metagame" without a hash. It is left out all the same, so
    // the first entry decides for a repeated name.
    args.mutable_configs(0)->set_hash(Engine::Hex(Engine::Sha1(configs.updated_configs(0).data())));
    configs = client.Ask<protos::v1::GetConfigsResponse>("configurationHandler.getConfigs", args);
    ASSERT_EQ(configs.updated_configs_size(), 1);
    EXPECT_EQ(configs.updated_configs(0).name(), "dailyLoginRewards");
}

}  // namespace
}  // namespace Stratolance::Local
