#include "data/store/AdsData.h"
#include "metagame/ads/MetagameAdsRequestor.h"
#include "metagame/player/MetagamePlayerRequestor.h"
#include "screens/store/MoneyScreenTest.h"
#include "screens/store/ads/AdPlacements.h"
#include "screens/store/ads/AdsLimiter.h"
#include "screens/store/ads/VideoAdsMediation.h"
#include "standins/videos/LocalVideos.h"

using namespace Stratolance;

namespace {

class VideoAdsTest : public MoneyScreenTest {
protected:
    VideoAdsTest() {
        // A plus stands for a reward and a minus for a failure, so "-+" means one failed video
        // followed by a rewarded one.
        subscriptions += placement.OnSuccess.Subscribe([this] { outcomes += "+"; });
        subscriptions += placement.OnFail.Subscribe([this](const std::string&) { outcomes += "-"; });
    }
    VideoCard& Card() { return *world.FindFirst<VideoCard>(); }

    HardCurrencyAdPlacement placement;
    std::string outcomes;
    VideoAdsMediation ads;
    // Declared last and therefore destroyed first, while the placement and the string that the
    // callbacks use still exist.
    Engine::Subscriptions subscriptions;
};

TEST_F(VideoAdsTest, OffersVideosOnlyIfTheDeviceHasThem) {
    // No LocalVideos object exists in this test, so the device has nothing to play and showing a
    // video fails at once.
    ads.Initialize(configs, *caches.player, {});
    Run(5);
    EXPECT_FALSE(ads.HasVideoAvailable(placement));
    ads.ShowVideo(placement);
    EXPECT_EQ(outcomes, "-");
}

TEST_F(VideoAdsTest, RewardsOnlyVideosWatchedToTheEnd) {
    LocalVideos videos;
    bool consented = false;
    // Consent is asked for through a callback and may come later. Until it returns true, the
    // mediation stays uninitialized.
    ads.Initialize(configs, *caches.player, {[&] { return consented; }});
    Run(5);
    EXPECT_FALSE(ads.IsInitialized());
    consented = true;
    Support::RunUntil(world, [&] { return ads.IsInitialized(); });

    ads.ShowVideo(placement);
    Run(100);
    // Closed before the end, so there is no reward.
    Card().Close();
    EXPECT_EQ(outcomes, "-");
    Run(2);
    ads.ShowVideo(placement);
    ads.ShowVideo(placement);  // Has no effect, because a video is already playing.
    // Converts the video's length to frames of 0.02 seconds, with five to spare: 10 seconds would
    // give about 505 frames.
    Run(int(LocalVideosData::Data().seconds / 0.02f) + 5);
    // Reaching the end isn't enough. The reward comes when the player closes the card.
    EXPECT_EQ(outcomes, "-");
    Card().Close();
    EXPECT_EQ(outcomes, "-+");
}

TEST_F(VideoAdsTest, LimitsTheNumberOfVideosPerDay) {
    AdsLimiter limiter(*requestors.ads, configs);
    // Nothing may be watched until the server has told how many videos were already seen.
    EXPECT_FALSE(limiter.IsPossibleToWatchAds("HardCurrency"));
    limiter.RequestWatchedAds();
    Support::RunUntil(world, [&] { return limiter.IsPossibleToWatchAds("HardCurrency"); });
    EXPECT_FALSE(limiter.IsPossibleToWatchAds("Elsewhere"));

    int refused = 0;
    const int most = configs.AdsData().GetAdsLimitByPlacement("HardCurrency").watchedAdsLimit;
    // Runs once more than the limit allows. With a limit of 3, the limiter permits rounds 0 to 2
    // and refuses round 3, but the request is sent in all four, so the server has to refuse the
    // last one.
    for (int i = 0; i <= most; ++i) {
        EXPECT_EQ(limiter.IsPossibleToWatchAds("HardCurrency"), i < most);
        if (i < most) limiter.IncrementWatchedAds("HardCurrency");
        bool answered = false;
        requestors.player->IncreaseHardCurrencyWithAds(
            5, "HardCurrency", [&] { answered = true; },
            [&](auto&) {
                ++refused;
                answered = true;
            });
        Support::RunUntil(world, [&] { return answered; });
    }
    EXPECT_EQ(refused, 1);  // The server counts independently.
}

}  // namespace
