#pragma once

#include "engine/input/Haptics.h"
#include "match/jets/scene/GameComponent.h"
#include "match/net/Clock.h"

namespace Stratolance {
class GameCollections;
class RemoteConfigCollection;
}  // namespace Stratolance

namespace Stratolance::Match {

class Router;
struct DamageSource;

/// What all components of a match have in common. Match control makes it before the other objects of the match scene.
class MatchContext : public GameComponent<MatchContext> {
public:
    Engine::Ref<Clock> clock;
    Engine::Ref<Router> router;
    /// Belong to the application.
    RemoteConfigCollection* configs = nullptr;
    const GameCollections* collections = nullptr;

    /// What the player should feel in his hands.
    Engine::Event<Engine::HapticPreset> OnHaptic;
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

/// Says which of the physics layers touch each other; match control calls it for every match.
void SetUpLayers(Engine::World& world);

}  // namespace Stratolance::Match
