/*
 * Works out what a player in each range of final positions receives in total, and turns such
 * totals into a list for display. AccumulateAllRewardsRanges splits the ranges by type, and
 * AccumulateKind sorts each kind and carries rewards from the widest range to the best.
 * ToSimpleRewards then flattens one total.
 */
#include "screens/events/StratoCupRewards.h"

#include "data/GameCollections.h"
#include "libs/logging/Logger.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {
namespace {

// Adds in place. Entries with the same id are merged, so 2 boxes plus 3 of the same quality become
// one entry of 5.
void AddRewards(Cup::Rewards& sum, const Cup::Rewards& more) {
    sum.currency.hard += more.currency.hard;
    sum.currency.soft += more.currency.soft;
    const auto merge = [](auto& entries, const auto& added, auto id) {
        for (auto& entry : added) {
            const auto known = std::ranges::find(entries, entry.*id, id);
            if (known != entries.end()) {
                known->amount += entry.amount;
            } else {
                entries.push_back(entry);
            }
        }
    };
    merge(sum.lootboxes, more.lootboxes, &Cup::Lootbox::quality);
    merge(sum.consumables, more.consumables, &Cup::Consumable::itemID);
}

void AccumulateKind(std::vector<AccumulatedRewardRange>& ranges,
                    const std::vector<AccumulatedRewardRange>& allPlayers) {
    // Calling back() on an empty vector would be undefined.
    if (ranges.empty()) return;
    // The lowest value is the best range, so the best comes first and the widest last.
    std::ranges::stable_sort(ranges, {}, &AccumulatedRewardRange::value);
    // Added to the widest range only, because the loop below passes them on to the others. Adding
    // them to each range would count them repeatedly.
    for (auto& range : allPlayers) AddRewards(ranges.back().rewards, range.rewards);
    // If top 10 gives 50, top 100 gives 20 and all players get 5, top 100 becomes 25 and top 10
    // becomes 75.
    for (size_t i = ranges.size() - 1; i > 0; --i) {
        // Going from the widest range down, the flag of i - 1 is still the original one here.
        ranges[i].isAchieved = ranges[i].isAchieved && !ranges[i - 1].isAchieved;
        AddRewards(ranges[i - 1].rewards, ranges[i].rewards);
    }
}

}  // namespace

std::vector<AccumulatedRewardRange> AccumulateAllRewardsRanges(const std::vector<Cup::RewardRange>& ranges,
                                                               const std::vector<bool>& achieved) {
    std::vector<AccumulatedRewardRange> absolute, relative, all;
    for (size_t i = 0; i < ranges.size(); ++i) {
        // Flags belong to ranges by index, so they are paired before sorting. A missing flag
        // counts as not achieved.
        const AccumulatedRewardRange range{ranges[i], i < achieved.size() && achieved[i]};
        if (range.type == Cup::AbsolutePositionKey) absolute.push_back(range);
        if (range.type == Cup::RelativePositionKey) relative.push_back(range);
        if (range.type == Cup::AllPlayersKey) all.push_back(range);
    }
    AccumulateKind(absolute, all);
    AccumulateKind(relative, all);
    absolute.insert(absolute.end(), relative.begin(), relative.end());
    return absolute;
}

std::vector<SimpleReward> ToSimpleRewards(const Cup::Rewards& rewards, const ScreenServices& services) {
    const GameCollections& collections = services.collections;
    std::vector<SimpleReward> list;
    const auto add = [&](RewardType type, const std::string& category, int64_t amount) {
        if (amount > 0) list.push_back({type, category, int(amount)});
    };
    add(RewardType::CURRENCY, SimpleReward::HardCurrencyCategory, rewards.currency.hard);
    add(RewardType::CURRENCY, SimpleReward::SoftCurrencyCategory, rewards.currency.soft);
    for (auto& box : rewards.lootboxes) {
        if (collections.lootboxes.GetById(box.quality, true)) {
            add(RewardType::LOOTBOX, box.quality, box.amount);
        } else {
            Logger::LogError("Cannot display lootbox. Lootbox with qualityId = {0} not found.", box.quality);
        }
    }
    for (auto& item : rewards.consumables) {
        const int tier = services.caches.player->Tier();
        if (collections.paintJobs.GetPatternById(item.itemID)) {
            // The amount is 1 whatever the entry says.
            add(RewardType::PAINTJOB, item.itemID, 1);
        } else if (auto* consumable = collections.consumables.GetByIdAndTryWithTier(item.itemID, tier)) {
            add(RewardType::CONSUMABLE, consumable->id, item.amount);
        } else {
            Logger::LogError("Cannot display consumable. Consumable with id = {0} not found.", item.itemID);
        }
    }
    return list;
}

}  // namespace Stratolance
