#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/RemoteConfigurableData.h"
#include "data/events/SegmentationFilter.h"
#include "data/time/RepeatableLiveOpsInfo.h"

namespace protos {
class EventRewards;
}

namespace Stratolance {

/// An event in which players collect points in matches and are rewarded by their final place. A copy is independent of
/// the configuration, so that its schedule can be moved.
class Cup {
public:
    // Kinds of reward ranges: the top places, the top share of all players, everybody
    static constexpr const char* AbsolutePositionKey = "Absolute";
    static constexpr const char* RelativePositionKey = "Relative";
    static constexpr const char* AllPlayersKey = "All";
    /// Stands for every missile among those fired.
    static constexpr const char* AnyMissileKey = "any";

    using Points = Engine::OrderedMap<std::string, int64_t>;

    /// The points of one game mode.
    struct Score {
        /// By the names of ScoreDisplayPriority.
        Points generic;
        // By item
        Points missilesFired, killByMissiles, wonWithCondition, playedMatchWithCondition;

        void Describe(Engine::Fields& fields);
    };

    struct Currency {
        int64_t hard = 0, soft = 0;
        void Describe(Engine::Fields& fields);
    };
    struct Lootbox {
        std::string quality;
        int64_t amount = 0;
        void Describe(Engine::Fields& fields);
    };
    struct Consumable {
        std::string itemID, itemType;
        int64_t amount = 0;
        void Describe(Engine::Fields& fields);
    };
    struct Rewards {
        Cup::Currency currency;
        std::vector<Lootbox> lootboxes;
        std::vector<Consumable> consumables;

        void Describe(Engine::Fields& fields);
    };
    struct RewardRange {
        std::string type;
        /// A number of places or a fraction of the players.
        double value = 0;
        Cup::Rewards rewards;

        void Describe(Engine::Fields& fields);
    };

    /// Without one the cup never runs.
    std::optional<RepeatableStratoCupLiveOps> liveOpsInfo;
    /// By game mode.
    Engine::OrderedMap<std::string, Score> scores;
    std::vector<RewardRange> rewardRanges;
    SegmentationFilter filter;
    int64_t minimumPlayerRank = 0;
    std::string uniqueId;

    void Describe(Engine::Fields& fields);

    /// Names the current instance; empty for a cup without an id.
    std::string EventId() const;

    // At this moment
    bool IsAvailable() const { return IsAvailableAndCanNotClaim() || IsAvailableAndCanClaim(); }
    bool IsAvailableAndCanNotClaim() const;
    bool IsAvailableAndCanClaim() const { return liveOpsInfo && liveOpsInfo->CanClaim(); }
    /// Announced, but not begun.
    bool IsStarting() const { return liveOpsInfo && liveOpsInfo->IsStarting(); }

    /// Names of scores; the first that a cup counts describes it.
    static constexpr std::array ScoreDisplayPriority{
        "Victories",          "Xp", "Kills", "Objectives", "FirstDowns", "MatchesWithoutDeaths", "Assists",
        "KillsWithMachineGun"};

    bool GameModeHasScores(std::string_view gamemodeKey) const;
    // In any game mode
    bool HasMissilesFiredScores() const { return HasPositive(&Score::missilesFired); }
    bool HasWonWithConditionScores() const { return HasPositive(&Score::wonWithCondition); }
    bool HasKillByMissilesScores() const { return HasPositive(&Score::killByMissiles); }
    bool HasScoreInSomeGameMode(std::string_view scoreName) const;

    /// Currencies, lootboxes and consumables; cups give nothing else.
    static Rewards EventRewardsToRewards(const protos::EventRewards& message);

private:
    bool HasPositive(Points Score::*kind) const;
};

struct StratoCupConfig {
    Engine::OrderedMap<std::string, Cup> cups;
    /// How long a fetched state of the cup is good.
    int64_t cacheTimeInSeconds = 0;

    void Describe(Engine::Fields& fields);
};

class StratoCupData : public RemoteConfigurableData<StratoCupConfig> {
public:
    const Stratolance::StratoCupConfig& StratoCupConfig() const { return RemoteConfig(); }

protected:
    void Repair(Stratolance::StratoCupConfig& config) const override;
};

}  // namespace Stratolance
