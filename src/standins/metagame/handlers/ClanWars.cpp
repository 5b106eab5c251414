#include <functional>
#include <map>

#include "data/social/ClanData.h"
#include "data/social/ClanWarsData.h"
#include "engine/base/Uuid.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/social/add_war_points.pb.h"
#include "protocol/social/clan_war_info.pb.h"
#include "protocol/social/create_clan_war.pb.h"
#include "standins/metagame/Clans.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Lootboxes.h"
#include "standins/metagame/NeighbourClans.h"
#include "standins/metagame/Neighbours.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

using War = localserver::ClanWarRecord;

constexpr int64_t ResultShown = 6 * 3600;
/// The highest score of a simulated player in a war. Most get far less.
constexpr int64_t BestWarScore = 1600;
/// Number of wars whose results a clan's page shows.
constexpr size_t ShownResults = 5;

/// Points by player id.
using WarScores = std::map<std::string, int64_t>;

int64_t SumOf(const WarScores& scores) {
    int64_t sum = 0;
    for (auto& player : scores) sum += player.second;
    return sum;
}

/// Returns whether a clan or a membership of this date is too new for a war that began at `start`. Dates in the future
/// are from a time when the clock was ahead, so they don't count.
bool IsTooNewFor(int64_t start, int64_t date) {
    return date > start && date <= UnixNow();
}

/// Members who join during a war can take part only in the next one.
bool FightsIn(const War& war, const protos::ClanMember& member) {
    return !IsTooNewFor(war.start(), member.joined_at_unix());
}

/// The current scores of a war. Until it is settled, those of simulated players grow with time.
struct WarState {
    WarState(Request& request, const StoredClan& clan, const War& war) {
        for (auto& player : war.scores()) own[std::string(player.key())] = player.value();
        for (auto& player : war.opponent_scores()) theirs[std::string(player.key())] = player.value();
        if (!war.settled()) {
            const auto neighbours = Neighbours::Choose(request, "", Neighbours::Count);
            const auto fight = [&](const protos::Clan& side, int most, int64_t bestScore, WarScores& scores) {
                for (auto& member : side.members()) {
                    const std::string id(member.player_id());
                    if (std::ranges::find(neighbours, id) == neighbours.end() || !FightsIn(war, member)) continue;
                    if (most-- <= 0) return;
                    scores[id] = Neighbours::PointsOf(war.id(), id, war.start(), war.end(), bestScore);
                }
            };
            const int64_t theirBest = war.opponent_best_score() > 0 ? war.opponent_best_score() : BestWarScore;
            fight(clan.record.clan(), clan.record.clan().members_size(), BestWarScore, own);
            fight(StoredClan(request, war.opponent_id()).record.clan(), war.opponent_members(), theirBest, theirs);
        }
        score = SumOf(own);
        opponentScore = SumOf(theirs);
    }
    bool IsWon() const { return score > opponentScore; }

    WarScores own, theirs;
    int64_t score = 0, opponentScore = 0;
};

/// Returns the quality of the lootboxes that the clan's score brings in its league. Empty if it brings none.
std::string WarReward(const Request& request, const War& war, int64_t score) {
    const ClanWarsData& config = request.content.configs.ClanWars();
    const auto& rewards = config.RemoteConfig().rewards;
    const size_t levels = size_t(config.GetClanLeagueLevel(LeagueOf(request, war.starting_honor()))) + 1;
    std::string best;
    for (size_t i = 0; i < std::min(levels, rewards.size()); ++i) {
        if (score >= rewards[i].minScore) best = rewards[i].type;
    }
    return best;
}

/// Lists the results of the clan's last wars: 'w' for a victory, 'l' for a defeat. The latest one is the last.
void ShowLastResults(Request& request, StoredClan& clan) {
    std::string results;
    for (const War& war : clan.record.wars()) {
        if (war.settled() && results.size() < ShownResults)
            results.insert(0, 1, WarState(request, clan, war).IsWon() ? 'w' : 'l');
    }
    clan.Clan().set_war_retrospective(results);
}

