/*
 * Builds rewards from server messages or daily login content, and combines, multiplies and
 * summarizes them. Both BuildReward overloads fill the same Reward, which MergeReward and
 * MultiplyReward then change in place. Sums and products use saturating arithmetic. Consumables
 * are identified by item id, aircraft by aircraft id, and paint jobs by their own id together with
 * that of the aircraft.
 */
#include "data/economy/Reward.h"

#include <algorithm>

#include "libs/logging/Logger.h"
#include "protocol/economy/rewards.pb.h"

namespace Stratolance {
namespace {

// Keys under which ToRewardsDictionary reports amounts that have no item id of their own.
constexpr const char* HardCurrencyRewardKey = "HardCurrency";
constexpr const char* SoftCurrencyRewardKey = "SoftCurrency";
constexpr const char* DivAduzPassRewardKey = "DivAduzPass";
constexpr const char* ItemConsumable = "consumable";

/// Metadata of an item in a daily reward.
struct DailyRewardMetadata {
    std::string itemId, itemType;
    int64_t amount = 0;

    // These keys are in lower case, unlike those of the other types here, because they are the
    // format of the metadata text.
    void Describe(Engine::Fields& fields) { fields("id", itemId)("type", itemType)("amount", amount); }
};

// Returns a pointer to the first matching element, or null. The pointer goes into the list itself,
// so it can be used to change the element, but adding to a vector can invalidate it.
template <class List, class Same>
auto FindSame(List& list, Same same) {
    auto found = std::find_if(list.begin(), list.end(), same);
    return found == list.end() ? nullptr : &*found;
}

}  // namespace

void RewardCurrency::Describe(Engine::Fields& fields) {
    fields("Hard", hard)("Soft", soft)("NewCurrencies", newCurrencies);
}

bool RewardCurrency::HasNewCurrencies() const {
    // Entries with an amount of 0 don't count, so a reward that merely lists a currency is still
    // empty.
    return std::any_of(newCurrencies.begin(), newCurrencies.end(), [](auto& one) { return one.second > 0; });
}

// The first operand is taken by value and serves as the result, so the caller's object stays
// unchanged.
RewardCurrency operator+(RewardCurrency a, const RewardCurrency& b) {
    a.hard = Engine::AddSaturated(a.hard, b.hard);
    a.soft = Engine::AddSaturated(a.soft, b.soft);
    for (auto& [id, amount] : b.newCurrencies) {
        // A currency that only b has is inserted here first, and its sum starts at 0.
        int64_t& sum = a.newCurrencies[id];
        sum = Engine::AddSaturated(sum, amount);
    }
    return a;
}

void Reward::Describe(Engine::Fields& fields) {
    fields("Currency", currency)("Consumables", consumables)("Aircrafts", aircrafts)("PaintJobs", paintJobs);
    fields("DivAduzPass", divAduzPass)("EnergyRefill", energyRefill)("BattlePassPremium", battlePassPremium);
}

bool Reward::IsEmpty() const {
    return currency.IsEmpty() && consumables.empty() && aircrafts.empty() && paintJobs.empty() && divAduzPass == 0 &&
           !energyRefill && !battlePassPremium;
}

Reward Reward::BuildReward(const protos::Rewards& message) {
    Reward reward;
    reward.currency.hard = message.hard();
    reward.currency.soft = message.soft();
    // If a key occurs twice, the last value wins. Consumables below are appended instead, so
    // duplicates remain separate entries.
    for (auto& one : message.new_currencies()) reward.currency.newCurrencies[one.key()] = one.value();
    for (auto& one : message.consumables()) reward.consumables.push_back({one.key(), one.value()});
    for (auto& one : message.aircrafts()) {
        reward.aircrafts.push_back({one.key(), std::make_shared<MetagameAircraft>(one.value())});
    }
    for (auto& one : message.paint_jobs()) reward.paintJobs.push_back({std::make_shared<MetagamePaintJob>(one)});
    reward.divAduzPass = message.div_aduz_pass_time();
    reward.energyRefill = message.energy_refill();
    reward.battlePassPremium = message.battle_pass_premium();
    return reward;
}

std::optional<Reward::Metadata> Reward::GetItemMetadata(const DailyRewardContent::Item& item) {
    Engine::Json json = Engine::ParseJson(item.metadata);
    // The JSON value null is valid text without metadata, which differs from an empty object: that
    // gives an empty map.
    return json.is_null() ? std::nullopt : std::optional(Engine::FromJson<Metadata>(json));
}

Reward Reward::BuildReward(const DailyRewardContent& content) {
    Reward reward;
    for (const DailyRewardContent::Item& item : content.items) {
        const Engine::Json json = Engine::ParseJson(item.metadata);
        // One item without metadata must not cost the player the rest of the reward, so it is
        // logged and skipped.
        if (json.is_null()) {
            Logger::LogError("Daily Reward metadata has not parseable value: {0}", item.metadata);
            continue;
        }
        auto metadata = Engine::FromJson<DailyRewardMetadata>(json);
        if (metadata.itemType != ItemConsumable) continue;
        // The id comes from the metadata, not from item.id. The amount is read as 64 bits and has
        // to be narrowed to the int of a consumable.
        reward.consumables.push_back({metadata.itemId, Engine::Saturate<int>(double(metadata.amount))});
    }
    for (auto& [type, amount] : content.currencies) {
        // Picks the field to add to. An unknown type is taken as a currency id and creates its
        // entry. Adding rather than assigning means that two "soft" entries of 100 and 50 give
        // 150.
        int64_t& sum = type == "soft"   ? reward.currency.soft
                       : type == "hard" ? reward.currency.hard
                                        : reward.currency.newCurrencies[type];
        sum = Engine::AddSaturated(sum, amount);
    }
    return reward;
}

Engine::OrderedMap<std::string, double> Reward::ToRewardsDictionary() const {
    Engine::OrderedMap<std::string, double> amounts;
    for (auto& [id, amount] : consumables) amounts[id] = amount;
    for (auto& one : aircrafts) amounts[one.aircraftId] = 1;
    // Counts instead of setting 1, because paint jobs for different aircraft can share an id. Two
    // of those give 2.
    for (auto& one : paintJobs) amounts[one.paintJob->id] += 1;
    if (currency.hard) amounts[HardCurrencyRewardKey] = double(currency.hard);
    if (currency.soft) amounts[SoftCurrencyRewardKey] = double(currency.soft);
    // Adds, so that a currency whose id equals a key already present doesn't overwrite that
    // amount.
    for (auto& [id, amount] : currency.newCurrencies) amounts[id] += double(amount);
    if (divAduzPass) amounts[DivAduzPassRewardKey] = double(divAduzPass);
    return amounts;
}

// Merging 3 and 2 of the same consumable gives one entry with 5. The flags stay set once either
// reward has them.
void Reward::MergeReward(const Reward& other) {
    currency = currency + other.currency;
    divAduzPass = Engine::AddSaturated(divAduzPass, other.divAduzPass);
    energyRefill |= other.energyRefill;
    battlePassPremium |= other.battlePassPremium;
    for (const RewardConsumable& item : other.consumables) {
        if (auto same = FindSame(consumables, [&](auto& one) { return one.itemId == item.itemId; })) {
            same->amount = Engine::AddSaturated(same->amount, item.amount);
        } else {
            consumables.push_back(item);
        }
    }
    for (const RewardAircraft& item : other.aircrafts) {
        if (!FindSame(aircrafts, [&](auto& one) { return one.aircraftId == item.aircraftId; }))
            aircrafts.push_back(item);
    }
    for (const RewardPaintJob& item : other.paintJobs) {
        auto same = [&](const RewardPaintJob& one) {
            // The same paint job on another aircraft is a different reward and must be kept.
            return one.paintJob->id == item.paintJob->id && one.paintJob->aircraftId == item.paintJob->aircraftId;
        };
        if (!FindSame(paintJobs, same)) paintJobs.push_back(item);
    }
}

void Reward::MultiplyReward(float multiplier) {
    int times = Engine::Saturate<int>(multiplier);
    // Multipliers of 0 or less also end here, so a multiplier missing from the configuration can't
    // wipe out the reward.
    if (times < 2) return;
    auto multiply = [&](auto& amount) {
        // The factor is cast to the type of the amount, since consumables count in int and the
        // others in int64_t.
        amount = Engine::MultiplySaturated(amount, std::decay_t<decltype(amount)>(times));
    };
    multiply(currency.hard);
    multiply(currency.soft);
    for (auto& [id, amount] : currency.newCurrencies) multiply(amount);
    for (RewardConsumable& item : consumables) multiply(item.amount);
    multiply(divAduzPass);
}

void RewardConsumable::Describe(Engine::Fields& fields) {
    fields("ItemId", itemId)("Amount", amount);
}
void RewardAircraft::Describe(Engine::Fields& fields) {
    fields("AircraftId", aircraftId)("Aircraft", aircraft);
}
void RewardPaintJob::Describe(Engine::Fields& fields) {
    fields("PaintJob", paintJob);
}

}  // namespace Stratolance
