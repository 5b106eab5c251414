#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct StratoConquestConfig {
    /// Seconds after which the client fetches the state of the event again.
    int64_t cacheTimeInSeconds = 0;
    void Describe(Engine::Fields& fields) { fields("CacheTimeInSeconds", cacheTimeInSeconds); }
};

/// Configuration of the Strato Conquest. Its towers and rules come with the answers to its own requests.
class StratoConquestData : public RemoteConfigurableData<StratoConquestConfig> {
public:
    const Stratolance::StratoConquestConfig& StratoConquestConfig() const { return RemoteConfig(); }
};

}  // namespace Stratolance