void Settle(Request& request, StoredClan& clan, War& war) {
    const WarState state(request, clan, war);
    const int honor = clan.Clan().score();
    const HonorCalibration& calibration = request.content.configs.ClanWars().GetHonorCalibration();
    clan.Clan().set_score(
        honor + calibration.Delta(state.IsWon(), state.score, state.opponentScore, honor, war.opponent_honor()));
    clan.Clan().set_league(LeagueOf(request, clan.Clan().score()));
    war.set_starting_honor(honor);
    for (auto& [id, points] : state.own) Protocol::Set(*war.mutable_scores(), id, points);
    for (auto& [id, points] : state.theirs) Protocol::Set(*war.mutable_opponent_scores(), id, points);
    war.set_settled(true);
    ShowLastResults(request, clan);
}

/// Updates the honor, league and last results of the clan's opponent after a war. Does nothing if real players belong
/// to the opponent. Only the clan itself keeps a record of the war.
void SettleForRival(Request& request, const StoredClan& clan, const War& war) {
    StoredClan rival(request, war.opponent_id());
    if (!rival || !rival.HasOnlyNeighbours()) return;
    const WarState state(request, clan, war);
    const HonorCalibration& calibration = request.content.configs.ClanWars().GetHonorCalibration();
    // Its wars against other simulated clans aren't fought. They would bring it back to its usual honor.
    constexpr int WarsToRecover = 15;
    const auto founded = std::ranges::find(NeighbourClans, war.opponent_id(), &NeighbourClan::id);
    const int honor = rival.Clan().score(), usual = founded == std::end(NeighbourClans) ? honor : founded->honor;
    const int delta = calibration.Delta(!state.IsWon(), state.opponentScore, state.score, honor, war.starting_honor());
    rival.Clan().set_score(std::max(honor + delta + (usual - honor) / WarsToRecover, 0));
    rival.Clan().set_league(LeagueOf(request, rival.Clan().score()));
    std::string results = std::string(rival.Clan().war_retrospective()) + (state.IsWon() ? 'l' : 'w');
    if (results.size() > ShownResults) results.erase(0, results.size() - ShownResults);
    rival.Clan().set_war_retrospective(results);
    rival.Save();
}

/// Undoes SettleForRival.
void ReopenForRival(Request& request, const War& war) {
    StoredClan rival(request, war.opponent_id());
    if (!rival || !rival.HasOnlyNeighbours()) return;
    rival.Clan().set_score(war.opponent_honor());
    rival.Clan().set_league(LeagueOf(request, war.opponent_honor()));
    const std::string results(rival.Clan().war_retrospective());
    rival.Clan().set_war_retrospective(results.substr(0, std::max<size_t>(results.size(), 1) - 1));
    rival.Save();
}

/// Continues a war that was settled while the clock was ahead. Players keep the lootboxes that they have claimed.
void Reopen(Request& request, StoredClan& clan, War& war) {
    war.set_settled(false);
    clan.Clan().set_score(war.starting_honor());
    clan.Clan().set_league(LeagueOf(request, war.starting_honor()));
    ShowLastResults(request, clan);
    ReopenForRival(request, war);
}

struct Rival {
    std::string id;
    int members, honor;
};

std::vector<Rival> Rivals(Request& request) {
    std::vector<Rival> rivals;
    for (const NeighbourClan& one : NeighbourClans) {
        const protos::Clan clan = StoredClan(request, one.id).record.clan();
        rivals.push_back({one.id, clan.members_size(), clan.score()});
    }
    return rivals;
}

/// Returns one of three clans that have somewhat more honor. A clan rises only by victories over better ones.
Rival RivalFor(std::vector<Rival> rivals, const protos::Clan& clan, int64_t start) {
    constexpr size_t Choices = 3;
    constexpr int Lead = 1500;
    std::erase_if(rivals, [&](const Rival& one) { return one.id == clan.id(); });
    std::ranges::sort(rivals, {}, [&](const Rival& one) { return std::abs(one.honor - clan.score() - Lead); });
    return rivals[std::hash<std::string>()(std::string(clan.id()) + std::to_string(start)) % Choices];
}

/// Returns the highest score that an opponent can reach. It is chosen so that the opponents are about as strong as the
/// clan was in its last wars.
int64_t BestScoreAgainst(const StoredClan& clan, int opponents) {
    constexpr int Counted = 3;
    constexpr int64_t LeastBest = BestWarScore / 4;
    const int wars = std::min(clan.record.wars_size(), Counted);
    if (wars == 0 || opponents == 0) return BestWarScore;
    int64_t points = 0;
    for (int i = 0; i < wars; ++i) {
        for (auto& player : clan.record.wars(i).scores()) points += player.value();
    }
    // On average, simulated players reach a third of the highest score.
    return std::max(3 * points / wars / opponents, LeastBest);
}

