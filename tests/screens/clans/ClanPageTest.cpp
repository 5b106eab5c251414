/*
 * Drives the clan search, a visitor's clan page and the page of the player's own clan as a player
 * would: a test clicks, lets frames pass with Run, reads the waiting requests from client.Routes()
 * and answers them by hand. An answer goes to the oldest waiting request and takes it off the
 * list, so replies must follow the order of the requests. ClanPageTest starts on the search screen
 * with its first search unanswered, and ClickFoundClan and OpenPage lead from there to the page.
 * OwnClanTest fills the clan cache before it presents the page. Interface texts are compared by
 * their localization keys.
 */
#include <gmock/gmock.h>

#include "data/social/ClanData.h"
#include "engine/ui/ScrollArea.h"
#include "metagame/clans/MetagameClanCache.h"
#include "protocol/social/get_clan.pb.h"
#include "protocol/social/join_clan.pb.h"
#include "protocol/social/search_clan.pb.h"
#include "screens/ScreenTest.h"
#include "screens/clans/ClanViewController.h"
#include "screens/clans/JoinClanViewController.h"
#include "ui/framework/popups/ButtonOptionPopupViewController.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

class ClanPageTest : public ScreenTest {
protected:
    ClanPageTest() {
        caches.player->UpdatePlayerXP(100'000'000);
        aces.set_id("aces");
        aces.set_name("Red Aces");
        aces.set_tag("ACE");
        aces.set_membership_count(1);
        aces.add_members()->set_player_id("leader");
        // Presenting this screen sends a search at once. It stays unanswered here, so that each
        // test can decide what the first reply contains.
        wireframe.PresentViewController(factory.CreateSearchClanViewController());
        Run(40);
    }
    // Answers the waiting search with the one clan and opens its row. The getClan request is still
    // waiting on return, so the caller must answer it before a page can appear.
    void ClickFoundClan() {
        protos::SearchClanResponse found;
        *found.add_clans() = aces;
        client.Answer(found);
        Run(5);
        auto* row = world.FindFirst<ClanSearchItemView>();
        row->button->Click();
        // The second click plays an impatient double tap. ElementsAre below demands exactly one
        // getClan, so a row that sent a request per click would fail every test that starts here.
        row->button->Click();
        Run(5);
        EXPECT_THAT(client.Routes(), ElementsAre("metagame.clanHandler.getClan"));
    }
    // Takes a visitor to the page of the clan. Both replies copy aces as it is at the time of the
    // call, so a test that wants another page must change aces first. The view belongs to the
    // world, and the reference is good only as long as the page exists.
    ClanView& OpenPage() {
        ClickFoundClan();
        protos::GetClanResponse page;
        *page.mutable_clan() = aces;
        client.Answer(page);
        Run(40);
        return *world.FindFirst<ClanView>();
    }

    // The clan as the server knows it. Changing it after OpenPage has no effect until a test sends
    // it again or puts it into the cache.
    protos::Clan aces;
};

TEST_F(ClanPageTest, AnApplicantCanWithdrawAndApplyAgain) {
    ClanView& page = OpenPage();
    page.clanVisitorJoinButton->Click();
    // Only one joinClan may result from the two clicks, although the first has no answer yet.
    page.clanVisitorJoinButton->Click();
    Run(5);
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.clanHandler.joinClan"));
    // Opens the report before the join request is answered, so that the reply arrives while
    // something else is on top of the page.
    page.clanReportButton->Click();
    Run(5);
    protos::JoinClanResponse waits;
    // Success without approval means that the application has been received and the clan still has
    // to decide. An approved reply would make the player a member.
    waits.set_success(true);
    client.Answer(waits);
    Run(5);
    // The notice has to wait until the report is closed. If it opened now, it would interrupt the
    // player's typing.
    EXPECT_FALSE(world.FindFirst<GenericPopupView>()) << "the player is writing a report";
    wireframe.TopMostViewController()->OnAppBackKeyPressed();
    Run(60);
    ASSERT_TRUE(world.FindFirst<GenericPopupView>()) << "the player must learn that they have to wait";
    // Closes the notice, which would otherwise lie over the buttons that are checked next.
    wireframe.TopMostViewController()->OnAppBackKeyPressed();
    Run(60);
    EXPECT_FALSE(page.clanVisitorJoinButton->Owner().ActiveInHierarchy());
    page.clanVisitorCancelJoinButton->Click();
    Run(5);
    // The cancelling request is still unanswered here, yet the join button is back already: the
    // page switches its buttons without waiting for the server.
    EXPECT_THAT(client.Routes(), Contains("metagame.clanHandler.cancelJoinClan"));
    EXPECT_TRUE(page.clanVisitorJoinButton->Owner().ActiveInHierarchy());
}

