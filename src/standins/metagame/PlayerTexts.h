#pragma once

#include <string>
#include <string_view>

#include "protocol/social/clan.pb.h"

namespace Stratolance {
class ClanBadgeCollection;
}

/// Checks texts that a player has written before others can read them. The functions return an error code, or an empty
/// text if there is no error.
namespace Stratolance::Local {

/// Allows letters, digits, spaces and a few signs. Invisible characters are errors, because two names could look the
/// same. The length is in UTF-16 units.
const char* CheckName(const std::string& name, int longest);
const char* CheckTag(const std::string& tag);
const char* CheckDescription(const std::string& description);
/// True if the badge consists of known shapes, symbols and colours.
bool IsBadge(const protos::ClanBadge& badge, const ClanBadgeCollection& known);

}  // namespace Stratolance::Local
