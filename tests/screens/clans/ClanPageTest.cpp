#include <gmock/gmock.h>

#include "metagame/clans/MetagameClanCache.h"
#include "protocol/social/get_clan.pb.h"
#include "protocol/social/join_clan.pb.h"
#include "protocol/social/search_clan.pb.h"
#include "screens/ScreenTest.h"
#include "screens/clans/ClanViewController.h"
#include "screens/clans/JoinClanViewController.h"

using namespace Stratolance;
using testing::ElementsAre;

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
        wireframe.PresentViewController(factory.CreateJoinClanViewController());
        Run(40);
    }
    /// Of the clan that was found, by a click on its row.
    ClanView& OpenPage() {
        protos::SearchClanResponse found;
        *found.add_clans() = aces;
        client.Answer(found);
        Run(5);
        auto* row = world.FindFirst<ClanSearchItemView>();
        row->button->Click();
        row->button->Click();
        Run(5);
        EXPECT_THAT(client.Routes(), ElementsAre("metagame.clanHandler.getClan"));
        protos::GetClanResponse page;
        *page.mutable_clan() = aces;
        client.Answer(page);
        Run(40);
        return *world.FindFirst<ClanView>();
    }

    protos::Clan aces;
};

TEST_F(ClanPageTest, AnApplicantCanWithdrawAndTryAgain) {
    ClanView& page = OpenPage();
    page.clanVisitorJoinButton->Click();
    page.clanVisitorJoinButton->Click();
    Run(5);
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.clanHandler.joinClan"));
    protos::JoinClanResponse waits;
    waits.set_success(true);
    client.Answer(waits);
    Run(5);
    EXPECT_FALSE(page.clanVisitorJoinButton->Owner().ActiveInHierarchy());
    page.clanVisitorCancelJoinButton->Click();
    Run(5);
    EXPECT_THAT(client.Routes(), ElementsAre("metagame.clanHandler.cancelJoinClan"));
    EXPECT_TRUE(page.clanVisitorJoinButton->Owner().ActiveInHierarchy());
}

TEST_F(ClanPageTest, ANewMemberSeesHisOwnClan) {
    OpenPage().clanVisitorJoinButton->Click();
    Run(5);
    protos::JoinClanResponse welcome;
    welcome.set_success(true);
    welcome.set_approved(true);
    *welcome.mutable_clan() = aces;
    welcome.mutable_clan()->set_has_clan(true);
    welcome.mutable_clan()->add_members()->set_player_id(caches.player->PlayerId());
    client.Answer(welcome);
    Run(120);
    ASSERT_EQ(world.FindAll<ClanView>().size(), 1u);
    EXPECT_TRUE(world.FindFirst<ClanView>()->clanLeaveButton->Owner().ActiveInHierarchy());
    EXPECT_FALSE(world.FindFirst<JoinClanView>());
}

}  // namespace
