#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Json.h"

namespace Engine {

/// A widget to be placed by DefaultLayout.
struct LayoutField {
    enum class Kind : uint8_t {
        Text,
        Picture,
        Button,
        Switch,  // a toggle, which has a caption of its own
        Value,   // a slider or input field, which needs a caption beside it
        Scroll,  // a scroll area, which needs a lot of room
        Holder,  // an object that contains other widgets
        Nested,  // a component with widgets of its own
        Silent   // invisible
    };
    std::string name;
    Kind kind;
};

/// Returns a layout for a view that has no layout file, in the JSON format of those files. Arranges the widgets by
/// their names and kinds: as a page with the title at the top and the buttons at the bottom, as a popup or, if
/// `nested`, as a card within another view.
Json DefaultLayout(std::string_view view, std::vector<LayoutField> fields, bool nested);

/// Returns true if the name suggests a widget that lies behind a popup and catches touches.
bool IsBackdrop(std::string_view name);
/// Returns true if the name contains one of the words, ignoring case.
bool HasWord(std::string_view name, std::initializer_list<std::string_view> words);
/// Removes one ending from the name: the first in the list that matches. Returns the name unchanged if none does.
std::string_view Stem(std::string_view name, std::initializer_list<std::string_view> endings);

}  // namespace Engine
