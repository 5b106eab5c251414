#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/ui/RectTransform.h"

namespace Engine {

struct DebugLook {
    float fontSize = 16;
    Side align = Side::Left;
    bool bold = false, wraps = false;
    Color color = Color::White;
};

/// Immediate-mode widgets for debug panels and dialogs: instead of creating them once, call these functions in every
/// frame. Areas are in pixels from the upper left corner of the screen, or relative to Begin. Later widgets cover
/// earlier ones.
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
    /// Draws a filled rectangle. It blocks touches on whatever is behind it.
    virtual void Box(Rect area, Color color = {0.1f, 0.12f, 0.16f, 0.9f}) = 0;
    /// Returns true in the frame in which the button is pressed.
    virtual bool Button(Rect area, std::string_view text, const DebugLook& look = {.align = Side::Center}) = 0;
    /// TextField, Toggle and Slider return true in the frame in which the player changes the value.
    virtual bool TextField(Rect area, std::string& text) = 0;
    virtual bool Toggle(Rect area, bool& value, std::string_view text) = 0;
    virtual bool Slider(Rect area, float& value, float min, float max) = 0;

    /// Moves and scales all widgets until the matching End. Calls can be nested.
    virtual void Begin(Vector2 offset, float scale) = 0;
    virtual void End() = 0;
    /// Like Begin, but scales a virtual canvas of the given size to fit the screen, and centres it.
    void BeginFitted(Vector2 canvas);
    virtual Vector2 ScreenSize() const = 0;
};

/// Base class of components that show immediate-mode widgets above everything else while they are enabled.
class DebugPanel : public Component {
public:
    DebugPanel();
    ~DebugPanel() override;

    /// Called in every frame. Show the panel's widgets here.
    virtual void OnPanel(DebugWidgets& gui) = 0;

    void OnDisable() override;
    void OnFrame() override;

private:
    class Board;
    std::unique_ptr<Board> board;
};

}  // namespace Engine
