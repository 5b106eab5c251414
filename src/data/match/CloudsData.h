#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct CloudsConfig {
    float insideCloudTimeToLoseTargetInSeconds = 2;

    void Describe(Engine::Fields& fields) {
        fields("InsideCloudTimeToLoseTargetInSeconds", insideCloudTimeToLoseTargetInSeconds);
    }
};

/// Configuration of the effect of clouds on targeting.
class CloudsData : public RemoteConfigurableData<CloudsConfig> {
public:
    /// Returns how long the target or the shooter can be inside a cloud before the lock is lost.
    float InsideCloudTimeToLoseTargetInSeconds() const { return RemoteConfig().insideCloudTimeToLoseTargetInSeconds; }
};

}  // namespace Stratolance
