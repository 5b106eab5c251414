#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "match/control/records/MatchPay.h"
#include "match/control/records/MatchResult.h"
#include "match/hud/results/MatchRewardsPanel.h"

namespace protos {
class SimpleReward;
}
namespace google::protobuf {
template <class Message>
class RepeatedPtrField;
}

namespace Stratolance {

class GameCollections;
class MetagameCacheCollection;
class RemoteConfigCollection;
enum class IAPPiggyBankState;

/// Hands what a match has brought to the player's caches, as the server does with his account.
class MatchCredits {
public:
    MatchCredits(MetagameCacheCollection& caches, const RemoteConfigCollection& configs,
                 const GameCollections& collections)
        : caches(caches), configs(configs), collections(collections) {}

    /// The reason is a word for the analytics. Only currencies: the rest arrives with the next login.
    void CreditReward(std::string_view type, std::string_view category, int64_t amount, std::string_view reason);
    void CreditRewards(const google::protobuf::RepeatedPtrField<protos::SimpleReward>& rewards,
                       std::string_view reason);
    /// How the server counted the player's money, as long as CreditResult hasn't changed him.
    Match::MatchSoftCurrencyEarnings CountMoney(const Match::MatchResult& result) const;
    /// Experience, rank, battle, dog tags and what was used up. Returns what to tell the player.
    Match::MatchRewardsPanel::Progress CreditResult(const Match::MatchResult& result, int dogTags);

private:
    Match::MatchPay PayOf(const Match::MatchResult& result) const;
    IAPPiggyBankState StateOfBank() const;
    void ReportBank(IAPPiggyBankState before) const;

    MetagameCacheCollection& caches;
    const RemoteConfigCollection& configs;
    const GameCollections& collections;
};

}  // namespace Stratolance