/// Starts a war against a clan of simulated players. At most as many of them fight as the own clan has members.
void BeginWar(Request& request, StoredClan& clan, int64_t start, int64_t end) {
    auto& wars = *clan.record.mutable_wars();
    const Rival opponent = RivalFor(Rivals(request), clan.Clan(), start);
    const int opponents = std::min(opponent.members, clan.Clan().members_size());
    const int64_t theirBest = BestScoreAgainst(clan, opponents);
    War& war = *wars.Add();
    war.set_id(Engine::NewUuid());
    war.set_start(start);
    war.set_end(end);
    war.set_opponent_id(opponent.id);
    war.set_opponent_honor(opponent.honor);
    war.set_opponent_members(opponents);
    war.set_opponent_best_score(theirBest);
    war.set_starting_honor(clan.Clan().score());
    std::rotate(wars.begin(), std::prev(wars.end()), wars.end());
}

/// Lowers the clan's honor, because too few members were active when the war began.
void MissWar(Request& request, StoredClan& clan, int64_t start, int64_t end) {
    clan.record.set_missed_war(start);
    clan.record.set_missed_war_end(end);
    const int penalty = request.content.configs.ClanWars().RemoteConfig().penalty;
    clan.Clan().set_score(std::max(clan.Clan().score() - penalty, 0));
    clan.Clan().set_league(LeagueOf(request, clan.Clan().score()));
}

/// Returns the honor for a missed war that hasn't begun yet: the clock was ahead. Returns true if there was one.
bool ForgiveWarToCome(Request& request, StoredClan& clan) {
    if (clan.record.missed_war() <= UnixNow()) return false;
    clan.record.clear_missed_war();
    clan.record.clear_missed_war_end();
    clan.Clan().set_score(clan.Clan().score() + request.content.configs.ClanWars().RemoteConfig().penalty);
    clan.Clan().set_league(LeagueOf(request, clan.Clan().score()));
    return true;
}

bool HasClaimed(const War& war, const std::string& playerId) {
    return std::ranges::find(war.claimed_by(), playerId) != war.claimed_by().end();
}

/// Returns the number of lootboxes that the player gets for a war. 0 if they have no points.
int BoxesOf(const Request& request, const War& war, const std::string& playerId, const WarState& state) {
    if (Protocol::ValueOf(war.scores(), playerId) <= 0 || WarReward(request, war, state.score).empty()) return 0;
    return ClanWarBoxes(state.score, state.opponentScore);
}

/// Sends the player's unclaimed rewards of the selected wars to their inbox, for `patience` seconds. Returns true if
/// there were any; then the caller has to save the clan.
bool SendWarBoxes(Request& request, StoredClan& clan, Account& player,
                  const std::function<bool(const War& war)>& isMeant, int64_t patience = 30 * Day) {
    protos::Rewards rewards;
    for (War& war : *clan.record.mutable_wars()) {
        if (!isMeant(war) || !war.settled() || HasClaimed(war, player.Id())) continue;
        const WarState state(request, clan, war);
        const int boxes = BoxesOf(request, war, player.Id(), state);
        if (boxes == 0) continue;
        for (int i = 0; i < boxes; ++i) {
            AddRewards(DrawLootbox(request.content, player, WarReward(request, war, state.score)), rewards);
        }
        war.add_claimed_by(player.Id());
    }
    if (rewards.ByteSizeLong() == 0) return false;
    SendToInbox(player, "clanWars", "clanWarsRewardsLetter", WithNewLooks(request.content, player, rewards), patience);
    return true;
}

/// Sends everybody who fought in a war their unclaimed rewards. Call it before the war is deleted. The players may not
/// have logged in for a long time.
void SendLastBoxes(Request& request, StoredClan& clan, const War& war) {
    constexpr int64_t Patience = 365 * Day;
    for (auto& score : war.scores()) {
        const std::string id(score.key());
        Account* player = Neighbours::IsNeighbour(request, id) ? nullptr : request.Find(id);
        if (player) SendWarBoxes(request, clan, *player, [&](const War& one) { return &one == &war; }, Patience);
    }
}

