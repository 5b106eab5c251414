#include "protocol/account_match/base.pb.h"
#include "protocol/economy/inbox.pb.h"
#include "screens/ScreenTest.h"
#include "screens/account/InboxViewController.h"

using namespace Stratolance;

namespace {

struct InboxTest : ScreenTest {
    void PresentInbox() {
        auto screen = factory.CreateInboxViewController();
        screen->SetInitialTab(InboxView::InboxTab);
        wireframe.PresentViewController(std::move(screen));
    }
    Engine::Button* Find(const char* name) {
        for (Engine::Button* button : world.FindAll<Engine::Button>()) {
            if (button->Owner().Name() == name && button->Owner().ActiveInHierarchy()) return button;
        }
        return nullptr;
    }
};

TEST_F(InboxTest, GivesWhatAMessageBringsOnce) {
    constexpr int64_t Never = -62'135'596'800;
    protos::GetPlayerInboxResponse reply;
    protos::InboxMessage& gift = *reply.add_inboxes();
    gift.set_inbox_id("gift");
    gift.set_message_type("personal");
    gift.set_claimed_at(Never);
    gift.mutable_rewards()->set_hard(30);
    caches.inbox->UpdateCache(reply);
    PresentInbox();
    Run(3);
    const int64_t before = caches.player->HardCurrency();
    Find("claimButton")->Click();
    Find("claimButton")->Click();
    ASSERT_EQ(client.Routes(), std::vector<std::string>{"metagame.inboxHandler.claim"});
    client.Answer(gift.rewards());
    Run(3);
    EXPECT_TRUE(wireframe.CurrentViewController()->IsPresentingViewController());
    EXPECT_FALSE(Find("claimButton"));
    EXPECT_EQ(caches.player->HardCurrency(), before + 30);
}

TEST_F(InboxTest, ShowsWhatEachMessageBringsWhenSeveralAreClaimedAtOnce) {
    protos::GetPlayerInboxResponse reply;
    for (const char* id : {"one", "two"}) {
        protos::InboxMessage& gift = *reply.add_inboxes();
        gift.set_inbox_id(id);
        gift.set_claimed_at(-62'135'596'800);
        gift.mutable_rewards()->set_hard(30);
    }
    caches.inbox->UpdateCache(reply);
    PresentInbox();
    Run(3);
    for (Engine::Button* button : world.FindAll<Engine::Button>()) {
        if (button->Owner().Name() == "claimButton" && button->Owner().ActiveInHierarchy()) button->Click();
    }
    client.Answer(protos::Rewards());
    client.Answer(protos::Rewards());
    for (int summary = 0; summary < 2; ++summary) {
        Run(5);
        EXPECT_TRUE(wireframe.CurrentViewController()->IsPresentingViewController());
        wireframe.CurrentViewController()->DismissPresentedViewController();
    }
    Run(5);
    EXPECT_FALSE(wireframe.CurrentViewController()->IsPresentingViewController());
}

}  // namespace
