#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// The ace club.
class MetagameDivAduzRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Once for each player. Fails with "QV-400" when he may not.
    void ActivateFreeTrial(OnSuccess<> success = {}, OnFailure failure = {});
};

}  // namespace Stratolance
