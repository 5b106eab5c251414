/*
 * Turns clan messages from the server into plain structs and finds people in them by player id.
 * Constructing a MetagameClan converts the whole tree at once, since its members and applications
 * are built from the message's lists through their own constructors. The tag gets its brackets
 * during this step, so later code reads it ready for display.
 */
#include "metagame/clans/MetagameClan.h"

#include <algorithm>

#include "core/utilities/ClanUtils.h"
#include "core/utilities/ColorUtils.h"
#include "core/utilities/TextUtils.h"
#include "engine/base/Text.h"

namespace Stratolance {
namespace {

// The return type follows from data(), so a const vector yields a pointer to const. The pointer
// leads into the vector and must not be kept across a change to it.
template <class People>
auto FindPerson(People& people, std::string_view playerId) -> decltype(people.data()) {
    auto found = std::find_if(people.begin(), people.end(), [&](auto& one) { return one.playerId == playerId; });
    return found == people.end() ? nullptr : &*found;
}

}  // namespace

MetagameClanMember::MetagameClanMember(const protos::ClanMember& message)
    : playerId(message.player_id()),
      name(message.name()),
      flagId(message.flag_id()),
      xp(message.xp()),
      roleIndex(message.role_index()),
      joinedAt(Engine::DateTime::FromUnixSeconds(message.joined_at_unix())) {}

MetagameClanMemberApplication::MetagameClanMemberApplication(const protos::ClanMemberApplication& message)
    : playerId(message.player_id()), name(message.name()), flagId(message.flag_id()), xp(message.xp()) {}

// A clan without a league counts as "bronze". The membership count comes from the message and not
// from the size of the member list.
MetagameClan::MetagameClan(const protos::Clan& message)
    : id(message.id()),
      name(message.name()),
      description(message.description()),
      tag(ClanUtils::FormatTag(message.tag())),
      language(message.language()),
      autoJoin(message.auto_join()),
      allowApplication(message.allow_application()),
      isOwnerPlayer(message.is_owner_player()),
      createdAt(Engine::DateTime::FromUnixSeconds(message.created_at())),
      membershipCount(message.membership_count()),
      badge(message.badge()),
      members(message.members().begin(), message.members().end()),
      membersApplications(message.members_applications().begin(), message.members_applications().end()),
      score(message.score()),
      league(message.league().empty() ? BronzeLeague : message.league()),
      eligibleUntil(Engine::DateTime::FromUnixSeconds(message.eligible_until())),
      warRetrospective(message.war_retrospective()) {}

std::string MetagameClan::NameAndTag() const {
    // Markup is stripped from the tag and the name first, so that the colour set here is the only
    // formatting they bring along.
    return TextUtils::SetColor(Engine::WithoutTags(tag), ColorUtils::ToHex(ClanUtils::ClanTagColor)) + " " +
           Engine::WithoutTags(name);
}

const MetagameClanMember* MetagameClan::GetMemberByPlayerId(std::string_view playerId) const {
    return FindPerson(members, playerId);
}
const MetagameClanMemberApplication* MetagameClan::GetApplicationByPlayerId(std::string_view playerId) const {
    return FindPerson(membersApplications, playerId);
}

}  // namespace Stratolance
