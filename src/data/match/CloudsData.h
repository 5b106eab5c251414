#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct CloudsConfig {
    float insideCloudTimeToLoseTargetInSeconds = 2;

    void Describe(Engine::Fields& fields) {
        fields("InsideCloudTimeToLoseTargetInSeconds", insideCloudTimeToLoseTargetInSeconds);
    }
};

/// What clouds do to targeting.
class CloudsData : public RemoteConfigurableData<CloudsConfig> {
public:
    /// A lock is lost once the target or the shooter has been in a cloud for longer.
    float InsideCloudTimeToLoseTargetInSeconds() const { return RemoteConfig().insideCloudTimeToLoseTargetInSeconds; }
};

}  // namespace Stratolance
