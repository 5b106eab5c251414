/*
 * Rewards players for watched videos with hard currency, energy or a shorter wait for a lootbox.
 * The limits come from the ads configuration, and the player's record has a count for each
 * placement. The three rewards share CountVideo, which tests the limit and then raises the count.
 * WatchedAt decides whether a stored count is still in force.
 */
#include "data/store/AdsData.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/ads_placement.pb.h"
#include "protocol/economy/get_watched_ads.pb.h"
#include "protocol/economy/use_ads_time_skip.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

constexpr const char* LootboxPlacement = "LootboxAdPlacement";

/// Returns how many videos the player has watched. The count starts anew when its time is over.
protos::AdsLimitInfo WatchedAt(const Request& request, const Account& player, const std::string& placement) {
    protos::AdsLimitInfo info = Protocol::ValueOf(player.record.watched_ads(), placement);
    const AdsLimit limit = request.content.configs.AdsData().GetAdsLimitByPlacement(placement);
    const int64_t next = UnixNow() + limit.timeToResetCountInMinutes * 60;
    // The second condition drops an end that is more than one full period ahead, as after a clock
    // was set back or the period was shortened. With a period of 60 minutes, an end 90 minutes
    // ahead starts a new count.
    if (info.expiration_time() > UnixNow() && info.expiration_time() <= next) return info;
    // Changes just the returned copy. The new period reaches the record when CountVideo stores it.
    info.set_ads_count(0);
    info.set_expiration_time(next);
    return info;
}

protos::AdsWatchedResponse GetWatchedAds(Request& request, const protos::Response&) {
    protos::AdsWatchedResponse reply;
    for (auto& [placement, limit] : request.content.configs.AdsData().Config().adsLimits) {
        Protocol::Set(*reply.mutable_ads_limit_info(), placement, WatchedAt(request, request.Player(), placement));
    }
    return reply;
}

int VideosLeftAt(const Request& request, const Account& player, const std::string& placement) {
    const AdsLimit limit = request.content.configs.AdsData().GetAdsLimitByPlacement(placement);
    // If the limit was lowered to 3 after 5 videos, this gives 0 and not -2. CountVideo relies on
    // that, because it compares with 0.
    return limit.enabled ? std::max(limit.watchedAdsLimit - WatchedAt(request, player, placement).ads_count(), 0) : 0;
}

/// Counts a watched video and returns the amount of its reward. Throws a Refusal if the player has reached the limit.
int CountVideo(Request& request, const std::string& placement) {
    if (VideosLeftAt(request, request.Player(), placement) == 0) {
        throw Refusal(Codes::BadRequest, "No more videos for " + placement);
    }
    protos::AdsLimitInfo info = WatchedAt(request, request.Player(), placement);
    info.set_ads_count(info.ads_count() + 1);
    Protocol::Set(*request.Player().record.mutable_watched_ads(), placement, info);
    return request.content.configs.AdsData().GetAdsLimitByPlacement(placement).rewardCount;
}

protos::Response IncreaseHardCurrency(Request& request, const protos::AdsPlacementArgs& args) {
    // CountVideo runs before Credit, so a Refusal leaves the balance as it was.
    request.Player().Credit(CurrencyType::Hard, CountVideo(request, args.placement()));
    return {};
}

protos::Response IncreaseEnergy(Request& request, const protos::AdsPlacementArgs& args) {
    const int charges = CountVideo(request, args.placement());
    Account& player = request.Player();
    protos::Energy& energy = *player.player.mutable_player_energy();
    const auto present = energy.charges();
    // Fills up to the maximum, but takes nothing from a player who has more. With a maximum of 10,
    // 8 + 3 charges become 10, while 12 stay 12.
    energy.set_charges(
        std::max<decltype(present)>(present, std::min<decltype(present)>(present + charges, player.MaxCharges())));
    return {};
}

protos::AdsTimeSkipResult SkipTime(Request& request, const protos::AdsTimeSkipParams& args) {
    Account& player = request.Player();
    protos::AdsTimeSkipResult result;
    protos::PendingDelivery* delivery = player.FindDelivery(args.item_id());
    const auto& boxes = player.player.lootboxes();
    const auto box = std::ranges::find_if(boxes, [&](auto& one) { return one.lootbox_id() == args.item_id(); });
    // Tests the limit here too, so that the player gets an error in the result and not the Refusal
    // of CountVideo.
    if (!delivery || box == boxes.end() || delivery->amount_of_ads_skip() <= 0 ||
        VideosLeftForLootboxes(request, player) == 0) {
        result.set_error("no_skips_available");
        return result;
    }
    CountVideo(request, LootboxPlacement);
    delivery->set_amount_of_ads_skip(delivery->amount_of_ads_skip() - 1);
    const int minutes = request.content.configs.AdsData().GetMinutesToSkipByLootboxQuality(box->quality());
    // Subtracts seconds and stops at 0: 1200 less 30 minutes would be -600.
    delivery->set_deliver_time(std::max<int64_t>(delivery->deliver_time() - minutes * 60, 0));
    result.set_success(true);
    return result;
}

}  // namespace

int VideosLeftForLootboxes(const Request& request, const Account& player) {
    return VideosLeftAt(request, player, LootboxPlacement);
}

void AddAdsRoutes(Routes& routes) {
    routes.Add("adsHandler.getWatchedAdsData", GetWatchedAds);
    routes.Add("playerHandler.increaseHardCurrencyWithAds", IncreaseHardCurrency);
    routes.Add("energyHandler.increaseEnergyWithAds", IncreaseEnergy);
    routes.Add("lootboxHandler.skipTimeWithAds", SkipTime);
}

}  // namespace Stratolance::Local
