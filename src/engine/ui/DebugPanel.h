#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/ui/Canvas.h"
#include "engine/ui/TextLayout.h"

namespace Engine {

struct DebugLook {
    float fontSize = 16;
    Side align = Side::Left;
    bool bold = false, wraps = false;
    Color color = Color::White;
};

/// Widgets for debug panels and dialogs that are written down anew in every frame instead of being built. Override
/// OnPanel and call them there; areas are pixels from the upper left corner, or units of Scale.
///
///     void OnPanel(DebugWidgets& gui) override {
///         gui.Label({20, 20, 300, 40}, "Name:");
///         gui.TextField({20, 70, 300, 60}, name);
///         if (gui.Button({20, 140, 300, 60}, "Start")) Start();
///     }
class DebugWidgets {
public:
    virtual ~DebugWidgets() = default;

    virtual void Label(Rect area, std::string_view text, const DebugLook& look = {}) = 0;
    virtual void Box(Rect area, Color color = {0.1f, 0.12f, 0.16f, 0.9f}) = 0;
    virtual bool Button(Rect area, std::string_view text, const DebugLook& look = {.align = Side::Center}) = 0;
    /// True in the frame in which the text changes.
    virtual bool TextField(Rect area, std::string& text, const DebugLook& look = {}) = 0;
    virtual bool Toggle(Rect area, bool& value, std::string_view text, const DebugLook& look = {}) = 0;
    virtual bool Slider(Rect area, float& value, float min, float max) = 0;

    /// Widgets that follow, and their areas, are this much larger and moved, until the scope ends.
    virtual void Begin(Vector2 offset, float scale) = 0;
    virtual void End() = 0;
    /// Lays a virtual canvas centred and as large as possible over the screen.
    void BeginFitted(Vector2 canvas);
    virtual Vector2 ScreenSize() const = 0;
};

/// A component that draws immediate widgets over everything while it is enabled.
class DebugPanel : public Component {
public:
    virtual void OnPanel(DebugWidgets& gui) = 0;

    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace Engine
