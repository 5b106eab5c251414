#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct SettingsConfig {
    bool enabled = false;
    void Describe(Engine::Fields& fields) { fields("Enabled", enabled); }
};

struct MilitaryContractsConfig {
    SettingsConfig settings;
    /// Determines the lowest rank that can get contracts: the rank of a player with this experience.
    int64_t minimumPlayerXp = 0;
    /// Seconds after which the contracts are fetched again.
    int64_t cacheTimeInSeconds = 0;

    void Describe(Engine::Fields& fields) {
        fields("Settings", settings)("MinimumPlayerXp", minimumPlayerXp)("CacheTimeInSeconds", cacheTimeInSeconds);
    }
};

/// Configuration of who can have military contracts. MetagameMilitaryContractsRequestor fetches the contracts.
class MilitaryContractsData : public RemoteConfigurableData<MilitaryContractsConfig> {
public:
    bool Enabled() const { return RemoteConfig().settings.enabled; }
};

}  // namespace Stratolance
