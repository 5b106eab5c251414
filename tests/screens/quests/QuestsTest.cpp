/*
 * Checks the quests screen, its chest and the strip that shows quests one by one. The fixture
 * builds a server reply in the field quests, and UpdateCache hands it to caches.quests, from which
 * the views are filled; quests therefore have to be added before Open. The reward of a quest is
 * paid at the click, while the contents of the chest wait for the answer of the server.
 */
#include "data/progress/QuestData.h"
#include "metagame/quests/MetagameQuestsCache.h"
#include "protocol/economy/quest.pb.h"
#include "screens/ScreenTest.h"
#include "screens/lootbox/LootboxOpeningViewController.h"
#include "screens/quests/QuestsViewController.h"
#include "screens/quests/QuestsWidgetView.h"

using namespace Stratolance;

namespace {

class QuestsTest : public ScreenTest {
protected:
    // The clock stands still at a fixed time, and the quests expire 7200 seconds later, so they
    // can't run out during a test. With a target of 5, "first" is complete at 5 and "second" isn't
    // at 2.
    QuestsTest() {
        world.Time().SetWallClock([] { return Engine::DateTime::FromUnixSeconds(1'709'251'200); });
        AddQuest("first", "easy", 5);
        AddQuest("second", "medium", 2);
    }
    void AddQuest(const char* id, const char* difficulty, int score) {
        protos::Quest& quest = *quests.add_active_quests();
        quest.set_quest_id(id);
        quest.set_template_id("kill_jets");
        quest.set_difficulty(difficulty);
        quest.set_target_score(5);
        quest.set_score(score);
        quest.set_expires_at(1'709'251'200 + 7200);
        quest.mutable_quest_rewards()->mutable_rewards()->set_soft(400);
    }
    /// Opens the quests with this number of points.
    QuestsView& Open(int points) {
        quests.mutable_player_quest_chest()->set_quest_points(points);
        caches.quests->UpdateCache(quests);
        wireframe.PresentViewController(factory.CreateQuestsViewController());
        Run(3);
        return *world.FindFirst<QuestsView>();
    }
    // Rewards open on top of the quests and have to be closed before the test goes on. The check
    // makes sure that there is something to close.
    void CloseWhatStandsOnIt() {
        EXPECT_TRUE(wireframe.CurrentViewController()->IsPresentingViewController());
        wireframe.CurrentViewController()->DismissPresentedViewController();
        Run(3);
    }

    protos::GetQuestsResponse quests;
};

TEST_F(QuestsTest, PaysOnceAndFillsTheChest) {
    // The chest lacks 5 points, so it can't be claimed yet. The reward of the first quest has to
    // bring at least these 5.
    QuestsView& view = Open(configs.Quests().GetPointsToOpenByCycleCount(0) - 5);
    const auto claimable = [&](size_t row) { return view.QuestItems()[row]->questClaimButton->Owner().ActiveSelf(); };
    ASSERT_EQ(view.QuestItems().size(), 2u);
    EXPECT_TRUE(claimable(0));
    EXPECT_FALSE(claimable(1));
    EXPECT_FALSE(view.questBoxClaimButton->Owner().ActiveSelf());

    const int64_t before = caches.player->SoftCurrency();
    view.QuestItems()[0]->questClaimButton->Click();
    // The second click must neither pay another 400 nor send a second request.
    view.QuestItems()[0]->questClaimButton->Click();
    Run(3);
    // The money is there although the server hasn't answered yet.
    EXPECT_EQ(caches.player->SoftCurrency(), before + 400);
    EXPECT_FALSE(claimable(0));
    CloseWhatStandsOnIt();

    // The chest is ready as soon as the quest is claimed, also before the answer.
    ASSERT_TRUE(view.questBoxClaimButton->Owner().ActiveSelf());
    ASSERT_EQ(client.Routes(), std::vector<std::string>{"metagame.questsHandler.claimQuest"});
    client.Answer(protos::ClaimQuestResponse());
    Run(3);
    view.questBoxClaimButton->Click();
    view.questBoxClaimButton->Click();  // Has no effect, because the first click is waiting for the server.
    ASSERT_EQ(client.Routes(), std::vector<std::string>{"metagame.questsHandler.claimQuestChest"});
    protos::ClaimQuestChestResponse opened;
    opened.mutable_rewards()->set_soft(30);
    // With 5 points in the next cycle the chest is no longer full, so its button has to disappear.
    opened.mutable_player_quest_chest()->set_quest_points(5);
    opened.mutable_player_quest_chest()->set_cycle_count(1);
    view.dailyRewardsButton->Click();  // waits as well, so that nothing covers the box
    Run(3);
    EXPECT_FALSE(wireframe.CurrentViewController()->IsPresentingViewController());
    client.Answer(opened);
    Run(3);
    // 400 from the quest and 30 from the chest.
    EXPECT_EQ(caches.player->SoftCurrency(), before + 430);
    EXPECT_FALSE(view.questBoxClaimButton->Owner().ActiveSelf());
    EXPECT_TRUE(world.FindFirst<LootboxOpeningView>());
    CloseWhatStandsOnIt();
}

TEST_F(QuestsTest, OpensUnknownBoxesOfNewerServers) {
    // Leaves a single kind of chest, with a name of its own, that opens at 50 points. Open(50)
    // below therefore makes it claimable at once.
    configs.Quests().SetDefault(
        Engine::ParseJson(R"({"QuestChest": {"Cycle": ["Mythic"], "PointsToOpen": {"Mythic": 50}}})"));
    // A difficulty that the other quests don't have must not keep the quest out of the list.
    AddQuest("third", "impossible", 5);
    QuestsView& view = Open(50);
    EXPECT_EQ(view.QuestItems().size(), 3u);
    view.questBoxClaimButton->Click();
    protos::ClaimQuestChestResponse opened;
    Protocol::Set(*opened.mutable_rewards()->mutable_consumables(), "railgun_9", 2);
    client.Answer(opened);
    // The opening takes longer than other popups, so the test gives it plenty of time before
    // closing it.
    Run(300);
    CloseWhatStandsOnIt();
}

TEST_F(QuestsTest, TheStripShowsOneQuestAfterAnother) {
    caches.quests->UpdateCache(quests);
    auto& strip = Engine::MakeView<QuestsWidgetView>();
    strip.Owner().SetActive(true);
    // Joins the texts of the strip to one string, so that a search finds the progress inside a
    // longer text.
    const auto words = [&] {
        std::string all;
        for (Engine::Text* text : strip.Owner().GetAllInChildren<Engine::Text>()) all += text->GetText();
        return all;
    };
    strip.SetQuests(caches.quests->Quests(), configs.Quests());
    strip.Setup(false, false, caches.quests->RefreshesAt());
    Run(3);
    EXPECT_EQ(words().find("5/5"), std::string::npos);  // The strip is collapsed.

    Click(strip, "toggleButton");
    EXPECT_NE(words().find("(5/5)"), std::string::npos);
    // Long enough for the strip to move on from the first quest, 5 of 5, to the second, 2 of 5.
    Run(260);
    EXPECT_NE(words().find("(2/5)"), std::string::npos);
    // The second flag adds the message about the chest, which appears when its turn comes.
    strip.Setup(false, true, caches.quests->RefreshesAt());
    Run(260);
    EXPECT_NE(words().find("questChestAvailable"), std::string::npos);
}

}  // namespace
