/*
 * Builds the leaderboards of players and clans from the server's messages. The own player or clan
 * is kept apart from the leaders, who are sorted by the position that the server gave them.
 */
#include "metagame/leaderboards/Leaderboard.h"

#include <algorithm>

#include "data/social/FlagCollection.h"
#include "metagame/clans/MetagameClan.h"
#include "protocol/social/clan_leaderboard.pb.h"
#include "protocol/social/leaderboard.pb.h"

namespace Stratolance {
namespace {

template <class Entry>
void SortByPosition(std::vector<Entry>& entries) {
    // Leaders who share a position keep the order of the message.
    std::stable_sort(entries.begin(), entries.end(), [](auto& a, auto& b) { return a.position < b.position; });
}

}  // namespace

PlayerEntry::PlayerEntry(const protos::PlayerEntry& message, const FlagCollection& flags, const RankData& ranks)
    : id(message.player_id()),
      name(message.name()),
      flag(&flags.GetByCountryCode(message.country_code())),
      position(message.position()),
      score(message.score()),
      clanTag(message.clan_tag()),
      hasDivAduzPass(message.has_div_aduz_pass()) {
    // If no rank is found for the XP, the field keeps its initial value.
    if (auto found = ranks.GetByXp(message.xp())) rank = *found;
}

PlayerLeaderboard::PlayerLeaderboard(const protos::PlayerLeaderboard& message, const FlagCollection& flags,
                                     const RankData& ranks)
    : player(message.player(), flags, ranks) {
    for (auto& leader : message.leaders()) leaders.emplace_back(leader, flags, ranks);
    SortByPosition(leaders);
}

ClanEntry::ClanEntry(const protos::ClanEntry& message)
    : id(message.clan_id()),
      name(message.name()),
      tag(message.tag()),
      league(message.league().empty() ? MetagameClan::BronzeLeague : message.league()),
      position(message.position()),
      score(message.score()),
      badge(message.badge()) {}

ClanLeaderboard::ClanLeaderboard(const protos::ClanLeaderboard& message) : clan(message.clan()) {
    for (auto& leader : message.leaders()) {
        // Clans without points are left out: the scores 50, 0 and 20 give two leaders. Their
        // positions aren't renumbered. The own clan is kept even with 0.
        if (leader.score() > 0) leaders.emplace_back(leader);
    }
    SortByPosition(leaders);
}

}  // namespace Stratolance
