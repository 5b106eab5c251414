#pragma once

#include "data/economy/Reward.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

struct MilitaryContract;

/// Buys and upgrades military contracts and collects what they produced. While a request is pending, calling the same
/// function again does nothing and calls neither callback.
class MetagameMilitaryContractsRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Fetches all contracts into the cache. Waits longer between attempts after failures.
    void GetSummary(OnSuccess<> success = {}, OnFailure failure = {});
    // The following functions return whether a request was sent.
    bool PurchaseContract(const std::string& contractId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Gives the player what the contract has produced since the last claim.
    bool ClaimContract(const std::string& contractId, OnSuccess<Reward> success = {}, OnFailure failure = {});
    /// Buys the next level and also gives the player what the contract has produced, which may be nothing.
    bool UpgradeContract(const std::string& contractId, OnSuccess<Reward> success = {}, OnFailure failure = {});

private:
    template <class Reply>
    bool Change(bool& busy, const std::string& method, const std::string& contractId, OnSuccess<Reply> success,
                OnFailure failure);
    /// Buys the next level. After a failure, or if the cached data is old, first fetches the current level and fails if
    /// it has changed. Without this check, a lost answer could make the player pay for two levels.
    template <class Reply>
    bool BuyLevel(bool& busy, const std::string& method, const std::string& contractId, OnSuccess<Reply> success,
                  OnFailure failure);
    /// Null if the contract doesn't exist.
    const MilitaryContract* Find(const std::string& contractId) const;
    int LevelOf(const std::string& contractId) const;
    /// Subtracts the price of the contract's next level.
    void Debit(const std::string& contractId, std::string_view reason);
    /// Gives the player the collected items and sends an analytics event about them.
    void Collect(const std::string& contractId, const Reward& reward);

    FetchPace pace;
    bool purchasing = false, claiming = false, upgrading = false;
};

}  // namespace Stratolance
