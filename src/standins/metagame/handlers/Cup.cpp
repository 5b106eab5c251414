#include "data/events/StratoCupData.h"
#include "data/progress/RankData.h"
#include "engine/base/EnumNames.h"
#include "match/jets/state/Damage.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/social/strato_cup.pb.h"
#include "standins/metagame/Boards.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Lootboxes.h"
#include "standins/metagame/Neighbours.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

/// The cup that is on for the player, from its announcement to the end of its claims.
class PlayersCup {
public:
    PlayersCup(Request& request, const Account& player) {
        const RemoteConfigCollection& configs = request.content.configs;
        const SegmentationEntry entry = SegmentationEntry::Create(player);
        for (auto& [id, candidate] : configs.StratoCup().StratoCupConfig().cups) {
            if (!candidate.filter.IsEntryValid(entry)) continue;
            if (configs.Ranks().GetIndexByXP(player.XP()) < candidate.minimumPlayerRank) continue;
            if (!candidate.IsAvailable() && !candidate.IsStarting()) continue;
            cup = &candidate;
            board = "cup/" + cup->EventId();
            const int64_t start = cup->liveOpsInfo->GetStartsAt().ToUnixSeconds();
            const int64_t end = cup->liveOpsInfo->GetExpiredAt().ToUnixSeconds();
            Neighbours::Compete(request, board, 60, start, end, 2500);
            return;
        }
    }

    const Cup* cup = nullptr;
    std::string board;
};

bool HasReached(const Cup::RewardRange& range, const BoardPlace& place, int64_t players) {
    if (place.score <= 0) return false;
    if (range.type == Cup::AbsolutePositionKey) return double(place.position) <= range.value;
    if (range.type == Cup::RelativePositionKey) return double(place.position) <= range.value * double(players);
    return range.type == Cup::AllPlayersKey;
}

protos::GetPlayerPerfomanceResponse GetPerformance(Request& request, const protos::Response&) {
    protos::GetPlayerPerfomanceResponse reply;
    const PlayersCup event(request, request.Player());
    protos::EventRewards& rewards = *reply.mutable_rewards();
    if (!event.cup) return reply;
    const BoardPlace place = Boards::PlaceOf(request, event.board, request.Player().Id());
    const int64_t players = std::max<int64_t>(Boards::Size(request, event.board), 1);
    reply.set_strato_cup_unique_id(event.cup->uniqueId);
    reply.set_score(place.score);
    const bool ranked = place.position > 0;
    reply.set_absolute_position(ranked ? place.position : -1);
    reply.set_relative_position(ranked ? double(place.position) / double(players) : -1);
    reply.set_claimed(request.Player().record.claimed_cup() == event.board);
    const auto hasReachedAny = [&](std::string_view type) {
        return std::ranges::any_of(event.cup->rewardRanges, [&](const Cup::RewardRange& range) {
            return range.type == type && HasReached(range, place, players);
        });
    };
    // The prizes for the place and those for the share of all players both promise what everybody gets.
    const int promises = hasReachedAny(Cup::AbsolutePositionKey) + hasReachedAny(Cup::RelativePositionKey);
    for (auto& range : event.cup->rewardRanges) {
        const bool reached = HasReached(range, place, players);
        reply.add_achieved_rewards(reached);
        if (!reached) continue;
        const int times = range.type == Cup::AllPlayersKey ? std::max(promises, 1) : 1;
        rewards.set_soft(rewards.soft() + times * range.rewards.currency.soft);
        rewards.set_hard(rewards.hard() + times * range.rewards.currency.hard);
        for (auto& item : range.rewards.consumables) {
            protos::EventRewards_ConsumablesEntry& entry = Protocol::At(*rewards.mutable_consumables(), item.itemID);
            entry.set_value(entry.value() + times * int(item.amount));
        }
        for (auto& box : range.rewards.lootboxes) {
            protos::EventRewards_LootboxEntry& entry = Protocol::At(*rewards.mutable_lootbox(), box.quality);
            entry.set_value(entry.value() + times * int(box.amount));
        }
    }
    return reply;
}

