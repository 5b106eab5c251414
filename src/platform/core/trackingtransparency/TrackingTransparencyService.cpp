/*
 * Asks the device once for the advertising id and the tracking limit, and derives the status from
 * both. The query runs on a worker thread, and its result is stored in the Answer that copies of
 * the service share. Handlers that subscribed while the status was pending are then called, and
 * later ones get the stored status at once.
 */
#include "platform/core/trackingtransparency/TrackingTransparencyService.h"

#include "engine/base/Text.h"
#include "engine/base/Uuid.h"
#include "engine/device/Device.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* AdvertisingSettingsClass = "riz.ovivididazorada.zeruvavo.PlatformIdentification";

struct AdvertisingSettings {
    std::string id;
    bool isTrackingLimited = false;
};

}  // namespace

TrackingTransparencyService::TrackingTransparencyService(PlatformThreading threading,
                                                         TrackingTransparencyOptions options) {
    // Set before the query starts, and kept if the device returns a blank id.
    answer->advertisementId = Engine::NilUuid;
    Resolve(answer, threading, std::move(options));
}

Engine::Task<> TrackingTransparencyService::Resolve(std::weak_ptr<Answer> answer, PlatformThreading threading,
                                                    TrackingTransparencyOptions options) {
    auto ask = [&device = Engine::Device::Current()] {
        return AdvertisingSettings{device.Get<std::string>(AdvertisingSettingsClass, "getAdId"),
                                   device.Get<bool>(AdvertisingSettingsClass, "getLimitedAdTrackingEnabled")};
    };
    const AdvertisingSettings settings = co_await threading.Dispatch(std::move(ask), ThreadType::Background);
    // Locked only after the wait, so a pending query doesn't keep the Answer alive. From here on,
    // it survives even if a handler destroys the last service.
    const auto alive = answer.lock();
    if (!alive) co_return;
    const bool hasId = !Engine::Trim(settings.id).empty();
    if (hasId) alive->advertisementId = settings.id;
    // A player with an id but limited tracking is Denied, though the id stays readable.
    alive->status =
        hasId && !settings.isTrackingLimited ? TrackingTransparencyStatus::Granted : TrackingTransparencyStatus::Denied;
    // The status is already set, so a handler that calls OnStatusResolved() is answered
    // immediately and not added to the event being raised.
    alive->resolved.Raise(alive->status);
    alive->resolved.Clear();
    if (options.AutoShowConsentPopup && alive->status != TrackingTransparencyStatus::Granted) {
        ShowConsentPopup(options.CustomStoryboardName);
    }
}

bool TrackingTransparencyService::ShowConsentPopup(const std::string& customStoryboardName) {
    return Engine::Device::Current().Get<bool>(AdvertisingSettingsClass, "showConsent", {customStoryboardName});
}

Engine::Subscription TrackingTransparencyService::OnStatusResolved(
    std::function<void(TrackingTransparencyStatus)> handler) const {
    if (Status() == TrackingTransparencyStatus::Pending) return answer->resolved.Subscribe(std::move(handler));
    handler(Status());
    return {};
}

}  // namespace Harrowen::Platform
