#pragma once

#include <string_view>

#include "engine/base/Json.h"
#include "engine/ui/Sprite.h"

namespace Engine {

class World;

/// A drawn box that fits any size: what buttons, panels and bars are made of.
struct BoxShape {
    enum class Corner : uint8_t { Round, Cut };

    Color fill{1, 1, 1, 1};
    /// Of the upper edge; the fill runs into it. None: the same colour.
    std::optional<Color> top;
    Corner corner = Corner::Round;
    float radius = 0;
    Color border{1, 1, 1, 0};
    float borderWidth = 0;
    Color shadow{0, 0, 0, 0};
    /// How far the shadow reaches, and where it falls.
    float shadowSize = 0;
    Vector2 shadowOffset;

    void Describe(Fields& fields);
};

/// A way to write texts: headings, buttons, notes.
struct TextStyle {
    /// A font's name, such as "Inter-Bold".
    std::string font = "Inter-Medium";
    float size = 28;
    Color color = Color::White;
    /// Between letters, in hundredths of the size.
    float spacing = 0;
    bool upperCase = false;
    Color outline{0, 0, 0, 0};
    float outlineWidth = 0;
    Color shadow{0, 0, 0, 0};
    Vector2 shadowOffset;

    void Describe(Fields& fields);
};

/// How a kind of control looks: shapes for its states, and the style of its caption.
struct ControlStyle {
    std::string normal, highlighted, pressed, disabled, selected;
    /// Shape or picture of the part that shows the value: a slider's handle, a toggle's tick. Without one a slider is a
    /// bar, and a toggle shows its state as a whole.
    std::string mark;
    /// Shape of the part that a slider fills.
    std::string fill;
    std::string text = "button";
    /// Of the caption while the control can't be used; empty for the same.
    std::string disabledText;
    /// The smallest size that is comfortable to touch.
    Vector2 size{240, 72};
    Edges padding{28, 12, 28, 12};

    void Describe(Fields& fields);
};

/// The look of the whole interface, from the content file ui/Style: colours, texts, shapes and controls by name.
struct Style {
    OrderedMap<std::string, Color> colors;
    OrderedMap<std::string, TextStyle> texts;
    OrderedMap<std::string, BoxShape> shapes;
    OrderedMap<std::string, ControlStyle> controls;
    /// Between widgets that stand together, and around a group of them.
    float spacing = 16, padding = 24;

    /// Of the current world.
    static const Style& Current();
    static const Style& Of(World& world);

    /// White for an unknown name.
    Color GetColor(std::string_view name) const;
    /// "body" for an unknown name.
    const TextStyle& Text(std::string_view name) const;
    /// Null when there is no such shape.
    const BoxShape* FindShape(std::string_view name) const;
    /// "button" for an unknown name.
    const ControlStyle& Control(std::string_view name) const;

    void Describe(Fields& fields);
};

}  // namespace Engine