TEST_F(ClanPageTest, ARefusedRequestCanBeRepeated) {
    ClanView& page = OpenPage();
    page.clanVisitorJoinButton->Click();
    Run(5);
    // A default message has success set to false, which makes this a refusal that carries no error
    // code.
    client.Answer(protos::JoinClanResponse());
    Run(60);
    ASSERT_TRUE(world.FindFirst<GenericPopupView>());
    wireframe.TopMostViewController()->OnAppBackKeyPressed();
    Run(60);
    page.clanVisitorJoinButton->Click();
    // The refused request has left the list, so the single entry is the repeated one. No frames
    // run after the click, which means that the request is sent within the click itself.
    EXPECT_THAT(client.Routes(), ElementsAre("metagame.clanHandler.joinClan"));
}

TEST_F(ClanPageTest, TheListMarksClansThePlayerHasAppliedTo) {
    // The page is opened from the list, so the search screen and its row still exist underneath
    // and can be checked after the way back.
    OpenPage().clanVisitorJoinButton->Click();
    Run(5);
    protos::JoinClanResponse waits;
    waits.set_success(true);
    client.Answer(waits);
    Run(60);
    for (int page = 0; page < 2; ++page) {  // first the notice, then the clan's page
        wireframe.TopMostViewController()->OnAppBackKeyPressed();
        Run(60);
    }
    // The row was built before the player applied. It must therefore pick up the new state without
    // another search.
    EXPECT_THAT(world.FindFirst<ClanSearchItemView>()->nameText->GetText(), testing::HasSubstr("clanRequestSent"));
}

TEST_F(ClanPageTest, ALongDescriptionScrolls) {
    // Makes 71 times 7, or 497, characters. This must happen before OpenPage, which copies the
    // clan into its replies.
    for (int word = 0; word < 71; ++word) *aces.mutable_description() += "flying ";
    const Engine::Text& text = *OpenPage().clanDescriptionText;
    // A text that doesn't fit could be cut off or shrunk. These two checks rule out both, so the
    // only way left is a text that is taller than its scroll area, as the last check demands.
    EXPECT_FALSE(text.Layout().Cut());
    EXPECT_EQ(text.Layout().FontSize(), text.FontSize());
    const auto* area = text.Owner().GetInParents<Engine::ScrollArea>();
    ASSERT_TRUE(area);
    EXPECT_LT(area->Get<Engine::RectTransform>()->Height(), text.GetRect().Height());
}

// The clan can vanish between the search and the click on its row. The reply then has no clan, and
// the player gets a message instead of an empty page.
TEST_F(ClanPageTest, ADissolvedClanHasNoPage) {
    ClickFoundClan();
    client.Answer(protos::GetClanResponse());
    Run(40);
    EXPECT_FALSE(world.FindFirst<ClanView>());
    EXPECT_TRUE(world.FindFirst<GenericPopupView>());
}

TEST_F(ClanPageTest, ANewMemberSeesTheirOwnClan) {
    OpenPage().clanVisitorJoinButton->Click();
    Run(5);
    protos::JoinClanResponse welcome;
    welcome.set_success(true);
    // Approval turns the same reply into a welcome: it brings along the clan, now with the player
    // among its members.
    welcome.set_approved(true);
    *welcome.mutable_clan() = aces;
    welcome.mutable_clan()->set_has_clan(true);
    welcome.mutable_clan()->add_members()->set_player_id(caches.player->PlayerId());
    client.Answer(welcome);
    Run(120);
    // Exactly one page may be left. The visitor's page has to go when the member's page opens, and
    // so does the search screen, as a member has no use for it.
    ASSERT_EQ(world.FindAll<ClanView>().size(), 1u);
    EXPECT_TRUE(world.FindFirst<ClanView>()->clanLeaveButton->Owner().ActiveInHierarchy());
    EXPECT_FALSE(world.FindFirst<SearchClanView>());
}

TEST_F(ClanPageTest, AVisitorMayGoOnReadingWhenTheClanAcceptsThem) {
    OpenPage();
    // Another path to membership: no reply to a join request, but a cache update while the page is
    // open, as when the clan accepts an earlier application.
    aces.set_has_clan(true);
    aces.add_members()->set_player_id(caches.player->PlayerId());
    caches.clan->UpdateCache(aces);
    Run(60);
    // The page must stay the visitor's page that the player is reading. A visible leave button
    // would mean that it was exchanged under their hands.
    EXPECT_FALSE(world.FindFirst<ClanView>()->clanLeaveButton->Owner().ActiveInHierarchy());
}

