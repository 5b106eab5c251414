/*
 * Checks how the client loads login reward calendars, collects a day's reward and finds out that
 * another day has come. The server's calendars are kept in client.dailyRewards, and a test may
 * change them between two fetches. Running the world lets the client fetch them and fill the
 * cache, which is then asked for tracks and for the number of claimable rewards.
 */
#include "metagame/Support.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardRequestor.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardsCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "store/daily-login-rewards/collect_track_reward_response.pb.h"
#include "store/daily-login-rewards/get_all_reward_tracks_response.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;
namespace Daily = protos::v1::daily;

namespace {

/// Returns a calendar whose first day can be claimed.
Daily::RewardTrack Calendar(const std::string& trackId, int days) {
    Daily::RewardTrack track;
    track.set_track_id(trackId);
    track.set_reward_track_status(Daily::IN_PROGRESS);
    track.set_progression_type(Daily::CUMULATIVE);
    // Calling the accessor is enough to make the field present, with a time of zero. That time is
    // long past, so it does not hold back a claim.
    track.mutable_next_claim_available_after();
    for (int day = 1; day <= days; ++day) {
        auto& reward = *track.add_daily_rewards();
        reward.set_day(uint32_t(day));
        // CLAIMED is the state of a day whose reward is waiting to be collected, and the cache
        // counts it as claimable. A day that has been taken is COLLECTED.
        reward.set_status(day == 1 ? Daily::CLAIMED : Daily::LOCKED);
        auto& currency = *reward.mutable_rewards()->add_currencies();
        currency.set_name("hard");
        currency.set_amount(5);
    }
    return track;
}

}  // namespace

using DailyRewardsTest = MetagameTest;

TEST_F(DailyRewardsTest, ClaimsADayOnceAndThenStartsTheNextCalendar) {
    client.dailyRewards.add_reward_tracks()->CopyFrom(Calendar("monthly_1", 1));
    client.dailyRewards.mutable_reward_tracks(0)->set_next_track_id("monthly_2");
    client.dailyRewards.add_reward_tracks()->CopyFrom(Calendar("premium_1", 3));
    // This calendar expired a second ago, so it is left out and its waiting first day is not
    // counted. Only the monthly reward remains.
    client.dailyRewards.mutable_reward_tracks(1)->mutable_expiration_time()->set_seconds(Now - 1);
    world.RunFor(11);
    const MetagameDailyLoginRewardsCache& cache = *caches.dailyLoginRewards;
    ASSERT_TRUE(cache.GetMonthlyTrack());
    EXPECT_THAT(cache.GetPremiumTracks(), IsEmpty());
    EXPECT_EQ(cache.GetClaimableRewardsCount(), 1);

    requestors.dailyLoginReward->CollectRewardFromTrack("monthly_1", success, failure);
    requestors.dailyLoginReward->CollectRewardFromTrack("monthly_1", success, failure);
    // The reward is paid before the server answers. The second call neither pays another 5 nor
    // sends a request, and its caller is not told of a success.
    EXPECT_EQ(caches.player->HardCurrency(), 5);
    EXPECT_THAT(client.Routes(), ElementsAre("metagame.dailyLoginRewardsHandler.collectTrackReward"));
    Daily::CollectTrackRewardResponse reply;
    *reply.mutable_updated_reward_track() = Calendar("monthly_1", 1);
    Answer(reply);
    world.RunFor(0.1);
    EXPECT_EQ(successes, 1);
}

TEST_F(DailyRewardsTest, RetriesAfterAnInvalidCalendar) {
    client.dailyRewards.add_reward_tracks()->CopyFrom(Calendar("event_1", 2));
    // A calendar without a status is not accepted into the cache. It appears only after the status
    // is back and the tracks were requested again.
    client.dailyRewards.mutable_reward_tracks(0)->clear_reward_track_status();
    world.RunFor(11);
    EXPECT_FALSE(caches.dailyLoginRewards->GetEventTrack());
    client.dailyRewards.mutable_reward_tracks(0)->set_reward_track_status(Daily::IN_PROGRESS);
    requestors.dailyLoginReward->GetActiveTracks();
    world.RunFor(3);
    EXPECT_TRUE(caches.dailyLoginRewards->GetEventTrack());
}

TEST_F(DailyRewardsTest, FetchesTheCalendarsOnceADay) {
    auto& track = *client.dailyRewards.add_reward_tracks();
    track = Calendar("monthly_1", 2);
    track.mutable_daily_rewards(0)->set_status(Daily::COLLECTED);
    track.mutable_next_claim_available_after()->set_seconds(Now);
    SetTime(Now + 20);
    world.RunFor(11);
    // The server unlocks the second day now, but the client has already fetched today. Its count
    // therefore stays at zero until the next fetch.
    track.mutable_daily_rewards(1)->set_status(Daily::CLAIMED);
    SetTime(Now + 70);
    world.RunFor(5);
    EXPECT_EQ(caches.dailyLoginRewards->GetClaimableRewardsCount(), 0);
    // A day after the claim time, five seconds are still too early for a new fetch, while twenty
    // are enough. The margin allows for clocks that differ.
    SetTime(Now + 86400 + 5);
    world.RunFor(5);
    EXPECT_EQ(caches.dailyLoginRewards->GetClaimableRewardsCount(), 0) << "it may not be midnight on the server yet";
    SetTime(Now + 86400 + 20);
    world.RunFor(5);
    EXPECT_EQ(caches.dailyLoginRewards->GetClaimableRewardsCount(), 1);
}
