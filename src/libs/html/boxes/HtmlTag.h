#pragma once

#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"
#include "engine/base/Text.h"

namespace Html {

/// An element and its attributes. Names are in lower case, and character references in values have been decoded.
struct HtmlTag {
    using AttributeMap = Engine::OrderedMap<std::string, std::string>;

    std::string name;
    /// True if the element has no end tag and no content.
    bool isSingle = false;
    AttributeMap attributes = {};

    /// Returns the value of an attribute, or null if the element doesn't have it. The name isn't case-sensitive.
    const std::string* Find(std::string_view attribute) const {
        return attributes.empty() ? nullptr : attributes.Find(Engine::ToLower(attribute));
    }
    bool HasAttribute(std::string_view attribute) const { return Find(attribute) != nullptr; }
    const std::string& TryGetAttribute(std::string_view attribute, const std::string& defaultValue) const {
        const std::string* value = Find(attribute);
        return value ? *value : defaultValue;
    }
};

}  // namespace Html
