#pragma once

#include <string>
#include <string_view>

#include "data/social/ClanBadgeCollection.h"
#include "engine/base/Math.h"
#include "protocol/social/clan.pb.h"

/// Formats the names of clans and their members.
namespace Stratolance::ClanUtils {

constexpr Engine::Color ClanTagColor{1, 0.9647059f, 0.654902f};

/// Enables or disables the icon that GetNameTag shows for members of the ace club, a paid membership.
void InitializeUtils(bool divAduzEnabled);

/// "[ACE]" for the tag "ACE". Empty if the tag is empty.
std::string FormatTag(std::string_view tag);
/// Returns rich text with the icon of the ace club, the coloured clan tag and the player's name. Removes markup that
/// players have hidden in names or tags.
std::string GetNameTag(std::string_view name, std::string_view tag, bool hasDivAduz, Engine::Color tagColor);
std::string GetNameTagWithDefaultColor(std::string_view name, std::string_view tag, bool hasDivAduz);

/// Creates a badge for a clan that hasn't chosen one. The same id always gives the same badge.
protos::ClanBadge GenerateBadgeFromClanId(std::string_view clanId, const ClanBadgeCollection& badges);
protos::ClanBadge RandomizeBadge(const ClanBadgeCollection& badges);

}  // namespace Stratolance::ClanUtils
