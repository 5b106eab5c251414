#pragma once

#include <vector>

#include "match/jets/scene/GameComponent.h"
#include "match/jets/state/TargetableComponent.h"

namespace Stratolance::Match {

/// A ship as far as jets care. Match control's ships derive from it.
class IShip : public GameComponent<IShip> {
public:
    virtual int AlivePartCount() const = 0;
    /// In the ship's order; destroyed ones stay.
    virtual const std::vector<Engine::Ref<TargetableComponent>>& Parts() const = 0;
};

/// On each object that is a part of a ship, beside its health and its targetable component.
class IShipPart {
public:
    virtual ~IShipPart() = default;
};

}  // namespace Stratolance::Match
