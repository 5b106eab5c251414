#include "data/events/StratoCupData.h"
#include "data/items/ConsumableCollection.h"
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

constexpr int CupRivals = 60;
constexpr int64_t BestCupScore = 2500;

bool MayPlayCup(const RemoteConfigCollection& configs, const Account& player, const Cup& cup) {
    if (!cup.filter.IsEntryValid(SegmentationEntry::Create(player))) return false;
    return configs.IsNewEconomyOn() || configs.Ranks().GetIndexByXP(player.XP()) >= cup.minimumPlayerRank;
}

/// Returns the time that NoteFirstStart stored, in Unix seconds.
int64_t FirstStart(Request& request) {
    return Boards::PlaceOf(request, "cups", "first start").score;
}

/// Returns the name of the current cup's leaderboard. It contains the start, because the operator may plan the same cup
/// again on another date. Cups that began before the server's first start keep the name that version 1.1 gave them.
std::string BoardOf(Request& request, const Cup& cup, int64_t start) {
    return "cup/" + (start <= FirstStart(request) ? cup.EventId() : cup.uniqueId + "/" + std::to_string(start));
}

/// The cup that the player can see now: from its announcement until its rewards can't be claimed any more.
class PlayersCup {
public:
    PlayersCup(Request& request, const Account& player) {
        const RemoteConfigCollection& configs = request.content.configs;
        for (auto& [id, candidate] : configs.StratoCup().StratoCupConfig().cups) {
            if (!MayPlayCup(configs, player, candidate)) continue;
            if (!candidate.IsAvailable() && !candidate.IsStarting()) continue;
            cup = &candidate;
            name = id;
            const int64_t start = cup->liveOpsInfo->GetStartsAt().ToUnixSeconds();
            board = BoardOf(request, *cup, start);
            const int64_t end = cup->liveOpsInfo->GetExpiredAt().ToUnixSeconds();
            claimEnd = cup->liveOpsInfo->GetClaimExpiredAt().ToUnixSeconds();
            Neighbours::Compete(request, board, CupRivals, start, end, BestCupScore);
            return;
        }
    }

    const Cup* cup = nullptr;
    /// Key of the cup in the configuration.
    std::string name;
    std::string board;
    /// Until then, the player can claim the rewards. Unix seconds.
    int64_t claimEnd = 0;
};

using CupRecords = google::protobuf::RepeatedPtrField<localserver::CupRecord>;

/// Calls the function with the cups whose rewards the player hasn't received yet. Version 1.1 of the server knows only
/// the last one, in a field of its own. So nothing is lost or paid twice if the operator goes back to it for a while.
void ChangeCups(Account& player, const std::function<void(CupRecords& cups)>& change) {
    CupRecords& cups = *player.record.mutable_cups();
    const std::string known(player.record.cup().board());
    if (!cups.empty() && cups.rbegin()->board() != known) cups.RemoveLast();
    if (!known.empty() && (cups.empty() || cups.rbegin()->board() != known)) *cups.Add() = player.record.cup();
    change(cups);
    player.record.clear_cup();
    if (!cups.empty()) *player.record.mutable_cup() = *cups.rbegin();
}

bool HasReached(const Cup::RewardRange& range, const BoardPlace& place, int64_t players) {
    if (place.score <= 0) return false;
    if (range.type == Cup::AbsolutePositionKey) return double(place.position) <= range.value;
    if (range.type == Cup::RelativePositionKey) return double(place.position) <= range.value * double(players);
    return range.type == Cup::AllPlayersKey;
}

/// Adds the other rewards, or removes them if `sign` is -1.
void Add(const protos::EventRewards& other, int sign, protos::EventRewards& rewards) {
    const auto sum = [&](auto amount, auto change) { return std::max<decltype(amount)>(amount + sign * change, 0); };
    rewards.set_soft(sum(rewards.soft(), other.soft()));
    rewards.set_hard(sum(rewards.hard(), other.hard()));
    const auto addAll = [&](const auto& from, auto& to) {
        for (auto& item : from) Protocol::Set(to, item.key(), sum(Protocol::ValueOf(to, item.key()), item.value()));
    };
    addAll(other.consumables(), *rewards.mutable_consumables());
    addAll(other.lootbox(), *rewards.mutable_lootbox());
}

