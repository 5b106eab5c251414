/*
 * Keeps the wars of a clan against made-up rival clans and answers the game's questions about
 * them. There is no timer: KeepCalendar settles and begins wars whenever a request touches a clan,
 * so it has to run before the list of wars is read. The newest war is at index 0. Finished matches
 * add to the scores stored in that war, while the rivals' scores come from a board of its own, and
 * WarScores sums up both sides for settling, describing and rewarding.
 */
#include <functional>

#include "data/social/ClanWarsData.h"
#include "engine/base/Uuid.h"
#include "localserver/Boards.h"
#include "localserver/Clans.h"
#include "localserver/Features.h"
#include "localserver/Lootboxes.h"
#include "localserver/NeighbourClans.h"
#include "localserver/Neighbours.h"
#include "localserver/Routes.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/social/clan_war_info.pb.h"

namespace Stratolance::Local {
namespace {

using War = localserver::ClanWarRecord;

constexpr int RememberedWars = 20;
// In seconds, counted from the end of the war.
constexpr int64_t ResultShown = 12 * 3600;

// An id that isn't in the table gives the first neighbour, so a stored war can be described even
// if its rival is no longer listed.
const NeighbourClan& RivalOf(const War& war) {
    const auto found = std::ranges::find_if(NeighbourClans, [&](auto& one) { return war.opponent_id() == one.id; });
    return found == std::end(NeighbourClans) ? NeighbourClans[0] : *found;
}

/// A letter for each of the last wars, as clans show them.
void Remember(protos::Clan& clan, bool victory) {
    constexpr size_t ShownResults = 5;
    std::string results = clan.war_retrospective() + (victory ? 'w' : 'l');
    // The oldest letter is at the front and goes first: "wwlwl" and a victory make "wwlwlw", which
    // is cut to "wlwlw".
    if (results.size() > ShownResults) results.erase(0, results.size() - ShownResults);
    clan.set_war_retrospective(results);
}

/// How a war stands. The rivals' side grows with the time that has passed.
struct WarScores {
    WarScores(Request& request, const War& war) {
        const std::string board = "clanwar/" + std::string(war.id());
        // Compete has to come before Top, which reads the same board. The war's id is in the
        // board's name, so wars don't share scores.
        Neighbours::Compete(request, board, war.opponent_members(), war.start(), war.end(), 1200);
        rivals = Boards::Top(request, board, war.opponent_members());
        for (auto& player : war.scores()) own += player.value();
        for (auto& player : rivals) theirs += player.score;
    }
    // A tie is lost: 500 against 500 is a defeat.
    bool IsWon() const { return own > theirs; }

