/*
 * Converts ranking rows from protobuf messages and sorts them by position. The flag and the
 * player's rank aren't part of the message and need a separate call to SetupRankAndFlag.
 */
#include "metagame/arena/ArenaPlayerEntry.h"

#include <algorithm>

#include "data/social/FlagCollection.h"
#include "protocol/social/arena_player.pb.h"

namespace Stratolance {

ArenaPlayerEntry::ArenaPlayerEntry(const protos::ArenaPlayerEntry& message)
    : id(message.player_id()),
      name(message.name()),
      countryCode(message.country_code()),
      position(message.position()),
      xp(message.xp()),
      clanTag(message.clan_tag()),
      squadPower(message.squad_power()),
      trophies(message.trophies()),
      hasTrophies(message.has_trophies()) {}

void ArenaPlayerEntry::SetupRankAndFlag(const FlagCollection& flags, const RankData& ranks) {
    // Stores a pointer into the collection, so flags must outlive the entry and its copies. The
    // rank is copied instead, and keeps its previous value if ranks has none for this xp.
    flag = &flags.GetByCountryCode(countryCode);
    if (const Stratolance::Rank* known = ranks.GetByXp(xp)) rank = *known;
}

std::vector<ArenaPlayerEntry> ArenaPlayerEntry::FromProto(const MessageList<protos::ArenaPlayerEntry>& messages) {
    std::vector<ArenaPlayerEntry> entries(messages.begin(), messages.end());
    // The stable sort keeps rows with equal positions in the order of the message.
    std::ranges::stable_sort(entries, {}, &ArenaPlayerEntry::position);
    return entries;
}

}  // namespace Stratolance
