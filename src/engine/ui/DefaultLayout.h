#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Json.h"

namespace Engine {

/// A widget of a view that has no layout file, so that its position must be chosen automatically.
struct LayoutField {
    enum class Kind : uint8_t {
        Text,
        Picture,
        Button,
        Switch,  // a toggle, which has a caption of its own
        Value,   // a slider or input field, which needs a caption beside it
        Scroll,  // a scroll area, which needs much room
        Holder,  // an object that contains other widgets
        Nested,  // a component with widgets of its own
        Silent   // invisible
    };
    std::string name;
    Kind kind;
};

/// Arranges widgets by their names and kinds, and returns the same JSON that a layout file contains: a page with the
/// title at the top and the buttons at the bottom, a popup or, if `nested`, a card within another view.
Json DefaultLayout(std::string_view view, std::vector<LayoutField> fields, bool nested);

/// Returns true if the name suggests a widget that lies behind a popup and catches touches.
bool IsBackdrop(std::string_view name);
/// Returns true if the name contains one of the words, ignoring case.
bool HasWord(std::string_view name, std::initializer_list<std::string_view> words);
/// Returns the name without the first of the endings that it has.
std::string_view Stem(std::string_view name, std::initializer_list<std::string_view> endings);

}  // namespace Engine