/// Posts in the clan's chat if its league is no longer the given one.
void TellOfNewLeague(Request& request, const StoredClan& clan, const std::string& before) {
    const protos::Clan& now = clan.record.clan();
    const ClanWarsData& config = request.content.configs.ClanWars();
    const int difference = config.GetClanLeagueLevel(now.league()) - config.GetClanLeagueLevel(before);
    if (difference == 0) return;
    request.SayInChat("clan/" + now.id(), difference > 0 ? ChatMessageType::ClanPromoted : ChatMessageType::ClanDemoted,
                      std::string(now.league()));
}

/// True if the clan has fought or missed a war since the given time. Its start may have been another one before the
/// operator changed the calendar.
bool HadWarSince(const StoredClan& clan, int64_t start) {
    const auto& wars = clan.record.wars();
    const bool hasFought = !wars.empty() && (wars[0].start() >= start || wars[0].end() > start);
    const int64_t missed = clan.record.missed_war();  // in the future if it was stored while the clock was ahead
    return hasFought || missed == start || (missed <= UnixNow() && clan.record.missed_war_end() > start);
}

/// Settles wars that are over, and starts the next one if it is due. The latest war is the first in the list.
void KeepCalendar(Request& request, StoredClan& clan) {
    constexpr int RememberedWars = 20;
    auto& wars = *clan.record.mutable_wars();
    const std::string league(clan.Clan().league());
    const int before = wars.size();
    const bool isForgiven = ForgiveWarToCome(request, clan);
    // These began while the clock was ahead, or it is behind now. In that case, they begin again.
    EraseIf(wars, [&](const War& war) { return war.start() > UnixNow() && war.scores().empty(); });
    bool changed = isForgiven || wars.size() < before;
    const bool wasAhead =
        !wars.empty() && wars[0].settled() && wars[0].start() <= UnixNow() && UnixNow() < wars[0].end();
    if (wasAhead) Reopen(request, clan, wars[0]), changed = true;
    for (War& war : wars) {
        // When a match room sends a result, the request has no player. The war then waits for a member's next visit.
        if (war.start() > UnixNow() && request.HasPlayer() && WasClockAhead(request.Player().record.clock(), Day)) {
            war.set_start(UnixNow());
            war.set_end(UnixNow());
            changed = true;
        }
        if (war.settled() || war.end() > UnixNow()) continue;
        Settle(request, clan, war);
        SettleForRival(request, clan, war);
        changed = true;
    }
    for (const ClanWar& event : request.content.configs.ClanWars().Events()) {
        const int64_t end = event.LastEndDate().ToUnixSeconds(), start = end - event.duration * 60;
        if (end <= UnixNow() || HadWarSince(clan, start)) continue;
        if (IsTooNewFor(start, clan.Clan().created_at())) continue;  // it waits for the next war
        if (clan.IsAbandoned()) continue;
        if (clan.EligibleUntil() >= start) {
            BeginWar(request, clan, start, end);
        } else {
            MissWar(request, clan, start, end);
        }
        if (!IsNeighbourClan(clan.Clan().id())) VisitClan(request, clan, "/" + std::to_string(start));
        changed = true;
    }
    if (!changed) return;
    for (; wars.size() > RememberedWars; wars.RemoveLast()) SendLastBoxes(request, clan, wars[wars.size() - 1]);
    TellOfNewLeague(request, clan, league);
    clan.Save();
    clan.PushToMembers({});
}

/// Loads the player's clan and updates its wars. Empty if the player has no clan; they may have been removed while they
/// looked at its wars.
StoredClan WarringClan(Request& request) {
    StoredClan clan(request, request.Player().player.clan_id());
    if (clan) KeepCalendar(request, clan);
    return clan;
}

template <class Message>
void DescribeRival(Request& request, const War& war, Message& message) {
    const protos::Clan rival = StoredClan(request, war.opponent_id()).record.clan();  // its leader may have renamed it
    message.set_war_id(war.id());
    message.set_start_date(war.start());
    message.set_end_date(war.end());
    message.set_opponent_id(war.opponent_id());
    message.set_opponent_name(rival.name());
    message.set_opponent_tag(rival.tag());
    message.set_opponent_honor(war.opponent_honor());
    message.set_opponent_members(rival.members_size());
    if (rival.has_badge()) *message.mutable_opponent_badge() = rival.badge();
}

