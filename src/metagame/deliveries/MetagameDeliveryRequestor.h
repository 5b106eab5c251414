#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagameDeliveryRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Installs an upgrade that has been delivered. Fails with "QV-PURC-000" if the upgrade is unknown or the aircraft
    /// already has it.
    void ClaimAircraftUpgrade(const std::string& upgradeId, OnSuccess<> success = {}, OnFailure failure = {});
};

}  // namespace Stratolance
