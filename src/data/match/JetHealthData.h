#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct JetHealthConfig {
    // Part of the section, though matches take them from the aircraft and the game mode
    float health = 0;
    int lives = 0;
    /// Seconds from destruction to the permission to come back.
    float timeToRespawn = 5;

    void Describe(Engine::Fields& fields) { fields("Health", health)("Lives", lives)("TimeToRespawn", timeToRespawn); }
};

class JetHealthData : public RemoteConfigurableData<JetHealthConfig> {
public:
    float TimeToRespawn() const { return RemoteConfig().timeToRespawn; }
};

}  // namespace Stratolance
