#pragma once

#include <string>
#include <string_view>

#include "protocol/social/clan.pb.h"

namespace Stratolance {
class ClanBadgeCollection;
}

/// Whether others may read what a player has written. Each tells the code of what is wrong, and an empty text for
/// nothing.
namespace Stratolance::Local {

/// A name shows all that it is made of, and looks like no other: with the letters that the game lets players type.
const char* CheckName(const std::string& name, int longest);
const char* CheckTag(const std::string& tag);
const char* CheckDescription(const std::string& description);
/// Made of the pictures and colours that there are.
bool IsBadge(const protos::ClanBadge& badge, const ClanBadgeCollection& known);

}  // namespace Stratolance::Local
