#include "protocol/account_match/base.pb.h"
#include "protocol/social/arms_race.pb.h"
#include "standins/metagame/Boards.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Lootboxes.h"
#include "standins/metagame/Neighbours.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

constexpr int64_t EventLength = Day / 3;
constexpr int EventsOfWeek = 21;

/// The arms race of a week, from Monday to Sunday. It has three inner events a day, one after the other.
struct RaceWeek {
    static constexpr int64_t FirstMonday = 4 * Day;  // 1970-01-05

    RaceWeek(const Request& request, const Account& player)
        : RaceWeek(request, player, (UnixNow() + player.record.arms_race_ahead() - FirstMonday) / (7 * Day)) {}
    RaceWeek(const Request& request, const Account& player, int64_t number) : number(number) {
        const protos::ArmsRaceConfig& config = request.content.armsRace;
        start = FirstMonday + number * 7 * Day - player.record.arms_race_ahead();
        event = int((UnixNow() - start) / EventLength);
        if (!config.enable() || config.arms_race_outer_events().empty()) return;
        outer = &config.arms_race_outer_events(int(number % config.arms_race_outer_events_size()));
        id = "race-" + std::to_string(number);
        board = "armsrace/" + id;
    }
    /// Returns the configuration of an inner event. Each day and each week begin with a different one, so that somebody
    /// who always plays at the same hour or on the same day gets to know them all.
    const protos::ArmsRaceInnerEventConfig& Inner(int index) const {
        return outer->arms_race_inner_events(int((number + index + index / 3) % outer->arms_race_inner_events_size()));
    }
    std::string InnerId(int number) const { return id + "-" + std::to_string(number); }

    int64_t End() const { return start + 7 * Day; }

    int64_t number = 0, start = 0;
    int event = 0;
    const protos::ArmsRaceOuterEventConfig* outer = nullptr;  // null if there is no race
    std::string id, board;
};

/// Adds the simulated players to the leaderboard, with their current scores.
void LetNeighboursRace(Request& request, const RaceWeek& week) {
    constexpr int64_t BestScore = 900;
    const int rivals = std::max(week.outer->bracket_size() - 1, 0);
    Neighbours::Compete(request, week.board, rivals, week.start, week.End(), BestScore);
}

/// Adds a reward of the race. If it is a lootbox, draws its contents.
void AddRaceReward(const Request& request, const Account& player, const protos::RewardConfig& reward,
                   protos::Rewards& rewards) {
    if (reward.type() != "lootbox") return AddRewards(RewardOf(reward), rewards);
    for (int i = 0; i < reward.amount(); ++i) AddRewards(DrawLootbox(request.content, player, reward.id()), rewards);
}

/// Adds the rewards of all milestones that the player has reached but not claimed, and marks them as claimed. Returns
/// the points for the week's score among them.
template <class Milestones, class Claimed>
int64_t AddUnclaimed(const Request& request, const Account& player, const Milestones& milestones, int64_t score,
                     Claimed& claimed, protos::Rewards& rewards) {
    int64_t points = 0;
    for (auto& milestone : milestones) {
        if (milestone.score() > score || std::ranges::find(claimed, milestone.score()) != claimed.end()) continue;
        claimed.Add(milestone.score());
        for (auto& one : milestone.rewards()) {
            if (one.type() == "milestoneScore") {
                points += one.amount();
            } else {
                AddRaceReward(request, player, one, rewards);
            }
        }
    }
    return points;
}

void AddRaceScore(Request& request, const Account& player, const RaceWeek& week, localserver::ArmsRaceRecord& race,
                  int64_t points) {
    race.set_score(race.score() + points);
    request.SetScore(week.board, player.Id(), race.score());
}

/// Adds the unclaimed rewards of all inner events before number `end`. Call it before you look at the week's milestones
/// and ranks, because points from inner events count for them.
void AddUnclaimedOfEvents(Request& request, const Account& player, const RaceWeek& week,
                          localserver::ArmsRaceRecord& race, int end, protos::Rewards& rewards) {
    int64_t points = 0;
    for (int i = 0; i < std::min(end, race.events_size()); ++i) {
        localserver::ArmsRaceEvent& event = *race.mutable_events(i);
        points += AddUnclaimed(request, player, week.Inner(i).milestone_rewards(), event.score(),
                               *event.mutable_claimed(), rewards);
    }
    if (points > 0) AddRaceScore(request, player, week, race, points);
}

void SendRaceRewards(const Request& request, Account& player, const protos::Rewards& rewards, const char* subtitle) {
    if (rewards.ByteSizeLong() == 0) return;
    const int64_t patience = int64_t(request.content.armsRace.inbox_expiration_hours()) * 3600;
    SendToInbox(player, "arms_race_title", subtitle, WithNewLooks(request.content, player, player.OfOwnTier(rewards)),
                patience);
}

