#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct RemoteNotificationsConfig {
    void Describe(Engine::Fields&) {}
};

class RemoteNotificationsData : public RemoteConfigurableData<RemoteNotificationsConfig> {};

}  // namespace Stratolance
