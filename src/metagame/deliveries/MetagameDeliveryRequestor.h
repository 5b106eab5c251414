#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagameDeliveryRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Fits the part that has been delivered. Fails with "QV-PURC-000" for an unknown upgrade, or for one that the
    /// aircraft has.
    void ClaimAircraftUpgrade(const std::string& upgradeId, OnSuccess<> success = {}, OnFailure failure = {});
};

}  // namespace Stratolance
