/*
 * Checks that the metagame server bounds what one client can cost it or the other players: stored
 * bytes, news, linked identities, party contents, chat rooms. Requests go in through a Client or
 * through ChangeFlag, which hands the metagame a raw request with a chosen key and address. The
 * tests then look at error codes, at the size of the database or at the recorded pushes. They move
 * the fixture's clock by hand, so refills and waiting periods take no real time.
 */
#include "protocol/account_match/change_flag.pb.h"
#include "protocol/platform/account_recovery/associate_account_response.pb.h"
#include "protocol/platform/account_recovery/associate_account_to_player_args.pb.h"
#include "protocol/social/cancel_join_clan.pb.h"
#include "protocol/social/create_clan.pb.h"
#include "protocol/social/create_party.pb.h"
#include "protocol/social/join_clan.pb.h"
#include "protocol/social/join_party.pb.h"
#include "protocol/social/kick_party_member.pb.h"
#include "protocol/social/set_game_mode.pb.h"
#include "protocol/social/set_ready_data.pb.h"
#include "protocol/social/update_party.pb.h"
#include "standins/metagame/ChatGuests.h"
#include "standins/metagame/Support.h"

namespace Stratolance::Local {
namespace {

struct ServerBudgetTest : MetagameTest {
    // Returns the error code, or an empty string on success. The flag alternates, first fr and
    // then de, so that a repeated call has something to change. The storage loops pass a new key
    // each time, which makes every call a request of its own and not a repetition.
    std::string ChangeFlag(Client& client, const std::string& key) {
        protos::ChangeFlagArgs args;
        args.set_country_code(std::exchange(german, !german) ? "de" : "fr");
        const auto reply = metagame->Answer(
            client.playerId, {"metagame.playerHandler.changeFlag", Protocol::Encode(args), false, key}, address);
        return reply.error ? reply.error->code : "";
    }
    bool german = false;
    std::string address;
};

TEST_F(ServerBudgetTest, LimitsStoragePerAccount) {
    metagame.emplace(database, "", ServerLimits{.storage = {100'000, 100'000}});
    Client eve = NewPlayer(), ann = NewPlayer();
    EXPECT_EQ(ChangeFlag(eve, std::string(65, 'k')), Codes::BadRequest);
    int requests = 0;
    while (requests < 10'000 && ChangeFlag(eve, Engine::NewUuid()).empty()) ++requests;
    EXPECT_GT(requests, 100);
    EXPECT_LT(requests, 10'000);
    EXPECT_EQ(ChangeFlag(ann, Engine::NewUuid()), "") << "the others play on";
    now += 3600;
    EXPECT_EQ(ChangeFlag(eve, Engine::NewUuid()), "");
}

TEST_F(ServerBudgetTest, LimitsStoragePerAddress) {
    // The second numbers are 0, so nothing refills while the loops run and the sum below can be
    // exact.
    metagame.emplace(database, "", ServerLimits{.storage = {20'000, 0}, .storageOfAddress = {200'000, 0}});
    int64_t before = 0, after = 0;
    std::vector<Client> crowd;
    for (int i = 0; i < 8; ++i) crowd.push_back(NewPlayer());
    // Measured after the players were created, so their accounts don't count as growth.
    metagame->Change([&](Request& request) { before = request.database.Size(); });
    for (Client& one : crowd) {
        address = "10.0.0.9";
        for (int i = 0; i < 2000 && ChangeFlag(one, Engine::NewUuid()).empty(); ++i) {
        }
    }
    metagame->Change([&](Request& request) { after = request.database.Size(); });
    EXPECT_GT(after - before, 200'000);
    // The address may use 200'000 bytes and each of the 8 accounts its own 20'000, which makes
    // 360'000 at most.
    EXPECT_LE(after - before, 200'000 + 8 * 20'000);
}

TEST_F(ServerBudgetTest, LimitsNewsAboutJoiningAndLeavingAClan) {
    constexpr const char* CopperSky = "d23f0824128b2f330c5c7fd0a6a3a450";  // this clan accepts everybody
    Client eve = NewPlayer(), ann = NewPlayer();
    protos::JoinClanArgs join;
    join.set_clan_id(CopperSky);
    EXPECT_TRUE(ann.Ask<protos::JoinClanResponse>("clanHandler.joinClan", join).approved());
    // Forgets the news about Ann's own joining, so that what is counted later comes from Eve's
    // visits.
    pushes.clear();
    int visits = 0, lines = 0;
    metagame->say = [&](auto&, auto&) { ++lines; };
    // One visit is a successful join followed by a leave. The loop ends when joining is refused,
    // so visits is the number that the server let through.
    for (; visits < 500 && eve.ErrorOf("clanHandler.joinClan", join).empty(); ++visits) {
        eve.ErrorOf("clanHandler.leaveClan", protos::Response());
    }
    EXPECT_GT(visits, 20);
    EXPECT_LT(visits, 100);
    const auto heard = std::ranges::count(pushes, ann.playerId, &SentPush::player);
    EXPECT_LT(heard, 200);
    // More than 20 visits succeed but fewer than 10 lines are said, so the lines run out well
    // before the visits do.
    EXPECT_GE(lines, 3) << "players join, leave and join again";
    EXPECT_LT(lines, 10);
    protos::CancelJoinClanArgs cancel;
    cancel.set_clan_id(CopperSky);
    // Cancelling without an application succeeds, but Ann must not get a push for it: her count
    // stays at the value taken before.
    EXPECT_EQ(eve.ErrorOf("clanHandler.cancelJoinClan", cancel), "");
    EXPECT_EQ(std::ranges::count(pushes, ann.playerId, &SentPush::player), heard)
        << "there was no application to cancel";
}

TEST_F(ServerBudgetTest, PartiesRefuseUnknownModesAndHugeLoadouts) {
    Client eve = NewPlayer();
    protos::CreatePartyArgs create;
    create.set_game_mode("deathmatch");
    eve.Ask<protos::CreatePartyResponse>("partyHandler.createParty", create);
    protos::SetGameModeArgs mode;
    for (const auto& [name, error] : {std::pair("payload", ""), std::pair("no such mode", Codes::BadRequest)}) {
        mode.set_game_mode(name);
        EXPECT_EQ(eve.ErrorOf("partyHandler.setGameMode", mode), error) << name;
    }
    protos::SetReadyDataArgs ready;
    // A loadout of 500 missiles has to be refused as a whole.
    for (int i = 0; i < 500; ++i) ready.mutable_ready_data()->add_missiles("missile_fast_1");
    EXPECT_EQ(eve.ErrorOf("partyHandler.setReadyData", ready), Codes::BadRequest);
}

TEST_F(ServerBudgetTest, APlayerLinksOneIdentityPerProvider) {
    Client eve = NewPlayer();
    protos::AssociateAccountToPlayerArgs args;
    args.set_provider_name("facebook");
    for (const char* user : {"a", "b", "c"}) {
        args.set_provider_user_id(user);
        eve.Ask<protos::AssociateAccountResponse>("accountRecoveryHandler.associateAccountToPlayer", args);
    }
    // Three users of the same provider were linked one after the other, and one row must remain.
    // The query counts the whole table, which works because Eve is the only one who links anything
    // here.
    metagame->Change([](Request& request) {
        auto rows = request.database.Run("SELECT COUNT(*) FROM identity");
        ASSERT_TRUE(rows.Next());
        EXPECT_EQ(rows.Number(0), 1);
    });
    args.set_provider_user_id(std::string(201, 'x'));
    EXPECT_EQ(eve.ErrorOf("accountRecoveryHandler.associateAccountToPlayer", args), Codes::BadRequest);
}

TEST_F(ServerBudgetTest, OnlyKnownChatRoomsCanBeEntered) {
    ChatGuests guests(*metagame);
    const Client ann = NewPlayer();
    for (const char* room : {"general", "general/de", "general/1", "general/1_pt-BR"}) {
        EXPECT_TRUE(guests.MayEnter(ann.playerId, room)) << room;
    }
    // The whole name has to match, not just its beginning: these have an empty or unknown part
    // after the slash, no proper language after the underscore, extra letters or no clan.
    for (const char* room : {"general/", "general/r1", "general/2", "general/1_", "general/1_1", "generals", "clan/"}) {
        EXPECT_FALSE(guests.MayEnter(ann.playerId, room)) << room;
    }
}

TEST_F(ServerBudgetTest, KickedPlayersCantJoinThePartyAgainForAMinute) {
    Client ann = NewPlayer(), eve = NewPlayer(), dora = NewPlayer();
    eve.address = "10.0.0.9";
    protos::JoinPartyArgs join;
    join.set_party_id(
        ann.Ask<protos::CreatePartyResponse>("partyHandler.createParty", protos::CreatePartyArgs()).party_id());
    eve.Ask<protos::JoinPartyResponse>("partyHandler.joinParty", join);
    protos::KickPartyMemberArgs kick;
    kick.set_member_id(eve.playerId);
    // Makes the kick one second younger than Dora's account. Without this step her account would
    // be as old as the kick, and couldn't be told apart from the one that is created after it.
    ++now;
    ann.Ask<protos::Response>("partyHandler.kickPartyMember", kick);
    EXPECT_EQ(eve.ErrorOf("partyHandler.joinParty", join), Codes::BadRequest);
    Client other = NewPlayer();
    other.address = eve.address;
    EXPECT_EQ(other.ErrorOf("partyHandler.joinParty", join), Codes::BadRequest) << "the new account may also be Eve's";
    dora.address = eve.address;
    EXPECT_EQ(dora.ErrorOf("partyHandler.joinParty", join), "") << "other invitations are still valid";
    now += 60;
    EXPECT_EQ(eve.ErrorOf("partyHandler.joinParty", join), "");
}

TEST_F(ServerBudgetTest, LoginsTakeNoStorage) {
    const Client eve = NewPlayer();
    protos::login::AuthenticateArgs args;
    args.set_id(eve.playerId);
    args.set_security_token(eve.token);
    const auto size = [&] {
        int64_t bytes = 0;
        metagame->Change([&](Request& request) { bytes = request.database.Size(); });
        return bytes;
    };
    const int64_t before = size();
    for (int i = 0; i < 100; ++i) {
        // The game repeats the request over another connection, because it got no answer.
        const std::string key = std::to_string(i);
        for (int repetition = 0; repetition < 2; ++repetition) {
            // Starts without a player ID and token, like a game that has just connected, so the
            // login relies on args alone.
            Client connection{*this, {}, {}};
            connection.Ask<protos::login::AuthenticateResponse>("authenticationHandler.authenticate", args, key);
        }
    }
    // These are 200 logins with 100 different keys, so on average one may leave less than 250
    // bytes.
    EXPECT_LT(size() - before, 50'000);
}

TEST_F(ServerBudgetTest, UnknownFieldsAreNotPassedOn) {
    Client eve = NewPlayer();
    PrepareFounder(eve);
    protos::CreateClanArgs clan;
    clan.set_name("Late birds");
    clan.set_tag("LTE");
    protos::ClanBadge& badge = *clan.mutable_badge();
    // Field 1000 isn't part of the message. Protobuf keeps such fields when it parses a message
    // and writes them out again, so the server has to drop them itself.
    badge.GetReflection()->MutableUnknownFields(&badge)->AddLengthDelimited(1000, "ballast");
    const auto created = eve.Ask<protos::CreateClanResponse>("clanHandler.createClan", clan);
    EXPECT_EQ(created.clan().name(), "Late birds");
    // Protobuf writes strings unchanged, so a search in the encoded bytes finds the ballast
    // wherever it is nested.
    EXPECT_EQ(Protocol::Encode(created).find("ballast"), std::string::npos);
}

TEST_F(ServerBudgetTest, SteadyUnixNowIgnoresAClockThatIsSetBack) {
    const int64_t start = SteadyUnixNow();
    now -= 3600;
    EXPECT_EQ(SteadyUnixNow(), start);
    // The clock now shows start - 3592, but the result is start + 8: after a step back, time goes
    // on from the last value.
    now += 8;
    EXPECT_EQ(SteadyUnixNow(), start + 8);
}

}  // namespace
}  // namespace Stratolance::Local
