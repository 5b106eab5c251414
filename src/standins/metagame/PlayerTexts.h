#pragma once

#include <string>
#include <string_view>

#include "protocol/social/clan.pb.h"

/// Checks texts that a player has written before others can read them. The functions return an error code, or an empty
/// text if there is no error.
namespace Stratolance::Local {

/// Allows letters, digits, spaces and a few signs. Invisible characters are errors, because two names could look the
/// same. The length is in UTF-16 units.
const char* CheckName(const std::string& name, int longest);
const char* CheckTag(const std::string& tag);
const char* CheckDescription(const std::string& description);
/// True if the badge has a colour and names for its pictures. The pictures may be unknown here, because other games on
/// the server have their own. A game shows its first picture in place of one that it lacks.
bool IsBadge(const protos::ClanBadge& badge);

}  // namespace Stratolance::Local
