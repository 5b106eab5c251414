#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"

namespace Html {

/// What an ancestor of an element must be for a rule to hold: "div" in "div p".
struct CssBlockSelectorItem {
    /// A tag name, .class, tag.class or #id.
    std::string key;
    /// The ancestor must be the parent: "div > p".
    bool directParent = false;

    friend bool operator==(const CssBlockSelectorItem&, const CssBlockSelectorItem&) = default;
};

/// The declarations of a rule for one of its selectors.
class CssBlock {
public:
    /// From property names to values, both in lower case, in the order of the sheet.
    using PropertyMap = Engine::OrderedMap<std::string, std::string>;

    CssBlock(std::string key, PropertyMap properties, std::vector<CssBlockSelectorItem> selectors = {},
             bool hover = false);

    /// What the element itself must be.
    const std::string& Class() const { return key; }
    const PropertyMap& Properties() const { return properties; }
    /// What its ancestors must be, the nearest first.
    const std::vector<CssBlockSelectorItem>& Selectors() const { return selectors; }
    /// Holds only while the pointer is over the element.
    bool Hover() const { return hover; }

    /// Takes over the declarations of another block.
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
