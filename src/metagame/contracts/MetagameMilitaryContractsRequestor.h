#pragma once

#include "data/economy/Reward.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

struct MilitaryContract;

/// Buys, empties and upgrades military contracts, beside the queue. While one operation is on its way, the same one
/// does nothing and calls nobody back.
class MetagameMilitaryContractsRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Fills the cache anew. After failures it pauses.
    void GetSummary(OnSuccess<> success = {}, OnFailure failure = {});
    /// These tell whether they were sent.
    bool PurchaseContract(const std::string& contractId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Gives the player what has accumulated.
    bool ClaimContract(const std::string& contractId, OnSuccess<Reward> success = {}, OnFailure failure = {});
    /// Also gives him what has accumulated, which may be nothing.
    bool UpgradeContract(const std::string& contractId, OnSuccess<Reward> success = {}, OnFailure failure = {});

private:
    template <class Reply>
    bool Change(bool& busy, const std::string& method, const std::string& contractId,
                std::function<void(const Reply&)> success, OnFailure failure);
    /// For the level after the one that the cache has, and for no other: after a failure, or when the cache is old, the
    /// server is asked first which one the player has.
    template <class Reply>
    bool BuyLevel(bool& busy, const std::string& method, const std::string& contractId,
                  std::function<void(const Reply&)> success, OnFailure failure);
    /// Null when it is gone.
    const MilitaryContract* Find(const std::string& contractId) const;
    int LevelOf(const std::string& contractId) const;
    /// The price of the contract's next level.
    void Debit(const std::string& contractId, std::string_view reason);
    /// Gives the player what a reply brought, and reports it.
    void Collect(const std::string& contractId, const Reward& reward);

    FetchPace pace;
    bool purchasing = false, claiming = false, upgrading = false;
};

}  // namespace Stratolance
