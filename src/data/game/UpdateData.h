#pragma once

#include <string>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct UpdateConfig {
    bool enabled = false;
    std::string latestVersion, appStoreLink, playStoreLink;

    void Describe(Engine::Fields& fields) {
        fields("Enabled", enabled)("LatestVersion", latestVersion);
        fields("AppStoreLink", appStoreLink)("PlayStoreLink", playStoreLink);
    }
};

/// Configuration of the newest version of the game.
class UpdateData : public RemoteConfigurableData<UpdateConfig> {
public:
    bool Enabled() const { return RemoteConfig().enabled; }
    const std::string& LatestVersion() const { return RemoteConfig().latestVersion; }
    const std::string& AppStoreLink() const { return RemoteConfig().appStoreLink; }
    const std::string& PlayStoreLink() const { return RemoteConfig().playStoreLink; }

    /// Returns whether this version is older than the newest one. False if one of the versions can't be parsed.
    bool HasUpdateAvailable() const;
};

}  // namespace Stratolance
