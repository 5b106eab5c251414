#pragma once

#include "data/economy/Reward.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// Buys, empties and upgrades military contracts, beside the queue. While one operation is on its way, the same one does
/// nothing and calls nobody back.
class MetagameMilitaryContractsRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Fills the cache anew. After failures it pauses.
    void GetSummary(OnSuccess<> success = {}, OnFailure failure = {});
    void PurchaseContract(const std::string& contractId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Gives the player what has accumulated.
    void ClaimContract(const std::string& contractId, OnSuccess<Reward> success = {}, OnFailure failure = {});
    /// Also gives him what has accumulated, which may be nothing.
    void UpgradeContract(const std::string& contractId, OnSuccess<Reward> success = {}, OnFailure failure = {});

private:
    template <class Reply>
    void Change(bool& busy, const std::string& method, const std::string& contractId,
                std::function<void(const Reply&)> success, OnFailure failure);
    /// The price of the contract's next level.
    void Debit(const std::string& contractId, std::string_view reason);

    FetchPace pace;
    bool purchasing = false, claiming = false, upgrading = false;
};

}  // namespace Stratolance
