#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct SettingsConfig {
    bool enabled = false;
    void Describe(Engine::Fields& fields) { fields("Enabled", enabled); }
};

struct MilitaryContractsConfig {
    SettingsConfig settings;
    /// Experience whose rank players need to get contracts.
    int64_t minimumPlayerXp = 0;
    /// Seconds after which the contracts are fetched again.
    int64_t cacheTimeInSeconds = 0;

    void Describe(Engine::Fields& fields) {
        fields("Settings", settings)("MinimumPlayerXp", minimumPlayerXp)("CacheTimeInSeconds", cacheTimeInSeconds);
    }
};

/// Configuration of who can have military contracts. The contracts come with the answers to their own requests.
class MilitaryContractsData : public RemoteConfigurableData<MilitaryContractsConfig> {
public:
    bool Enabled() const { return RemoteConfig().settings.enabled; }
};

}  // namespace Stratolance
