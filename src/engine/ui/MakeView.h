#pragma once

#include <string>
#include <string_view>

#include "engine/ui/RectTransform.h"

namespace Engine {

/// Makes the views of a game.
///
/// A view is a component whose described fields refer to its widgets. MakeView creates the view's object, a canvas
/// below it, and for every field a widget of its type, laid out in a readable way. It says nothing until it is filled.
/// Fields of a component with widgets of its own are made the same way, fields named "…Template" or "…Prefab" stay out
/// of sight to be copied, and a text "startButtonText" becomes the label of the button "startButton".
///
/// The content file views/<Name>.json places, sizes and styles what deserves it, by the names of the fields:
///
///     {"look": "popup", "size": [900, 600], "behind": ["backdrop"], "column": [
///         {"field": "titleText", "text": "Settings", "style": "title"},
///         {"field": "messageText", "grow": 1},
///         {"field": "tabs", "items": ["Daily", "Weekly"]},
///         {"row": ["cancelButton", {"field": "okButton", "style": "button-green"}], "align": "Right"}
///     ]}
///
/// A box holds others in a "column", a "row", a "grid" (with "cell", a size, and "columns") or, each at its own place,
/// in a "stack". Every box and field can have:
///     "field"                       the widget that this is, instead of an empty box
///     "size": [width, height]       0 leaves one to the content; "grow": its share of room that is left over
///     "dock": "TopRight", "inset": [x, y], "size"   or "fill": margin, in a stack; in others it leaves the line
///     "look"                        a shape or picture behind it
///     "style", "text", "picture", "color", "align"  of the widget; a box with a text or picture shows that, a button
///                                   with a picture alone has no caption. A text "@settings" is that of a key, in the
///                                   player's language
///     "align", "spacing", "padding" of what it holds; "scroll": true lets that be longer than the box
///     "hidden": true, "components"  as in scenes; references are names of fields
///     "scale"                       of it and all that it holds; the line makes no other room for it
/// Where the player reads from the right, rows begin there and docks and aligned texts change sides. A box
/// with "mirrored": false doesn't do that, nor do those in it until one says true. At the top of a file it holds for
/// the views within it too.
/// A field that is to be copied, or a button's label, is named to size and style it and stays where it is.
/// A field that is a list has "items", a box or a text for each, or a "count". The whole file can also have "values"
/// for the view's other fields; colours there may have names of the style. Fields that it doesn't name stand at the
/// end, or stay out of sight if it says "rest": "hidden" or is a stack.
///
/// The view is switched off until it is presented.
Component& MakeView(std::string_view typeName, Entity* parent = nullptr);

template <class T>
T& MakeView(Entity* parent = nullptr) {
    return static_cast<T&>(MakeView(ComponentTypeOf<T>().name, parent));
}

/// For a view that already stands in a scene: makes the widgets that its fields lack.
void MakeWidgets(Component& view);

/// "restartButton" becomes "Restart", "lapTimeText" "Lap time".
std::string CaptionOf(std::string_view fieldName);

}  // namespace Engine
