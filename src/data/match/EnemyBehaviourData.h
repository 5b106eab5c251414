#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// How a bot flies and shoots.
struct BehaviourConfig {
    /// 0 to 1.
    float maximumThrottle = 1;
    /// Share of the way to the throttle he wants that he covers in a frame.
    float throttleAcceleration = 1;
    // Seconds for which he holds the lock on a jet before his first missile
    float minDelayFirstShot = 0, maxDelayFirstShot = 0;
    /// Seconds; his pauses between missiles are shorter.
    float maxIntervalBetweenShots = 0;
    /// How far he looks for ships.
    float objectiveProximityRadius = 0;
    // How far he looks for obstacles: a distance, and the seconds until he is there
    float minDistanceToAvoidCollision = 0, timeToAvoidCollision = 0;

    void Describe(Engine::Fields& fields);
};

struct EnemyBehaviourConfig {
    BehaviourConfig attacker, defender, skirmish, deathmatch;

    void Describe(Engine::Fields& fields) {
        fields("Attacker", attacker)("Defender", defender)("Skirmish", skirmish)("Deathmatch", deathmatch);
    }
};

/// How bots behave in each game mode; attackers and defenders are the sides of the payload mode.
class EnemyBehaviourData : public RemoteConfigurableData<EnemyBehaviourConfig> {
public:
    const BehaviourConfig& Attacker() const { return RemoteConfig().attacker; }
    const BehaviourConfig& Defender() const { return RemoteConfig().defender; }
    const BehaviourConfig& Skirmish() const { return RemoteConfig().skirmish; }
    const BehaviourConfig& Deathmatch() const { return RemoteConfig().deathmatch; }
};

}  // namespace Stratolance
