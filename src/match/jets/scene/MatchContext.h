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

/// Objects and events that all components of a match share. The match controller creates it before the other objects of
/// the match's scene.
class MatchContext : public GameComponent<MatchContext> {
public:
    Engine::Ref<Clock> clock;
    Engine::Ref<Router> router;
    /// Owned by the application, or by the match server's room.
    RemoteConfigCollection* configs = nullptr;
    const GameCollections* collections = nullptr;

    /// Raised when the player's device should vibrate.
    Engine::Event<Engine::HapticPreset> OnHaptic;
    /// Raised when a bullet or missile has caused damage. Passes the amount; used for statistics.
    Engine::Event<const DamageSource&, float> OnWeaponDamage;

    /// Throws if no match scene is loaded.
    static MatchContext& Current();

    void Describe(Engine::Fields& fields) override;
};

inline Clock& MatchClock() {
    return *MatchContext::Current().clock;
}
inline RemoteConfigCollection& MatchConfigs() {
    return *MatchContext::Current().configs;
}

/// Sets which physics layers collide with each other. Called once for every match.
void SetUpLayers(Engine::World& world);

}  // namespace Stratolance::Match
