/*
 * Describes the cups of the configuration and answers which scores count and whether a cup is
 * running. Points are stored by game mode and, within a mode, in five groups, which the score
 * methods search. The schedule is compared with the current time on each call, so EventId and
 * IsAvailableAndCanNotClaim can change their answer while the configuration stays the same.
 */
#include "data/events/StratoCupData.h"

#include <algorithm>

#include "data/KnownNames.h"
#include "data/Services.h"
#include "data/match/GamemodesUtils.h"
#include "protocol/social/strato_cup.pb.h"

namespace Stratolance {
namespace {

bool IsPositive(const Cup::Points& points, std::string_view name) {
    const int64_t* value = points.Find(name);
    return value && *value >= 1;
}

// A new generic score must be added to ScoreDisplayPriority to be a known name here.
KnownNames CupScoreNames() {
    return {Cup::ScoreDisplayPriority.begin(), Cup::ScoreDisplayPriority.end()};
}
KnownNames CupRangeTypes() {
    return {Cup::AbsolutePositionKey, Cup::RelativePositionKey, Cup::AllPlayersKey};
}

}  // namespace

void Cup::Score::Describe(Engine::Fields& fields) {
    fields.As<KnownKeys<CupScoreNames>>("Generic", generic)("MissilesFired", missilesFired)("KillByMissiles",
                                                                                            killByMissiles);
    fields("WonWithCondition", wonWithCondition)("PlayedMatchWithCondition", playedMatchWithCondition);
}

void Cup::Describe(Engine::Fields& fields) {
    fields("LiveOpsInfo", liveOpsInfo).As<KnownKeys<GamemodesUtils::Keys>>("Scores", scores);
    fields("RewardRanges", rewardRanges)("Filter", filter);
    fields("MinimumPlayerRank", minimumPlayerRank)("UniqueId", uniqueId);
}

std::string Cup::EventId() const {
    if (uniqueId.empty()) return {};
    // The instance number keeps repetitions of a cup apart: with the unique id "a", instance 3 is
    // "StratoCup-a-3". A cup without a schedule uses 0.
    int instance = liveOpsInfo ? liveOpsInfo->GetInstanceNumber(Services::UtcNow()) : 0;
    return Engine::Format("StratoCup-{0}-{1}", uniqueId, instance);
}

bool Cup::IsAvailableAndCanNotClaim() const {
    return liveOpsInfo && liveOpsInfo->IsActive(Services::UtcNow());
}

bool Cup::GameModeHasScores(std::string_view gamemodeKey) const {
    const Score* score = scores.Find(gamemodeKey);
    if (!score) return false;
    // The sum over all five groups decides, not a single entry, so points of 3 and -3 would give
    // false.
    int64_t total = 0;
    for (auto kind : {&score->generic, &score->missilesFired, &score->killByMissiles, &score->wonWithCondition,
                      &score->playedMatchWithCondition}) {
        for (auto& [name, points] : *kind) total += points;
    }
    return total > 0;
}

// The member pointer selects one group of points, which is then searched in every game mode. One
// entry of at least 1 is enough.
bool Cup::HasPositive(Points Score::* kind) const {
    return std::any_of(scores.begin(), scores.end(), [&](auto& mode) {
        const Points& points = mode.second.*kind;
        return std::any_of(points.begin(), points.end(), [](auto& one) { return one.second >= 1; });
    });
}

// Looks the name up in the generic and missilesFired groups only. A name that is missing there
// counts as no points.
bool Cup::HasScoreInSomeGameMode(std::string_view scoreName) const {
    return std::any_of(scores.begin(), scores.end(), [&](auto& mode) {
        return IsPositive(mode.second.generic, scoreName) || IsPositive(mode.second.missilesFired, scoreName);
    });
}

Cup::Rewards Cup::EventRewardsToRewards(const protos::EventRewards& message) {
    // Hard currency comes first, as in Currency. Swapped arguments would mix up the two amounts.
    Rewards rewards{{message.hard(), message.soft()}, {}, {}};
    for (auto& entry : message.lootbox()) rewards.lootboxes.push_back({entry.key(), entry.value()});
    // The item type stays empty, since only the id and the amount are taken from the message.
    for (auto& entry : message.consumables()) rewards.consumables.push_back({entry.key(), "", entry.value()});
    return rewards;
}

void StratoCupData::Repair(Stratolance::StratoCupConfig& config) const {
    for (auto& [key, cup] : config.cups) {
        // Cups without a schedule are skipped, and IsAvailableAndCanNotClaim is false for them.
        if (cup.liveOpsInfo) cup.liveOpsInfo->Repair("Cup " + key);
    }
}

void Cup::Currency::Describe(Engine::Fields& fields) {
    fields("Hard", hard)("Soft", soft);
}
void Cup::Lootbox::Describe(Engine::Fields& fields) {
    fields("Quality", quality)("Amount", amount);
}
void Cup::Consumable::Describe(Engine::Fields& fields) {
    fields("ItemID", itemID)("ItemType", itemType)("Amount", amount);
}
void Cup::Rewards::Describe(Engine::Fields& fields) {
    fields("Currency", currency)("Lootboxes", lootboxes)("Consumables", consumables);
}
void Cup::RewardRange::Describe(Engine::Fields& fields) {
    fields.As<KnownName<CupRangeTypes>>("Type", type)("Value", value)("Rewards", rewards);
}
void StratoCupConfig::Describe(Engine::Fields& fields) {
    fields("Cups", cups)("CacheTimeInSeconds", cacheTimeInSeconds);
}

}  // namespace Stratolance
