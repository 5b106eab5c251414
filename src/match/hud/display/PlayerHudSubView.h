#pragma once

#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// Base of everything on the player's display that can be shown and hidden by itself.
class PlayerHudSubView : public Engine::Component {
public:
    void SetVisibility(bool visible) { Owner().SetActive(visible); }
    /// Nothing that it belongs to is hidden either.
    bool IsVisible() const { return Owner().ActiveInHierarchy(); }
};

/// For those that do nothing else.
class GenericHudSubView : public PlayerHudSubView {};

}  // namespace Stratolance::Match
