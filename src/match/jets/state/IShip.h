#pragma once

#include <vector>

#include "match/jets/scene/GameComponent.h"
#include "match/jets/state/TargetableComponent.h"

namespace Stratolance::Match {

/// The functions of a ship that jets use. Implemented by Ship.
class IShip : public GameComponent<IShip> {
public:
    virtual int AlivePartCount() const = 0;
    /// Returns the parts in a fixed order, including destroyed ones.
    virtual const std::vector<Engine::Ref<TargetableComponent>>& Parts() const = 0;
};

/// Marks entities that are parts of a ship. Each also has a HealthComponent and a TargetableComponent.
class IShipPart {
public:
    virtual ~IShipPart() = default;
};

}  // namespace Stratolance::Match
