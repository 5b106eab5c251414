#pragma once

#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"
#include "engine/base/Text.h"

namespace Html {

/// One element as the page wrote it. Names are in lower case, values without character references.
struct HtmlTag {
    using AttributeMap = Engine::OrderedMap<std::string, std::string>;

    std::string name;
    /// It has no closing tag and no content.
    bool isSingle = false;
    AttributeMap attributes = {};

    /// The value of an attribute, whose name may be written in any case; null when the element lacks it.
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
