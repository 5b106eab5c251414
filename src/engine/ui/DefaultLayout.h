#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Json.h"

namespace Engine {

/// A widget that a view without a content file has to show somewhere.
struct LayoutField {
    enum class Kind : uint8_t {
        Text,
        Picture,
        Button,
        Switch,  // says itself what it is for
        Value,   // a slider or a field, which needs a caption
        Scroll,  // large
        Holder,  // an object that others belong into
        Nested,  // a component with widgets of its own
        Silent   // can't be seen
    };
    std::string name;
    Kind kind;
};

/// Arranges widgets by what their names and kinds tell, in the form of content files: a page with its title above and
/// its buttons below, a popup, or a card within another view.
Json DefaultLayout(std::string_view view, std::vector<LayoutField> fields, bool nested);

/// Whether a field's name says that it lies behind a popup and catches touches.
bool IsBackdrop(std::string_view name);
/// Whether a name contains one of these words, whatever their case.
bool HasWord(std::string_view name, std::initializer_list<std::string_view> words);
/// Without one of these endings.
std::string_view Stem(std::string_view name, std::initializer_list<std::string_view> endings);

}  // namespace Engine
