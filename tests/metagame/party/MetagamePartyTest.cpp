/*
 * Keeps the player's party in step with the server, whose pushes may arrive before, between or
 * after the answers to the player's own requests. The requestor sends and the party cache holds
 * the result, which also passes the game mode on to the match parameters. An update without a
 * party means that the player is out. After a lost connection the party survives only if such an
 * update confirms it before the reconnect is completed.
 */
#include "metagame/Support.h"
#include "metagame/matchmaking/MetagameMatchParamsCache.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/party/MetagamePartyRequestor.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/social/create_party.pb.h"
#include "protocol/social/join_party.pb.h"
#include "protocol/social/set_ready_data.pb.h"
#include "protocol/social/update_party.pb.h"

using namespace Stratolance;
using testing::ElementsAre;

using MetagamePartyTest = MetagameTest;

TEST_F(MetagamePartyTest, FollowsUpdatesOfTheServer) {
    int kicked = 0;
    auto onKicked = caches.party->OnKicked.Subscribe([&] { ++kicked; });
    protos::JoinPartyResponse joined;
    joined.mutable_party()->set_game_mode("skirmish");
    joined.mutable_party()->add_members()->mutable_ready_data()->add_missiles("missile_fast_1");
    // This member has no ready data, which is what tells it from the first one, who is ready.
    joined.mutable_party()->add_members();
    requestors.party->JoinParty("invite", success, failure);
    Answer(joined);
    // The answer names no id, so the one used for joining is kept.
    EXPECT_EQ(caches.party->PartyId(), "invite");
    EXPECT_EQ(caches.party->PartySize(), 2);
    EXPECT_TRUE(caches.party->Party()->members[0].Ready());
    EXPECT_FALSE(caches.party->Party()->members[1].Ready());
    EXPECT_EQ(caches.matchParams->GameMode().key, "skirmish");

    // An empty update ends the membership: the party is dropped and OnKicked fires once.
    client.Push("client.partyHandler.updateParty", protos::UpdatePartyPush());
    EXPECT_FALSE(caches.party->HasParty());
    EXPECT_EQ(kicked, 1);
}

TEST_F(MetagamePartyTest, TheServerDecidesHowTheIdIsWritten) {
    requestors.party->JoinParty("abc123", success, failure);
    protos::UpdatePartyPush update;
    update.set_party_id("ABC123");
    update.mutable_party()->add_members();
    // The push overtakes the answer to JoinParty. It brings the server's spelling, which the
    // answer, having no id of its own, must not replace with the typed "abc123".
    client.Push("client.partyHandler.updateParty", update);
    protos::JoinPartyResponse joined;
    *joined.mutable_party() = update.party();
    Answer(joined);
    EXPECT_EQ(caches.party->PartyId(), "ABC123") << "it names the chat room";
}

TEST_F(MetagamePartyTest, SurvivesALostConnectionIfTheServerKeepsIt) {
    int kicked = 0;
    auto onKicked = caches.party->OnKicked.Subscribe([&] { ++kicked; });
    requestors.party->CreateParty("payload", "eu");
    Answer(protos::CreatePartyResponse());
    // The party is not given up here yet, as the server may still have it.
    requestors.OnDisconnect();
    protos::UpdatePartyPush kept;
    kept.set_party_id("ABCDEF");
    kept.mutable_party()->add_members();
    // This has to come before OnReconnect, which takes the party for lost if no update has arrived
    // since the disconnect.
    client.Push("client.partyHandler.updateParty", kept);
    requestors.OnReconnect();
    EXPECT_EQ(caches.party->PartyId(), "ABCDEF");
    EXPECT_EQ(caches.party->PartySize(), 1);
    EXPECT_EQ(kicked, 0);

    // The same again without an update: now the party is gone, and the player is told once. The
    // confirmation from the first time does not count for the second.
    requestors.OnDisconnect();
    requestors.OnReconnect();
    EXPECT_FALSE(caches.party->HasParty());
    EXPECT_EQ(kicked, 1);
}

TEST_F(MetagamePartyTest, ARefusedRequestDoesNotRestartTheGame) {
    requestors.party->SetReady(true, success, failure);
    // Being ready means sending the equipment, which the requestor gathers by itself.
    EXPECT_THAT(client.Argument<protos::SetReadyDataArgs>().ready_data().countermeasures(), ElementsAre("flare_1"));
    // The refusal ends in the failure callback, where the player can simply try again.
    client.Refuse("QV-503");
    RunFrame();
    EXPECT_THAT(failures, ElementsAre("QV-503"));
    EXPECT_EQ(app.restarts, 0);
}

TEST_F(MetagamePartyTest, PlayersCanQuicklyBeReadyAgain) {
    // Three requests without waiting for an answer. None may be dropped or merged, because the
    // last state has to reach the server last.
    for (const bool ready : {true, false, true}) requestors.party->SetReady(ready, success, failure);
    for (const bool ready : {true, false, true}) {
        // Not being ready is sent as a request without ready data. Each answer finishes one
        // request and brings up the next, so the loop sees them in the order of the clicks.
        EXPECT_EQ(client.Argument<protos::SetReadyDataArgs>().has_ready_data(), ready);
        Answer(protos::Response());
    }
}
