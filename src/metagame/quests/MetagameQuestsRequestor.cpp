/*
 * Connects the quest cache with the server: it fetches quests when they are due, passes on pushed
 * progress and sends claims. The tick starts a fetch through Get, whose answer replaces the cached
 * quests and thereby sets the time of the next fetch. A quest is claimed in the cache before the
 * server is asked, whereas the chest changes when the server has answered. The cheats receive a
 * complete quest list, which goes into the cache like a normal fetch.
 */
#include "metagame/quests/MetagameQuestsRequestor.h"

#include "analytics/AnalyticsManager.h"
#include "libs/clock/AppDateTime.h"
#include "libs/logging/Logger.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/quests/MetagameQuestsCache.h"
#include "metagame/rewards/MetagameRewardApplier.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/quest.pb.h"

namespace Stratolance {

MetagameQuestsRequestor::MetagameQuestsRequestor(const MetagameServices& services) : MetagameRequestor(services) {
    ticks.AddRunner(*this);
    progress = client.Subscribe<protos::PlayerQuestsProgressPushResponse>(
        "client.questsHandler.questsProgress",
        [this](const protos::PlayerQuestsProgressPushResponse& push) { caches.quests->UpdateQuestsProgress(push); });
}

void MetagameQuestsRequestor::ExecuteOnTick() {
    // The condition stays true until an answer arrives, so Get is called on many ticks in a row.
    // This relies on Get doing nothing while a fetch is pending or has just failed.
    if (client.IsConnected() && (isOutdated || caches.quests->RefreshesAt() < AppDateTime::UtcNow())) Get();
}

void MetagameQuestsRequestor::Get(OnSuccess<> success, OnFailure failure) {
    auto received = [=, this](const protos::GetQuestsResponse& reply) {
        // Cleared when the answer is there, not when the request is sent, so that a failed fetch
        // is tried again.
        isOutdated = false;
        caches.quests->UpdateCache(reply);
        caches.inbox->ForceDirty();  // the rewards of old quests may have been sent there
        // Expired quests that are still unclaimed are in the cache, but aren't reported here.
        for (auto& quest : reply.active_quests()) {
            AnalyticsManager::QuestReceived(quest.template_id(), quest.difficulty(), quest.target_score());
        }
        success();
    };
    // Games wait for different times, so that they don't all ask at once at midnight.
    constexpr int LongestWait = 10;
    Fetch<protos::GetQuestsResponse>(pace, LongestWait, "metagame.questsHandler.getQuests", protos::Response(),
                                     received, std::move(failure));
}

void MetagameQuestsRequestor::Claim(const std::string& questId, OnSuccess<> success, OnFailure failure) {
    const MetagameQuest* quest = caches.quests->GetById(questId);
    auto refuse = [&](const std::string& why) {
        Logger::LogError("{0}", why);
        Fail(failure, MetagameClientErrors::BadRequest);
    };
    // This check must come first, because the next ones read the quest.
    if (!quest) return refuse("Failed to claim quest " + questId);
    if (!quest->IsComplete()) return refuse("Quest " + questId + " is not complete");
    if (quest->isClaimed) return refuse("Quest " + questId + " has been claimed already");

    // From here on, a second call for this quest is refused above, even if the server hasn't
    // answered yet. The pointer stays usable only while the cache's list isn't rebuilt, so
    // handlers of OnQuestClaimed mustn't call UpdateCache.
    caches.quests->SetQuestAsClaimed(questId);
    rewardApplier.ApplyReward(quest->rewards, "questCompletion");
    AnalyticsManager::QuestClaimed(quest->templateId, quest->rewards);
    protos::ClaimQuestArgs args;
    args.set_quest_id(questId);
    Request("metagame.questsHandler.claimQuest", args, std::move(success),
            LogFailure(std::move(failure), "<QuestsRequestor> Failed to claim quest {0}: {1} / {2}", questId));
}

void MetagameQuestsRequestor::ClaimQuestChest(OnSuccess<protos::Rewards> success, OnFailure failure) {
    if (!caches.quests->CanOpenQuestChest()) {
        Logger::LogError("Player doesn't have enough quest points to open chest");
        return Fail(failure, MetagameClientErrors::BadRequest);
    }
    // The key is copied before the request, since the answer may change the cycle count. If the
    // count goes from 4 to 5, the waiting callbacks are still found under "4".
    const std::string chest = std::to_string(caches.quests->QuestChestCycleCount());
    // If Await returns false, this call sends no request of its own.
    if (!chests.Await(chest, std::move(success), std::move(failure))) return;
    auto claimed = [=, this](const protos::ClaimQuestChestResponse& reply) {
        // The chest is updated and the reward applied before the callbacks run, so that they see
        // the new state. The reward comes from the answer, unlike that of a quest, which is in the
        // cache.
        caches.quests->UpdateQuestChest(reply.player_quest_chest());
        rewardApplier.ApplyReward(Reward::BuildReward(reply.rewards()), "questChest");
        chests.Succeed(chest, reply.rewards());
    };
    Request<protos::ClaimQuestChestResponse>(
        "metagame.questsHandler.claimQuestChest", protos::Response(), claimed,
        LogFailure(chests.Failing(chest), "<QuestsRequestor> Failed to claim quest chest: {0} / {1}"));
}

void MetagameQuestsRequestor::Change(const std::string& method, const Quenza::Body& argument, OnSuccess<> success,
                                     OnFailure failure) {
    auto changed = [=, this](const protos::GetQuestsResponse& reply) {
        caches.quests->UpdateCache(reply);
        success();
    };
    // The server's own error is dropped, and callers get BadRequest whatever the cause was.
    auto failed = [=](const MetagameError&) { Fail(failure, MetagameClientErrors::BadRequest); };
    Request<protos::GetQuestsResponse>("metagame.questsCheatsHandler." + method, argument, changed, failed);
}
void MetagameQuestsRequestor::ResetQuest(OnSuccess<> success, OnFailure failure) {
    Change("resetPlayerQuests", protos::Response(), std::move(success), std::move(failure));
}
void MetagameQuestsRequestor::SetQuestScore(const std::string& questId, int score, OnSuccess<> success,
                                            OnFailure failure) {
    protos::SetQuestScoreArgs args;
    args.set_quest_id(questId);
    args.set_score(score);
    // The score isn't checked or stored here. The cache takes it from the quests in the answer.
    Change("setQuestScore", args, std::move(success), std::move(failure));
}

}  // namespace Stratolance
