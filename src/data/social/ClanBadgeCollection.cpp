#include "data/social/ClanBadgeCollection.h"

#include <algorithm>

namespace Stratolance {

std::string ClanBadgeCollection::Known(const std::vector<std::string>& pictures, std::string_view name) {
    if (pictures.empty()) return {};
    auto known = std::find(pictures.begin(), pictures.end(), name);
    return known == pictures.end() ? pictures.front() : *known;
}

void ClanBadgeCollection::Describe(Engine::Fields& fields) {
    fields("shapeSprites", shapes)("symbolSprites", symbols);
}

}  // namespace Stratolance