protos::ClanWarInfo DescribeWar(Request& request, StoredClan& clan, const War& war) {
    const WarState state(request, clan, war);
    const std::string& playerId = request.Player().Id();
    protos::ClanWarInfo info;
    DescribeRival(request, war, info);
    info.set_status(!war.settled() ? "ongoing" : state.IsWon() ? "victory" : "defeat");
    info.set_score(state.score);
    info.set_opponent_score(state.opponentScore);
    info.set_starting_honor(war.starting_honor());
    info.set_claimed(HasClaimed(war, playerId));
    info.set_reward_level(WarReward(request, war, state.score));
    info.set_reward_count(BoxesOf(request, war, playerId, state));

    const auto add = [&](const std::string& id, const std::string& clanId, int64_t score) {
        protos::ClanWarPlayerInfo& player = *info.add_contributions();
        player.set_id(id);
        player.set_clan_id(clanId);
        player.set_score(score);
        if (const Account* account = request.Find(id)) player.set_name(account->player.player_name());
        player.set_left_clan(clanId == clan.Clan().id() && !clan.FindMember(id));
    };
    for (auto& [id, points] : state.own) add(id, clan.Clan().id(), points);
    for (auto& member : clan.Clan().members()) {
        const std::string id(member.player_id());
        constexpr int64_t WaitsForNext = -1;
        if (!state.own.contains(id)) add(id, clan.Clan().id(), FightsIn(war, member) ? 0 : WaitsForNext);
    }
    for (auto& [id, points] : state.theirs) add(id, war.opponent_id(), points);
    std::ranges::stable_sort(*info.mutable_contributions(), std::greater<>(), &protos::ClanWarPlayerInfo::score);
    return info;
}

/// True while the hangar shows the war. Later it is only in the clan's history.
bool IsShown(const War& war) {
    return war.end() + ResultShown > UnixNow();
}

/// Returns the current war, or the last one while its result is shown. Otherwise, returns when the next one starts.
protos::ClanWarInfo GetWarInfo(Request& request, const protos::Response&) {
    StoredClan clan = WarringClan(request);
    if (clan && !clan.record.wars().empty()) {
        const War& last = clan.record.wars(0);
        if (IsShown(last)) return DescribeWar(request, clan, last);
    }
    protos::ClanWarInfo info;
    info.set_status("none");
    for (const ClanWar& event : request.content.configs.ClanWars().Events()) {
        const int64_t start = event.NextStartDate().ToUnixSeconds();
        if (info.start_date() == 0 || start < info.start_date()) info.set_start_date(start);
    }
    return info;
}

const War& FindWar(const StoredClan& clan, const std::string& warId) {
    const auto found = std::ranges::find_if(clan.record.wars(), [&](auto& war) { return war.id() == warId; });
    if (found == clan.record.wars().end()) throw Refusal(Codes::BadRequest, "The clan fought no war " + warId);
    return *found;
}

protos::ClanWarInfo GetWarInfoById(Request& request, const protos::GetClanWarInfoArgs& args) {
    StoredClan clan = WarringClan(request);
    if (!clan || args.war_id().empty() || args.war_id() == Engine::NilUuid) return GetWarInfo(request, {});
    return DescribeWar(request, clan, FindWar(clan, args.war_id()));
}

protos::ClanWarsHistory GetWarHistory(Request& request, const protos::GetClanWarsHistoryArgs& args) {
    StoredClan clan(request, args.clan_id());
    protos::ClanWarsHistory history;
    if (!clan) return history;
    KeepCalendar(request, clan);
    for (const War& war : clan.record.wars()) {
        if (!war.settled()) continue;
        const WarState state(request, clan, war);
        protos::ClanWarsHistoryEntry& entry = *history.add_entries();
        DescribeRival(request, war, entry);
        entry.set_result(state.IsWon() ? "victory" : "defeat");
        entry.set_score(state.score);
        entry.set_opponent_score(state.opponentScore);
    }
    return history;
}

