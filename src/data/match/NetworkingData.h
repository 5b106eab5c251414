#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// Times in seconds for the synchronisation of matches. The delays are only kept because servers send them: the match's
/// protocol has its own constants.
struct NetworkingConfig {
    float pingInterval = 0.25f;
    float delay = 0, remoteDelay = 0;

    void Describe(Engine::Fields& fields) {
        fields("PingInterval", pingInterval)("Delay", delay)("RemoteDelay", remoteDelay);
    }
};

class NetworkingData : public RemoteConfigurableData<NetworkingConfig> {
public:
    float PingInterval() const { return RemoteConfig().pingInterval; }
    float Delay() const { return RemoteConfig().delay; }
    float RemoteDelay() const { return RemoteConfig().remoteDelay; }
};

}  // namespace Stratolance
