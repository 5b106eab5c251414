#pragma once

#include "match/control/ships/Ship.h"

namespace Stratolance::Match {

/// A cargo aircraft that one team escorts. Once destroyed, it falls for a few seconds and is then removed for good.
class PayloadShip : public Ship {
protected:
    void HandleDestroyed(const DamageSource* source) override;

private:
    Engine::RoutineHandle sinking;
};

/// A ship that comes in waves and that both teams try to destroy.
class SkirmishShip : public Ship {
public:
    enum class SkirmishShipType { Airship = 0, Battleship = 1 };

    void Initialize(const ShipSetup& setup) override;
    /// True if the ship looks and sounds like a flying saucer in this match.
    bool IsUfo() const { return isUfo; }
    SkirmishShipType Type() const { return type; }

    void Describe(Engine::Fields& fields) override;

protected:
    void HandleRevived() override;
    void HandleDestroyed(const DamageSource* source) override;

private:
    SkirmishShipType type = SkirmishShipType::Airship;
    /// Icons of a flying saucer for the radar and the objective. Used only if both are set.
    std::string ufoAllyIcon, ufoOpponentIcon;
    bool isUfo = false;
    int reviveCount = 0;
    Engine::RoutineHandle leaving;
};

}  // namespace Stratolance::Match
