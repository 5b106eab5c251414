#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/KnownNames.h"
#include "data/RemoteConfigurableData.h"

namespace protos {
class ArmsRaceConfig;
}

namespace Stratolance {

/// Actions for which an arms race can give points, in the order in which they are shown.
inline constexpr std::string_view ScoreActionDisplayOrder[]{"buy_aircraft_coins",
                                                            "buy_aircraft_diamonds",
                                                            "spend_coins_aircraft_upgrade",
                                                            "spend_speed_up_upgrade",
                                                            "match_win",
                                                            "match_kill",
                                                            "equip_decal",
                                                            "match_missile_8",
                                                            "match_missile_7",
                                                            "match_missile_6",
                                                            "match_missile_5",
                                                            "match_missile_4",
                                                            "match_missile_3",
                                                            "match_missile_2",
                                                            "match_missile_1",
                                                            "open_loot_box_diamond",
                                                            "open_loot_box_platinum",
                                                            "open_loot_box_gold",
                                                            "open_loot_box_silver",
                                                            "open_loot_box_bronze",
                                                            "instant_open_loot_box",
                                                            "purchase_decal",
                                                            "buy_diamonds"};

struct ArmsRaceReward {
    static constexpr const char* genericCurrencyType = "genericCurrency";
    static constexpr const char* hardCurrencyType = "hardCurrency";
    static constexpr const char* softCurrencyType = "softCurrency";
    static constexpr const char* consumableType = "consumable";
    static constexpr const char* paintJobType = "paintJob";
    static constexpr const char* lootboxType = "lootbox";
    /// Points for the whole race instead of an item.
    static constexpr const char* milestoneScoreType = "milestoneScore";
    static KnownNames Types();

    std::string id, type;
    int amount = 0;

    void Describe(Engine::Fields& fields);
    bool IsOuterEventScore() const { return type == milestoneScoreType; }
};

struct MilestoneReward {
    /// Score that the player must reach.
    int score = 0;
    std::vector<ArmsRaceReward> rewards;
    void Describe(Engine::Fields& fields);
};

enum class EventCategoryEnum { Arsenal, TopGun, Treasure };

/// A short event with a theme that is part of an arms race. Players earn points with certain actions.
struct InnerEvent {
    std::string innerEventId;
    /// Localization key of the event's name, which also determines its category.
    std::string eventNameLocalization;
    /// Points by action. OuterEvent::actionScoreDivider says how often an action must happen to earn them.
    Engine::OrderedMap<std::string, double> scoreActions;
    std::vector<MilestoneReward> milestoneRewards;

    void Describe(Engine::Fields& fields);

    EventCategoryEnum EventCategory() const;
    std::string LocalizedEventTheme() const;
    std::string LocalizedEventRules() const;
    /// Returns the text for a number of units, such as "per 1,000 coins".
    std::string GetScoreActionUnit(std::string_view actionId, double amount = 1) const;
    std::string GetScoreActionNewDescription(std::string_view actionId) const;
    /// Returns the points for an action as text. "0" if it gives no points.
    std::string GetScorePerActionUnit(std::string_view actionId) const;
};

/// Conditions that players must meet to take part in an outer event.
struct FilterInfo {
    std::string filterID;
    int tier = 0;
    void Describe(Engine::Fields& fields);
};

/// A whole arms race, which consists of inner events and has its own milestones and leaderboard.
struct OuterEvent {
    std::string eventId;
    /// Rewards by final rank, where 0 is the first place.
    Engine::OrderedMap<int64_t, std::vector<ArmsRaceReward>> ostrelRewards;
    std::vector<MilestoneReward> outerEventMilestoneRewards;
    std::vector<InnerEvent> armsRaceInnerEvents;
    std::optional<FilterInfo> filterInfo;
    /// How often an action must happen to earn its points once, by action. 1 if the action isn't listed.
    Engine::OrderedMap<std::string, double> actionScoreDivider;

    void Describe(Engine::Fields& fields);
    /// Returns the rewards for a final rank, starting at 1.
    std::vector<ArmsRaceReward> GetRewardsForPosition(int64_t position) const;
};

struct ArmsRaceConfig {
    bool enable = false;
    int tierToUnlock = 0;
    /// Shared with screens, which may still show an event after the next answer has replaced it.
    std::vector<std::shared_ptr<OuterEvent>> armsRaceOuterEvents;
    int64_t cacheTimeMilliseconds = 0;
    bool enableNewView = false;

    void Describe(Engine::Fields& fields);
    /// Keeps the current outer events if the message has none.
    void LoadFromProto(const protos::ArmsRaceConfig& message);
};

/// Configuration of the arms race. Fetched by MetagameArmsRaceRequestor, not with the other sections.
class ArmsRaceData : public RemoteConfigurableData<ArmsRaceConfig> {
public:
    const Stratolance::ArmsRaceConfig& ArmsRaceConfig() const { return RemoteConfig(); }
    /// Returns the configuration to change it in place. Changes don't raise onLoad.
    Stratolance::ArmsRaceConfig& ArmsRaceConfig() { return MutableConfig(); }
};

}  // namespace Stratolance
