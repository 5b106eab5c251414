#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct CloudsConfig {
    /// How long a target can be followed into a cloud.
    float insideCloudTimeToLoseTargetInSeconds = 2;

    void Describe(Engine::Fields& fields) {
        fields("InsideCloudTimeToLoseTargetInSeconds", insideCloudTimeToLoseTargetInSeconds);
    }
};

class CloudsData : public RemoteConfigurableData<CloudsConfig> {
public:
    float InsideCloudTimeToLoseTargetInSeconds() const { return RemoteConfig().insideCloudTimeToLoseTargetInSeconds; }
};

}  // namespace Stratolance
