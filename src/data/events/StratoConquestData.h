#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct StratoConquestConfig {
    /// Seconds after which the client fetches the state of the event again.
    int64_t cacheTimeInSeconds = 0;
    void Describe(Engine::Fields& fields) { fields("CacheTimeInSeconds", cacheTimeInSeconds); }
};

/// Says how often the Strato Conquest is fetched. MetagameStratoConquestRequestor fetches its towers and rules.
class StratoConquestData : public RemoteConfigurableData<StratoConquestConfig> {
public:
    const Stratolance::StratoConquestConfig& StratoConquestConfig() const { return RemoteConfig(); }
};

}  // namespace Stratolance
