#pragma once

#include "data/economy/Price.h"
#include "data/economy/Reward.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// Plays the conquest. While one operation is on its way, the same one does nothing and calls nobody back.
class MetagameStratoConquestRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Fills the cache anew. After failures it pauses.
    void GetSummary(OnSuccess<> success = {}, OnFailure failure = {});

    // These tell whether they were sent. They fail with "QV-400" while no tower is open.

    /// For a free run, or for the fee.
    bool StartRun(const std::string& towerId, OnSuccess<> success = {}, OnFailure failure = {});
    /// The cache knows the card when success is called; the run moves on after that.
    bool WithdrawnCard(const std::string& towerId, OnSuccess<> success = {}, OnFailure failure = {});
    /// After a lost card, for the fee.
    bool PurchaseKeepPlaying(const std::string& towerId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Gives the player what the run has brought, which is nothing when he gives up.
    bool EndRun(const std::string& towerId, OnSuccess<Reward> success = {}, OnFailure failure = {});

private:
    template <class Reply>
    bool Play(bool& busy, const std::string& method, const std::string& towerId,
              std::function<void(const Reply&)> success, OnFailure failure);

    void Pay(const std::optional<Price>& fee, std::string_view reason);

    FetchPace pace;
    bool starting = false, drawing = false, continuing = false, ending = false;
};

}  // namespace Stratolance
