#include "libs/html/adapters/FontsHandler.h"

#include <stdexcept>

#include "engine/base/Text.h"
#include "libs/html/adapters/RAdapter.h"

namespace Html {

bool FontsHandler::IsFontExists(std::string_view family) const {
    auto found = families.find(Engine::ToLower(family));
    if (found == families.end()) return false;
    auto target = families.find(found->second);
    return target != families.end() && target->second == target->first;
}

void FontsHandler::AddFontFamily(std::string_view family) {
    if (family.empty()) throw std::invalid_argument("family");
    families[Engine::ToLower(family)] = Engine::ToLower(family);
}

void FontsHandler::AddFontFamilyMapping(std::string_view fromFamily, std::string_view toFamily) {
    if (fromFamily.empty()) throw std::invalid_argument("fromFamily");
    if (toFamily.empty()) throw std::invalid_argument("toFamily");
    families.try_emplace(Engine::ToLower(fromFamily), Engine::ToLower(toFamily));
}

const RFont& FontsHandler::GetCachedFont(std::string_view family, double size, RFontStyle style) {
    std::string name = Engine::ToLower(family);
    std::shared_ptr<RFont>& font = fonts[{name, size, style}];
    if (font) return *font;
    auto known = families.find(name);
    if (known == families.end() || known->second == name) {
        font = CreateFont(name, size, style);
    } else {
        std::shared_ptr<RFont>& substitute = fonts[{known->second, size, style}];
        if (!substitute) substitute = CreateFont(known->second, size, style);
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
