#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct BulletConfig {
    /// Speed in units per second.
    float bulletVelocity = 900;
    float bulletDamage = 0;
    /// How much of the decay is applied, from 0 to 1.
    float bulletDamageDecayLerp = 0;
    /// Age in ticks at which the damage begins to decay, and at which it stops decaying.
    int bulletDamageDecayMinTick = 0, bulletDamageDecayMaxTick = 200;
    float bulletColliderRadius = 1;

    void Describe(Engine::Fields& fields);
};

class BulletData : public RemoteConfigurableData<BulletConfig> {
public:
    float BulletVelocity() const { return RemoteConfig().bulletVelocity; }
};

}  // namespace Stratolance