TEST_F(ClanPageTest, FiltersResultsWithoutAnotherRequest) {
    protos::SearchClanResponse found;
    // Name, whether players may join without approval, score and language. The names mix upper
    // case, lower case and an umlaut, because a plain comparison of bytes would sort them as
    // Bravo, Charlie, alpha, Ärzte.
    const std::tuple<const char*, bool, int, const char*> clans[] = {
        {"Bravo", true, 10, "en"}, {"alpha", false, 30, "de"}, {"Charlie", true, 20, "de"}, {"Ärzte", true, 5, "de"}};
    for (auto& [name, autoJoin, score, language] : clans) {
        protos::Clan& clan = *found.add_clans();
        clan.set_id(name);
        clan.set_name(name);
        clan.set_auto_join(autoJoin);
        clan.set_score(score);
        clan.set_language(language);
    }
    client.Answer(found);
    Run(5);
    const auto shown = [this] {
        std::vector<std::string> names;
        for (auto* row : world.FindAll<ClanSearchItemView>()) {
            const std::string text = row->nameText->GetText();  // The name contains the clan's tag in its colour.
            // Takes what follows the last space, so the names must be single words. Without a
            // space, rfind returns npos, adding 1 wraps to 0 and the whole text is kept. Inactive
            // rows don't count as shown.
            if (row->Owner().ActiveInHierarchy()) names.push_back(text.substr(text.rfind(' ') + 1));
        }
        return names;
    };
    SearchClanView& view = *world.FindFirst<SearchClanView>();
    // The list starts with the highest score: 30, 20, 10, 5.
    EXPECT_THAT(shown(), ElementsAre("alpha", "Charlie", "Bravo", "Ärzte"));
    // Relies on the last button of a widget being the one that moves to its next option.
    const auto next = [](OptionsWidget& widget) { widget.Owner().GetAllInChildren<Engine::Button>().back()->Click(); };
    next(*view.clanSearch->orderWidget);
    EXPECT_THAT(shown(), ElementsAre("alpha", "Ärzte", "Bravo", "Charlie"));
    next(*view.clanSearch->clanTypeWidget);
    // The first step keeps the clans with auto_join, still sorted by name. The second step below
    // keeps the others, which is only alpha.
    EXPECT_THAT(shown(), ElementsAre("Ärzte", "Bravo", "Charlie"));
    next(*view.clanSearch->clanTypeWidget);
    EXPECT_THAT(shown(), ElementsAre("alpha"));
    // The first search has been answered and nothing has been sent since, so sorting and filtering
    // used the results at hand.
    EXPECT_THAT(client.Routes(), ElementsAre());
}

TEST_F(ClanPageTest, AnEmptySearchWaitsForTheSuggestions) {
    SearchClanView& view = *world.FindFirst<SearchClanView>();
    const auto search = [&](const char* name) {
        auto& input = *view.Owner().GetInChildren<Engine::InputField>();
        input.SetText(name);
        // Setting the text doesn't submit it, so the test plays the confirming key as well.
        input.OnSubmit(name);
        Run(5);
    };
    const auto isLoading = [&] {
        return std::ranges::count(view.Owner().GetAllInChildren<Engine::Text>(), "leaderboardLoading",
                                  [](auto* text) { return text->GetText(); }) > 0;
    };
    search("");
    EXPECT_TRUE(isLoading());
    // Sorting while nothing has arrived must not replace the loading text with an empty list.
    view.clanSearch->orderWidget->Owner().GetAllInChildren<Engine::Button>().back()->Click();
    EXPECT_TRUE(isLoading());
    search("Blue");
    // Going back to the empty search leaves two requests of interest in the queue: the suggestions
    // from the start and the search for "Blue".
    search("");
    EXPECT_TRUE(isLoading());
    protos::SearchClanResponse suggestions, blue;
    *suggestions.add_clans() = aces;
    client.Answer(suggestions);
    // This empty result belongs to a search that the player has given up. If it were used, it
    // would wipe out the suggestions and no row would be found below.
    client.Answer(blue);
    Run(5);
    EXPECT_FALSE(isLoading());
    ASSERT_TRUE(world.FindFirst<ClanSearchItemView>());
    EXPECT_THAT(world.FindFirst<ClanSearchItemView>()->nameText->GetText(), testing::HasSubstr("Red Aces"));
}

