#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"

namespace Html {

/// A condition for an ancestor of the element: "div" in "div p".
struct CssBlockSelectorItem {
    /// Has the form tag, .class, tag.class or #id.
    std::string key;
    /// True if the ancestor must be the direct parent, as in "div > p".
    bool directParent = false;

    friend bool operator==(const CssBlockSelectorItem&, const CssBlockSelectorItem&) = default;
};

/// The properties that a style rule sets, for one of the rule's selectors.
class CssBlock {
public:
    /// Values by property name in the order of the style sheet. Both are in lower case, but addresses
    /// keep their capitals.
    using PropertyMap = Engine::OrderedMap<std::string, std::string>;

    CssBlock(std::string key, PropertyMap properties, std::vector<CssBlockSelectorItem> selectors = {},
             bool hover = false);

    /// Selects the element itself: tag, .class, tag.class or #id.
    const std::string& Class() const { return key; }
    const PropertyMap& Properties() const { return properties; }
    /// Conditions for the element's ancestors, the nearest first.
    const std::vector<CssBlockSelectorItem>& Selectors() const { return selectors; }
    /// True if the rule applies only while the mouse is over the element.
    bool Hover() const { return hover; }

    /// Copies the properties of another block, which replace those with the same names.
    void Merge(const CssBlock& other);
    bool EqualsSelector(const CssBlock& other) const;

    friend bool operator==(const CssBlock& a, const CssBlock& b);

private:
    std::string key;
    PropertyMap properties;
    std::vector<CssBlockSelectorItem> selectors;
    bool hover;
};

}  // namespace Html
