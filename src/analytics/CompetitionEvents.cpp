/*
 * Reports conquest runs, player events, arms race milestones and arena attempts as named analytics
 * events. Each AnalyticsManager method here builds an AnalyticsEvent, adds name and value pairs
 * through its call operator and ends with Send. RunEvent and MilestoneEvent put in the parameters
 * that related events share, and rewards become text through RewardText or CardRewardText. Nothing
 * is remembered between calls, so a ConquestRun must already hold the values to report when it is
 * passed in.
 */
#include <algorithm>

#include "analytics/AnalyticsEvent.h"
#include "data/economy/Reward.h"
#include "protocol/economy/rewards.pb.h"
#include "protocol/social/strato_cup.pb.h"

namespace Stratolance {
namespace {

std::string RewardText(const Reward& reward) {
    return AnalyticsEvent::ListOf(reward.ToRewardsDictionary());
}

/// Returns the rewards from cards only, without those that the territories always give.
std::string CardRewardText(const AnalyticsManager::ConquestRun& run) {
    // Works by subtraction: what the run collected minus what its territories gave. Ids that
    // appear only in the territory rewards are never visited, so they can't show up as negative
    // amounts.
    const auto ofTerritories = run.territoryRewards.ToRewardsDictionary();
    Engine::OrderedMap<std::string, double> ofCards;
    for (auto& [id, amount] : run.collected.ToRewardsDictionary()) {
        const double* given = ofTerritories.Find(id);
        const double rest = amount - (given ? *given : 0);
        // With 500 collected and 300 from territories, 200 is listed. With 300 and 300 the rest is
        // 0 and the id is left out, as is any rest below one whole unit.
        if (rest >= 1) ofCards[id] = rest;
    }
    return AnalyticsEvent::ListOf(ofCards);
}

// Starts an event with the run's shared parameters and the user information. It doesn't send, so
// the caller can add its own parameters and must call Send itself.
AnalyticsEvent RunEvent(const char* id, const AnalyticsManager::ConquestRun& run) {
    AnalyticsEvent event(id);
    event("RunId", run.runId)("TowerId", run.towerId)("MaxTerritory", run.territories);
    // The index is reported counting from one, so territory 0 goes out as 1.
    event("RetriesAmount", run.retries)("Territory", run.territory + 1);
    return event.AddUserInformation();
}

// Keeps the parameter names of the reached and claimed events identical. User information isn't
// added here, unlike in RunEvent.
AnalyticsEvent MilestoneEvent(const char* id, const std::string& outerEventId, const std::string& innerEventId,
                              int64_t milestoneScore) {
    AnalyticsEvent event(id);
    return event("OuterEventUniqueId", outerEventId)("InnerEventUniqueId", innerEventId)("MilestoneScore",
                                                                                         milestoneScore);
}

}  // namespace

void AnalyticsManager::PlayerEventCollect(const std::string& eventId, int64_t score, int64_t ranking,
                                          const protos::ClaimRewardsResponse& rewards) {
    AnalyticsEvent event("PlayerEventCollect");
    event("EventId", eventId)("Hard", rewards.rewards().hard())("Soft", rewards.rewards().soft());
    event("Score", score)("Ranking", ranking);
    for (auto& item : rewards.rewards().consumables()) event(item.key(), item.value());
    for (auto& aircraft : rewards.rewards().aircrafts()) event(aircraft.key(), 1);
    for (auto& paintJob : rewards.rewards().paint_jobs()) event(paintJob.id(), 1);
    // Boxes come one by one, so they are counted by quality first. Two boxes of one quality give a
    // single parameter with the value 2.
    Engine::OrderedMap<std::string, int> lootboxes;
    for (auto& box : rewards.lootbox_reward()) ++lootboxes[box.quality()];
    for (auto& [quality, count] : lootboxes) event(quality, count);
    event.Send();
}
void AnalyticsManager::PlayerEventScore(const std::string& eventId, int64_t score) {
    AnalyticsEvent("PlayerEventScore")("EventId", eventId)("Score", score).Send();
}

void AnalyticsManager::StratoConquestEnter(const std::string& towerId, const std::string& runId, int64_t entryFee,
                                           int territories) {
    AnalyticsEvent event("StratoConquestEnter");
    event("RunId", runId)("EntryFee", entryFee)("MaxTerritory", territories)("TowerId", towerId);
    event.AddUserInformation().Send();
}
void AnalyticsManager::CardSelected(const ConquestRun& run, const Reward& won, bool lost) {
    AnalyticsEvent event = RunEvent("CardSelected", run);
    // A lost draw reports the fixed text and ignores the won reward, whatever it holds.
    event("CardAmount", run.cards)("Result", lost ? "Mercenary:1" : RewardText(won));
    // This event lists territoryReward, while the retry and end events list territoryRewards; the
    // two fields are not interchangeable.
    event("Retry", run.status == "DrawCardAfterContinue")("TerritoryRewards", RewardText(run.territoryReward)).Send();
}
void AnalyticsManager::PurchasedRetry(const ConquestRun& run, int64_t cost) {
    AnalyticsEvent event = RunEvent("PurchasedRetry", run);
    event("CardAmount", run.cards)("RetryCost", cost);
    event("CardRewards", CardRewardText(run))("TerritoryRewards", RewardText(run.territoryRewards)).Send();
}
void AnalyticsManager::ConquestEnd(const ConquestRun& run, int64_t retryCost) {
    const bool abandoned = run.status == "WaitingEndDecision";
    AnalyticsEvent event = RunEvent("ConquestEnd", run);
    event("CardRewards", CardRewardText(run))("TerritoryRewards", RewardText(run.territoryRewards));
    // The cost is sent as text so that it can be empty when the run wasn't abandoned. The
    // parameter itself is present in either case.
    event("RetryCost", abandoned ? std::to_string(retryCost) : "");
    // WaitingEndDecision gives "abandon", WaitingClaimRewards gives "victory", and any other
    // status falls through to "exit", including one added later.
    event("Type", abandoned ? "abandon" : run.status == "WaitingClaimRewards" ? "victory" : "exit").Send();
}

void AnalyticsManager::ArmsRacePointGained(const std::string& action, int64_t amount) {
    AnalyticsEvent("ArmsRaceMilestonePointGained")("Action", action)("Amount", amount).Send();
}
void AnalyticsManager::ArmsRaceMilestoneReached(const std::string& outerEventId, const std::string& innerEventId,
                                                int64_t milestoneScore) {
    MilestoneEvent("ArmsRaceMilestoneReached", outerEventId, innerEventId, milestoneScore).Send();
}
void AnalyticsManager::ArmsRaceMilestoneClaim(const std::string& outerEventId, const std::string& innerEventId,
                                              int64_t milestoneScore, const Reward& reward) {
    AnalyticsEvent event = MilestoneEvent("ArmsRaceMilestoneClaim", outerEventId, innerEventId, milestoneScore);
    event("Rewards", RewardText(reward)).Send();
}

void AnalyticsManager::ArenaFreeAttemptsExhausted(int64_t playerRank) {
    AnalyticsEvent("ArenaFreeAttemptsExhausted")("PlayerRank", playerRank).Send();
}
void AnalyticsManager::ArenaAttemptsPurchased(int64_t playerRank, int64_t cost, int purchasedToday,
                                              int64_t balanceBefore) {
    AnalyticsEvent event("ArenaAttemptsPurchased");
    event("PlayerRank", playerRank)("PurchaseCostDiamonds", cost);
    event("AttemptNumberPurchasedToday", purchasedToday)("PlayerDiamondBalanceBefore", balanceBefore).Send();
}

}  // namespace Stratolance
