/*
 * Looks up style properties by name and keeps a box's texts packed: one bit per property tells
 * whether a text is stored, and the number of set bits below it is the text's index. A change to
 * the bits must therefore go with a change to the texts. Tables built on first use supply names,
 * initial texts and inheritance, indexed by the enum's value.
 */
#include "libs/html/boxes/CssProperties.h"

#include <bit>
#include <unordered_map>

namespace Html {
namespace {

struct PropertyInfo {
    std::string_view name;
    // A string rather than a view, because Get returns a reference to it.
    std::string initial;
    CssInheritance inheritance;
};

const std::array<PropertyInfo, CssPropertyCount>& Infos() {
#define HTML_PROPERTY_INFO(name, css, initial, inheritance) PropertyInfo{css, initial, CssInheritance::inheritance},
    static const std::array<PropertyInfo, CssPropertyCount> infos = {HTML_CSS_PROPERTIES(HTML_PROPERTY_INFO)};
#undef HTML_PROPERTY_INFO
    return infos;
}

}  // namespace

std::optional<CssProperty> CssPropertyNamed(std::string_view name) {
    static const auto properties = [] {
        std::unordered_map<std::string_view, CssProperty> result;
        // The keys are views of string literals, so they outlive the map. Lookup is exact,
        // including case.
        for (size_t i = 0; i < CssPropertyCount; ++i) result.emplace(Infos()[i].name, CssProperty(i));
        return result;
    }();
    auto found = properties.find(name);
    if (found == properties.end()) return std::nullopt;
    return found->second;
}

bool CssPropertyTexts::Has(CssProperty property) const {
    return present[size_t(property) / 64] >> (size_t(property) % 64) & 1;
}

size_t CssPropertyTexts::PlaceOf(CssProperty property) const {
    size_t word = size_t(property) / 64, place = 0;
    for (size_t i = 0; i < word; ++i) place += size_t(std::popcount(present[i]));
    uint64_t before = (uint64_t(1) << (size_t(property) % 64)) - 1;
    return place + size_t(std::popcount(present[word] & before));
}

const std::string& CssPropertyTexts::Get(CssProperty property) const {
    return Has(property) ? texts[PlaceOf(property)] : Infos()[size_t(property)].initial;
}

void CssPropertyTexts::Set(CssProperty property, std::string text) {
    size_t place = PlaceOf(property);
    if (Has(property)) {
        // A stored text is replaced even by the initial one; the entry then stays and its bit
        // remains set.
        texts[place] = std::move(text);
    } else if (text != Infos()[size_t(property)].initial) {
        texts.insert(texts.begin() + ptrdiff_t(place), std::move(text));
        present[size_t(property) / 64] |= uint64_t(1) << (size_t(property) % 64);
    }
}

const CssPropertyTexts::Bits& CssPropertyTexts::Inherited(bool everything) {
    static const auto sets = [] {
        std::array<Bits, 2> result{};
        for (size_t i = 0; i < CssPropertyCount; ++i) {
            uint64_t bit = uint64_t(1) << (i % 64);
            // Set 0 holds Always, set 1 holds Always and Everything, so the flag can serve as the
            // index.
            if (Infos()[i].inheritance == CssInheritance::Always) result[0][i / 64] |= bit;
            if (Infos()[i].inheritance != CssInheritance::Never) result[1][i / 64] |= bit;
        }
        return result;
    }();
    return sets[everything];
}

void CssPropertyTexts::Inherit(const CssPropertyTexts& from, bool everything) {
    const Bits& inherited = Inherited(everything);
    CssPropertyTexts result;
    result.texts.reserve(texts.size() + from.texts.size());
    auto mine = texts.begin();
    auto theirs = from.texts.begin();
    for (size_t word = 0; word < WordCount; ++word) {
        // Visits the properties stored on either side, lowest number first, which keeps the new
        // texts in bit order.
        for (uint64_t left = present[word] | from.present[word]; left != 0; left &= left - 1) {
            uint64_t bit = left & -left;
            bool takes = inherited[word] & bit;
            // An inherited property that the other object doesn't store is dropped, so it reads as
            // initial even if this object had set it.
            if ((takes ? from.present[word] : present[word]) & bit) {
                result.present[word] |= bit;
                result.texts.push_back(takes ? *theirs : std::move(*mine));
            }
            // Both iterators step past their stored text even if it wasn't used, or later
            // properties would get the wrong texts.
            mine += (present[word] & bit) != 0;
            theirs += (from.present[word] & bit) != 0;
        }
    }
    *this = std::move(result);
}

}  // namespace Html
