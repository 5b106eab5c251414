#pragma once

#include "engine/ui/Pointer.h"

namespace Engine {

class Canvas;

/// The layer on which an open list or context menu stands, above all screens and popups. While it exists, the back key
/// and clicks beside the menu don't reach what is below.
class MenuLayer final : public Component, public IKeyFocus {
public:
    /// Creates the layer on an entity of its own. The caller adds the menu as its child and destroys the entity to
    /// close it.
    static MenuLayer& Create(const char* name, const Canvas& canvas);

    /// Raised when the player wants to leave the menu: by the back key or by a click beside it.
    Event<> OnLeave;

    void OnFrame() override;
    bool OnKey(const KeyEvent& key) override;

private:
    Subscription click;
};

}  // namespace Engine