/// If a new week has begun, sends the last week's rewards to the inbox: for the rank, and for milestones that the
/// player didn't claim.
void SettleRace(Request& request, Account& player, const RaceWeek& week) {
    localserver::ArmsRaceRecord& race = *player.record.mutable_arms_race();
    if (race.id() == week.id) return;
    if (race.id().starts_with("race-")) {
        const RaceWeek last(request, player, std::stoll(race.id().substr(5)));
        protos::Rewards rewards;
        AddUnclaimedOfEvents(request, player, last, race, EventsOfWeek, rewards);
        AddUnclaimed(request, player, last.outer->outer_event_milestone_rewards(), race.score(),
                     *race.mutable_claimed(), rewards);
        if (race.score() > 0 && !race.place_paid()) {
            race.set_place_paid(true);
            LetNeighboursRace(request, last);
            const int64_t place = Boards::PlaceOf(request, last.board, player.Id()).position;
            const auto* prize = place > 0 ? Protocol::Find(last.outer->ostrel_rewards(), int(place) - 1) : nullptr;
            if (prize) {
                for (auto& one : prize->value().rewards()) AddRaceReward(request, player, one, rewards);
            }
        }
        SendRaceRewards(request, player, rewards, "arms_race_ostrel_rewards");
    }
    localserver::ArmsRaceRecord& attic = *player.record.mutable_attic()->mutable_race();
    if (attic.id() == week.id) {
        race = attic;  // it was moved there while the clock was ahead
        return attic.Clear();
    }
    attic = race;
    race.Clear();
    race.set_id(week.id);
}

localserver::ArmsRaceRecord& RaceOf(Request& request, Account& player, const RaceWeek& week) {
    SettleRace(request, player, week);
    localserver::ArmsRaceRecord& race = *player.record.mutable_arms_race();
    while (race.events_size() < EventsOfWeek) race.add_events();
    return race;
}

/// Sends unclaimed rewards of earlier inner events to the inbox, because the game shows the milestones of the current
/// one only. Their points count for the week from the moment when the event ends, so call this before you use the
/// week's score.
void SettleInnerEvents(Request& request, Account& player, const RaceWeek& week) {
    protos::Rewards rewards;
    AddUnclaimedOfEvents(request, player, week, RaceOf(request, player, week), week.event, rewards);
    SendRaceRewards(request, player, rewards, "arms_race_event_rewards");
}

template <class Status, class Milestones, class Claimed>
void DescribeMilestones(const Milestones& milestones, int64_t score, const Claimed& claimed, Status& status) {
    for (auto& milestone : milestones) {
        if (milestone.score() > score) continue;
        Protocol::Set(status, milestone.score(), std::ranges::find(claimed, milestone.score()) != claimed.end());
    }
}

protos::GetArmsRaceEventsResponse GetEvents(Request& request, const protos::Response&) {
    protos::GetArmsRaceEventsResponse reply;
    *reply.mutable_arms_race_config() = request.content.armsRace;
    const RaceWeek week(request, request.Player());
    if (!week.outer) {
        reply.mutable_arms_race_config()->set_enable(false);
        return reply;
    }
    SettleInnerEvents(request, request.Player(), week);
    const localserver::ArmsRaceRecord& race = request.Player().record.arms_race();
    protos::OuterEventInfo& outer = *reply.add_outer_events();
    outer.set_outer_event_id(week.outer->event_id());
    outer.set_outer_event_unique_id(week.id);
    outer.set_outer_event_start_date(week.start);
    outer.set_outer_event_end_date(week.End());
    outer.set_score(race.score());
    outer.set_bracket_id(week.board);
    DescribeMilestones(week.outer->outer_event_milestone_rewards(), race.score(), race.claimed(),
                       *outer.mutable_milestones_claim_status());
    for (int event = 0; event < EventsOfWeek; ++event) {
        protos::InnerEventInfo& inner = *outer.add_inner_event_infos();
        inner.set_inner_event_id(week.Inner(event).inner_event_id());
        inner.set_inner_event_unique_id(week.InnerId(event));
        inner.set_inner_event_start_date(week.start + event * EventLength);
        inner.set_inner_event_end_date(week.start + (event + 1) * EventLength);
        inner.set_score(race.events(event).score());
        DescribeMilestones(week.Inner(event).milestone_rewards(), inner.score(), race.events(event).claimed(),
                           *inner.mutable_milestones_claim_status());
    }
    return reply;
}

