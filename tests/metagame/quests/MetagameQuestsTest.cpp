/*
 * Checks how quests, their rewards and the points for the chest stay in step with the server. A
 * claim changes the caches before the server answers, so balances are checked ahead of the reply.
 * Scores arrive as pushes and quest lists as answers or direct cache updates. The tests then move
 * the clock or reconnect, and let the world run to see whether quests are fetched again.
 */
#include "data/progress/QuestData.h"
#include "metagame/Support.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/quests/MetagameQuestsCache.h"
#include "metagame/quests/MetagameQuestsRequestor.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/quest.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

using MetagameQuestsTest = MetagameTest;

TEST_F(MetagameQuestsTest, ClaimedQuestsFillTheChest) {
    Configure(configs.Quests(), R"({"QuestChest": {"Cycle": ["Gold"], "PointsPerQuest": {"easy": 10},
                                                   "PointsToOpen": {"Gold": 10}}})");
    requestors.quests->Get();
    world.RunFor(11);
    protos::GetQuestsResponse reply;
    ASSERT_TRUE(Protocol::FromJson(R"({"ActiveQuests": [
        {"QuestID": "q", "TargetScore": 2, "Difficulty": "easy", "ExpiresAt": "1709251300",
         "QuestRewards": {"Rewards": {"soft": "5"}}}]})",
                                   reply));
    Answer(reply);
    requestors.quests->Claim("q", success, failure);
    // Both calls come too early: the quest has a score of 0 out of 2 and the chest 0 of its 10
    // points.
    requestors.quests->ClaimQuestChest({}, failure);
    EXPECT_THAT(failures, ElementsAre("QV-400", "QV-400"));

    protos::PlayerQuestsProgressPushResponse push;
    push.add_updated_quests()->set_quest_id("q");
    push.mutable_updated_quests(0)->set_score(2);
    client.Push("client.questsHandler.questsProgress", push);
    requestors.quests->Claim("q", success, failure);
    // The second claim is refused because the first already counts, so failures grow from 2 to 3
    // and the 5 soft are paid once.
    requestors.quests->Claim("q", success, failure);
    EXPECT_EQ(failures.size(), 3u);
    EXPECT_EQ(caches.player->SoftCurrency(), 5);
    Answer(protos::ClaimQuestResponse());

    // The server sent this answer before the claim, but it arrives afterwards.
    reply.mutable_player_quest_chest();
    // This copy has the quest unclaimed and no chest points. Taken over as it is, it would allow a
    // second claim and lose the 10 points.
    caches.quests->UpdateCache(reply);
    EXPECT_TRUE(caches.quests->GetById("q")->isClaimed);
    EXPECT_EQ(caches.quests->QuestPoints(), 10);

    protos::ClaimQuestChestResponse chest;
    chest.mutable_rewards()->set_soft(50);
    chest.mutable_player_quest_chest()->set_cycle_count(1);
    requestors.quests->ClaimQuestChest({}, failure);
    Answer(chest);
    EXPECT_EQ(caches.player->SoftCurrency(), 55);
    EXPECT_EQ(caches.quests->QuestChestCycleCount(), 1);
    EXPECT_FALSE(caches.quests->CanOpenQuestChest());

    world.RunFor(11);
    EXPECT_THAT(client.Routes(), IsEmpty());
    SetTime(Now + 101);
    world.RunFor(11);
    EXPECT_THAT(client.Routes(), ElementsAre("metagame.questsHandler.getQuests"));

    // The server has no new quests.
    Answer(reply);
    client.requests.clear();
    // The quest in the answer has expired too, but that must not cause a request every frame. The
    // next one is expected 61 seconds after the last, at 162 instead of 101.
    world.RunFor(30);
    EXPECT_THAT(client.Routes(), IsEmpty());
    SetTime(Now + 162);
    world.RunFor(11);
    EXPECT_THAT(client.Routes(), ElementsAre("metagame.questsHandler.getQuests"));
}

TEST_F(MetagameQuestsTest, LogsARefusedClaimEvenIfNobodyWaitsForTheAnswer) {
    protos::GetQuestsResponse reply;
    reply.add_active_quests()->set_quest_id("q");
    caches.quests->UpdateCache(reply);
    requestors.quests->Claim("q");
    client.Refuse("QV-500");
    RunFrame();
    EXPECT_THAT(Errors(), ElementsAre(testing::HasSubstr("metagame.questsHandler.claimQuest"),
                                      "<QuestsRequestor> Failed to claim quest q: QV-500 / "));
}

TEST_F(MetagameQuestsTest, ProgressFromBeforeALostConnectionIsFetched) {
    protos::GetQuestsResponse reply;
    reply.add_active_quests()->set_expires_at(Now + 3600);
    caches.quests->UpdateCache(reply);
    world.RunFor(11);
    EXPECT_THAT(client.Routes(), IsEmpty());
    // The quest is valid for another hour, so only the reconnect can cause this fetch. One answer
    // settles it.
    requestors.OnReconnect();
    world.RunFor(11);
    EXPECT_THAT(client.Routes(), ElementsAre("metagame.questsHandler.getQuests"));
    Answer(reply);
    world.RunFor(11);
    EXPECT_THAT(client.Routes(), IsEmpty());
}

TEST_F(MetagameQuestsTest, AQuestOfTheNextDayCanHaveTheSameId) {
    protos::GetQuestsResponse reply;
    protos::Quest& quest = *reply.add_active_quests();
    quest.set_quest_id("q");
    quest.set_expires_at(Now + 3600);
    caches.quests->UpdateCache(reply);
    caches.quests->SetQuestAsClaimed("q");
    // The id stays the same and only the expiry moves by a day, which is enough to make it a new,
    // unclaimed quest.
    quest.set_expires_at(Now + 3600 + 86400);
    caches.quests->UpdateCache(reply);
    EXPECT_FALSE(caches.quests->GetById("q")->isClaimed);
}
