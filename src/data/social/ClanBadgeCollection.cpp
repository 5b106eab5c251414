/*
 * Checks the chosen badge pictures against the configured ones and supplies colours if none are
 * configured.
 */
#include "data/social/ClanBadgeCollection.h"

#include <algorithm>

namespace Stratolance {

std::string ClanBadgeCollection::Known(const std::vector<std::string>& pictures, std::string_view name) {
    // Without pictures there is no first one to fall back to, so the name becomes empty.
    if (pictures.empty()) return {};
    auto known = std::find(pictures.begin(), pictures.end(), name);
    return known == pictures.end() ? pictures.front() : *known;
}

const std::vector<std::string>& ClanBadgeCollection::Colors() const {
    static const std::vector<std::string> usual{"727272", "FFFFFF", "40BEFF", "40FFDD", "6EFF8B", "FFDE60",
                                                "FFA54F", "FF6555", "FF6A99", "B458FF", "9275FF", "6796FF"};
    // Configured colours replace the usual ones completely; the two lists aren't merged.
    return colors.empty() ? usual : colors;
}

void ClanBadgeCollection::Describe(Engine::Fields& fields) {
    fields("shapeSprites", shapes)("symbolSprites", symbols)("Colors", colors);
}

}  // namespace Stratolance
