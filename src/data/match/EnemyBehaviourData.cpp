/*
 * Binds the keys of a bot's behaviour section to the members of BehaviourConfig. The quoted names
 * are the keys in the data, so renaming a member must leave them unchanged.
 */
#include "data/match/EnemyBehaviourData.h"

namespace Stratolance {

void BehaviourConfig::Describe(Engine::Fields& fields) {
    fields("MaximumThrottle", maximumThrottle)("ThrottleAcceleration", throttleAcceleration);
    fields("MinDelayFirstShot", minDelayFirstShot)("MaxDelayFirstShot", maxDelayFirstShot);
    fields("MaxIntervalBetweenShots", maxIntervalBetweenShots);
    fields("ObjectiveProximityRadius", objectiveProximityRadius);
    fields("MinDistanceToAvoidCollision", minDistanceToAvoidCollision)("TimeToAvoidCollision", timeToAvoidCollision);
}

}  // namespace Stratolance
