#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "data/aircraft/MetagameAircraft.h"
#include "data/cosmetics/MetagamePaintJob.h"
#include "engine/base/Describe.h"

namespace protos {
class Rewards;
}

namespace Stratolance {

struct RewardCurrency {
    int64_t hard = 0, soft = 0;
    /// Amounts of all other currencies, such as shards, by currency id.
    Engine::OrderedMap<std::string, int64_t> newCurrencies;

    void Describe(Engine::Fields& fields);
    bool IsEmpty() const { return hard == 0 && soft == 0 && !HasNewCurrencies(); }
    bool HasNewCurrencies() const;
    friend RewardCurrency operator+(RewardCurrency a, const RewardCurrency& b);
};

struct RewardConsumable {
    std::string itemId;
    int amount = 0;
    void Describe(Engine::Fields& fields);
};

struct RewardAircraft {
    std::string aircraftId;
    /// Copies of this reward point to the same object.
    std::shared_ptr<MetagameAircraft> aircraft = std::make_shared<MetagameAircraft>();
    void Describe(Engine::Fields& fields);
};

struct RewardPaintJob {
    std::shared_ptr<MetagamePaintJob> paintJob = std::make_shared<MetagamePaintJob>();
    void Describe(Engine::Fields& fields);
};

/// Reward for one day of the daily login: items with their metadata as JSON text, and amounts of currencies. The type
/// of an amount is "soft", "hard" or the id of another currency.
struct DailyRewardContent {
    struct Item {
        std::string id, metadata;
    };
    struct Amount {
        std::string type;
        int64_t amount = 0;
    };
    std::vector<Item> items;
    std::vector<Amount> currencies;
};

/// Everything that a player can receive at once.
struct Reward {
    RewardCurrency currency;
    std::vector<RewardConsumable> consumables;
    std::vector<RewardAircraft> aircrafts;
    std::vector<RewardPaintJob> paintJobs;
    /// Seconds of membership in the ace club.
    int64_t divAduzPass = 0;
    bool energyRefill = false, battlePassPremium = false;

    void Describe(Engine::Fields& fields);
    bool IsEmpty() const;

    static Reward BuildReward(const protos::Rewards& message);
    /// Skips items that aren't consumables. Throws Engine::JsonError if an item's metadata isn't JSON.
    static Reward BuildReward(const DailyRewardContent& content);
    using Metadata = Engine::OrderedMap<std::string, Engine::Json>;
    /// Empty if the metadata is the JSON value null.
    static std::optional<Metadata> GetItemMetadata(const DailyRewardContent::Item& item);

    /// Returns all amounts by item id, for analytics and summaries.
    Engine::OrderedMap<std::string, double> ToRewardsDictionary() const;

    /// Adds another reward. Amounts are summed, and aircraft and paint jobs that this reward already has are skipped.
    void MergeReward(const Reward& other);
    /// Multiplies all amounts, but not aircraft and paint jobs. Does nothing if the multiplier is below 2.
    void MultiplyReward(float multiplier);
};

}  // namespace Stratolance
