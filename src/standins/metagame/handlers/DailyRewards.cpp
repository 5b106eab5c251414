#include <map>

#include "data/economy/RewardsCalendarData.h"
#include "engine/base/Format.h"
#include "engine/base/Uuid.h"
#include "libs/clock/LocalTime.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Routes.h"
#include "store/daily-login-rewards/collect_track_reward_args.pb.h"
#include "store/daily-login-rewards/collect_track_reward_response.pb.h"
#include "store/daily-login-rewards/get_all_reward_tracks_response.pb.h"

#include <google/protobuf/empty.pb.h>

namespace Stratolance::Local {
namespace {

namespace Daily = protos::v1::daily;
using TrackConfig = Harrowen::DailyLoginRewards::DailyLoginRewardsConfig;

/// Returns a track from the configuration. Null if there is none with this id.
const TrackConfig* FindConfiguredTrack(const ServerContent& content, const std::string& trackId) {
    const auto found = std::ranges::find(content.rewardTracks, trackId, &TrackConfig::trackId);
    return found == content.rewardTracks.end() ? nullptr : &*found;
}

/// Returns true if a track can begin now: it is configured, and its end isn't over.
bool IsOffered(const ServerContent& content, const std::string& trackId) {
    const TrackConfig* configured = FindConfiguredTrack(content, trackId);
    if (!configured) return false;
    const auto end = Dravo::LocalTime::Parse(configured->expiresAt);
    return !end || end->ToUnixSeconds() > UnixNow();
}

/// Players pay for these tracks. They end some time after the purchase, not on a certain date.
bool IsBought(const Daily::RewardTrack& track) {
    return track.track_id().starts_with("premium");
}

/// Sets the track's end, its successor and its rule for missed days as they are in today's configuration.
void FollowConfiguration(const ServerContent& content, Daily::RewardTrack& track) {
    const TrackConfig* configured = FindConfiguredTrack(content, std::string(track.track_id()));
    if (!configured) return;
    const bool isStreak = configured->progressionType == TrackConfig::Progression::Streak;
    track.set_next_track_id(configured->nextTrackId);
    track.set_progression_type(isStreak ? Daily::STREAK : Daily::CUMULATIVE);
    track.set_can_collect_claimed_rewards_after_expiration(configured->allowClaimPendingRewardsAfterExpiration);
    track.clear_expiration_time();
    if (const auto end = Dravo::LocalTime::Parse(configured->expiresAt)) {
        track.mutable_expiration_time()->set_seconds(end->ToUnixSeconds());
    }
}

bool IsOver(const Daily::RewardTrack& track) {
    constexpr int64_t Tolerance = 60;  // seconds; the game may be collecting a reward right now
    return track.has_expiration_time() && track.expiration_time().seconds() + Tolerance <= UnixNow();
}

/// Number of seconds by which an operator may extend a calendar. If its end is later, it is a new event.
constexpr int64_t LongestExtension = 14 * Day;

/// Returns whether the configured calendar is still the event that the player knows, perhaps with a later end.
bool IsSameEvent(const ServerContent& content, const Daily::RewardTrack& track) {
    const TrackConfig* configured = FindConfiguredTrack(content, std::string(track.track_id()));
    if (!configured) return false;
    const auto end = Dravo::LocalTime::Parse(configured->expiresAt);
    return !end || end->ToUnixSeconds() - track.expiration_time().seconds() <= LongestExtension;
}

/// Makes the item one of the player's own tier. The metadata repeats its id.
void SetItem(const Account& player, std::string_view id, Engine::Json metadata, Daily::ProductItem& item) {
    item.set_id(player.ItemOfOwnTier(id));
    metadata["id"] = item.id();
    item.set_metadata(Engine::JsonText(metadata));
}

TrackConfig::Day DayWith(const Reward& reward) {
    TrackConfig::Day day{.currencies = reward.currency.newCurrencies};
    if (reward.currency.soft > 0) day.currencies[CurrencyType::Soft] = reward.currency.soft;
    if (reward.currency.hard > 0) day.currencies[CurrencyType::Hard] = reward.currency.hard;
    for (const RewardConsumable& item : reward.consumables) {
        day.items.push_back({item.itemId, {{"id", item.itemId}, {"type", "consumable"}, {"amount", item.amount}}});
    }
    return day;
}

/// Returns the days of a track by their numbers. For a calendar that is sold, these are the days that the shop
/// promises.
std::map<uint32_t, TrackConfig::Day> DaysOf(const TrackConfig* configured, const RewardsCalendarTrack* sold) {
    std::map<uint32_t, TrackConfig::Day> days;
    if (sold) {
        for (const Reward& reward : sold->rewards) days[uint32_t(days.size() + 1)] = DayWith(reward);
    } else {
        for (auto& [number, day] : configured->rewardsPerDay)
            days[Engine::ParseInteger<uint32_t>(number).value()] = day;
    }
    return days;
}

Daily::Content DescribeDay(const Account& player, const TrackConfig::Day& day) {
    Daily::Content content;
    for (auto& [name, amount] : day.currencies) {
        auto& currency = *content.add_currencies();
        currency.set_name(name);
        currency.set_amount(amount);
    }
    for (auto& described : day.items) {
        if (described.id.empty() || described.metadata.is_null()) continue;
        auto& item = *content.add_items();
        item.set_type(Engine::FromJson<TrackConfig::ItemFacts>(described.metadata).type);
        SetItem(player, described.id, described.metadata, item);
    }
    return content;
}

/// Replaces items that were chosen when the player had a lower tier.
void RaiseToTier(const Account& player, Daily::DailyReward& day) {
    for (auto& item : *day.mutable_rewards()->mutable_items()) {
        if (player.ItemOfOwnTier(item.id()) == item.id()) continue;
        SetItem(player, std::string(item.id()), Engine::ParseJson(item.metadata()), item);
    }
}

/// Makes the next reward available if its time has come. The one after it follows at midnight UTC.
void UnlockDays(Daily::RewardTrack& track) {
    int64_t next = track.next_claim_available_after().seconds();
    bool allCollected = true;
    for (auto& day : *track.mutable_daily_rewards()) {
        if (day.status() == Daily::LOCKED && next <= UnixNow()) {
            day.set_status(Daily::CLAIMED);
            next = NextMidnight();
        }
        allCollected = allCollected && day.status() == Daily::COLLECTED;
    }
    track.mutable_next_claim_available_after()->set_seconds(next);
    if (allCollected) track.set_reward_track_status(Daily::FULLY_COLLECTED);
}

protos::Rewards ContentsOf(const Daily::Content& content) {
    protos::Rewards rewards;
    for (auto& currency : content.currencies()) {
        AddRewards(SimpleRewardOffer{"currency", currency.name(), int(currency.amount())}.AsRewards(), rewards);
    }
    for (auto& item : content.items()) {
        const int amount = Engine::FromJson<TrackConfig::ItemFacts>(item.metadata()).amount;
        AddRewards(SimpleRewardOffer{item.type(), item.id(), amount}.AsRewards(), rewards);
    }
    return rewards;
}

/// Sends the rewards that the player could have collected to the inbox. If they have paid for the track, also those of
/// all later days. Call it when a track ends or starts again.
void SendRest(Account& player, Daily::RewardTrack& track) {
    protos::Rewards rest;
    for (auto& day : *track.mutable_daily_rewards()) {
        const bool isDue = day.status() == Daily::CLAIMED || (day.status() == Daily::LOCKED && IsBought(track));
        if (!isDue) continue;
        AddRewards(ContentsOf(day.rewards()), rest);
        day.set_status(Daily::COLLECTED);
    }
    if (rest.ByteSizeLong() == 0) return;
    if (IsBought(track)) {
        SendToInbox(player, "premiumCalendarTitle", "premiumCalendarTitle", rest, 365 * Day);
    } else {
        SendToInbox(player, "dailyRewardsTitle", "dailyRewardsTitle", rest);
    }
}

/// Starts a streak from its first day if the player missed a day.
void BreakMissedStreak(Account& player, Daily::RewardTrack& track) {
    const auto has = [&](Daily::DailyRewardStatus status) {
        return std::ranges::count(track.daily_rewards(), status, &Daily::DailyReward::status) > 0;
    };
    const bool isRunning = has(Daily::LOCKED) && (has(Daily::CLAIMED) || has(Daily::COLLECTED));
    const bool isMissed = track.next_claim_available_after().seconds() + Day <= UnixNow();
    if (track.progression_type() != Daily::STREAK || !isRunning || !isMissed) return;
    SendRest(player, track);
    for (auto& day : *track.mutable_daily_rewards()) {
        day.set_status(Daily::LOCKED);
        RaiseToTier(player, day);
    }
}

/// Starts the track with which a kind of calendar begins, unless the player has another calendar of this kind. The game
/// shows only one of each kind. If a track without a successor is complete, nothing follows it.
void StartUsualTrack(Request& request, std::string_view kind, const std::string& trackId) {
    int64_t firstReward = UnixNow();
    for (auto& track : request.Player().record.reward_tracks()) {
        if (!track.track_id().starts_with(kind) || IsOver(track)) continue;
        const bool isComplete = track.reward_track_status() == Daily::FULLY_COLLECTED;
        if (!isComplete || track.next_track_id().empty()) return;
        firstReward = std::max(firstReward, track.next_claim_available_after().seconds());
    }
    if (IsOffered(request.content, trackId)) StartRewardTrack(request, request.Player(), trackId, firstReward);
}

google::protobuf::RepeatedPtrField<Daily::RewardTrack>& TracksOf(Request& request) {
    Account& player = request.Player();
    auto& tracks = *player.record.mutable_reward_tracks();
    StartUsualTrack(request, "monthly", "monthly_pilot");
    StartUsualTrack(request, "event", "event_week");
    for (auto& track : tracks) {
        if (IsOver(track)) continue;
        BreakMissedStreak(player, track);
        UnlockDays(track);
    }
    return tracks;
}

Daily::GetAllRewardTracksResponse GetAllTracks(Request& request, const google::protobuf::Empty&) {
    Daily::GetAllRewardTracksResponse reply;
    for (auto& track : TracksOf(request)) {
        const bool isShown = track.reward_track_status() != Daily::FULLY_COLLECTED && !IsOver(track);
        if (isShown) *reply.add_reward_tracks() = track;
    }
    return reply;
}

Daily::CollectTrackRewardResponse CollectReward(Request& request, const Daily::CollectTrackRewardArgs& args) {
    for (auto& track : TracksOf(request)) {
        if (track.track_id() != args.track_id() || IsOver(track)) continue;
        for (auto& day : *track.mutable_daily_rewards()) {
            if (day.day() != args.day() || day.status() != Daily::CLAIMED) continue;
            day.set_status(Daily::COLLECTED);
            request.Player().Grant(ContentsOf(day.rewards()));
            Daily::CollectTrackRewardResponse reply;
            *reply.mutable_delivered_rewards() = day.rewards();
            UnlockDays(track);
            *reply.mutable_updated_reward_track() = track;
            const std::string next(track.next_track_id());
            if (track.reward_track_status() == Daily::FULLY_COLLECTED && IsOffered(request.content, next)) {
                StartRewardTrack(request, request.Player(), next, track.next_claim_available_after().seconds());
            }
            return reply;
        }
    }
    throw Refusal(Codes::BadRequest, "There is no reward to collect on track " + args.track_id());
}

}  // namespace

void StartRewardTrack(const Request& request, Account& player, const std::string& trackId, int64_t firstReward) {
    const TrackConfig* configured = FindConfiguredTrack(request.content, trackId);
    const RewardsCalendarTrack* sold = request.content.configs.RewardsCalendar().GetPremiumCalendarByID(trackId);
    if (!configured && !sold) throw Refusal(Codes::InvalidProduct, "There is no reward track " + trackId);
    auto& tracks = *player.record.mutable_reward_tracks();
    for (auto& old : tracks) {
        if (old.track_id() == trackId) SendRest(player, old);
    }
    EraseIf(tracks, [&](auto& old) { return old.track_id() == trackId; });

    Daily::RewardTrack& track = *tracks.Add();
    track.set_id(Engine::NewUuid());
    track.set_track_id(trackId);
    track.set_reward_track_status(Daily::IN_PROGRESS);
    track.mutable_next_claim_available_after()->set_seconds(firstReward);
    track.set_progression_type(Daily::CUMULATIVE);  // unless the configuration has another
    if (configured && !configured->metadata.is_null()) track.set_metadata(Engine::JsonText(configured->metadata));
    FollowConfiguration(request.content, track);
    if (sold && sold->activeDurationInSeconds > 0) {
        track.mutable_expiration_time()->set_seconds(UnixNow() + sold->activeDurationInSeconds);
    }
    for (auto& [number, content] : DaysOf(configured, sold)) {
        Daily::DailyReward& day = *track.add_daily_rewards();
        day.set_day(number);
        day.set_status(Daily::LOCKED);
        *day.mutable_rewards() = DescribeDay(player, content);
    }
}

void KeepRewardTracks(const ServerContent& content, Account& player, const PlayersClock& clock) {
    auto& tracks = *player.record.mutable_reward_tracks();
    for (auto& track : tracks) {
        // The game knows the rewards that can be collected already, and adds them by itself.
        for (auto& day : *track.mutable_daily_rewards()) {
            if (day.status() == Daily::LOCKED) RaiseToTier(player, day);
        }
        auto& next = *track.mutable_next_claim_available_after();
        next.set_seconds(std::min(next.seconds(), NextMidnight()));
        if (IsBought(track) && track.has_expiration_time()) {
            track.mutable_expiration_time()->set_seconds(clock.LaterEnd(track.expiration_time().seconds()));
        } else if (!IsBought(track) && (!IsOver(track) || IsSameEvent(content, track))) {
            FollowConfiguration(content, track);
        }
    }
    for (auto& track : tracks) {
        const bool isPaid = IsBought(track) || track.can_collect_claimed_rewards_after_expiration();
        if (IsOver(track) && isPaid) SendRest(player, track);
    }
    // A calendar goes on if the operator extends it even after its end, or if the clock was ahead. Without its record,
    // it would begin again.
    EraseIf(tracks, [&](auto& track) { return IsOver(track) && (IsBought(track) || !IsSameEvent(content, track)); });
}

void AddDailyRewardRoutes(Routes& routes) {
    routes.Add("dailyLoginRewardsHandler.getAllPlayerRewardTracks", GetAllTracks);
    routes.Add("dailyLoginRewardsHandler.collectTrackReward", CollectReward);
}

}  // namespace Stratolance::Local