/// The clan page of a player who owns the clan.
class OwnClanTest : public ScreenTest {
protected:
    // Puts the clan into the cache first, so that the page has something to show when it opens.
    // The player becomes member 0 and the rookie member 1, an order that the promotion test relies
    // on.
    OwnClanTest() {
        protos::Clan clan;
        clan.set_has_clan(true);
        clan.set_id("aces");
        clan.set_name("Red Aces");
        clan.set_is_owner_player(true);
        const auto add = [&](const std::string& id, int role) {
            protos::ClanMember& member = *clan.add_members();
            member.set_player_id(id);
            member.set_name(id);
            member.set_role_index(role);
        };
        add(caches.player->PlayerId(), 3);
        add("rookie", 0);
        caches.clan->UpdateCache(clan);
        wireframe.PresentViewController(factory.CreatePlayerClanViewController());
        Run(40);
        // The page asks for the current state of the clan when it opens. Answering with the same
        // data keeps this request from taking the answers or confusing the route checks of the
        // tests.
        protos::GetClanResponse asItIsNow;
        *asItIsNow.mutable_clan() = clan;
        client.Answer(asItIsNow);
        Run(5);
    }
    // Clicks the row of a member and returns the visible, captioned buttons of the popup in their
    // order, or nothing if no popup opened. The pointers belong to that popup, so call this again
    // after it has closed.
    std::vector<Engine::Button*> OpenOptionsOf(const std::string& playerId) {
        for (auto* row : world.FindAll<ClanMemberItemView>()) {
            if (row->playerId == playerId && row->Owner().ActiveInHierarchy()) row->profileButton->Click();
        }
        Run(40);
        std::vector<Engine::Button*> options;
        if (auto* popup = world.FindFirst<ButtonOptionPopupView>()) {
            for (auto* button : popup->Owner().GetAllInChildren<Engine::Button>()) {
                if (!button->Caption().empty() && button->Owner().ActiveInHierarchy()) options.push_back(button);
            }
        }
        return options;
    }
};

TEST_F(OwnClanTest, ItsOwnerPromotesAndRemovesMembers) {
    auto options = OpenOptionsOf("rookie");
    ASSERT_EQ(options.size(), 3u);  // Members with the lowest rank can't be demoted.
    options[1]->Click();
    Run(60);
    EXPECT_THAT(client.Routes(), Contains("metagame.clanHandler.promoteMember"));
    // The promoteMember request is still waiting at this point. The cache changes from role 0 to 1
    // without the server's answer.
    EXPECT_EQ(caches.clan->PlayerClan().members[1].roleIndex, 1);

    options = OpenOptionsOf("rookie");
    // With role 1 a demotion is possible, which adds a button and moves the removal from index 2
    // to 3. The assertion also protects the access to options[3].
    ASSERT_EQ(options.size(), 4u);
    options[3]->Click();
    Run(60);
    // Removing a member asks for confirmation first.
    EXPECT_TRUE(world.FindFirst<GenericPopupView>());
    EXPECT_THAT(client.Routes(), Not(Contains("metagame.clanHandler.kickMember")));
}

TEST_F(OwnClanTest, ItsOwnerReadsWhatLeavingItMeans) {
    world.FindFirst<ClanView>()->clanLeaveButton->Click();
    Run(40);
    // Joins all texts of the popup, so that the check doesn't depend on which of them holds the
    // warning for an owner.
    std::string texts;
    for (auto* text : world.FindFirst<GenericPopupView>()->Owner().GetAllInChildren<Engine::Text>()) {
        texts += text->GetText() + "\n";
    }
    EXPECT_THAT(texts, testing::HasSubstr("leaveClanAsCommander"));
}

TEST_F(OwnClanTest, OtherClansAreSearchedOnceTheirTabIsOpened) {
    ClanView& page = *world.FindFirst<ClanView>();
    EXPECT_THAT(client.Routes(), Not(Contains("metagame.clanHandler.getClanSuggestions")));
    page.searchTab->Click();
    Run(5);
    EXPECT_FALSE(page.clanInfo->ActiveInHierarchy());
    page.infoTab->Click();
    // Opens the tab a second time while the suggestions are still unanswered. Times(1) fails if
    // each opening asks again.
    page.searchTab->Click();
    Run(5);
    EXPECT_THAT(client.Routes(), Contains("metagame.clanHandler.getClanSuggestions").Times(1));
}

}  // namespace
