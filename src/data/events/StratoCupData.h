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

/// An event in which players collect points in matches and get rewards by their final rank. Copies are independent of
/// the configuration, so that their schedule can be changed.
class Cup {
public:
    // Types of reward ranges: a number of top ranks, a fraction of all players, or everybody.
    static constexpr const char* AbsolutePositionKey = "Absolute";
    static constexpr const char* RelativePositionKey = "Relative";
    static constexpr const char* AllPlayersKey = "All";
    /// Key for points that any kind of missile gives.
    static constexpr const char* AnyMissileKey = "any";

    using Points = Engine::OrderedMap<std::string, int64_t>;

    /// Points for actions in one game mode.
    struct Score {
        /// Points by score name. ScoreDisplayPriority lists the names.
        Points generic;
        // Points by item: for missiles fired, kills with missiles, and matches won or played with the item.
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
        /// Number of ranks or fraction of the players, depending on the type.
        double value = 0;
        Cup::Rewards rewards;

        void Describe(Engine::Fields& fields);
    };

    /// Times at which the cup runs. If empty, it never runs.
    std::optional<RepeatableStratoCupLiveOps> liveOpsInfo;
    /// Points by game mode.
    Engine::OrderedMap<std::string, Score> scores;
    std::vector<RewardRange> rewardRanges;
    SegmentationFilter filter;
    int64_t minimumPlayerRank = 0;
    std::string uniqueId;

    void Describe(Engine::Fields& fields);

    /// Returns an id for the current occurrence of the cup. Empty if the cup has no id.
    std::string EventId() const;

    // The following functions use the current time.
    bool IsAvailable() const { return IsAvailableAndCanNotClaim() || IsAvailableAndCanClaim(); }
    bool IsAvailableAndCanNotClaim() const;
    bool IsAvailableAndCanClaim() const { return liveOpsInfo && liveOpsInfo->CanClaim(); }
    /// Returns whether the cup has been announced but hasn't started.
    bool IsStarting() const { return liveOpsInfo && liveOpsInfo->IsStarting(); }

    /// Names of generic scores. The first one for which a cup gives points is used to describe the cup.
    static constexpr std::array ScoreDisplayPriority{
        "Victories",          "Xp", "Kills", "Objectives", "FirstDowns", "MatchesWithoutDeaths", "Assists",
        "KillsWithMachineGun"};

    bool GameModeHasScores(std::string_view gamemodeKey) const;
    // The following functions check all game modes.
    bool HasMissilesFiredScores() const { return HasPositive(&Score::missilesFired); }
    bool HasWonWithConditionScores() const { return HasPositive(&Score::wonWithCondition); }
    bool HasKillByMissilesScores() const { return HasPositive(&Score::killByMissiles); }
    bool HasScoreInSomeGameMode(std::string_view scoreName) const;

    /// Converts currencies, lootboxes and consumables. Cups have no other rewards.
    static Rewards EventRewardsToRewards(const protos::EventRewards& message);

private:
    bool HasPositive(Points Score::* kind) const;
};

struct StratoCupConfig {
    Engine::OrderedMap<std::string, Cup> cups;
    /// Seconds after which the client fetches the state of the cup again.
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
