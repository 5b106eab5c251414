/*
 * Finds fonts by family, size and style, and asks the adapter only for those that aren't in the
 * cache yet. Families and mappings should be added first, because they don't affect fonts that are
 * already cached.
 */
#include "libs/html/adapters/FontsHandler.h"

#include <stdexcept>

#include "engine/base/Text.h"
#include "libs/html/adapters/RAdapter.h"

namespace Html {

bool FontsHandler::IsFontExists(std::string_view family) const {
    const std::string name = Engine::ToLower(family);
    const auto mapping = mappings.find(name);
    return families.contains(name) || (mapping != mappings.end() && families.contains(mapping->second));
}

void FontsHandler::AddFontFamily(std::string_view family) {
    if (family.empty()) throw std::invalid_argument("family");
    families.insert(Engine::ToLower(family));
}

void FontsHandler::AddFontFamilyMapping(std::string_view fromFamily, std::string_view toFamily) {
    if (fromFamily.empty()) throw std::invalid_argument("fromFamily");
    if (toFamily.empty()) throw std::invalid_argument("toFamily");
    mappings[Engine::ToLower(fromFamily)] = Engine::ToLower(toFamily);
}

const RFont& FontsHandler::GetCachedFont(std::string_view family, double size, RFontStyle style) {
    const std::string name = Engine::ToLower(family);
    // Adds an empty entry if there is none. If creation throws, it stays empty and the next call
    // tries again. The reference survives the insertion of a substitute, since std::map doesn't
    // move its elements.
    std::shared_ptr<RFont>& font = fonts[{name, size, style}];
    if (font) return *font;
    const auto mapping = mappings.find(name);
    // An available family beats its mapping, and an unknown one without a mapping goes to the
    // adapter. Mappings are followed for one step: with a to b and b to c, a gives b.
    if (families.contains(name) || mapping == mappings.end()) {
        font = CreateFont(name, size, style);
    } else {
        std::shared_ptr<RFont>& substitute = fonts[{mapping->second, size, style}];
        if (!substitute) substitute = CreateFont(mapping->second, size, style);
        font = substitute;
    }
    return *font;
}

std::shared_ptr<RFont> FontsHandler::CreateFont(const std::string& family, double size, RFontStyle style) const {
    try {
        return adapter.CreateFont(family, size, style);
    } catch (const std::exception&) {
        return adapter.CreateFont(family, size, RFontStyle::Regular);
    }
}

}  // namespace Html
