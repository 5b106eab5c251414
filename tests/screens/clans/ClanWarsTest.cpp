/*
 * Checks how the progress and the dates of clan wars are worked out, and then how the war screen
 * hands out its boxes. The reward progress tests need only a configuration. The tests of
 * ClanWarsTest share a clan and a won, unclaimed war in the caches, open the screen with Open()
 * and play the server through client, whose claim reply leads through the opening of the boxes to
 * the summary and out of the screen.
 */
#include <gmock/gmock.h>

#include "data/social/ClanWarsData.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "protocol/social/clan_war_info.pb.h"
#include "screens/ScreenTest.h"
#include "screens/clans/ClanViewController.h"
#include "screens/clans/ClanWarTexts.h"
#include "screens/clans/ClanWarsViewController.h"
#include "screens/lootbox/LootboxOpeningViewController.h"
#include "screens/rewards/RewardsSummaryViewController.h"

using namespace Stratolance;
using testing::Contains;

namespace {

// The Level of a league is the index of the last reward it can reach. The bar has one section
// between each pair of rewards, three here, and a score beyond the limit of the league fills no
// more of it.
TEST(ClanWarRewardProgressTest, EndsAtTheLimitOfTheLeague) {
    ClanWarsData config;
    config.Load(Engine::FromJson<ClanWarsConfig>(R"({
        "Leagues": {"bronze": {"Level": 0}, "silver": {"Level": 2}, "gold": {"Level": 3}},
        "Rewards": [{"MinScore": 0}, {"MinScore": 100}, {"MinScore": 300}, {"MinScore": 600}]})"));
    using State = ClanWarRewardProgress::State;
    // For silver with 200 points, reward 1 is reached at 100 and reward 2 needs 300, so the
    // position is 1.5 of 3 sections, or 0.5. Level 2 leaves one section of three locked. With 9000
    // points silver stops at 2 of 3. In gold the last reward stays Active, since none follows it,
    // and bronze can't leave reward 0.
    const struct {
        const char* league;
        int64_t score;
        float completion, locked;
        std::array<State, 4> states;
    } cases[] = {
        {"silver", 200, 0.5f, 1 / 3.0f, {State::Surpassed, State::Active, State::NotReached, State::Locked}},
        {"silver", 9000, 2 / 3.0f, 1 / 3.0f, {State::Surpassed, State::Surpassed, State::Surpassed, State::Locked}},
        {"gold", 9000, 1, 0, {State::Surpassed, State::Surpassed, State::Surpassed, State::Active}},
        {"bronze", 50, 0, 1, {State::Active, State::Locked, State::Locked, State::Locked}}};
    for (auto& one : cases) {
        const ClanWarRewardProgress progress(config, one.league, one.score);
        EXPECT_FLOAT_EQ(progress.Completion(), one.completion) << one.league << one.score;
        EXPECT_FLOAT_EQ(progress.LockedShare(), one.locked) << one.league << one.score;
        for (int i = 0; i < 4; ++i)
            EXPECT_EQ(progress.StateOf(i), one.states[size_t(i)]) << one.league << one.score << i;
    }
}

TEST(ClanWarRewardProgressTest, SkipsBoxesThatThisVersionDoesNotKnow) {
    ClanWarsData config;
    config.Load(Engine::FromJson<ClanWarsConfig>(R"({"Leagues": {"bronze": {"Level": 0}},
        "Rewards": [{"Type": "wooden"}, {"Type": "bronzeWar", "MinScore": 100}, {"Type": "x", "MinScore": 300}]})"));
    // The entry of type "x" must not disturb the others. The box passed in is the second reward,
    // which gives level 1 even though the Level of the league is 0.
    const ClanWarRewardProgress progress(config, "bronze", 200, LootboxQuality::BronzeWar);
    EXPECT_EQ(progress.level, 1);
}

class ClanWarsTest : public ScreenTest {
protected:
    ClanWarsTest() {
        protos::Clan clan;
        clan.set_has_clan(true);
        clan.set_id("aces");
        clan.set_league("bronze");
        caches.clan->UpdateCache(clan);
        war.set_war_id("war");
        war.set_status("victory");
        war.set_score(300);
        war.set_opponent_score(100);
        war.set_reward_level("BronzeWar");
        war.set_reward_count(2);
        caches.clanWars->UpdateCache(war);
    }
    // Opens the war by its id and waits until the screen has settled.
    ClanWarsView& Open() {
        wireframe.PresentViewController(factory.CreateClanWarsViewController("war"));
        Run(40);
        return *world.FindFirst<ClanWarsView>();
    }

