#pragma once

#include "match/jets/scene/GameComponent.h"
#include "match/net/Clock.h"

namespace Stratolance {
class RemoteConfigCollection;
}

namespace Stratolance::Match {

class Router;
struct DamageSource;

/// What all components of a match have in common. Match control makes it before the other objects of the match scene.
class MatchContext : public GameComponent<MatchContext> {
public:
    Engine::Ref<Clock> clock;
    Engine::Ref<Router> router;
    /// Belongs to the application.
    RemoteConfigCollection* configs = nullptr;

    /// Bullets and missiles have hurt something; for the statistics.
    Engine::Event<const DamageSource&, float> OnWeaponDamage;

    /// Throws when there is no match scene.
    static MatchContext& Current();

    void Describe(Engine::Fields& fields) override;
};

inline Clock& MatchClock() {
    return *MatchContext::Current().clock;
}
inline RemoteConfigCollection& MatchConfigs() {
    return *MatchContext::Current().configs;
}

/// The physics layers. Bullets and echo bullets decide by masks of their own what they hit.
enum class Layer : int { Default = 0, Water = 1, Plane = 2, Clouds = 3, Bullet = 4, Missile = 5, Echo = 6 };
/// Says which layers touch; match control calls it for every match.
void SetUpLayers(Engine::World& world);

}  // namespace Stratolance::Match
