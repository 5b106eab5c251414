#pragma once

#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "match/net/scheme/Scheme.h"

namespace protos {
class EndMatchResponseItem;
class MatchSoftCurrencyCapData;
class MatchSoftCurrencyEarnings;
class SimpleReward;
}  // namespace protos

namespace Stratolance::Match {

class Peer;
using SchemeSerialization::Scheme;

/// The limit on the soft currency that a player earns in matches.
struct MatchSoftCurrencyCapData {
    /// True if the limit applies to the player.
    bool enabled = false;
    float multiplier = 0;
    /// When the current period ends, in Unix seconds.
    int64_t periodEndUTC = 0;
    /// True if the player has reached the limit.
    bool isInCap = false;

    static MatchSoftCurrencyCapData Create(const protos::MatchSoftCurrencyCapData& message);
    void OnSerialize(Scheme& scheme);
};

/// The soft currency that a player earned in a match. Sent on the route "giveMatchSoftCurrency" (see Router).
struct MatchSoftCurrencyEarnings {
    int64_t base = 0, leagueBonus = 0, clanBonus = 0, divAduzBonus = 0;
    float rewardsMultiplier = 0, battleRushSoftCurrencyMultiplier = 0;
    int64_t totalSoftCurrencyBeforeMultipliers = 0, totalSoftCurrencyAfterMultipliers = 0;
    int64_t finalEarnedSoftCurrency = 0;
    MatchSoftCurrencyCapData capData;

    static MatchSoftCurrencyEarnings Create(const protos::MatchSoftCurrencyEarnings& message);
    void OnSerialize(Scheme& scheme);
};

/// Sent on the route "giveLootbox".
struct GiveLootboxArgs {
    std::string id, quality;

    void OnSerialize(Scheme& scheme);
};

/// Sent on the route "setEnergy".
struct SetEnergyArgs {
    int64_t charges = 0, freeRechargeStartedAtUnix = 0, unlimitedEnergyUntilUnix = 0;

    void OnSerialize(Scheme& scheme);
};

/// Sent on the route "giveBattlePassStatus".
struct BattlePassStatus {
    using Points = Engine::OrderedMap<int64_t, int32_t>;
    using Missions = Engine::OrderedMap<int64_t, Engine::OrderedMap<int32_t, int32_t>>;

    /// Points earned in the match, by battle pass.
    Points battlePassPoints;
    /// Progress of missions in the match, by battle pass and mission.
    Missions battlePassMissions;

    static BattlePassStatus Create(Points points, Missions missions) {
        return {std::move(points), std::move(missions)};
    }
    int64_t GetTotalEarnedExperience() const;
    int64_t GetTotalMissionProgress() const;
    bool HasUpdate() const { return GetTotalEarnedExperience() > 0 || GetTotalMissionProgress() > 0; }
    void OnSerialize(Scheme& scheme);
};

struct SimpleRewardArgs {
    std::string type, category;
    int64_t amount = 0;

    static SimpleRewardArgs Create(const protos::SimpleReward& message);
    void OnSerialize(Scheme& scheme);
};

/// Sent on the route "giveExtraRewards".
struct SimpleRewardListArgs {
    std::vector<SimpleRewardArgs> rewards;

    static SimpleRewardListArgs Create(const auto& messages) {
        SimpleRewardListArgs list;
        for (auto& message : messages) list.rewards.push_back(SimpleRewardArgs::Create(message));
        return list;
    }
    void OnSerialize(Scheme& scheme) { scheme.Set(rewards); }
};

/// Returns the experience for a score: score times factor, rounded up.
int64_t ExperienceOf(int score, double factor);

/// Sends the player's game the rewards that the metagame server has granted for a match.
void GiveMatchRewards(const Peer& player, const protos::EndMatchResponseItem& earned);

}  // namespace Stratolance::Match
