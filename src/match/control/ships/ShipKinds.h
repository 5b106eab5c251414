#pragma once

#include "match/control/ships/Ship.h"

namespace Stratolance::Match {

/// A cargo aircraft that one side escorts. Once destroyed, it goes down for some seconds and never comes back.
class PayloadShip : public Ship {
protected:
    void HandleDestroyed(const DamageSource* source) override;

private:
    Engine::RoutineHandle sinking;
};

/// Comes in waves, to be destroyed by both sides.
class SkirmishShip : public Ship {
public:
    enum class SkirmishShipType { Airship = 0, Battleship = 1 };

    void Initialize(const ShipSetup& setup) override;
    /// It looks and sounds like a flying saucer for this match.
    bool IsUfo() const { return isUfo; }
    SkirmishShipType Type() const { return type; }
    int ReviveCount() const { return reviveCount; }

    void Describe(Engine::Fields& fields) override;

protected:
    void HandleRevived() override;
    void HandleDestroyed(const DamageSource* source) override;

private:
    SkirmishShipType type = SkirmishShipType::Airship;
    /// Pictures for the radar and the objective; used when both are there.
    std::string ufoAllyIcon, ufoOpponentIcon;
    bool isUfo = false;
    int reviveCount = 0;
    Engine::RoutineHandle leaving;
};

}  // namespace Stratolance::Match
