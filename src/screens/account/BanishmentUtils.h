#pragma once

#include <string>
#include <string_view>

/// Translates the moderation service's reasons for a ban into the player's language.
namespace Stratolance::BanishmentUtils {

/// Returns the localized reason. If the text contains several reasons, separated by commas, only the first is returned.
/// Unknown reasons are returned unchanged.
std::string ConvertSpectrumAbuseTypeToLegibleAbuseType(std::string_view abuseType);

}  // namespace Stratolance::BanishmentUtils
