#pragma once

#include <string>
#include <string_view>

/// What the moderation service calls the reasons for a ban, in the player's language.
namespace Stratolance::BanishmentUtils {

/// Of several reasons, separated by commas, the first. Unknown ones stay as they are.
std::string ConvertSpectrumAbuseTypeToLegibleAbuseType(std::string_view abuseType);

}  // namespace Stratolance::BanishmentUtils
