/*
 * Opens invitation links and reads from the client's recorded requests which party the player
 * tries to join, without any server. HaveFlown and HaveParty put the player's state into the
 * caches, and this state decides whether a link is followed. The tests therefore set it before
 * opening a link, except where a party is meant to arrive while the join is still waiting. The
 * tests answer requests themselves, with a failure, and then look at the popups.
 */
#include "game/DeepLinkManager.h"

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/ui/text/Text.h"
#include "metagame/party/MetagamePartyCache.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/social/join_party.pb.h"
#include "screens/ScreenTest.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/match/GameplayInitializer.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;

struct DeepLinkTest : ScreenTest {
    DeepLinkTest() { app.initializer = &initializer; }

    GameplayInitializer initializer{factory, configs, collections};
    DeepLinkManager links{wireframe, factory, caches};

    /// Opens the link and returns the id of the party that the player then joins. Empty if they join none.
    std::string PartyJoinedBy(const std::string& link) {
        links.Open(link);
        // Takes the requests out of the client, so that the next call sees only its own and the
        // loop doesn't run over a list that an answer may extend.
        for (auto& request : std::exchange(client.requests, {})) {
            if (request.route != "metagame.partyHandler.joinParty") continue;
            const std::string party(request.argument.Get<protos::JoinPartyArgs>().party_id());
            request.Fail({.code = "QV-404"});  // Fails the request, because the next one is sent only after an answer.
            return party;
        }
        return "";
    }
    /// Opens a friend's invitation and returns the texts of the popup that appears. Empty if there is none.
    std::string AnswerToInvitation() {
        // Comes first because the link of a player without a flight is ignored. PartyJoinedBy then
        // lets the join fail, and that failure is what the popup would explain.
        HaveFlown();
        PartyJoinedBy("stratolance://play?team=abc123");
        Run(30);
        std::string texts;
        for (auto* popup : world.FindAll<GenericPopupView>()) {
            for (auto* text : popup->Owner().GetAllInChildren<Engine::Text>()) texts += text->GetText() + "\n";
        }
        return texts;
    }
    void HaveParty(const std::string& id, int members) {
        Party party;
        // The members keep their default values, since these tests only vary how many there are.
        party.members.resize(size_t(members));
        caches.party->UpdateParty(id, party);
    }
    void HaveFlown() {
        protos::AuthenticateResponse player;
        // A single win is enough for the player to count as someone who has flown.
        player.set_wins(1);
        caches.player->UpdateCache(player);
    }
};

TEST_F(DeepLinkTest, JoinsThePartyOfAnInvitationAfterTheFirstFlight) {
    EXPECT_EQ(PartyJoinedBy("stratolance://play?team=abc123"), "");
    // An ignored link causes no request at all, not just no join.
    EXPECT_TRUE(client.requests.empty());
    HaveFlown();
    EXPECT_EQ(PartyJoinedBy("stratolance://play?team=abc123"), "abc123");
    // The id ends at the first character that can't belong to it, here the hyphen.
    EXPECT_EQ(PartyJoinedBy("stratolance://play?team=AB-C"), "AB");
    EXPECT_EQ(PartyJoinedBy("stratolance://play/x?team=abc"), "abc");
    // Each link breaks one condition: nothing at all, no scheme, a foreign scheme, another target,
    // no query, an empty id, and a team that isn't the first parameter.
    for (const char* other : {"", "play?team=abc", "https://play?team=abc", "stratolance://lobby?team=abc",
                              "stratolance://play", "stratolance://play?team=", "stratolance://play?foo=1&team=abc"}) {
        EXPECT_EQ(PartyJoinedBy(other), "") << other;
    }
    // An oversized id is refused as a whole and not shortened.
    EXPECT_EQ(PartyJoinedBy("stratolance://play?team=" + std::string(1'000'000, 'a')), "");
}

TEST_F(DeepLinkTest, OnlyPlayersWithoutCompanyLeaveTheirPartyForAnother) {
    HaveFlown();
    // A party of one leaves nobody behind, so another invitation is accepted, while the link to
    // the own party does nothing. With a second member the player stays and sees the lobby
    // instead.
    HaveParty("own", 1);
    EXPECT_EQ(PartyJoinedBy("stratolance://play?team=own"), "");
    EXPECT_EQ(PartyJoinedBy("stratolance://play?team=friends"), "friends");
    HaveParty("own", 2);
    EXPECT_EQ(PartyJoinedBy("stratolance://play?team=friends"), "");
    EXPECT_TRUE(world.FindFirst<LobbyView>());
}

TEST_F(DeepLinkTest, OpeningTheInvitationAgainKeepsTheLobby) {
    HaveFlown();
    HaveParty("friends", 2);
    links.Open("stratolance://play?team=friends");
    Run(2);
    // The reference becomes empty when its view is destroyed, so the last check proves that the
    // same lobby survived and wasn't rebuilt.
    const Engine::Ref<LobbyView> lobby(world.FindFirst<LobbyView>());
    ASSERT_TRUE(lobby);
    links.Open("stratolance://play?team=friends");
    Run(2);
    EXPECT_TRUE(lobby);
}

TEST_F(DeepLinkTest, FriendsWhoOpenEachOthersInvitationsReadNoError) {
    HaveFlown();
    links.Open("stratolance://play?team=friends");
    HaveParty("own", 2);  // the friend has accepted the player's invitation first
    // The join fails only after the player got into a party, and the error no longer matters to
    // them then.
    for (auto& request : std::exchange(client.requests, {})) request.Fail({.code = "QV-404"});
    Run(30);
    EXPECT_FALSE(world.FindFirst<GenericPopupView>());
}

TEST_F(DeepLinkTest, PlayersOnTheirOwnServerLearnWhyTheyCannotJoinAFriend) {
    EXPECT_THAT(AnswerToInvitation(), testing::HasSubstr("partyHintOwnServer"));
}

TEST_F(DeepLinkTest, OnAFriendsServerNoPopupFollowsAFailedInvitation) {
    std::filesystem::create_directories(world.Options().data / "settings");
    // Has to be written before the link is opened, so that the setting is there when the join
    // fails.
    Engine::ReplaceFile(world.Options().data / "settings/MetagameServers.json", R"({"production": "localhost"})");
    EXPECT_EQ(AnswerToInvitation(), "");
}
