#pragma once

#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"

namespace Html {

/// One element as the page wrote it. Names are in lower case, values without character references.
struct HtmlTag {
    using AttributeMap = Engine::OrderedMap<std::string, std::string>;

    std::string name;
    /// It has no closing tag and no content.
    bool isSingle = false;
    AttributeMap attributes = {};

    bool HasAttribute(std::string_view attribute) const { return attributes.contains(attribute); }
    const std::string& TryGetAttribute(std::string_view attribute, const std::string& defaultValue) const {
        const std::string* value = attributes.Find(attribute);
        return value ? *value : defaultValue;
    }
};

}  // namespace Html
