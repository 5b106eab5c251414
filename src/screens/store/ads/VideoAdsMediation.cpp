/*
 * Connects the game's ad placements to the video provider of the device, which is reached by
 * method names and JSON through Engine::Device. Initialize waits for its conditions and then
 * passes the provider its options and a listener. ShowVideo remembers the placement and starts the
 * video; the provider's events come back through HandleVideoEvent, which sends analytics and
 * finally tells the placement how the video ended. The flags isShowing and isRewardAvailable carry
 * the state between these two methods.
 */
#include "screens/store/ads/VideoAdsMediation.h"

#include "analytics/AnalyticsEvent.h"
#include "data/RemoteConfigCollection.h"
#include "data/store/AdsData.h"
#include "engine/device/MachineInfo.h"
#include "libs/analytics/Analytics.h"
#include "libs/clock/AppDateTime.h"
#include "libs/installation/GDPRHelper.h"
#include "libs/logging/Logger.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "screens/store/ads/AdPlacements.h"

namespace Stratolance {
namespace {

/// True once the provider has reported that it is initialized.
const Engine::WorldLocal<bool> videosInitialized;

// Returns a fact as text: strings as they are, other values in their JSON form, so the boolean
// false becomes "false". Facts that aren't an object, or that lack the key, give an empty string.
std::string FactOfVideo(const Engine::Json& facts, const char* key) {
    const auto found = facts.is_object() ? facts.find(key) : facts.end();
    if (!facts.is_object() || found == facts.end()) return {};
    return found->is_string() ? found->get<std::string>() : found->dump();
}

// Builds an event from the facts the provider sent. Each pair holds the parameter's name in
// analytics and then the provider's name for it, and parameters without a value are left out.
AnalyticsEvent VideoEvent(const char* id, const Engine::Json& facts) {
    AnalyticsEvent event = MakeVideoEvent(id);
    const std::pair<const char*, const char*> known[] = {{"placement", "placement"},
                                                         {"provider", "adNetwork"},
                                                         {"provider_placement_id", "instanceId"},
                                                         {"provider_placement", "instanceName"}};
    for (auto& [parameter, fact] : known) {
        if (const std::string value = FactOfVideo(facts, fact); !value.empty()) event(parameter, value);
    }
    return event;
}

}  // namespace

Engine::Json VideoAdsMediation::Call(std::string_view method, const std::vector<Engine::Json>& arguments,
                                     const Engine::DeviceListener& listener) {
    return Engine::Device::Current().Call(VideoAdsSettings::Data().deviceClass, method, arguments, listener);
}

void VideoAdsMediation::Initialize(const RemoteConfigCollection& configs, const MetagamePlayerCache& player,
                                   Dependencies dependencies) {
    // The order of the two conditions matters: while videos are switched off, started stays false,
    // so a later call can still start the provider.
    if (!configs.AdsData().Config().enabled || std::exchange(started, true)) return;
    WaitForDependenciesAndInitialize(configs, player, std::move(dependencies));
}

Engine::Task<> VideoAdsMediation::WaitForDependenciesAndInitialize(const RemoteConfigCollection& configs,
                                                                   const MetagamePlayerCache& player,
                                                                   Dependencies dependencies) {
    // Conditions are awaited one after another and asked again every 0.2 seconds. One that has
    // been true isn't asked again. Both configs and player are references used after the wait, so
    // they must outlive it; the dependencies are held by value.
    for (auto& ready : dependencies) {
        while (!ready()) co_await Engine::Delay(Engine::TimeSpan::FromSeconds(0.2));
    }
    const AdsConfig& ads = configs.AdsData().Config();
    // Read after the wait, because the player may have answered the question about consent in the
    // meantime.
    const Dravo::ConsentStatus status = Dravo::GDPRHelper::GetCurrentConsentStatus();
    const bool consent =
        status == Dravo::ConsentStatus::ConsentNotApplicable || status == Dravo::ConsentStatus::ConsentGranted;
    const Engine::Json options = {
        {"appKey", ads.appKey.empty() ? VideoAdsSettings::Data().defaultAppKey : ads.appKey},
        {"consent", consent},
        {"userId", Dravo::Analytics::FirstInstallId()},
        {"debugLog", ads.enableDebugLog},
        {"trackNetworkState", ads.shouldTrackNetworkState},
        {"adQuality", ads.shouldInitializeAdQuality},
        {"segment",
         {{"isPaying", player.IsPayingUser() ? 1 : 0},
          {"level", player.Tier()},
          {"dsi", std::to_string((AppDateTime::UtcNow() - player.CreatedAt()).Days())},
          {"deviceTotalMemory", std::to_string(Engine::MachineInfo::Get().memoryMegabytes)},
          {"deviceAvailableMemory", std::to_string(Engine::MachineInfo::AvailableMegabytes())}}}};
    // The provider keeps reporting for as long as it runs, so the listener checks that this object
    // still exists. An event without arguments is handled with null facts, which FactOfVideo reads
    // as empty strings.
    const auto listener = [this, self = Engine::Ref(this)](std::string_view method,
                                                           const std::vector<Engine::Json>& arguments) {
        if (self) HandleVideoEvent(method, arguments.empty() ? Engine::Json() : arguments[0]);
        return Engine::Json();
    };
    Call("initialize", {options}, listener);
}

bool VideoAdsMediation::IsInitialized() const {
    return *videosInitialized;
}

void VideoAdsMediation::SetApplicationPaused(bool pause) {
    // Before initialization the provider isn't told about pauses.
    if (IsInitialized()) Call("setApplicationPaused", {pause});
}

bool VideoAdsMediation::HasVideoAvailable(const IAdsPlacement& placement) const {
    const Engine::Json answer = Call("isVideoAvailable", {placement.GetName()});
    // An answer that isn't a boolean counts as no video.
    return answer.is_boolean() && answer.get<bool>();
}

void VideoAdsMediation::ShowVideo(IAdsPlacement& placement) {
    // There is room for one placement in shown, so a call during a video is ignored and none of
    // the new placement's Handle functions is called.
    if (isShowing) return;
    // The provider is asked for a video only once it is initialized. On failure the method returns
    // before it changes any state, so the next call can try again.
    if (!IsInitialized() || !HasVideoAvailable(placement)) {
        Logger::LogError(IsInitialized()
                             ? "There are no Ads to be shown for Placement " + placement.GetName() + " at this moment"
                             : "Rewarded videos are not available: their provider is not initialized");
        return placement.HandleFailureBeforeDisplay();
    }
    // The state is set before the call, so that it is in place if the provider reports an event at
    // once. Clearing isRewardAvailable keeps a reward reported after an earlier video had closed
    // from counting for this one.
    shown = Engine::Ref<IAdsPlacement>(&placement);
    isShowing = true;
    isRewardAvailable = false;
    Call("showVideo", {placement.GetName()});
}

void VideoAdsMediation::HandleVideoEvent(std::string_view method, const Engine::Json& facts) {
    if (method == "onInitialized") {
        *videosInitialized = true;
        // Listeners are told here too, because ShowVideo refuses all videos until this moment.
        OnAvailabilityChanged();
    } else if (method == "onAvailabilityChanged") {
        // Only an explicit false counts as a failure. If the fact is missing, the text is empty
        // and the event is sent as a success.
        if (FactOfVideo(facts, "available") == "false") {
            MakeVideoEvent("ads:cache-fail")("error", "rewarded video unavailable").Send();
        } else {
            MakeVideoEvent("ads:cache-success").Send();
        }
        OnAvailabilityChanged();
    } else if (method == "onClicked") {
        MakeVideoEvent("ads:view-click")("placement", FactOfVideo(facts, "placement"))(
            "rewardName", FactOfVideo(facts, "rewardName"))("rewardAmount", FactOfVideo(facts, "rewardAmount"))
            .Send();
    } else if (method == "onOpened") {
        MakeVideoEvent("ads:impression").Send();
    } else if (method == "onImpression") {
        VideoEvent("ads:view-start", facts)("revenue", FactOfVideo(facts, "revenue")).Send();
    } else if (method == "onRewarded") {
        // The reward is only noted here. The placement hears of it when the video closes, so that
        // the game doesn't react while the video still covers it.
        isRewardAvailable = true;
        VideoEvent("ads:view-reward", facts).Send();
    } else if (method == "onClosed" || method == "onShowFailed") {
        // Taking the flag also clears it. A video that closes with the flag set ends in
        // HandleSuccess, one that closes without it in HandleExitedBeforeFinishing, and a failed
        // one in HandleFailureAfterDisplay whatever the flag says.
        const bool closed = method == "onClosed", rewarded = std::exchange(isRewardAvailable, false);
        if (closed) {
            MakeVideoEvent("ads:view-close").Send();
        } else {
            MakeVideoEvent("ads:display-failed")("provider_placement_id", FactOfVideo(facts, "instanceId"))(
                "error", FactOfVideo(facts, "error"))
                .Send();
        }
        // Both isShowing and shown are cleared before the placement is called, so its handler may
        // start the next video right away. They are also cleared if the placement has been
        // destroyed, or no further video could be shown.
        isShowing = false;
        const Engine::Ref<IAdsPlacement> placement = std::exchange(shown, {});
        if (!placement) return;
        if (!closed) return placement->HandleFailureAfterDisplay();
        rewarded ? placement->HandleSuccess() : placement->HandleExitedBeforeFinishing();
    }
}

}  // namespace Stratolance
