/*
 * Plays through the inbox screen: claiming gifts, failing claims and reading the news. The gift
 * tests put a hand-made reply into the inbox cache, present the screen and click buttons that are
 * looked up by name. Requests stay open until the test answers or refuses them, which lets it act
 * while a claim is still on its way. The news test replaces the web page with a fake that records
 * what it is asked to load.
 */
#include "core/preferences/EnvPlayerPrefs.h"
#include "metagame/news/MailboxWrapper.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/inbox.pb.h"
#include "screens/ScreenTest.h"
#include "screens/account/InboxViewController.h"
#include "screens/rewards/RewardsSummaryViewController.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;

namespace {

struct InboxTest : ScreenTest {
    void PresentInbox() {
        auto screen = factory.CreateInboxViewController();
        screen->SetInitialTab(InboxView::InboxTab);
        wireframe.PresentViewController(std::move(screen));
    }
    // Returns the first active button with this name, or null. Hidden buttons are skipped, so a
    // null result also means that the player can't see the button.
    Engine::Button* Find(const char* name) {
        for (Engine::Button* button : world.FindAll<Engine::Button>()) {
            if (button->Owner().Name() == name && button->Owner().ActiveInHierarchy()) return button;
        }
        return nullptr;
    }
};

TEST_F(InboxTest, DeliversTheGiftOfAMessageOnce) {
    // The claim time of a gift that is still unclaimed, for which the inbox shows a claim button.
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
    // The second click comes before the first claim is answered and must not send another one.
    Find("claimButton")->Click();
    ASSERT_EQ(client.Routes(), std::vector<std::string>{"metagame.inboxHandler.claim"});
    client.Answer(gift.rewards());
    Run(3);
    EXPECT_TRUE(wireframe.CurrentViewController()->IsPresentingViewController());
    EXPECT_FALSE(Find("claimButton"));
    // The gift of 30 is added exactly once, despite the two clicks.
    EXPECT_EQ(caches.player->HardCurrency(), before + 30);
    wireframe.CurrentViewController()->DismissPresentedViewController();
    Run(40);
    wireframe.TopMostViewController()->OnAppBackKeyPressed();
    EXPECT_GT(EnvPlayerPrefs::InboxLastDateSeen.Get(), 0) << "the inbox is no longer marked as new";
}

TEST_F(InboxTest, ShowsTheGiftOfEachMessageIfSeveralAreClaimed) {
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
    // Find would return the same first button each time, so this goes through all buttons to claim
    // both gifts.
    for (Engine::Button* button : world.FindAll<Engine::Button>()) {
        if (button->Owner().Name() == "claimButton" && button->Owner().ActiveInHierarchy()) button->Click();
    }
    client.Answer(protos::Rewards());
    client.Answer(protos::Rewards());
    // The two summaries come one after the other: dismissing the first makes room for the second,
    // and after two rounds none is left.
    for (int summary = 0; summary < 2; ++summary) {
        Run(5);
        EXPECT_TRUE(wireframe.CurrentViewController()->IsPresentingViewController());
        wireframe.CurrentViewController()->DismissPresentedViewController();
    }
    Run(5);
    EXPECT_FALSE(wireframe.CurrentViewController()->IsPresentingViewController());
}

TEST_F(InboxTest, AReopenedPageShowsWhatIsStillOnItsWay) {
    protos::GetPlayerInboxResponse reply;
    for (const char* id : {"one", "two"}) {
        protos::InboxMessage& gift = *reply.add_inboxes();
        gift.set_inbox_id(id);
        gift.set_claimed_at(-62'135'596'800);
        gift.mutable_rewards()->set_hard(30);
    }
    caches.inbox->UpdateCache(reply);
    // The first claim is still unanswered when the inbox is presented and clicked again, so the
    // count below proves that the second visit sends no further claim.
    for (int visit = 0; visit < 2; ++visit) {
        PresentInbox();
        Run(3);
        Find("claimButton")->Click();
    }
    const auto claims = std::ranges::count(client.Routes(), "metagame.inboxHandler.claim");
    EXPECT_EQ(claims, 1);
    // The number of open requests is read once, so requests that are sent during the loop don't
    // prolong it. The route at the front decides on the reply, because a claim expects rewards and
    // the others expect the inbox.
    for (size_t i = client.requests.size(); i > 0; --i) {
        client.Routes()[0].ends_with("claim") ? client.Answer(protos::Rewards()) : client.Answer(reply);
    }
    Run(5);
    EXPECT_TRUE(world.FindFirst<RewardsSummaryView>());
    EXPECT_FALSE(world.FindFirst<GenericPopupView>());
}

TEST_F(InboxTest, TheErrorOfAClaimCanBeClosed) {
    protos::GetPlayerInboxResponse reply;
    protos::InboxMessage& gift = *reply.add_inboxes();
    gift.set_inbox_id("gift");
    gift.set_claimed_at(-62'135'596'800);
    gift.mutable_rewards()->set_hard(30);
    caches.inbox->UpdateCache(reply);
    PresentInbox();
    Run(3);
    Find("claimButton")->Click();
    client.Refuse("QV-500");
    Run(3);
    // Stops here if the error isn't shown, because the next line would use a null button.
    ASSERT_TRUE(Find("oneButtonComponent"));
    Find("oneButtonComponent")->Click();
    Run(40);
    EXPECT_FALSE(wireframe.CurrentViewController()->IsPresentingViewController());
}

/// Records the pages that it is asked to load.
struct FakePage final : Dravo::WebView::IWebPage {
    explicit FakePage(std::vector<std::string>& loaded) : loaded(loaded) {}
    void ClearCache() override {}
    // Records the address without its query. An address without a question mark is kept whole,
    // since substr then gets npos as its length.
    void Load(const std::string& url) override { loaded.push_back(url.substr(0, url.find('?'))); }
    void LoadHtml(const std::string&) override {}
    void RunScript(const std::string&, std::function<void(const std::string&)> answer) override { answer("0"); }
    void Show(bool, float) override { shown = true; }
    void Hide(bool, float) override { shown = false; }
    // Going back is always possible, so a back request ends up in GoBack, where it leaves a trace
    // in the list.
    bool CanGoBack() const override { return true; }
    void GoBack() override { loaded.push_back("back"); }
    // Belongs to the test, which has to keep the list alive for as long as the page is used.
    std::vector<std::string>& loaded;
    bool shown = false;
};

TEST_F(InboxTest, ShowsTheNewsAndFollowsItsLinks) {
    std::vector<std::string> loaded;
    FakePage* page = nullptr;
    Dravo::WebView::SetPageFactory([&](auto&) {
        auto made = std::make_unique<FakePage>(loaded);
        // The page is handed over to the caller, so the test keeps only a plain pointer to send it
        // events.
        page = made.get();
        return made;
    });
    Dravo::Mailbox::SetService("http://news");
    MailboxWrapper mailbox;
    factory.InjectNews(&mailbox);
    wireframe.PresentViewController(factory.CreateInboxViewController());
    Run(6);
    ASSERT_TRUE(page);
    // The page stays hidden until it reports that loading has finished.
    EXPECT_FALSE(page->shown);
    page->OnFinished(200, "http://news");
    EXPECT_TRUE(page->shown);
    // The host of a news link is appended to the address of the news, so "season" loads
    // ".../html/season".
    page->OnLink("stratolance-news://season");
    page->OnLink("stratolance-back://news");
    EXPECT_EQ(loaded, (std::vector<std::string>{"http://news/public/stratolance/html",
                                                "http://news/public/stratolance/html/season", "back"}));
    // Drops the "back" of the link, so that the next check can only see the one from the back key.
    loaded.pop_back();
    wireframe.CurrentViewController()->OnAppBackKeyPressed();  // The back key leaves the article, not the screen.
    EXPECT_EQ(loaded.back(), "back");
    Run(3);
    ASSERT_TRUE(world.FindFirst<InboxView>());
    page->OnError(0, "", "no network");
    Run(1);
    ASSERT_TRUE(Find("refreshButton"));
    Find("refreshButton")->Click();
    Run(1);
    // Two addresses were left, the back key added one entry, and the refresh button loads the page
    // again as the fourth.
    EXPECT_EQ(loaded.size(), 4u);
}

}  // namespace
