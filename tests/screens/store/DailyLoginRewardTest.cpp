/*
 * Shows the daily login calendars of a served backend and claims from them. The fixture logs in,
 * opens the screen while it has no calendars, keeps the texts of that moment and then fetches the
 * tracks until cards appear. Tests that need a special calendar copy the monthly track, change the
 * copy and put it into the cache, which makes the open screen update.
 */
#include <gtest/gtest.h>

#include "libs/analytics/SentEvents.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardRequestor.h"
#include "screens/ScreenTest.h"
#include "screens/account/InboxViewController.h"
#include "screens/rewards/RewardsSummaryViewController.h"
#include "screens/store/DailyLoginRewardViewController.h"

using namespace Stratolance;

namespace {

/// A new player with the calendars of a real server.
class DailyLoginRewardTest : public ServedScreenTest {
protected:
    /// Opens the screen before the calendars have arrived.
    DailyLoginRewardTest() {
        LogIn();
        wireframe.PresentViewController(factory.CreateDailyLoginRewardViewController());
        // One frame is enough to build the view but comes before the request, so textsAtFirst
        // holds what a waiting player reads.
        world.RunFrame(0.02);
        view = world.FindFirst<DailyLoginRewardView>();
        textsAtFirst = Texts();
        requestors.dailyLoginReward->GetActiveTracks();
        Support::RunUntil(world, [&] { return !view->Items().empty(); });
    }

    std::string Texts() const {
        std::string texts;
        // The line break ends each text, so a search for a text with "\n" can't match one that
        // goes on after it.
        for (auto* text : view->Owner().GetAllInChildren<Engine::Text>()) texts += text->GetText() + "\n";
        return texts;
    }

    DailyLoginRewardView* view = nullptr;
    std::string textsAtFirst;
};

TEST_F(DailyLoginRewardTest, GivesADaysRewardOnce) {
    using State = DailyLoginRewardDay::State;
    ASSERT_EQ(view->Items().size(), 28u);
    EXPECT_TRUE(view->Items()[0]->Day().selected);
    EXPECT_EQ(view->Items()[1]->Day().state, State::Locked);
    const int64_t before = caches.player->SoftCurrency();

    view->ClaimButton().OnClick();
    view->ClaimButton().OnClick();  // The player clicks twice.
    // The reward is shown right after the click; the card turns to collected later, so the test
    // has to wait for that.
    EXPECT_TRUE(world.FindFirst<RewardsSummaryView>());
    Support::RunUntil(world, [&] { return view->Items()[0]->Day().state == State::Collected; });
    // Two clicks must add the amount of one day, not twice that.
    EXPECT_EQ(caches.player->SoftCurrency(), before + view->Items()[0]->Day().amount);
    EXPECT_FALSE(view->ClaimButton().Interactable());
}

TEST_F(DailyLoginRewardTest, ReportsARewardEvenIfTheScreenIsClosedBeforeTheServerAnswers) {
    // Created before the claim, so that the event can't be missed.
    const Support::SentEvents sent;
    view->ClaimButton().OnClick();
    wireframe.PresentViewController(factory.CreateInboxViewController());
    Support::RunUntil(
        world, [&] { return std::ranges::count(sent.all, "LoginRewardClaim", &Support::SentEvents::Event::id) == 1; });
}

TEST_F(DailyLoginRewardTest, SaysThatTheCalendarsAreOnTheirWay) {
    using Dravo::LocalizationManager;
    // "None" would be wrong while the calendars are still being loaded.
    EXPECT_NE(textsAtFirst.find(LocalizationManager::GetLocalizedString("leaderboardLoading")), std::string::npos);
    EXPECT_EQ(textsAtFirst.find(LocalizationManager::GetLocalizedString("dailyRewardsNone")), std::string::npos);
}

TEST_F(DailyLoginRewardTest, CountsWholeDaysAndDownToTheNextRewardOnlyIfTheCalendarEnds) {
    using Dravo::LocalizationManager;
    const std::string next = LocalizationManager::GetLocalizedString("dailyRewardsNextReward", "");
    // Days are rounded down: 337 hours are 14 days and 47 hours are 1. Zero stands for a calendar
    // without an end.
    for (const auto& [hours, days] : {std::pair(14 * 24 + 1, 14), std::pair(47, 1), std::pair(0, 0)}) {
        auto track = std::make_shared<Harrowen::DailyLoginRewards::PlayerRewardTrack>(
            *caches.dailyLoginRewards->GetMonthlyTrack());
        // The next reward is an hour away in each case, so a missing countdown can only come from
        // the missing end.
        track->nextClaimAfter = AppDateTime::UtcNow().AddHours(1);
        track->expiresAt.reset();
        if (hours > 0) track->expiresAt = AppDateTime::UtcNow().AddHours(hours);
        caches.dailyLoginRewards->UpdateCache({track});
        Run(2);
        const std::string left = LocalizationManager::GetLocalizedString("dailyRewardsDaysRemaining", days);
        EXPECT_EQ(Texts().find(left + "\n") != std::string::npos, hours > 0) << hours << " hours\n" << Texts();
        EXPECT_EQ(Texts().find(next) != std::string::npos, hours > 0) << Texts();
    }
}

TEST_F(DailyLoginRewardTest, ADayWithOtherCurrenciesHasNoCard) {
    auto track =
        std::make_shared<Harrowen::DailyLoginRewards::PlayerRewardTrack>(*caches.dailyLoginRewards->GetMonthlyTrack());
    // A day with such a currency gets no card, so 27 of 28 remain and the first card is day 2. The
    // reward itself isn't lost: the claim button must stay usable for day 1.
    track->dailyRewards[0].content.currencies = {{"rare_shard", 5}};
    track->dailyRewards[1].status = Harrowen::DailyLoginRewards::RewardStatus::Claimed;
    caches.dailyLoginRewards->UpdateCache({track});
    Run(2);
    ASSERT_EQ(view->Items().size(), 27u);
    EXPECT_EQ(view->Items()[0]->Day().day, 2);
    EXPECT_FALSE(view->Items()[0]->Day().selected) << "the first day can be collected before";
    EXPECT_TRUE(view->ClaimButton().Interactable());
}

TEST_F(DailyLoginRewardTest, EachCalendarHasATab) {
    std::vector<std::string> tabs;
    for (Tab* tab : view->Owner().GetAllInChildren<Tab>()) tabs.push_back(tab->TabId());
    EXPECT_EQ(tabs, (std::vector<std::string>{"monthly", "event"}));
    // Both calendars arrived together, so the cards change within the call and no frames are
    // needed.
    view->OnTabClick("event");
    EXPECT_EQ(view->Items().size(), 7u);
    EXPECT_TRUE(view->ClaimButton().Interactable());
    view->OnTabClick("monthly");
    EXPECT_EQ(view->Items().size(), 28u);
}

}  // namespace
