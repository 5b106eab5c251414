#pragma once

#include <string_view>

#include "engine/ui/RectTransform.h"

namespace Engine {

/// Makes the views of a game.
///
/// A view is a component whose described fields refer to its widgets. MakeView creates the view's object, a canvas
/// below it, and for every field a widget of its type, captioned by the field's name and stacked in a readable way. The
/// content file views/<Name>.json places, sizes and styles what deserves it, by the names of the fields:
///
///     {"look": "popup", "size": [900, 600], "column": [
///         {"field": "titleText", "text": "Settings", "style": "title"},
///         {"field": "messageText", "grow": 1},
///         {"row": ["cancelButton", {"field": "okButton", "style": "button-green"}]}
///     ]}
///
/// A box holds others in a "column", a "row", a "grid" or, each at its own place, in a "stack". Every box and field can
/// have: "field"; "size" [width, height] (0 leaves one to the layout); "grow"; "dock", a side, and "inset" [x, y], in a
/// stack; "fill", a margin, to fill a stack; "look", a shape or picture behind it; "style", "text", "picture", "color";
/// "align", "spacing", "padding"; "scroll": true; "hidden": true; "components", as in scenes. Fields that the file
/// doesn't name stand at the end, or stay out of sight if it says "rest": "hidden".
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
