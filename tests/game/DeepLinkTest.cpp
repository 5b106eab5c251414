#include <gtest/gtest.h>

#include "core/ticks/TickSystem.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "engine/world/Entity.h"
#include "engine/world/ProgramFolders.h"
#include "engine/world/World.h"
#include "game/DeepLinkManager.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/account_match/authenticate.pb.h"

using namespace Stratolance;

TEST(DeepLinkTest, JoinsThePartyOfAnInvitationOnceThePlayerHasFlown) {
    Engine::World world{{.content = Engine::FindContentFolder()}};
    RemoteConfigCollection configs;
    GameCollections collections{configs};
    MetagameCacheCollection caches{configs, collections, Engine::Entity::Create("Ticks").Add<TickSystem>()};
    std::string joined;
    DeepLinkManager links(
        std::make_unique<PartyInviteDeepLinkHandler>(caches, [&](const std::string& partyId) { joined = partyId; }));
    const auto opened = [&](const std::string& link) {
        joined.clear();
        links.Open(link);
        return joined;
    };

    EXPECT_EQ(opened("stratolance://play?team=abc123"), "");
    EXPECT_FALSE(links.Open("stratolance://play?team=abc123")) << "it is kept for later";
    EXPECT_TRUE(links.Open("stratolance://lobby?team=abc123")) << "it will never lead anywhere";
    protos::AuthenticateResponse player;
    player.set_wins(1);
    caches.player->UpdateCache(player);
    EXPECT_EQ(opened("stratolance://play?team=abc123"), "abc123");
    EXPECT_EQ(opened("stratolance://play?team=ab-c"), "ab");
    for (const char* other : {"", "play?team=abc", "https://play?team=abc", "stratolance://lobby?team=abc",
                              "stratolance://play", "stratolance://play?team=", "stratolance://play?foo=1&team=abc"}) {
        EXPECT_EQ(opened(other), "") << other;
    }
    EXPECT_EQ(opened("stratolance://play?team=" + std::string(1'000'000, 'a')), "");
}
