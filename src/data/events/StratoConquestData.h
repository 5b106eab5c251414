#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct StratoConquestConfig {
    /// How long a fetched state of the event is good.
    int64_t cacheTimeInSeconds = 0;
    void Describe(Engine::Fields& fields) { fields("CacheTimeInSeconds", cacheTimeInSeconds); }
};

/// The conquest, whose towers and rules come with its own messages.
class StratoConquestData : public RemoteConfigurableData<StratoConquestConfig> {
public:
    const Stratolance::StratoConquestConfig& StratoConquestConfig() const { return RemoteConfig(); }
};

}  // namespace Stratolance
