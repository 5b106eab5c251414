#pragma once

#include <string>
#include <string_view>

namespace Stratolance {

class ConsumablesData;

/// Returns the id of the item that a player of this tier gets for a reward. Configured rewards name items without a
/// tier or of the first tier; the player gets the highest existing version up to their own tier.
std::string ItemOfTier(const ConsumablesData& items, std::string_view id, int playerTier);

}  // namespace Stratolance
