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

/// The newest version of the game.
class UpdateData : public RemoteConfigurableData<UpdateConfig> {
public:
    bool Enabled() const { return RemoteConfig().enabled; }
    const std::string& LatestVersion() const { return RemoteConfig().latestVersion; }
    const std::string& AppStoreLink() const { return RemoteConfig().appStoreLink; }
    const std::string& PlayStoreLink() const { return RemoteConfig().playStoreLink; }

    /// Whether this program is older. False when either version can't be read.
    bool HasUpdateAvailable() const;
};

}  // namespace Stratolance
