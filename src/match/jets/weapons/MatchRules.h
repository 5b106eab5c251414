#pragma once

#include <optional>

#include "engine/base/Time.h"
#include "match/jets/JetSystem.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/Identity.h"

namespace Stratolance {
struct Gamemode;
}

namespace Stratolance::Match {

// What keeps jets in the arena and matches short. Match control gives each system the game mode, which outlives the
// match; without one they rest.

class BattleZoneComponent : public Engine::Component {
public:
    /// Match time in seconds; not above 0 while the jet is inside.
    float leftZoneAt = -1;
    Engine::Event<> OnPlayerLeftTheBattleZone, OnPlayerReturnedToTheBattleZone;

    bool IsOutOfBattleZone() const { return leftZoneAt > 0; }
    /// Seconds.
    float TimeOutOfBattleZone() const { return IsOutOfBattleZone() ? NetTime::Now().time - leftZoneAt : 0; }
    void MarkPlayerOutsideOfZone();
    void MarkPlayerInsideOfZone();
};

/// Destroys a jet that stays too far from the middle of the map for too long.
class JetBattleZoneSystem : public JetSystem {
public:
    void Setup(const Gamemode* mode);
    /// What the player has left, in whole seconds; none without a zone.
    std::optional<Engine::TimeSpan> GetTimeToAutoDestruct() const;

    void SystemSetup() override;
    void OnEnable() override;

private:
    void HandleTick();
    /// Only as far as the game mode wants it.
    void SwitchOn();

    Companion<InputComponent> inputComponent{this};
    Companion<HealthComponent> healthComponent{this};
    Companion<BattleZoneComponent> battleZoneComponent{this};
    const Gamemode* gamemode = nullptr;
    Engine::Subscriptions lifeSubscriptions;
};

/// Wears all jets down once the match has lasted its time.
class JetOvertimeSystem : public JetSystem {
public:
    /// In a player's game, when a match server wears them down: it only tells whether it is so late.
    bool onlyTells = false;

    void Setup(const Gamemode* mode);
    bool IsOvertime() const;

    void OnEnable() override;

private:
    void HandleTick();

    Companion<IdComponent> idComponent{this};
    Companion<HealthComponent> healthComponent{this};
    const Gamemode* gamemode = nullptr;
    int32_t lastTickApplyingDamage = -1;
};

}  // namespace Stratolance::Match
