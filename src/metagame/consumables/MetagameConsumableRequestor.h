#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagameConsumablesCache;

class MetagameConsumableRequestor final : public MetagameRequestor {
public:
    MetagameConsumableRequestor(IMetagameClient& client, IMetagameRequestHandler& requestHandler,
                                MetagameConsumablesCache& consumablesCache)
        : MetagameRequestor(client, requestHandler), consumablesCache(consumablesCache) {}

    /// Fills the cache anew.
    void GetConsumables(OnSuccess<> success = {}, OnFailure failure = {});

    /// For tests. The amount is the change.
    void ChangeConsumablesAmount(const std::string& itemId, int amount, OnSuccess<> success = {},
                                 OnFailure failure = {});

private:
    MetagameConsumablesCache& consumablesCache;
};

}  // namespace Stratolance
