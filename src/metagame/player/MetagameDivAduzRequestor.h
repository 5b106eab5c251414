#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// Requests about the ace club, a paid membership with perks.
class MetagameDivAduzRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Starts the free trial, which each player can do once. Fails with "QV-400" if the trial isn't available to the
    /// player.
    void ActivateFreeTrial(OnSuccess<> success = {}, OnFailure failure = {});
};

}  // namespace Stratolance
