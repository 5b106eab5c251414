#pragma once

#include <string>
#include <string_view>

#include "engine/ui/RectTransform.h"

namespace Engine {

/// Creates a view of the game, inactive until it is presented. Throws if there is no such component type.
///
/// A view is a component whose described fields refer to its widgets. MakeView creates an entity for the view, a canvas
/// below it and, for each field, a widget of the field's type in a readable default layout. The widgets show no texts
/// until code or the layout file sets them. If a field refers to a component with widgets of its own, these are created
/// the same way. Fields named "…Template" or "…Prefab" stay hidden, for code to copy them. A text "startButtonText"
/// becomes the label of the button "startButton".
///
/// The layout file views/<Name>.json refers to widgets by the names of their fields, to set their positions, sizes and
/// styles:
///
///     {"look": "popup", "size": [900, 600], "behind": ["backdrop"], "column": [
///         {"field": "titleText", "text": "Settings", "style": "title"},
///         {"field": "messageText", "grow": 1},
///         {"field": "tabs", "items": ["Daily", "Weekly"]},
///         {"row": ["cancelButton", {"field": "okButton", "style": "button-green"}], "align": "Right"}
///     ]}
///
/// A box arranges other boxes in a "column", a "row", a "grid" (with "cell", a size, and "columns") or, each at its own
/// position, in a "stack". All boxes can have these properties:
///     "field"                       the widget to show; without it, the box is empty
///     "size": [width, height]       0 adapts to the content. To narrow a box of boxes in a column, put it in a row
///     "grow"                        lets the box take leftover room in a row or column, in proportion to this number
///     "dock": "TopRight", "inset": [x, y]      position in a stack; elsewhere, takes the box out of the row or column
///     "fill": margin                like "dock", but fills the whole parent
///     "look"                        shape or picture of the background
///     "style", "text", "picture", "color", "align"   of the widget. A box without a field shows the text or picture
///                                   itself. A button with a picture but no text has no caption. "@settings" is the
///                                   text with the key "settings", in the player's language
///     "align", "spacing", "padding" of the boxes inside; "scroll": true lets them be longer than the box
///     "behind"                      boxes that are drawn behind this one and fill its parent
///     "hidden": true                makes the widget inactive
///     "components"                  additional components, as in scene files; references are names of fields
///     "scale"                       enlarges the box with its content, but not the room that it takes up
/// If the player's language is read from right to left, rows start on the right, and docks and aligned texts change
/// sides. "mirrored": false prevents this for a box and its content, until a box inside it says true. At the top of a
/// file, it also applies to nested views.
/// If a box names a template or a button's label, it sets the widget's size and style but doesn't move it.
/// If a field is a list, its box has "items", with a box or a text for each widget, or a "count". The file can also
/// have "values" for the view's other fields; colours there can be names from the style. Widgets that the file doesn't
/// mention are added at the end. They are hidden if the file says "rest": "hidden" or its outermost box is a stack.
Component& MakeView(std::string_view typeName, Entity* parent = nullptr);

template <class T>
T& MakeView(Entity* parent = nullptr) {
    return static_cast<T&>(MakeView(ComponentTypeOf<T>().name, parent));
}

/// Creates the missing widgets of a view that is already part of a scene.
void MakeWidgets(Component& view);

/// Derives a caption from a field's name: "restartButton" gives "Restart", "lapTimeText" gives "Lap time".
std::string CaptionOf(std::string_view fieldName);

}  // namespace Engine
