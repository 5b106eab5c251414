#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// Configuration of how a bot flies and shoots.
struct BehaviourConfig {
    /// Highest throttle that the bot uses, from 0 to 1.
    float maximumThrottle = 1;
    /// In each 1/40 s, the throttle moves towards the desired throttle by this fraction of the difference.
    float throttleAcceleration = 1;
    // Range of the random time in seconds for which the bot must hold a lock before its first missile.
    float minDelayFirstShot = 0, maxDelayFirstShot = 0;
    /// Longest pause between two missiles, in seconds. The actual pause is random.
    float maxIntervalBetweenShots = 0;
    /// Distance within which the bot looks for ships to attack.
    float objectiveProximityRadius = 0;
    // Bots avoid an obstacle if it is closer than minDistanceToAvoidCollision plus the distance that the jet flies in
    // timeToAvoidCollision seconds.
    float minDistanceToAvoidCollision = 0, timeToAvoidCollision = 0;

    void Describe(Engine::Fields& fields);
};

struct EnemyBehaviourConfig {
    BehaviourConfig attacker, defender, skirmish, deathmatch;

    void Describe(Engine::Fields& fields) {
        fields("Attacker", attacker)("Defender", defender)("Skirmish", skirmish)("Deathmatch", deathmatch);
    }
};

/// Configuration of the bots' behaviour in each game mode. Attackers and defenders are the teams of the payload mode.
class EnemyBehaviourData : public RemoteConfigurableData<EnemyBehaviourConfig> {
public:
    const BehaviourConfig& Attacker() const { return RemoteConfig().attacker; }
    const BehaviourConfig& Defender() const { return RemoteConfig().defender; }
    const BehaviourConfig& Skirmish() const { return RemoteConfig().skirmish; }
    const BehaviourConfig& Deathmatch() const { return RemoteConfig().deathmatch; }
};

}  // namespace Stratolance
