#pragma once

#include "data/economy/Price.h"
#include "data/economy/Reward.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// Sends the player's moves in the Strato Conquest. While a request is pending, calling the same function again does
/// nothing and calls neither callback.
class MetagameStratoConquestRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Fetches the towers into the cache. Waits longer between attempts after failures.
    void GetSummary(OnSuccess<> success = {}, OnFailure failure = {});

    // The following functions return whether the request was sent. They fail with "QV-400" if no tower is open.

    /// Starts a run: a free one if any is left, otherwise for the entry fee.
    bool StartRun(const std::string& towerId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Draws a card. success is called when the cache has the card, but before the run moves on.
    bool WithdrawnCard(const std::string& towerId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Pays to continue the run after a losing card.
    bool PurchaseKeepPlaying(const std::string& towerId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Ends the run and gives its rewards to the player. The reward is empty if they gave up.
    bool EndRun(const std::string& towerId, OnSuccess<Reward> success = {}, OnFailure failure = {});

private:
    template <class Reply>
    bool Play(bool& busy, const std::string& method, const std::string& towerId, OnSuccess<Reply> success,
              OnFailure failure);

    void Pay(const std::optional<Price>& fee, std::string_view reason);

    FetchPace pace;
    bool starting = false, drawing = false, continuing = false, ending = false;
};

}  // namespace Stratolance
