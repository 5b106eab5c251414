/*
 * Opens the player profile in a test world, answers its server requests by hand and checks what is
 * then on the screen. Open presents the screen for a player id, Answer delivers one reply, and
 * Texts reads back what the world shows. Replies have to follow the order in which the screen
 * asks: for another player first the profile, then the match history, and the details of a match
 * only after a click on its row. The own profile starts with the history.
 */
#include <gmock/gmock.h>

#include "data/aircraft/AircraftData.h"
#include "protocol/account_match/match_history.pb.h"
#include "protocol/account_match/profile.pb.h"
#include "screens/ScreenTest.h"
#include "screens/lobby/FuelDetailsViewController.h"
#include "screens/profile/PlayerProfileViewController.h"

using namespace Stratolance;
using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;
using testing::Not;
using testing::StrCaseEq;

namespace {

class PlayerProfileTest : public ScreenTest {
protected:
    // Run(40) lets the screen finish opening before a test touches it. The result is the first
    // profile in the world, so a test in which a second one opens has to use FindAll.
    PlayerProfileView& Open(const std::string& playerId) {
        wireframe.PresentViewController(factory.CreatePlayerProfileViewController(playerId));
        Run(40);
        return *world.FindFirst<PlayerProfileView>();
    }
    // The short run after the reply lets the screen take it in, and lets a follow-up request go
    // out before the test looks at client.Routes(). Answered requests no longer appear there.
    void Answer(const Protocol::Message& reply) {
        client.Answer(reply);
        Run(3);
    }
    /// Returns all visible texts.
    std::vector<std::string> Texts() {
        std::vector<std::string> texts;
        for (auto* text : world.FindAll<Engine::Text>()) texts.push_back(text->GetText());
        return texts;
    }
    std::vector<std::string> AircraftIds() const {
        std::vector<std::string> ids;
        for (auto& [id, aircraft] : configs.Aircrafts().Aircrafts()) ids.push_back(id);
        return ids;
    }
    // Builds two entries of which only the first has an aircraft from the configuration. The
    // second names "unknown", so the tests expect a single row from this history.
    protos::MatchHistory OneMatch(const char* mode, int team) {
        protos::MatchHistory history;
        auto& entry = *history.add_entries();
        entry.set_match_id("m1");
        entry.set_game_mode(mode);
        entry.set_team(team);
        entry.set_is_tmvp(true);
        entry.mutable_player_result()->mutable_load_out()->set_aircraft(AircraftIds().front());
        history.add_entries()->mutable_player_result()->mutable_load_out()->set_aircraft("unknown");
        return history;
    }
};

TEST_F(PlayerProfileTest, OtherPlayersCanBeReportedButNotEdited) {
    PlayerProfileView& view = Open("other");
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.playerHandler.getProfile"));
    protos::Profile profile;
    profile.set_player_id("other");
    profile.set_player_name("Rival");
    profile.set_wins(7);
    profile.set_losses(3);
    profile.set_server_id(caches.player->GetServerID());
    // The unknown aircraft comes first, so the screen has to pass over it and go on. Index 2 is
    // the third aircraft added; with 5 wins against none it is the best one.
    profile.add_aircrafts()->set_aircraft_id("unknown");
    profile.add_aircrafts()->set_aircraft_id(AircraftIds().front());
    profile.add_aircrafts()->set_aircraft_id(AircraftIds().back());
    profile.mutable_aircrafts(2)->set_wins(5);
    Answer(profile);
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.matchHistory.getMatchHistory"));
    Answer(OneMatch("payload", 1));

    const std::string best = configs.Aircrafts().GetAircraftById(AircraftIds().back())->GetNameLocalized();
    // "10" is the number of matches, 7 wins and 3 losses. The check is for a superset because the
    // screen has many other texts.
    EXPECT_THAT(Texts(), IsSupersetOf<std::string>({"Rival", "7", "10", best}));
    const PlayerProfileMainTab& main = *view.mainTabGroup;
    EXPECT_TRUE(main.reportButton->Owner().ActiveInHierarchy());
    EXPECT_FALSE(main.editNameButton->Owner().ActiveInHierarchy());
    EXPECT_FALSE(main.selectedAircraftDecal1Button->Owner().ActiveInHierarchy());
    EXPECT_FALSE(main.joinClanButton->Owner().ActiveInHierarchy());

    view.HandleTabSelected(PlayerProfileTab::History);
    Run(2);
    // Team 1 of a payload match is named as the defenders. Upper or lower case of the label
    // doesn't matter here.
    EXPECT_THAT(Texts(), Contains(StrCaseEq("defenders")));
    ASSERT_EQ(world.FindAll<MatchHistoryEntry>().size(), 1u);
}

TEST_F(PlayerProfileTest, TheNameInTheTopBarLeadsToTheOwnProfile) {
    // No request is answered in this test, so the top bar has to work while the profile is still
    // being loaded.
    Click(*Open("other").topBar, "changeNameButton");
    ViewController* const own = wireframe.TopMostViewController();
    ASSERT_EQ(world.FindAll<PlayerProfileView>().size(), 2u);
    // Presses the name in both bars, including the one of the covered profile. The own profile
    // must stay on top and not open once more.
    for (auto* profile : world.FindAll<PlayerProfileView>()) profile->topBar->OnButtonClicked("changeName");
    Run(40);
    EXPECT_EQ(wireframe.TopMostViewController(), own);
}

TEST_F(PlayerProfileTest, TheFuelInTheTopBarLeadsToItsDetails) {
    Click(*Open("other").topBar, "fuelButton");
    EXPECT_TRUE(world.FindFirst<FuelDetailsView>());
}

TEST_F(PlayerProfileTest, MatchDetailsOfOthersContainNoOtherNames) {
    PlayerProfileView& view = Open("other");
    protos::Profile profile;
    profile.set_player_id("other");
    Answer(profile);
    Answer(OneMatch("deathmatch", 0));
    view.HandleTabSelected(PlayerProfileTab::History);
    Run(2);
    auto& row = *world.FindFirst<MatchHistoryEntry>();
    row.scoreBreakdownButton->Click();
    // The second click comes while the first request is still waiting and must not send another
    // one, so one route is expected below.
    row.scoreBreakdownButton->Click();
    Run(2);
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.matchHistory.getMatchDetails"));
    EXPECT_FALSE(view.MatchDetailsOpen());

    protos::EndMatchArgs result;
    result.set_game_mode("deathmatch");
    for (const char* id : {"a", "other", "b", "c"}) {
        // Starts a new team at the beginning and whenever the last one has two players: "a" and
        // "other" form the first team, "b" and "c" the second.
        if (result.teams_size() == 0 || result.teams(result.teams_size() - 1).players_size() == 2) result.add_teams();
        auto& player = *result.mutable_teams(result.teams_size() - 1)->add_players();
        player.set_player_id(id);
        player.mutable_display_info()->set_name(std::string("Name of ") + id);
        player.mutable_load_out()->set_aircraft(AircraftIds().front());
    }
    Answer(result);
    EXPECT_TRUE(view.MatchDetailsOpen());
    EXPECT_THAT(Texts(), Contains("Name of other"));
    // Of the four players only the owner of the profile keeps the name; "a", "b" and "c" are
    // replaced, in both teams.
    EXPECT_EQ(std::ranges::count(Texts(), "profileOtherPlayer"), 3);
    EXPECT_THAT(Texts(), Not(Contains("Name of a")));

    // Back closes only the details and leads to the history, not out of the profile.
    view.topBar->BackButton().Click();
    Run(2);
    EXPECT_FALSE(view.MatchDetailsOpen());
    EXPECT_TRUE(view.historyTabGroup->Owner().ActiveInHierarchy());

    row.scoreBreakdownButton->Click();
    Run(2);
    // The tab changes between the request and its answer, so the late answer must not open the
    // details over the main tab.
    view.HandleTabSelected(PlayerProfileTab::Main);
    Answer(result);
    EXPECT_FALSE(view.MatchDetailsOpen()) << "the player looks at another tab meanwhile";
}

TEST_F(PlayerProfileTest, TheOwnProfileIsUpdatedAndStaysOnItsTab) {
    PlayerProfileView& view = Open(caches.player->PlayerId());
    // No profile is requested for the own player, because the data comes from caches.player. That
    // is why a new name in the cache reaches the screen below.
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.matchHistory.getMatchHistory"));
    view.HandleTabSelected(PlayerProfileTab::History);
    Answer(OneMatch("freeForAll", 0));
    EXPECT_EQ(world.FindAll<MatchHistoryEntry>().size(), 1u);
    // The list is outdated by then, but stays until a new one arrives.
    world.Time().SetWallClock([later = world.Time().UtcNow().AddHours(1)] { return later; });
    caches.player->UpdatePlayerName("Falcon");
    Run(3);
    EXPECT_EQ(world.FindAll<MatchHistoryEntry>().size(), 1u);
    // Makes the screen ask for the history again. Without that request there would be nothing for
    // the next Answer to reply to.
    caches.player->InvalidateMatchHistoryCache();
    Run(3);
    Answer(OneMatch("deathmatch", 0));
    // One row again, so the new list replaces the old one and isn't added to it.
    EXPECT_EQ(world.FindAll<MatchHistoryEntry>().size(), 1u);
    view.HandleTabSelected(PlayerProfileTab::Main);
    Run(2);
    EXPECT_THAT(Texts(), Contains("Falcon"));
    EXPECT_TRUE(view.mainTabGroup->joinClanButton->Owner().ActiveSelf() ||
                view.mainTabGroup->editNameButton->Owner().ActiveSelf());
}

}  // namespace