/// Returns what the player got for a cup. Null if that was nothing yet, or in version 1.1.
localserver::SettledCup* FindSettled(Account& player, const std::string& board) {
    auto& settled = *player.record.mutable_settled_cups();
    const auto found = std::ranges::find(settled, board, &localserver::SettledCup::board);
    return found == settled.end() ? nullptr : &*found;
}

bool HasClaimed(Account& player, const std::string& board) {
    return player.record.claimed_cup() == board || FindSettled(player, board);
}

/// Remembers what the player got for a cup, so that they never get it twice.
void Close(Account& player, const std::string& board, const protos::EventRewards& rewards) {
    localserver::SettledCup* known = FindSettled(player, board);
    localserver::SettledCup& settled = known ? *known : AddToLast(*player.record.mutable_settled_cups());
    settled.set_board(board);
    Add(rewards, 1, *settled.mutable_rewards());
    player.record.set_claimed_cup(board);
}

/// The player's rank in a cup, and the rewards that it brings.
struct CupStanding {
    CupStanding(Request& request, const Account& player, const Cup& cup, const std::string& board)
        : place(Boards::PlaceOf(request, board, player.Id())),
          players(std::max<int64_t>(Boards::Size(request, board), 1)) {
        for (auto& range : cup.rewardRanges) reached.push_back(HasReached(range, place, players));
        const auto hasReachedAny = [&](std::string_view type) {
            return std::ranges::any_of(cup.rewardRanges, [&](const Cup::RewardRange& range) {
                return range.type == type && HasReached(range, place, players);
            });
        };
        // The rewards for a rank and those for a top percentage of the players both include what everybody gets.
        const int promises = hasReachedAny(Cup::AbsolutePositionKey) + hasReachedAny(Cup::RelativePositionKey);
        for (size_t i = 0; i < reached.size(); ++i) {
            const Cup::RewardRange& range = cup.rewardRanges[i];
            if (reached[i]) Add(player, range.rewards, range.type == Cup::AllPlayersKey ? std::max(promises, 1) : 1);
        }
    }
    /// Returns the rewards without the lootboxes.
    protos::Rewards DirectRewards() const {
        protos::Rewards direct;
        direct.set_soft(rewards.soft());
        direct.set_hard(rewards.hard());
        for (auto& item : rewards.consumables()) {
            if (item.value() > 0) Protocol::Set(*direct.mutable_consumables(), item.key(), item.value());
        }
        return direct;
    }

    BoardPlace place;
    int64_t players;
    /// For each of the cup's reward ranges, whether the player has reached it.
    std::vector<bool> reached;
    protos::EventRewards rewards;

private:
    void Add(const Account& player, const Cup::Rewards& prize, int times) {
        rewards.set_soft(rewards.soft() + times * prize.currency.soft);
        rewards.set_hard(rewards.hard() + times * prize.currency.hard);
        for (auto& item : prize.consumables) {
            auto& entry = Protocol::At(*rewards.mutable_consumables(), player.ItemOfOwnTier(item.itemID));
            entry.set_value(entry.value() + times * int(item.amount));
        }
        for (auto& box : prize.lootboxes) {
            auto& entry = Protocol::At(*rewards.mutable_lootbox(), box.quality);
            entry.set_value(entry.value() + times * int(box.amount));
        }
    }
};

protos::GetPlayerPerfomanceResponse GetPerformance(Request& request, const protos::Response&) {
    protos::GetPlayerPerfomanceResponse reply;
    reply.mutable_rewards();
    const PlayersCup event(request, request.Player());
    if (!event.cup) return reply;
    const CupStanding standing(request, request.Player(), *event.cup, event.board);
    const bool ranked = standing.place.position > 0;
    reply.set_strato_cup_unique_id(event.cup->uniqueId);
    reply.set_score(standing.place.score);
    reply.set_absolute_position(ranked ? standing.place.position : -1);
    reply.set_relative_position(ranked ? double(standing.place.position) / double(standing.players) : -1);
    reply.set_claimed(HasClaimed(request.Player(), event.board));
    for (const bool reached : standing.reached) reply.add_achieved_rewards(reached);
    *reply.mutable_rewards() = standing.rewards;
    return reply;
}

