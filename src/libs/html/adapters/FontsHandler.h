#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <tuple>

#include "libs/html/adapters/RFont.h"

namespace Html {

class RAdapter;

/// The fonts of an adapter: the available families, substitutes for other names, and all fonts that were created. Names
/// aren't case-sensitive.
class FontsHandler {
public:
    explicit FontsHandler(RAdapter& adapter) : adapter(adapter) {}

    bool IsFontExists(std::string_view family) const;
    void AddFontFamily(std::string_view family);
    void AddFontFamilyMapping(std::string_view fromFamily, std::string_view toFamily);
    /// Creates the font on the first call.
    const RFont& GetCachedFont(std::string_view family, double size, RFontStyle style);

private:
    using Key = std::tuple<std::string, double, RFontStyle>;

    std::shared_ptr<RFont> CreateFont(const std::string& family, double size, RFontStyle style) const;

    RAdapter& adapter;
    std::set<std::string> families;
    /// Replacements for font families, by the name of the replaced family.
    std::map<std::string, std::string> mappings;
    std::map<Key, std::shared_ptr<RFont>> fonts;
};

}  // namespace Html
