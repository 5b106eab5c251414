/*
 * Loads the look of the UI for each world and finds its entries by name. Before the document is
 * read into a Style, Complete fills in inherited values and colour names, so the lookups need no
 * knowledge of either. Lookups of texts and controls fall back to a common entry and then to
 * built-in defaults, so they always return a usable reference.
 */
#include "engine/ui/Style.h"

#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
/// Completes entries: adds the missing values from the entry named by "like", and replaces names of colours with their
/// values.
void Complete(Json& section, const Json& colors = Json::object()) {
    for (auto& [name, entry] : section.items()) {
        if (auto like = entry.find("like"); like != entry.end()) {
            // Starts from a copy of the named entry and lays the entry's own members over it. If
            // "body" has size 28 and a colour, an entry like it with size 40 keeps the colour but
            // gets 40. An unknown name adds nothing.
            Json whole = section.value(like->get<std::string>(), Json::object());
            whole.update(entry);
            entry = std::move(whole);
        }
        // Runs after the merge, so that inherited colour names are replaced too.
        for (auto& [member, value] : entry.items()) {
            if (value.is_string() && colors.contains(value.get<std::string>()))
                value = colors[value.get<std::string>()];
        }
    }
}

struct StyleOfWorld {
    Style style;

    StyleOfWorld() {
        if (!TemplateExists("ui/Style")) return;
        // A failure is logged and goes no further; whatever has not been read by then keeps its
        // default.
        try {
            Json document = ContentJson("ui/Style");
            Json colors = document.value("colors", Json::object());
            Complete(document["texts"], colors);
            Complete(document["shapes"], colors);
            // Gets no colours, because the strings in controls name shapes and text styles. One
            // that equals a colour's name must stay a string.
            Complete(document["controls"]);
            ReadJson(document, style);
        } catch (...) {
            LogCurrentException("reading ui/Style.json");
        }
    }
};
const WorldLocal<StyleOfWorld> styles;
}  // namespace

void BoxShape::Describe(Fields& fields) {
    fields("fill", fill)("top", top)("corner", corner)("radius", radius)("border", border)("borderWidth", borderWidth);
    fields("shadow", shadow)("shadowSize", shadowSize)("shadowOffset", shadowOffset);
}

void TextStyle::Describe(Fields& fields) {
    fields("font", font)("size", size)("color", color)("spacing", spacing)("upperCase", upperCase);
    fields("outline", outline)("outlineWidth", outlineWidth)("shadow", shadow)("shadowOffset", shadowOffset);
}

void ControlStyle::Describe(Fields& fields) {
    fields("normal", normal)("highlighted", highlighted)("pressed", pressed)("disabled", disabled);
    fields("selected", selected)("mark", mark)("fill", fill)("text", text)("disabledText", disabledText)("size", size)(
        "padding", padding);
}

void Style::Describe(Fields& fields) {
    fields("colors", colors)("texts", texts)("shapes", shapes)("controls", controls);
    fields("spacing", spacing)("padding", padding);
}

const Style& Style::Current() {
    return styles->style;
}
const Style& Style::Of(World& world) {
    return styles.Get(world).style;
}

Color Style::GetColor(std::string_view name) const {
    const Color* color = colors.Find(name);
    return color ? *color : Color::White;
}

const TextStyle& Style::Text(std::string_view name) const {
    // Static, because the function returns a reference that must outlive the call.
    static const TextStyle plain;
    const TextStyle* style = texts.Find(name);
    if (!style) style = texts.Find(std::string_view("body"));
    return style ? *style : plain;
}

const BoxShape* Style::FindShape(std::string_view name) const {
    return shapes.Find(name);
}

const ControlStyle& Style::Control(std::string_view name) const {
    static const ControlStyle plain;
    const ControlStyle* style = controls.Find(name);
    // A style without "button" leads to the plain one, which has no shapes but still a minimum
    // size of 240 by 72.
    if (!style) style = controls.Find(std::string_view("button"));
    return style ? *style : plain;
}

}  // namespace Engine
