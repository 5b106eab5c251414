#pragma once

#include <algorithm>

namespace Stratolance {

/// The element of a list that has one for each player tier, from the first. Players beyond its ends get the nearest
/// one; null for an empty list.
template <class List>
auto OfTier(List& list, int playerTier) -> decltype(&list[0]) {
    if (list.empty()) return nullptr;
    return &list[size_t(std::clamp(playerTier, 1, int(list.size())) - 1)];
}

}  // namespace Stratolance