    int64_t own = 0, theirs = 0;
    std::vector<BoardPlace> rivals;
};

/// The best box that the clan's score and league allow; empty for none.
std::string WarReward(const Request& request, const protos::Clan& clan, int64_t score) {
    const ClanWarsData& config = request.content.configs.ClanWars();
    const int levels = config.GetClanLeagueLevel(clan.league());
    std::string best;
    // The league limits how many rewards are looked at, and the last one reached wins, so the list
    // must be sorted by rising minScore. With two levels and minimums of 100, 500 and 900, a score
    // of 950 gets the second reward.
    for (int i = 0; i < std::min(levels, int(config.RemoteConfig().rewards.size())); ++i) {
        const ClanWarRewardConfig& reward = config.RemoteConfig().rewards[size_t(i)];
        if (score >= reward.minScore) best = reward.type;
    }
    return best;
}

/// Begins the war whose time it is, and ends those that are over. The last one comes first.
void KeepCalendar(Request& request, StoredClan& clan) {
    const ClanWarsData& config = request.content.configs.ClanWars();
    auto& wars = *clan.record.mutable_wars();
    bool changed = false;
    for (War& war : wars) {
        // The settled flag makes sure that a war changes the clan's honor and its row of results
        // only once.
        if (war.settled() || war.end() > UnixNow()) continue;
        const WarScores scores(request, war);
        // Taken before set_score, because both the calculation and starting_honor need the honor
        // from before the result.
        const int honor = clan.Clan().score();
        clan.Clan().set_score(honor + config.GetHonorCalibration().Delta(scores.IsWon(), scores.own, scores.theirs, honor,
                                                                         war.opponent_honor()));
        war.set_starting_honor(honor);
        war.set_settled(true);
        Remember(clan.Clan(), scores.IsWon());
        changed = true;
    }
    // Comes after the settling, so that a new war starts from the honor that the last one left.
    for (const ClanWar& event : config.Events()) {
        // The duration is in minutes: with 60, the war starts 3600 seconds before its end.
        const int64_t end = event.LastEndDate().ToUnixSeconds(), start = end - event.duration * 60;
        // A newest war that starts at the same time or later means that this event already has its
        // war. Without this check each request would add another one.
        if (end <= UnixNow() || (!wars.empty() && wars[0].start() >= start)) continue;
        War& war = *wars.Add();
        war.set_id(Engine::NewUuid());
        war.set_start(start);
        war.set_end(end);
        // Within one run, the same clan and start time pick the same rival. The choice is stored
        // in the war, so later requests don't depend on the hash.
        const size_t rival = std::hash<std::string>()(clan.Clan().id() + std::to_string(start)) % std::size(NeighbourClans);
        war.set_opponent_id(NeighbourClans[rival].id);
        war.set_starting_honor(clan.Clan().score());
        // A clan of 8 meets 10 rivals. Their honor is 10 above the clan's but at least 0: 100
        // gives 110, and -30 gives 0.
        war.set_opponent_members(clan.Clan().members_size() + 2);
        war.set_opponent_honor(std::max(int(clan.Clan().score()) + 10, 0));
        // Add appends at the end; this moves the new war to the front and keeps the order of the
        // others. RemoveLast then drops the oldest once there are 21.
        std::rotate(wars.begin(), std::prev(wars.end()), wars.end());
        if (wars.size() > RememberedWars) wars.RemoveLast();
        changed = true;
    }
    if (changed) clan.Save();
}

// The clan of the player who asks, with its calendar up to date. Refuses a player without a clan.
StoredClan WarringClan(Request& request) {
    StoredClan clan(request, request.Player().player.clan_id());
    if (!clan) throw Refusal(Codes::BadRequest, "The player has no clan");
    KeepCalendar(request, clan);
    return clan;
}

// Fills the fields that ClanWarInfo and ClanWarsHistoryEntry have in common.
template <class Message>
void DescribeRival(const War& war, Message& message) {
    const NeighbourClan& rival = RivalOf(war);
    message.set_war_id(war.id());
    message.set_start_date(war.start());
    message.set_end_date(war.end());
    message.set_opponent_id(rival.id);
    message.set_opponent_name(rival.name);
    message.set_opponent_tag(rival.tag);
    message.set_opponent_honor(war.opponent_honor());
    message.set_opponent_members(war.opponent_members());
}

protos::ClanWarInfo DescribeWar(Request& request, StoredClan& clan, const War& war) {
    const WarScores scores(request, war);
    const std::string& playerId = request.Player().Id();
    protos::ClanWarInfo info;
    DescribeRival(war, info);
    info.set_status(!war.settled() ? "ongoing" : scores.IsWon() ? "victory" : "defeat");
    info.set_score(scores.own);
    info.set_opponent_score(scores.theirs);
    info.set_starting_honor(war.starting_honor());
    info.set_claimed(std::ranges::find(war.claimed_by(), playerId) != war.claimed_by().end());
    // While the war is on, this is the box that the present score would bring. The count becomes 1
    // if there is a box and 0 if not.
    if (info.status() != "defeat") info.set_reward_level(WarReward(request, clan.Clan(), scores.own));
    info.set_reward_count(!info.reward_level().empty());

    const auto add = [&](const std::string& id, const std::string& clanId, int64_t score) {
        protos::ClanWarPlayerInfo& player = *info.add_contributions();
        player.set_id(id);
        player.set_clan_id(clanId);
        player.set_score(score);
        if (const Account* account = request.Find(id)) player.set_name(account->player.player_name());
        // Only for the clan's own side: someone who scored and then left stays in the list, with
        // this mark. Rivals carry another clan id and never get it.
        player.set_left_clan(clanId == clan.Clan().id() && !clan.FindMember(id));
    };
    for (auto& player : war.scores()) add(player.key(), clan.Clan().id(), player.value());
    for (auto& member : clan.Clan().members()) {
        const std::string id(member.player_id());
        // Members who have scored are already in the list; the others are added with 0, so that
        // nobody appears twice.
        if (!Protocol::Contains(war.scores(), id)) add(id, clan.Clan().id(), 0);
    }
    for (auto& player : scores.rivals) add(player.id, war.opponent_id(), player.score);
    // Highest score first. Equal scores keep the order in which they were added, so the own clan
    // stands before the rivals.
    std::ranges::stable_sort(*info.mutable_contributions(), std::greater<>(), &protos::ClanWarPlayerInfo::score);
    return info;
}

/// The war that is on, or the last one as long as its result matters; then when the next one begins.
protos::ClanWarInfo GetWarInfo(Request& request, const protos::Response&) {
    StoredClan clan = WarringClan(request);
    if (!clan.record.wars().empty()) {
        const War& last = clan.record.wars(0);
        // Also true for a war that is still on. One that ended at 10:00 is shown until 22:00.
        if (last.end() + ResultShown > UnixNow()) return DescribeWar(request, clan, last);
    }
    protos::ClanWarInfo info;
    info.set_status("none");
    Engine::DateTime next = Engine::DateTime::MaxValue();
    // The earliest start among all events. Without events the date stays at MaxValue.
    for (const ClanWar& event : request.content.configs.ClanWars().Events()) next = std::min(next, event.NextStartDate());
    info.set_start_date(next.ToUnixSeconds());
    return info;
}

// The reference points into the clan's record, so the clan has to outlive it and its wars mustn't
// be changed meanwhile.
const War& FindWar(const StoredClan& clan, const std::string& warId) {
    const auto found = std::ranges::find_if(clan.record.wars(), [&](auto& war) { return war.id() == warId; });
    if (found == clan.record.wars().end()) throw Refusal(Codes::BadRequest, "The clan fought no war " + warId);
    return *found;
}

protos::ClanWarInfo GetWarInfoById(Request& request, const protos::GetClanWarInfoArgs& args) {
    StoredClan clan = WarringClan(request);
    return DescribeWar(request, clan, FindWar(clan, args.war_id()));
}

protos::ClanWarsHistory GetWarHistory(Request& request, const protos::GetClanWarsHistoryArgs& args) {
    // Works for whichever clan is asked about, not just the player's own. An unknown one gives an
    // empty history instead of a refusal.
    StoredClan clan(request, args.clan_id());
    protos::ClanWarsHistory history;
    if (!clan) return history;
    KeepCalendar(request, clan);
    for (const War& war : clan.record.wars()) {
        if (!war.settled()) continue;
        const WarScores scores(request, war);
        protos::ClanWarsHistoryEntry& entry = *history.add_entries();
        DescribeRival(war, entry);
        entry.set_result(scores.IsWon() ? "victory" : "defeat");
        entry.set_score(scores.own);
        entry.set_opponent_score(scores.theirs);
    }
    return history;
}

/// Once for each of those who fought for a victory.
protos::ClanWarRewards ClaimWarRewards(Request& request, const protos::ClaimRewardsClanWarsArgs& args) {
    StoredClan clan = WarringClan(request);
    Account& player = request.Player();
    const protos::ClanWarInfo info = DescribeWar(request, clan, FindWar(clan, args.clan_war_id()));
    const bool fought = Protocol::Contains(FindWar(clan, args.clan_war_id()).scores(), player.Id());
    protos::ClanWarRewards rewards;
    // No refusal here: a war that is lost, still on, already claimed or fought without this player
    // just gives an empty list.
    if (info.status() != "victory" || info.claimed() || !fought) return rewards;
    for (int i = 0; i < info.reward_count(); ++i) {
        protos::ClanWarLootbox& box = *rewards.add_lootboxes();
        box.set_quality(info.reward_level());
        *box.mutable_rewards() = OpenLootbox(request.content, player, info.reward_level());
    }
    // FindWar gives only a const war, so the one to mark is looked up again. The mark is what
    // makes a second claim come back empty.
    for (War& war : *clan.record.mutable_wars()) {
        if (war.id() == args.clan_war_id()) war.add_claimed_by(player.Id());
    }
    clan.Save();
    return rewards;
}

}  // namespace

void CountMatchForClanWar(Request& request, const Account& player, int score) {
    StoredClan clan(request, player.player.clan_id());
    if (!clan || score <= 0) return;
    // Settles a war that has just ended and begins a due one, so that the score goes to the war
    // that is on now. If the first war is settled, none is on and the score isn't counted.
    KeepCalendar(request, clan);
    if (clan.record.wars().empty() || clan.record.wars(0).settled()) return;
    auto& scores = *clan.record.mutable_wars(0)->mutable_scores();
    // Scores add up over matches: 300 and then 150 make 450.
    Protocol::Set(scores, player.Id(), Protocol::ValueOf(scores, player.Id()) + score);
    clan.Save();
}

void AddClanWarRoutes(Routes& routes) {
    routes.Add("clanWarsHandler.getInfo", GetWarInfo);
    routes.Add("clanWarsHandler.getInfoByID", GetWarInfoById);
    routes.Add("clanWarsHandler.getHistory", GetWarHistory);
    routes.Add("clanWarsHandler.claimRewards", ClaimWarRewards);
}

}  // namespace Stratolance::Local
