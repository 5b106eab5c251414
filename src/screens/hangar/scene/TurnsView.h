#pragma once

#include "engine/ui/Pointer.h"

namespace Stratolance {

/// Lets the player turn the view through a widget that covers it, such as a transparent button. Add it to that widget.
/// A drag doesn't click the widget.
class TurnsView final : public Engine::Component, public Engine::IPointerDrag {
public:
    /// Returns true if drags and the mouse wheel change the view at this point of the screen.
    static bool IsAt(Engine::Vector2 position) {
        const Engine::Entity* top = Engine::InterfaceRaycaster::Top(position);
        return !top || top->Get<TurnsView>();
    }

    void OnDrag(const Engine::PointerData&) override {}
};

}  // namespace Stratolance