protos::ClaimRewardsResponse ClaimCupRewards(Request& request, const protos::Response&) {
    Account& player = request.Player();
    const PlayersCup event(request, player);
    protos::ClaimRewardsResponse reply;
    reply.mutable_rewards();
    if (!event.cup || !event.cup->IsAvailableAndCanClaim() || player.record.claimed_cup() == event.board) {
        reply.set_error_code(Codes::BadRequest);
        return reply;
    }
    player.record.set_claimed_cup(event.board);
    const protos::GetPlayerPerfomanceResponse standing = GetPerformance(request, {});
    reply.mutable_rewards()->set_soft(standing.rewards().soft());
    reply.mutable_rewards()->set_hard(standing.rewards().hard());
    for (auto& item : standing.rewards().consumables()) {
        Protocol::Set(*reply.mutable_rewards()->mutable_consumables(), item.key(), item.value());
    }
    player.Grant(reply.rewards());
    for (auto& boxes : standing.rewards().lootbox()) {
        for (int i = 0; i < boxes.value(); ++i) {
            protos::LootboxReward& box = *reply.add_lootbox_reward();
            box.set_quality(boxes.key());
            *box.mutable_rewards() = OpenLootbox(request.content, player, boxes.key());
        }
    }
    return reply;
}

protos::PlayerLeaderboard GetCupLeaderboard(Request& request, const protos::Response&) {
    const PlayersCup event(request, request.Player());
    return DescribeBoard(request, event.board);
}

int64_t PointsOf(const Cup::Points& points, std::string_view key) {
    const int64_t* value = points.Find(key);
    return value ? *value : 0;
}

int64_t SumOf(const Cup::Points& points, const auto& counts, bool once) {
    int64_t sum = 0;
    for (auto& count : counts) sum += PointsOf(points, count.key()) * (once ? 1 : count.value());
    return sum;
}

/// Whether nobody in the match shot anybody down before him.
bool HasFirstKill(const protos::EndMatchArgs& report, const protos::PlayerEndMatchResult& result) {
    if (result.kill_log().empty()) return false;
    for (auto& team : report.teams()) {
        for (auto& other : team.players()) {
            if (!other.kill_log().empty() && other.kill_log(0).time() < result.kill_log(0).time()) return false;
        }
    }
    return true;
}

}  // namespace

int CountMatchForCup(Request& request, const Account& player, const protos::EndMatchArgs& report,
                     const protos::PlayerEndMatchResult& result, bool won, int64_t experience) {
    const PlayersCup event(request, player);
    const Cup::Score* score =
        event.cup && event.cup->IsAvailableAndCanNotClaim() ? event.cup->scores.Find(report.game_mode()) : nullptr;
    if (!score) return 0;
    int64_t fired = 0;
    for (auto& item : result.consumables_used()) {
        const ConsumableConfig* config = request.content.configs.Consumables().GetById(item.key());
        if (config && config->ConsumableType() == ConsumableType::Missile) fired += item.value();
    }
    const int64_t byGun = std::ranges::count(result.kill_log(), Engine::EnumName(Match::DamageType::MachineGun),
                                             [](const protos::KillLog& kill) { return kill.damage_source_type(); });
    int64_t points = PointsOf(score->generic, "Victories") * won + PointsOf(score->generic, "Xp") * experience +
                     PointsOf(score->generic, "Kills") * result.kills() +
                     PointsOf(score->generic, "FirstDowns") * HasFirstKill(report, result) +
                     PointsOf(score->generic, "KillsWithMachineGun") * byGun +
                     PointsOf(score->generic, "Objectives") * result.objectives() +
                     PointsOf(score->generic, "Assists") * result.assists() +
                     PointsOf(score->generic, "MatchesWithoutDeaths") * (result.deaths() == 0) +
                     PointsOf(score->missilesFired, Cup::AnyMissileKey) * fired;
    points += SumOf(score->missilesFired, result.consumables_used(), false);
    points += SumOf(score->killByMissiles, result.kill_by_missiles(), false);
    points += SumOf(score->wonWithCondition, result.won_with_condition(), true);
    points += SumOf(score->playedMatchWithCondition, result.played_match_with_condition(), true);
    if (points > 0) Boards::AddScore(request, event.board, player.Id(), points);
    return int(points);
}

void AddCupRoutes(Routes& routes) {
    routes.Add("stratoCupHandler.getPlayerPerformance", GetPerformance);
    routes.Add("stratoCupHandler.claimRewards", ClaimCupRewards);
    routes.Add("leaderboardHandler.getStratoCupPlayerLeaderboard", GetCupLeaderboard);
}

}  // namespace Stratolance::Local
