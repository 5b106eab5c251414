#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "match/control/records/MatchPay.h"
#include "match/control/records/MatchResult.h"
#include "match/hud/results/MatchRewardsPanel.h"

namespace protos {
class SimpleReward;
}  // namespace protos
namespace google::protobuf {
template <class Message>
class RepeatedPtrField;
}

namespace Stratolance {

class GameCollections;
class MetagameCacheCollection;
class RemoteConfigCollection;
struct Rank;
enum class IAPPiggyBankState;

/// Applies the outcome of a match to the cached account data, in the same way as the server does to the account itself.
class MatchCredits {
public:
    MatchCredits(MetagameCacheCollection& caches, const RemoteConfigCollection& configs,
                 const GameCollections& collections)
        : caches(caches), configs(configs), collections(collections) {}

    /// Credits a currency. Other rewards must be fetched from the server. The reason is for analytics.
    void CreditReward(std::string_view type, std::string_view category, int64_t amount, std::string_view reason);
    /// Credits the rewards of a match against bots.
    void CreditRewards(const google::protobuf::RepeatedPtrField<protos::SimpleReward>& rewards);
    /// Returns what the match pays with the player's current bonuses. Call it when the result is sent, because bonuses
    /// that begin later don't count.
    Match::MatchPay PayOf(const Match::MatchResult& result) const;
    /// Credits experience, rank, statistics and dog tags, and removes used items. Returns what the results screen
    /// shows.
    Match::MatchRewardsPanel::Progress CreditResult(const Match::MatchResult& result, const Match::MatchPay& pay,
                                                    int dogTags);

private:
    /// Returns the rank that a player reaches with more experience. Null if they keep their rank.
    const Rank* NewRank(int64_t oldXp, int64_t newXp) const;
    Match::MatchRewardsPanel::Progress DescribeProgress(const Match::MatchPay& pay, bool hasWon, int64_t gainedXp,
                                                        int dogTags) const;
    /// Credits the reward of a new rank. Call it before the match is added to the player's statistics.
    void CreditRank(const Rank& rank, int64_t newXp);
    void CreditArmsRace(const Match::PlayerEndMatchResult& own, bool hasWon);
    IAPPiggyBankState StateOfBank() const;
    void ReportBank(IAPPiggyBankState before) const;

    MetagameCacheCollection& caches;
    const RemoteConfigCollection& configs;
    const GameCollections& collections;
};

}  // namespace Stratolance