protos::ClaimRewardsResponse ClaimCupRewards(Request& request, const protos::Response&) {
    Account& player = request.Player();
    const PlayersCup event(request, player);
    protos::ClaimRewardsResponse reply;
    reply.mutable_rewards();
    if (!event.cup || !event.cup->IsAvailableAndCanClaim() || HasClaimed(player, event.board)) {
        reply.set_error_code(Codes::BadRequest);
        return reply;
    }
    ChangeCups(player, [&](CupRecords& cups) { EraseIf(cups, [&](auto& cup) { return cup.board() == event.board; }); });
    const CupStanding standing(request, player, *event.cup, event.board);
    Close(player, event.board, standing.rewards);
    *reply.mutable_rewards() = standing.DirectRewards();
    player.Grant(reply.rewards());
    for (auto& boxes : standing.rewards.lootbox()) {
        for (int i = 0; i < boxes.value(); ++i) {
            protos::LootboxReward& box = *reply.add_lootbox_reward();
            box.set_quality(boxes.key());
            *box.mutable_rewards() = OpenLootbox(request.content, player, boxes.key());
        }
    }
    return reply;
}

/// Sends the rewards of a cup that is over to the inbox. If the player scored after they had got the rewards, the clock
/// was ahead at that time. Then they get what their final rank brings in addition.
void SendPrizes(Request& request, Account& player, const localserver::CupRecord& last) {
    const Cup* cup = request.content.configs.StratoCup().StratoCupConfig().cups.Find(last.name());
    const localserver::SettledCup* early = FindSettled(player, std::string(last.board()));
    if (!cup || (player.record.claimed_cup() == last.board() && !early)) return;
    constexpr int64_t LongAgo = 0, LongOver = 1;
    Neighbours::Compete(request, last.board(), CupRivals, LongAgo, LongOver, BestCupScore);
    CupStanding standing(request, player, *cup, last.board());
    if (early) Add(early->rewards(), -1, standing.rewards);
    Close(player, std::string(last.board()), standing.rewards);
    protos::Rewards rewards = standing.DirectRewards();
    for (auto& boxes : standing.rewards.lootbox()) {
        for (int i = 0; i < boxes.value(); ++i) {
            AddRewards(DrawLootbox(request.content, player, boxes.key()), rewards);
        }
    }
    if (rewards.ByteSizeLong() == 0) return;
    SendToInbox(player, "stratoCup", "stratoCupRewardsLetter", WithNewLooks(request.content, player, rewards));
}

protos::PlayerLeaderboard GetCupLeaderboard(Request& request, const protos::Response&) {
    const PlayersCup event(request, request.Player());
    protos::PlayerLeaderboard reply = DescribeBoard(request, event.board);
    // Games look for the player's row at this position. Players without points come after all others.
    if (event.cup && reply.player().position() == 0) {
        reply.mutable_player()->set_position(Boards::Size(request, event.board) + 1);
    }
    return reply;
}

int64_t PointsOf(const Cup::Points& points, std::string_view key) {
    const int64_t* value = points.Find(key);
    return value ? *value : 0;
}

/// Returns the points for items. A name without a tier, such as "missile_fast", counts for all tiers. If `once` is set,
/// each name counts at most once.
int64_t SumOf(const Cup::Points& points, const auto& counts, bool once) {
    int64_t sum = 0;
    for (auto& [name, value] : points) {
        int64_t amount = 0;
        for (auto& count : counts) {
            const std::string id(count.key());
            if (id == name || Consumable::RemoveTierFromId(id) == name) amount += once ? 1 : count.value();
        }
        sum += value * (once ? std::min<int64_t>(amount, 1) : amount);
    }
    return sum;
}

/// True if the player had the first kill of the match.
bool HasFirstKill(const protos::EndMatchArgs& report, const protos::PlayerEndMatchResult& result) {
    if (result.kill_log().empty()) return false;
    for (auto& team : report.teams()) {
        for (auto& other : team.players()) {
            if (!other.kill_log().empty() && other.kill_log(0).time() < result.kill_log(0).time()) return false;
        }
    }
    return true;
}

/// What a player did in a match.
struct Deeds {
    const protos::EndMatchArgs& report;
    const protos::PlayerEndMatchResult& result;
    bool won;
    int64_t experience;
};

