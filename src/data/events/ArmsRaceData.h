#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/RemoteConfigurableData.h"

namespace protos {
class ArmsRaceConfig;
}

namespace Stratolance {

struct ArmsRaceReward {
    static constexpr const char* genericCurrencyType = "genericCurrency";
    static constexpr const char* hardCurrencyType = "hardCurrency";
    static constexpr const char* softCurrencyType = "softCurrency";
    static constexpr const char* consumableType = "consumable";
    static constexpr const char* paintJobType = "paintJob";
    static constexpr const char* lootboxType = "lootbox";
    /// Points for the outer event.
    static constexpr const char* milestoneScoreType = "milestoneScore";

    std::string id, type;
    int amount = 0;

    void Describe(Engine::Fields& fields);
    bool IsOuterEventScore() const { return type == milestoneScoreType; }
};

struct MilestoneReward {
    /// At which it is reached.
    int score = 0;
    std::vector<ArmsRaceReward> rewards;
    void Describe(Engine::Fields& fields);
};

enum class EventCategoryEnum { Arsenal, TopGun, Treasure };

/// A short event with a theme: some actions earn points.
struct InnerEvent {
    std::string innerEventId;
    /// The key of the theme's name, which also tells the category.
    std::string eventNameLocalization;
    /// Points for a unit of each action.
    Engine::OrderedMap<std::string, double> scoreActions;
    std::vector<MilestoneReward> milestoneRewards;

    void Describe(Engine::Fields& fields);

    EventCategoryEnum EventCategory() const;
    std::string LocalizedEventTheme() const;
    std::string LocalizedEventRules() const;
    /// For so many of them: "per 1,000 coins".
    std::string GetScoreActionUnit(std::string_view actionId, double amount = 1) const;
    std::string GetScoreActionNewDescription(std::string_view actionId) const;
    /// "0" for an action without points.
    std::string GetScorePerActionUnit(std::string_view actionId) const;
};

/// Which players an outer event is for.
struct FilterInfo {
    std::string filterID;
    int tier = 0;
    void Describe(Engine::Fields& fields);
};

/// A long event made of inner ones, with milestones and a leaderboard of its own.
struct OuterEvent {
    std::string eventId;
    /// By final place; 0 is the first.
    Engine::OrderedMap<int64_t, std::vector<ArmsRaceReward>> ostrelRewards;
    std::vector<MilestoneReward> outerEventMilestoneRewards;
    std::vector<InnerEvent> armsRaceInnerEvents;
    std::optional<FilterInfo> filterInfo;
    /// How many units of an action earn its points once; 1 for those that aren't listed.
    Engine::OrderedMap<std::string, double> actionScoreDivider;

    void Describe(Engine::Fields& fields);
    /// From 1 for the first place.
    std::vector<ArmsRaceReward> GetRewardsForPosition(int64_t position) const;
};

struct ArmsRaceConfig {
    bool enable = false;
    int tierToUnlock = 0;
    /// Shared with whoever shows one when the next reply comes.
    std::vector<std::shared_ptr<OuterEvent>> armsRaceOuterEvents;
    int64_t cacheTimeMilliseconds = 0;
    bool enableNewView = false;

    void Describe(Engine::Fields& fields);
    /// A message without outer events leaves those from before.
    void LoadFromProto(const protos::ArmsRaceConfig& message);
};

/// The arms race, from the replies to its own requests.
class ArmsRaceData : public RemoteConfigurableData<ArmsRaceConfig> {
public:
    const Stratolance::ArmsRaceConfig& ArmsRaceConfig() const { return RemoteConfig(); }
    /// To be changed in place; doesn't count as a load.
    Stratolance::ArmsRaceConfig& ArmsRaceConfig() { return MutableConfig(); }
};

}  // namespace Stratolance