    // Kept as a member so that a test can change it and send it as the server's newer version. The
    // cache was filled from it in the constructor.
    protos::ClanWarInfo war;
};

TEST_F(ClanWarsTest, DatesAreThoseOfThePlayersTimeZone) {
    const auto start = Engine::DateTime(2026, 12, 28, 18), end = Engine::DateTime(2026, 12, 30, 6);
    std::set<std::string> dates;
    // The sign in a TZ value is reversed: JST-9 is nine hours ahead of UTC and PST8 eight behind.
    // From 18:00 on the 28th to 6:00 on the 30th in UTC thus becomes the 29th to the 30th in the
    // first zone and the 28th to the 29th in the second. tzset makes the C library read the new
    // value, and the variable is removed afterwards so that later tests don't inherit a zone.
    for (const char* zone : {"UTC", "JST-9", "PST8"}) {
        ::setenv("TZ", zone, 1);
        ::tzset();
        dates.insert(ClanWarTexts::Dates(start, end));
    }
    ::unsetenv("TZ");
    ::tzset();
    EXPECT_THAT(dates,
                testing::ElementsAre("12/28/2026 - 12/29/2026", "12/28/2026 - 12/30/2026", "12/29/2026 - 12/30/2026"));
}

TEST_F(ClanWarsTest, TheBarMarksTheBoxesThatTheClanEarns) {
    // Arabic runs from right to left, and the boxes must be marked in the same order there.
    for (const char* language : {"en-US", "ar"}) {
        Engine::Fonts::Current().SetLanguage(language);
        auto& bar = Engine::MakeView<ScoreProgressBar>();
        // Against an opponent with 200 points, the first box takes half as many, the second a draw
        // and the third twice as many. 99 and 199 lie just below a limit.
        for (const auto& [score, earned] : {std::pair(0, 0), {99, 0}, {100, 1}, {199, 1}, {200, 2}, {400, 3}}) {
            bar.Run(ClanWarTexts::OwnShare(score, 200));
            int mark = 0;
            for (const Engine::Image* image : bar.Owner().GetAllInChildren<Engine::Image>(true)) {
                if (!image->Owner().Name().starts_with("markImages")) continue;
                // Counts the marks in the order in which they are found: those before the earned
                // number have the prize colour. The increment happens in the comparison, so the
                // message counts from 1.
                EXPECT_EQ(image->GetColor(), mark++ < earned ? ClanWarTexts::Prize : ClanWarTexts::Theirs)
                    << language << ", " << score << ", " << mark;
            }
            // Without this check the test would also pass if no image had the expected name.
            EXPECT_EQ(mark, 3);
        }
    }
}

TEST_F(ClanWarsTest, ItsBoxesAreOpenedOnce) {
    ClanWarsView& view = Open();
    view.claimRewardButton->Click();
    // A second click before the answer must not claim again, hence Times(1) below.
    view.claimRewardButton->Click();
    Run(5);
    EXPECT_THAT(client.Routes(), Contains("metagame.clanWarsHandler.claimRewards").Times(1));
    protos::ClanWarRewards rewards;
    for (int i = 0; i < 2; ++i) {
        rewards.add_lootboxes()->set_quality("BronzeWar");
        rewards.mutable_lootboxes(i)->mutable_rewards()->set_soft(100);
    }
    client.Answer(rewards);
    Run(30);
    ASSERT_TRUE(world.FindFirst<LootboxOpeningView>());
    EXPECT_TRUE(caches.clanWars->GetWar("war")->claimed) << "counts as claimed even if the player leaves now";
    bool sawSummary = false;
    // Skips and confirms whatever is on screen until the war screen has closed as well. The limit
    // of 300 rounds, or 3000 frames, ends the test if the sequence gets stuck.
    for (int i = 0; i < 300 && world.FindFirst<ClanWarsView>(); ++i) {
        if (auto* opening = world.FindFirst<LootboxOpeningView>()) opening->skipAllButton->Click();
        if (auto* summary = world.FindFirst<RewardsSummaryView>()) {
            sawSummary = true;
            summary->screenButton->Click();
        }
        Run(10);
    }
    EXPECT_TRUE(sawSummary);
    EXPECT_FALSE(world.FindFirst<ClanWarsView>());
}

TEST_F(ClanWarsTest, BoxesThatHaveGoneToTheInboxAreNotOffered) {
    protos::ClanWarInfo next;
    next.set_status("none");
    next.set_start_date(AppDateTime::UtcNow().ToUnixSeconds() + 3600);
    // The cache moves on to a coming war that starts in an hour, so the finished one has to be
    // asked for when it is opened.
    caches.clanWars->UpdateCache(next);
    ClanWarsView& view = Open();
    war.set_claimed(true);
    // The cached copy knew nothing of a claim. The reply does, and the button has to follow it.
    client.Answer(war);
    Run(5);
    EXPECT_FALSE(view.claimRewardButton->Owner().ActiveInHierarchy());
}

TEST_F(ClanWarsTest, ARefusedClaimCanBeTriedAgain) {
    ClanWarsView& view = Open();
    view.claimRewardButton->Click();
    // The button is blocked within the click, before any frame runs. After the refusal it has to
    // come back, or the boxes would be out of reach until the screen is opened again.
    EXPECT_FALSE(view.claimRewardButton->Interactable());
    client.Refuse("QV-SOME-000");
    Run(5);
    EXPECT_TRUE(view.claimRewardButton->Interactable());
}

TEST_F(ClanWarsTest, AHistoryThatIsStillLoadingIsNotShownAsEmpty) {
    wireframe.PresentViewController(factory.CreatePlayerClanViewController());
    world.FindFirst<ClanView>()->warsTab->Click();
    Run(5);
    const auto says = [this](const char* key) {
        return std::ranges::any_of(world.FindFirst<ClanView>()->clanWars->Owner().GetAllInChildren<Engine::Text>(),
                                   [&](Engine::Text* text) { return text->GetText() == key; });
    };
    EXPECT_TRUE(says("leaderboardLoading"));
    EXPECT_FALSE(says("clanWarsNone"));
    // An empty history is an answer too. Only now may the page say that there were no wars, while
    // before it could only say that it was loading.
    caches.clanWars->UpdateHistoryCache({});
    Run(5);
    EXPECT_TRUE(says("clanWarsNone"));
}

}  // namespace
