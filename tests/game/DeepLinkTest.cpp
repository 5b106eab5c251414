#include "game/DeepLinkManager.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/social/join_party.pb.h"
#include "screens/ScreenTest.h"
#include "screens/match/GameplayInitializer.h"

using namespace Stratolance;

struct DeepLinkTest : ScreenTest {
    DeepLinkTest() { app.initializer = &initializer; }

    GameplayInitializer initializer{factory, configs, collections};
    DeepLinkManager links{wireframe, factory, caches};

    /// Returns the party that the player joins by the link; empty if none.
    std::string PartyJoinedBy(const std::string& link) {
        links.Open(link);
        for (auto& request : std::exchange(client.requests, {})) {
            if (request.route != "metagame.partyHandler.joinParty") continue;
            const std::string party(request.argument.Get<protos::JoinPartyArgs>().party_id());
            request.Fail({.code = "QV-404"});  // the next one waits for an answer
            return party;
        }
        return "";
    }
    void HaveFlown() {
        protos::AuthenticateResponse player;
        player.set_wins(1);
        caches.player->UpdateCache(player);
    }
};

TEST_F(DeepLinkTest, JoinsThePartyOfAnInvitationOnceThePlayerHasFlown) {
    EXPECT_EQ(PartyJoinedBy("stratolance://play?team=abc123"), "");
    EXPECT_FALSE(links.Open("stratolance://play?team=abc123")) << "it is kept for later";
    EXPECT_TRUE(links.Open("stratolance://lobby?team=abc123")) << "it will never lead anywhere";
    HaveFlown();
    EXPECT_EQ(PartyJoinedBy("stratolance://play?team=abc123"), "abc123");
    EXPECT_EQ(PartyJoinedBy("stratolance://play?team=ab-c"), "ab");
    for (const char* other : {"", "play?team=abc", "https://play?team=abc", "stratolance://lobby?team=abc",
                              "stratolance://play", "stratolance://play?team=", "stratolance://play?foo=1&team=abc"}) {
        EXPECT_EQ(PartyJoinedBy(other), "") << other;
    }
    EXPECT_EQ(PartyJoinedBy("stratolance://play?team=" + std::string(1'000'000, 'a')), "");
}
