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
    /// Shards and the like, by currency id.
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
    /// Shared with whoever merges or keeps the reward.
    std::shared_ptr<MetagameAircraft> aircraft = std::make_shared<MetagameAircraft>();
    void Describe(Engine::Fields& fields);
};

struct RewardPaintJob {
    std::shared_ptr<MetagamePaintJob> paintJob = std::make_shared<MetagamePaintJob>();
    void Describe(Engine::Fields& fields);
};

/// What a day of the daily login gives: items with their metadata as JSON text, and amounts of "soft" and "hard".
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

/// Everything that a player can be given, in one bundle.
struct Reward {
    RewardCurrency currency;
    std::vector<RewardConsumable> consumables;
    std::vector<RewardAircraft> aircrafts;
    std::vector<RewardPaintJob> paintJobs;
    /// Seconds of club time.
    int64_t divAduzPass = 0;
    bool energyRefill = false, battlePassPremium = false;

    void Describe(Engine::Fields& fields);
    bool IsEmpty() const;

    static Reward BuildReward(const protos::Rewards& message);
    /// Items other than consumables are left out. Throws Engine::JsonError for metadata that is no JSON.
    static Reward BuildReward(const DailyRewardContent& content);
    using Metadata = Engine::OrderedMap<std::string, Engine::Json>;
    /// None for the JSON null.
    static std::optional<Metadata> GetItemMetadata(const DailyRewardContent::Item& item);

    /// Amounts by item id, in the order in which the ids first come. For analytics and summaries.
    Engine::OrderedMap<std::string, double> ToRewardsDictionary() const;

    /// Amounts add up; aircraft and paint jobs that are there already don't.
    void MergeReward(const Reward& other);
    /// Aircraft and paint jobs stay as they are. Multipliers below 2 change nothing.
    void MultiplyReward(float multiplier);
};

}  // namespace Stratolance
