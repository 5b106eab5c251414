#pragma once

#include <string_view>

#include "engine/base/Json.h"
#include "engine/ui/Sprite.h"

namespace Engine {

class World;

/// A box of any size, drawn from these values. Buttons, panels and bars consist of such boxes.
struct BoxShape {
    enum class Corner : uint8_t { Round, Cut };

    Color fill{1, 1, 1, 1};
    /// Colour at the upper edge, which makes the fill a gradient. Without it, the fill has a single colour.
    std::optional<Color> top;
    Corner corner = Corner::Round;
    float radius = 0;
    Color border{1, 1, 1, 0};
    float borderWidth = 0;
    Color shadow{0, 0, 0, 0};
    /// Width of the shadow's soft edge.
    float shadowSize = 0;
    Vector2 shadowOffset;

    void Describe(Fields& fields);
};

/// The look of a text, for example of headings, buttons or notes.
struct TextStyle {
    /// Name of a font, such as "Inter-Bold".
    std::string font = "Inter-Medium";
    float size = 28;
    Color color = Color::White;
    /// Additional distance between letters, in hundredths of the font size.
    float spacing = 0;
    bool upperCase = false;
    Color outline{0, 0, 0, 0};
    float outlineWidth = 0;
    Color shadow{0, 0, 0, 0};
    Vector2 shadowOffset;

    void Describe(Fields& fields);
};

/// The look of a kind of control: the shapes for its states, and the style of its caption.
struct ControlStyle {
    std::string normal, highlighted, pressed, disabled, selected;
    /// Shape or picture of a slider's handle or a toggle's tick. Without it, a slider is a progress bar, and a toggle
    /// shows its state by its whole shape.
    std::string mark;
    /// Shape of the filled part of a slider.
    std::string fill;
    std::string text = "button";
    /// Text style of the caption while the control is disabled. If empty, the caption keeps its style.
    std::string disabledText;
    /// Minimum size. It should be comfortable to touch.
    Vector2 size{240, 72};
    Edges padding{28, 12, 28, 12};

    void Describe(Fields& fields);
};

/// The look of the whole UI: colours, texts, shapes and controls by name. Loaded from the content file ui/Style.json.
struct Style {
    OrderedMap<std::string, Color> colors;
    OrderedMap<std::string, TextStyle> texts;
    OrderedMap<std::string, BoxShape> shapes;
    OrderedMap<std::string, ControlStyle> controls;
    /// Distance between neighbouring widgets, and around a group of them.
    float spacing = 16, padding = 24;

    /// Returns the style of the current world.
    static const Style& Current();
    static const Style& Of(World& world);

    /// Returns white if the name is unknown.
    Color GetColor(std::string_view name) const;
    /// Returns the style "body" if the name is unknown.
    const TextStyle& Text(std::string_view name) const;
    /// Returns null if there is no such shape.
    const BoxShape* FindShape(std::string_view name) const;
    /// Returns the style "button" if the name is unknown.
    const ControlStyle& Control(std::string_view name) const;

    void Describe(Fields& fields);
};

}  // namespace Engine