int64_t CountGunKills(const Deeds& deeds) {
    return std::ranges::count(deeds.result.kill_log(), Engine::EnumName(Match::DamageType::MachineGun),
                              [](const protos::KillLog& kill) { return kill.damage_source_type(); });
}

/// Something in a match that cups can give points for.
struct CupScore {
    /// One of Cup::ScoreDisplayPriority.
    std::string_view name;
    int64_t (*count)(const Deeds& deeds);
};

constexpr CupScore GenericScores[]{
    {"Victories", [](const Deeds& deeds) { return int64_t(deeds.won); }},
    {"Xp", [](const Deeds& deeds) { return deeds.experience; }},
    {"Kills", [](const Deeds& deeds) { return int64_t(deeds.result.kills()); }},
    {"Objectives", [](const Deeds& deeds) { return int64_t(deeds.result.objectives()); }},
    {"FirstDowns", [](const Deeds& deeds) { return int64_t(HasFirstKill(deeds.report, deeds.result)); }},
    {"MatchesWithoutDeaths", [](const Deeds& deeds) { return int64_t(deeds.result.deaths() == 0); }},
    {"Assists", [](const Deeds& deeds) { return int64_t(deeds.result.assists()); }},
    {"KillsWithMachineGun", CountGunKills},
};
static_assert(std::ranges::is_permutation(GenericScores, Cup::ScoreDisplayPriority, {}, &CupScore::name,
                                          [](const char* name) { return std::string_view(name); }),
              "The game shows the scores in Cup::ScoreDisplayPriority, so each needs a line here");

}  // namespace

void NoteFirstStart(Request& request) {
    if (FirstStart(request) == 0) request.SetScore("cups", "first start", UnixNow());
}

void SettleCup(Request& request) {
    Account& player = request.Player();
    if (player.record.cups().empty() && !player.record.has_cup()) return;
    const PlayersCup current(request, player);
    // If the clock is behind, the player's cup isn't the current one, but it isn't over either.
    const bool wasAhead = WasClockAhead(player.record.clock(), 7 * Day);
    const auto isOver = [&](const localserver::CupRecord& cup) {
        return cup.board() != current.board && (cup.end() <= UnixNow() || wasAhead);
    };
    ChangeCups(player, [&](CupRecords& cups) {
        for (auto& cup : cups) {
            if (cup.board() == current.board) cup.set_end(current.claimEnd);
            if (isOver(cup)) SendPrizes(request, player, cup);
        }
        EraseIf(cups, isOver);
    });
}

int CountMatchForCup(Request& request, Account& player, const protos::EndMatchArgs& report,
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
    int64_t byMissile = 0;
    for (auto& kills : result.kill_by_missiles()) byMissile += kills.value();
    int64_t points = PointsOf(score->missilesFired, Cup::AnyMissileKey) * fired +
                     PointsOf(score->killByMissiles, Cup::AnyMissileKey) * byMissile;
    const Deeds deeds{report, result, won, experience};
    for (const CupScore& one : GenericScores) points += PointsOf(score->generic, one.name) * one.count(deeds);
    points += SumOf(score->missilesFired, result.consumables_used(), false);
    points += SumOf(score->killByMissiles, result.kill_by_missiles(), false);
    points += SumOf(score->wonWithCondition, result.won_with_condition(), true);
    points += SumOf(score->playedMatchWithCondition, result.played_match_with_condition(), true);
    if (points <= 0) return 0;
    ChangeCups(player, [&](CupRecords& cups) {
        if (std::ranges::count(cups, event.board, &localserver::CupRecord::board) > 0) return;
        localserver::CupRecord& cup = *cups.Add();
        cup.set_name(event.name);
        cup.set_board(event.board);
        cup.set_end(event.claimEnd);
    });
    Boards::AddScore(request, event.board, player.Id(), points);
    return int(points);
}

void AddCupRoutes(Routes& routes) {
    routes.Add("stratoCupHandler.getPlayerPerformance", GetPerformance);
    routes.Add("stratoCupHandler.claimRewards", ClaimCupRewards);
    routes.Add("leaderboardHandler.getStratoCupPlayerLeaderboard", GetCupLeaderboard);
}

}  // namespace Stratolance::Local
