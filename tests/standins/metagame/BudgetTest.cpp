#include "protocol/account_match/change_flag.pb.h"
#include "protocol/platform/account_recovery/associate_account_response.pb.h"
#include "protocol/platform/account_recovery/associate_account_to_player_args.pb.h"
#include "protocol/social/create_party.pb.h"
#include "protocol/social/join_party.pb.h"
#include "protocol/social/kick_party_member.pb.h"
#include "standins/metagame/ChatGuests.h"
#include "standins/metagame/Support.h"

namespace Stratolance::Local {
namespace {

struct ServerBudgetTest : MetagameTest {
    std::string ChangeFlag(Client& client, const std::string& key) {
        protos::ChangeFlagArgs args;
        args.set_country_code(std::exchange(german, !german) ? "de" : "fr");
        const auto reply = metagame->Answer(client.playerId,
                                            {"metagame.playerHandler.changeFlag", Protocol::Encode(args), false, key});
        return reply.error ? reply.error->code : "";
    }
    bool german = false;
};

TEST_F(ServerBudgetTest, NobodyFillsTheDisk) {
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

TEST_F(ServerBudgetTest, EachHasOneIdentityOfAProvider) {
    Client eve = NewPlayer();
    protos::AssociateAccountToPlayerArgs args;
    args.set_provider_name("facebook");
    for (const char* user : {"a", "b", "c"}) {
        args.set_provider_user_id(user);
        eve.Ask<protos::AssociateAccountResponse>("accountRecoveryHandler.associateAccountToPlayer", args);
    }
    metagame->Change([](Request& request) {
        auto rows = request.database.Run("SELECT COUNT(*) FROM identity");
        ASSERT_TRUE(rows.Next());
        EXPECT_EQ(rows.Number(0), 1);
    });
    args.set_provider_user_id(std::string(201, 'x'));
    EXPECT_EQ(eve.ErrorOf("accountRecoveryHandler.associateAccountToPlayer", args), Codes::BadRequest);
}

TEST_F(ServerBudgetTest, TheChatHasOnlyTheRoomsOfTheGame) {
    ChatGuests guests(*metagame);
    const Client ann = NewPlayer();
    for (const char* room : {"general", "general/de", "general/1", "general/1_pt-BR"}) {
        EXPECT_TRUE(guests.MayEnter(ann.playerId, room)) << room;
    }
    for (const char* room : {"general/", "general/r1", "general/2", "general/1_", "general/1_1", "generals", "clan/"}) {
        EXPECT_FALSE(guests.MayEnter(ann.playerId, room)) << room;
    }
}

TEST_F(ServerBudgetTest, WhoWasSentAwayStaysOut) {
    Client ann = NewPlayer(), eve = NewPlayer();
    protos::JoinPartyArgs join;
    join.set_party_id(
        ann.Ask<protos::CreatePartyResponse>("partyHandler.createParty", protos::CreatePartyArgs()).party_id());
    eve.Ask<protos::JoinPartyResponse>("partyHandler.joinParty", join);
    protos::KickPartyMemberArgs kick;
    kick.set_member_id(eve.playerId);
    ann.Ask<protos::Response>("partyHandler.kickPartyMember", kick);
    EXPECT_EQ(eve.ErrorOf("partyHandler.joinParty", join), Codes::BadRequest);
}

TEST_F(ServerBudgetTest, WaitingGoesOnWhenTheClockIsPutBack) {
    const int64_t start = SteadyUnixNow();
    now -= 3600;
    EXPECT_EQ(SteadyUnixNow(), start);
    now += 8;
    EXPECT_EQ(SteadyUnixNow(), start + 8);
}

}  // namespace
}  // namespace Stratolance::Local
