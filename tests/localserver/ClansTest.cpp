/*
 * Tests the neighbour clans of the local server through the requests of a new player: the
 * suggestions, and an application to a clan that doesn't take everybody.
 */
#include <algorithm>
#include <set>

#include "localserver/NeighbourClans.h"
#include "localserver/Support.h"
#include "protocol/social/join_clan.pb.h"
#include "protocol/social/search_clan.pb.h"

namespace Stratolance::Local {
namespace {

struct ClansTest : MetagameTest {
    Client client = NewPlayer();
};

TEST_F(ClansTest, NeighboursBelongToOneClanEach) {
    const auto found = client.Ask<protos::SearchClanResponse>("clanHandler.getClanSuggestions");
    ASSERT_EQ(found.clans_size(), int(std::size(NeighbourClans)));
    std::set<std::string> known;
    for (auto& clan : found.clans()) {
        EXPECT_GT(clan.members_size(), 3);
        // Inserting fails if the id is already known, be it from this clan or an earlier one.
        for (auto& member : clan.members()) EXPECT_TRUE(known.insert(std::string(member.player_id())).second);
    }
}

TEST_F(ClansTest, WhoeverAsksIsLetInSoonerOrLater) {
    // Picks the first clan that doesn't take everybody; the list must contain one.
    const auto careful = std::ranges::find(NeighbourClans, false, &NeighbourClan::takesEverybody);
    protos::JoinClanArgs args;
    args.set_clan_id(careful->id);
    EXPECT_FALSE(client.Ask<protos::JoinClanResponse>("clanHandler.joinClan", args).approved());
    // The request isn't approved at once, yet the next login shows a clan.
    EXPECT_TRUE(client.LogIn().clan().has_clan());
}

}  // namespace
}  // namespace Stratolance::Local
