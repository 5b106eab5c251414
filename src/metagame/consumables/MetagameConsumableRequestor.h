#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagameConsumableRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Fetches the player's consumables into the cache.
    void GetConsumables(OnSuccess<> success = {}, OnFailure failure = {});

    /// Cheat for testing. Adds the amount, which may be negative.
    void ChangeConsumablesAmount(const std::string& itemId, int amount, OnSuccess<> success = {},
                                 OnFailure failure = {});
};

}  // namespace Stratolance
