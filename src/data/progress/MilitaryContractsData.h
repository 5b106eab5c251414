#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct SettingsConfig {
    bool enabled = false;
    void Describe(Engine::Fields& fields) { fields("Enabled", enabled); }
};

struct MilitaryContractsConfig {
    SettingsConfig settings;
    /// Players need the rank of this experience.
    int64_t minimumPlayerXp = 0;
    /// How long a fetched summary is good.
    int64_t cacheTimeInSeconds = 0;

    void Describe(Engine::Fields& fields) {
        fields("Settings", settings)("MinimumPlayerXp", minimumPlayerXp)("CacheTimeInSeconds", cacheTimeInSeconds);
    }
};

/// Who may have military contracts; the contracts come from the server.
class MilitaryContractsData : public RemoteConfigurableData<MilitaryContractsConfig> {
public:
    bool Enabled() const { return RemoteConfig().settings.enabled; }
};

}  // namespace Stratolance
