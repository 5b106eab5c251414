#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct JetHealthConfig {
    // Only kept because servers send them. Matches use the values of the aircraft and the game mode.
    float health = 0;
    int lives = 0;
    /// Seconds after the destruction of a jet until it can respawn.
    float timeToRespawn = 5;

    void Describe(Engine::Fields& fields) { fields("Health", health)("Lives", lives)("TimeToRespawn", timeToRespawn); }
};

class JetHealthData : public RemoteConfigurableData<JetHealthConfig> {
public:
    float TimeToRespawn() const { return RemoteConfig().timeToRespawn; }
};

}  // namespace Stratolance