/// Gives the rewards of a war, once to each player who fought.
protos::ClanWarRewards ClaimWarRewards(Request& request, const protos::ClaimRewardsClanWarsArgs& args) {
    StoredClan clan = WarringClan(request);
    protos::ClanWarRewards rewards;
    if (!clan) return rewards;
    Account& player = request.Player();
    const protos::ClanWarInfo info = DescribeWar(request, clan, FindWar(clan, args.clan_war_id()));
    if (info.status() == "ongoing" || info.claimed()) return rewards;
    for (int i = 0; i < info.reward_count(); ++i) {
        protos::ClanWarLootbox& box = *rewards.add_lootboxes();
        box.set_quality(info.reward_level());
        *box.mutable_rewards() = OpenLootbox(request.content, player, info.reward_level());
    }
    for (War& war : *clan.record.mutable_wars()) {
        if (war.id() == args.clan_war_id()) war.add_claimed_by(player.Id());
    }
    clan.Save();
    return rewards;
}

}  // namespace

std::string LeagueOf(const Request& request, int honor) {
    std::string league;
    for (auto& one : request.content.clanLeagues) {
        if (honor >= one.honor) league = one.league;
    }
    return league;
}

void CountMatchForClanWar(Request& request, const Account& player, int score) {
    StoredClan clan(request, player.player.clan_id());
    if (!clan || score <= 0) return;
    KeepCalendar(request, clan);
    if (clan.record.wars().empty() || clan.record.wars(0).settled()) return;
    const protos::ClanMember* member = clan.FindMember(player.Id());
    auto& scores = *clan.record.mutable_wars(0)->mutable_scores();
    // Players who left the clan during the war and joined it again still earn points.
    const bool hasFought = Protocol::Contains(scores, player.Id());
    if (!member || (!hasFought && !FightsIn(clan.record.wars(0), *member))) return;
    Protocol::Set(scores, player.Id(), Protocol::ValueOf(scores, player.Id()) + score);
    clan.Save();
}

void SettleClanWars(Request& request) {
    Account& player = request.Player();
    for (const std::string& id : ClansThatKnow(request, player.Id())) {
        StoredClan clan(request, id);
        if (!clan) continue;
        KeepCalendar(request, clan);
        // Members can still claim the lootboxes of the last war in the hangar.
        const bool isMember = id == player.player.clan_id();
        if (SendWarBoxes(request, clan, player, [&](const War& war) { return !isMember || !IsShown(war); }))
            clan.Save();
    }
}

void SettleClanWarsOfLeaver(Request& request, StoredClan& clan, Account& player) {
    KeepCalendar(request, clan);
    if (Neighbours::IsNeighbour(request, player.Id())) return;
    SendWarBoxes(request, clan, player, [](const War&) { return true; });
}

void EndClanWars(Request& request, StoredClan& clan) {
    for (War& war : *clan.record.mutable_wars()) {
        if (!war.settled()) Settle(request, clan, war);
        SendLastBoxes(request, clan, war);
    }
}

void AddClanWarTests(Routes& routes) {
    routes.Add(
        "clanWarsCheatsHandler.createClanWar", +[](Request& request, const protos::CreateClanWarArgs& args) {
            StoredClan clan = WarringClan(request);
            const bool fights = !clan.record.wars().empty() && !clan.record.wars(0).settled();
            if (fights || args.duration() <= 0) throw Refusal(Codes::BadRequest, "No war can begin now");
            BeginWar(request, clan, UnixNow(), UnixNow() + args.duration() * 60);
            clan.Save();
            return protos::Response();
        });
    routes.Add(
        "clanWarsCheatsHandler.finishClanWar", +[](Request& request, const protos::GetClanWarsHistoryArgs&) {
            StoredClan clan = WarringClan(request);
            if (!clan.record.wars().empty() && !clan.record.wars(0).settled()) {
                clan.record.mutable_wars(0)->set_end(UnixNow());
            }
            KeepCalendar(request, clan);
            return protos::Response();
        });
    routes.Add(
        "clanWarsCheatsHandler.addWarPoints", +[](Request& request, const protos::AddWarPointsArgs& args) {
            CountMatchForClanWar(request, request.Player(), int(args.score()));
            return protos::Response();
        });
}

void AddClanWarRoutes(Routes& routes) {
    routes.Add("clanWarsHandler.getInfo", GetWarInfo);
    routes.Add("clanWarsHandler.getInfoByID", GetWarInfoById);
    routes.Add("clanWarsHandler.getHistory", GetWarHistory);
    routes.Add("clanWarsHandler.claimRewards", ClaimWarRewards);
}

}  // namespace Stratolance::Local
