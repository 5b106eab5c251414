/*
 * Keeps the properties of one selector and compares or merges such blocks. Merging changes the
 * properties but not the selector, so a block can stay in the list where it was filed.
 */
#include "libs/html/css/CssBlock.h"

#include <algorithm>
#include <stdexcept>

namespace Html {

CssBlock::CssBlock(std::string key, PropertyMap properties, std::vector<CssBlockSelectorItem> selectors, bool hover)
    : key(std::move(key)), properties(std::move(properties)), selectors(std::move(selectors)), hover(hover) {
    // Without "this", the name would mean the parameter, which has already been moved from.
    if (this->key.empty()) throw std::invalid_argument("@class");
}

void CssBlock::Merge(const CssBlock& other) {
    for (const auto& [name, value] : other.properties) properties[name] = value;
}

bool CssBlock::EqualsSelector(const CssBlock& other) const {
    return hover == other.hover && selectors == other.selectors;
}

// The order of the properties doesn't matter: equal counts and a match for each name are enough.
bool operator==(const CssBlock& a, const CssBlock& b) {
    return a.key == b.key && a.EqualsSelector(b) && a.properties.size() == b.properties.size() &&
           std::all_of(a.properties.begin(), a.properties.end(), [&](const auto& property) {
               const std::string* value = b.properties.Find(property.first);
               return value && *value == property.second;
           });
}

}  // namespace Html
