#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagameConsumableRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Fills the cache anew.
    void GetConsumables(OnSuccess<> success = {}, OnFailure failure = {});

    /// For tests. The amount is the change.
    void ChangeConsumablesAmount(const std::string& itemId, int amount, OnSuccess<> success = {},
                                 OnFailure failure = {});
};

}  // namespace Stratolance
