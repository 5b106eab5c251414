/*
 * Tests when the regional leaderboard shows its loading text and when it shows a board. The
 * fixture switches the regional board on, gives the player the country "de", and plays the server
 * by writing boards straight into the leaderboards cache. A board for another country is accepted
 * as long as the player hasn't changed the flag. After a change, loading lasts until the request
 * is answered and a board with the new country arrives.
 */
#include "data/progress/LeaderboardData.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/player/MetagamePlayerRequestor.h"
#include "metagame/player/MetagameTogglesCache.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/feature_toggles.pb.h"
#include "protocol/social/leaderboard.pb.h"
#include "screens/ScreenTest.h"
#include "screens/leaderboard/LeaderboardViewController.h"

using namespace Stratolance;

namespace {

/// The regional leaderboard of a player from Germany.
class RegionalLeaderboardTest : public ScreenTest {
protected:
    RegionalLeaderboardTest() {
        protos::FeatureToggles toggles;
        toggles.mutable_leaderboards()->set_regional(true);
        caches.featureToggles->UpdateCache(toggles);
        caches.player->UpdatePlayerCountry("de");
    }
    /// Lets a leaderboard arrive on which the player has this country.
    void Receive(const std::string& country) {
        protos::PlayerLeaderboard board;
        board.mutable_player()->set_player_id("me");
        board.mutable_player()->set_country_code(country);
        board.mutable_player()->set_position(1);
        *board.add_leaders() = board.player();
        caches.leaderboards->UpdateCache(LeaderboardType::Regional, board);
        Run(5);
    }
    void Open() {
        wireframe.PresentViewController(factory.CreateLeaderboardViewController(LeaderboardType::Regional));
        Run(40);
    }
    // Looks for the text key among the texts of the view. The result of FindFirst is dereferenced,
    // so Open must have run before.
    bool IsLoading() {
        const auto texts = world.FindFirst<LeaderboardView>()->Owner().GetAllInChildren<Engine::Text>();
        return std::ranges::any_of(texts, [](auto* text) { return text->GetText() == "leaderboardLoading"; });
    }
};

TEST_F(RegionalLeaderboardTest, IsShownEvenIfTheServerHasAnotherCountryForThePlayer) {
    // Both rounds take the same steps, with a cache time of 300 and of 0 seconds. The screen is
    // dismissed at the end of a round, so the next one opens a new view.
    for (const int cacheTime : {300, 0}) {
        configs.Leaderboard().SetDefault({{"CacheTimeInSeconds", cacheTime}});
        Open();
        Receive("fr");
        EXPECT_FALSE(IsLoading()) << cacheTime;
        wireframe.TopMostViewController()->SelfDismiss();
        Run(40);
    }
}

TEST_F(RegionalLeaderboardTest, NeverShowsTheFormerCountryUnderANewFlag) {
    Receive("de");
    Open();
    EXPECT_FALSE(IsLoading());
    // Forgets what opening the screen has sent, so that the Answer below belongs to the flag
    // change.
    client.requests.clear();
    requestors.player->ChangeFlag("jp");
    Run(5);
    EXPECT_TRUE(IsLoading());
    Receive("de");
    EXPECT_TRUE(IsLoading()) << "it was sent before the server knew the new flag";
    client.Answer(protos::Response());
    Run(5);
    EXPECT_TRUE(IsLoading());
    Receive("jp");
    EXPECT_FALSE(IsLoading());
}

}  // namespace
