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

/// Widgets for debug panels and dialogs that are written down anew in every frame instead of being built. Areas are
/// pixels from the upper left corner of the screen, or units of a scope. Later widgets cover earlier ones.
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
    /// Stops touches too.
    virtual void Box(Rect area, Color color = {0.1f, 0.12f, 0.16f, 0.9f}) = 0;
    /// True in the frame in which it is pressed.
    virtual bool Button(Rect area, std::string_view text, const DebugLook& look = {.align = Side::Center}) = 0;
    /// True in the frame in which the player changes the text; so are the next two.
    virtual bool TextField(Rect area, std::string& text) = 0;
    virtual bool Toggle(Rect area, bool& value, std::string_view text) = 0;
    virtual bool Slider(Rect area, float& value, float min, float max) = 0;

    /// Widgets up to End lie this much further right and down, and are this much larger.
    virtual void Begin(Vector2 offset, float scale) = 0;
    virtual void End() = 0;
    /// Lays a virtual canvas of this size over the screen, as large as possible and in the middle.
    void BeginFitted(Vector2 canvas);
    virtual Vector2 ScreenSize() const = 0;
};

/// A component that shows immediate widgets over everything else while it is enabled.
class DebugPanel : public Component {
public:
    DebugPanel();
    ~DebugPanel() override;

    /// Once in every frame.
    virtual void OnPanel(DebugWidgets& gui) = 0;

    void OnDisable() override;
    void OnFrame() override;

private:
    class Board;
    std::unique_ptr<Board> board;
};

}  // namespace Engine
