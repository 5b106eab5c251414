#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "match/control/records/MatchPay.h"
#include "match/control/records/MatchResult.h"
#include "match/hud/results/MatchRewardsPanel.h"

namespace protos {
class EndMatchResponseItem;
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

    /// Credits a currency or a paint job. Other rewards must be fetched from the server. The reason is for analytics.
    void CreditReward(std::string_view type, std::string_view category, int64_t amount, std::string_view reason);
    void CreditRewards(const google::protobuf::RepeatedPtrField<protos::SimpleReward>& rewards,
                       std::string_view reason);
    /// Returns the soft currency that the player has earned in the match. Call it before CreditResult, which changes
    /// the account data.
    Match::MatchSoftCurrencyEarnings CountMoney(const Match::MatchResult& result) const;
    /// Credits experience, rank, statistics and dog tags, and removes used items. Returns what the results screen
    /// shows.
    Match::MatchRewardsPanel::Progress CreditResult(const Match::MatchResult& result, int dogTags);

    // The next functions send the analytics events about money for a match whose rewards were already part of the
    // balances at the login.

    void ReportMoney(const protos::EndMatchResponseItem& earned) const;
    /// Reports the reward of the rank that the player has reached by the match, and returns the rank. Null if they kept
    /// their rank. Don't call it if CreditResult was called for the match in an earlier run.
    const Rank* ReportNewRank(const Match::MatchResult& result) const;

    /// Returns the rank that a player reaches with more experience. Null if they keep their rank.
    const Rank* NewRank(int64_t oldXp, int64_t newXp) const;

private:
    /// Sends the analytics event if the category is a currency and the amount isn't 0.
    void ReportReward(std::string_view category, int64_t amount, std::string_view reason) const;
    Match::MatchPay PayOf(const Match::MatchResult& result) const;
    Match::MatchRewardsPanel::Progress DescribeProgress(const Match::MatchPay& pay, bool hasWon, int64_t gainedXp,
                                                        int dogTags) const;
    /// Credits the reward of a new rank. If the player passed several ranks at once, the server sends the rewards of
    /// the others to the inbox.
    void CreditRank(const Rank& rank);
    void CreditArmsRace(const Match::PlayerEndMatchResult& own, bool hasWon);
    IAPPiggyBankState StateOfBank() const;
    void ReportBank(IAPPiggyBankState before) const;

    MetagameCacheCollection& caches;
    const RemoteConfigCollection& configs;
    const GameCollections& collections;
};

}  // namespace Stratolance
