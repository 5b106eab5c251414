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

// Rules that keep jets in the arena and matches short. The match controller passes the game mode to each system. The
// game mode must outlive the match. If it is null, the systems do nothing.

class BattleZoneComponent : public Engine::Component {
public:
    /// Match time in seconds at which the jet left the zone. 0 or less while it is inside.
    float leftZoneAt = -1;
    Engine::Event<> OnPlayerLeftTheBattleZone, OnPlayerReturnedToTheBattleZone;

    bool IsOutOfBattleZone() const { return leftZoneAt > 0; }
    /// Seconds since the jet left the zone; 0 while it is inside.
    float TimeOutOfBattleZone() const { return IsOutOfBattleZone() ? NetTime::Now().time - leftZoneAt : 0; }
    void MarkPlayerOutsideOfZone();
    void MarkPlayerInsideOfZone();
};

/// Destroys a jet that stays too far away from the centre of the map for too long.
class JetBattleZoneSystem : public JetSystem {
public:
    void Setup(const Gamemode* mode);
    /// Returns the time until the jet is destroyed, in whole seconds. Empty if there is no game mode.
    std::optional<Engine::TimeSpan> GetTimeToAutoDestruct() const;

    void SystemSetup() override;
    void OnEnable() override;

private:
    void HandleTick();
    /// Enables the system if the game mode has a battle zone.
    void SwitchOn();

    Companion<InputComponent> inputComponent{this};
    Companion<HealthComponent> healthComponent{this};
    Companion<BattleZoneComponent> battleZoneComponent{this};
    const Gamemode* gamemode = nullptr;
    Engine::Subscriptions lifeSubscriptions;
};

/// Damages all jets regularly once the match's regular time is over.
class JetOvertimeSystem : public JetSystem {
public:
    /// If true, the system causes no damage and only reports whether it is overtime. Set in the player's game if a
    /// match server applies the damage.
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
