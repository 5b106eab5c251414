#pragma once

#include <algorithm>

namespace Stratolance {

/// Returns the element for a player's tier from a list with one element per tier, starting at tier 1. Tiers outside the
/// list get the first or last element. Null if the list is empty.
template <class List>
auto OfTier(List& list, int playerTier) -> decltype(&list[0]) {
    if (list.empty()) return nullptr;
    return &list[size_t(std::clamp(playerTier, 1, int(list.size())) - 1)];
}

}  // namespace Stratolance