/// Claims a milestone's rewards. Points for the week's score are reported as an item with the id "milestoneScore".
protos::ClaimArmsRaceMilestoneResponse ClaimMilestone(Request& request,
                                                      const protos::ClaimArmsRaceMilestoneArgs& args) {
    Account& player = request.Player();
    const RaceWeek week(request, player);
    if (!week.outer) throw Refusal(Codes::BadRequest, "There is no race");
    localserver::ArmsRaceRecord& race = RaceOf(request, player, week);
    protos::ClaimArmsRaceMilestoneResponse reply;
    protos::Rewards& rewards = *reply.mutable_rewards();  // games expect it in every reply
    // The race ended a moment before the claim. The rewards are in the inbox.
    if (args.outer_event_unique_id() == RaceWeek(request, player, week.number - 1).id) return reply;
    if (args.outer_event_unique_id() != week.id) throw Refusal(Codes::BadRequest, "The race is over");
    int event = 0;
    while (event < EventsOfWeek && week.InnerId(event) != args.inner_event_unique_id()) ++event;
    const bool isOuter = args.inner_event_unique_id().empty();
    if (!isOuter && event == EventsOfWeek) throw Refusal(Codes::BadRequest, "There is no such inner event");
    if (isOuter) SettleInnerEvents(request, player, week);
    auto& claimed = isOuter ? *race.mutable_claimed() : *race.mutable_events(event)->mutable_claimed();
    const auto& milestones =
        isOuter ? week.outer->outer_event_milestone_rewards() : week.Inner(event).milestone_rewards();
    const int64_t score = isOuter ? race.score() : race.events(event).score();
    auto milestone = std::ranges::find(milestones, args.milestone_score(), &protos::MilestoneRewardConfig::score);
    const bool isClaimed = std::ranges::find(claimed, args.milestone_score()) != claimed.end();
    // The event ended a moment before the claim. The rewards are in the inbox.
    if (!isOuter && event < week.event && isClaimed) return reply;
    if (milestone == milestones.end() || milestone->score() > score || isClaimed) {
        throw Refusal(Codes::BadRequest, "There is nothing to claim at that score");
    }
    claimed.Add(milestone->score());

    int64_t points = 0;
    for (auto& one : milestone->rewards()) {
        if (one.type() == "lootbox") {
            for (int i = 0; i < one.amount(); ++i) {
                protos::ArmsRaceLootboxReward& box = *reply.add_lootbox_reward();
                box.set_quality(one.id());
                *box.mutable_rewards() = OpenLootbox(request.content, player, one.id());
            }
        } else if (one.type() == "milestoneScore") {
            points += one.amount();
        } else {
            AddRewards(RewardOf(one), rewards);
        }
    }
    rewards = player.OfOwnTier(rewards);
    player.Grant(rewards);
    if (points > 0) {
        AddRaceScore(request, player, week, race, points);
        Protocol::Set(*rewards.mutable_consumables(), "milestoneScore", int(points));
    }
    return reply;
}

protos::PlayerLeaderboard GetRaceLeaderboard(Request& request, const protos::GetArmsRaceLeaderboardArgs&) {
    const RaceWeek week(request, request.Player());
    if (week.outer) {
        SettleInnerEvents(request, request.Player(), week);
        LetNeighboursRace(request, week);
        Boards::AddScore(request, week.board, request.Player().Id(), 0);
    }
    return DescribeBoard(request, week.board);
}

}  // namespace

void SettleArmsRace(Request& request) {
    const RaceWeek week(request, request.Player());
    if (week.outer) SettleInnerEvents(request, request.Player(), week);
}

void GoAheadInArmsRace(Account& player, ArmsRaceStep step) {
    const int64_t seconds = step == ArmsRaceStep::InnerEvent ? EventLength : 7 * Day;
    player.record.set_arms_race_ahead(player.record.arms_race_ahead() + seconds);
}

protos::Rewards RewardOf(const protos::RewardConfig& config) {
    return SimpleRewardOffer::Of(config).AsRewards();
}

void CountForArmsRace(Request& request, Account& player, const std::string& action, double amount) {
    const RaceWeek week(request, player);
    if (!week.outer || amount <= 0) return;
    const double points = double(Protocol::ValueOf(week.Inner(week.event).score_actions(), action));
    const double divider = std::max(Protocol::ValueOf(week.outer->action_score_divider(), action), 1);
    if (points <= 0) return;
    localserver::ArmsRaceEvent& event = *RaceOf(request, player, week).mutable_events(week.event);
    event.set_score(int64_t(double(event.score()) + amount / divider * points));
}

void AddArmsRaceRoutes(Routes& routes) {
    routes.Add("armsRaceHandler.getArmsRaceEvents", GetEvents);
    routes.Add("armsRaceHandler.claimMilestone", ClaimMilestone);
    routes.Add("leaderboardHandler.getArmsRacePlayerLeaderboard", GetRaceLeaderboard);
}

}  // namespace Stratolance::Local
