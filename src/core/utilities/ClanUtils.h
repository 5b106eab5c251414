#pragma once

#include <string>
#include <string_view>

#include "data/social/ClanBadgeCollection.h"
#include "engine/base/Math.h"
#include "protocol/social/clan.pb.h"

/// How clans and their members are shown.
namespace Stratolance::ClanUtils {

constexpr Engine::Color ClanTagColor{1, 0.9647059f, 0.654902f};

/// Whether the icon of the ace club may be shown.
void InitializeUtils(bool divAduzEnabled);

/// "[ACE]"; empty without a tag.
std::string FormatTag(std::string_view tag);
/// For rich text: the club's icon, the clan's tag in its colour and the name. Tags that players hide in the texts are
/// written, not obeyed.
std::string GetNameTag(std::string_view name, std::string_view tag, bool hasDivAduz, Engine::Color tagColor);
std::string GetNameTagWithDefaultColor(std::string_view name, std::string_view tag, bool hasDivAduz);

/// For a clan that has no badge of its own; always the same for one id.
protos::ClanBadge GenerateBadgeFromClanId(std::string_view clanId, const ClanBadgeCollection& badges);
protos::ClanBadge RandomizeBadge(const ClanBadgeCollection& badges);

}  // namespace Stratolance::ClanUtils
