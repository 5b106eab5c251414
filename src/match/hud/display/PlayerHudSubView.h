#pragma once

#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// Base class of everything on the HUD that can be shown and hidden individually.
class PlayerHudSubView : public Engine::Component {
public:
    void SetVisibility(bool visible) { Owner().SetActive(visible); }
    /// Returns false if the view or any of its parents is hidden.
    bool IsVisible() const { return Owner().ActiveInHierarchy(); }
};

/// A HUD element that can only be shown and hidden.
class GenericHudSubView : public PlayerHudSubView {};

}  // namespace Stratolance::Match
