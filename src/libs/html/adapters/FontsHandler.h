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

/// The fonts of an adapter: families that pages may name, names that stand for others, and what was made of them.
/// Names are the same in upper and lower case.
class FontsHandler {
public:
    explicit FontsHandler(RAdapter& adapter) : adapter(adapter) {}

    bool IsFontExists(std::string_view family) const;
    void AddFontFamily(std::string_view family);
    void AddFontFamilyMapping(std::string_view fromFamily, std::string_view toFamily);
    /// Made at the first call.
    const RFont& GetCachedFont(std::string_view family, double size, RFontStyle style);

private:
    using Key = std::tuple<std::string, double, RFontStyle>;

    std::shared_ptr<RFont> CreateFont(const std::string& family, double size, RFontStyle style) const;

    RAdapter& adapter;
    std::set<std::string> families;
    /// To what is used in their place.
    std::map<std::string, std::string> mappings;
    std::map<Key, std::shared_ptr<RFont>> fonts;
};

}  // namespace Html
