#include "platform/services/popups/PopupOffers.h"

#include "platform/services/popups/IWebViewController.h"

namespace Harrowen::Platform {
namespace {

Popups::PopupOffersAnalyticsHandler Started(std::shared_ptr<IAnalytics> analytics) {
    Popups::PopupOffersAnalyticsHandler handler(std::move(analytics));
    handler.SendStartInitEvent();
    return handler;
}

std::string LanguageOf(const PlatformDeviceInfo& device) {
    const std::string& language = device.Region().LanguageCode;
    return language.empty() ? "en" : language;
}

}  // namespace

PopupOffers::PopupOffers(Services needs, const LiveOpsOptions& liveOps, PopupOffersOptions options)
    : services(std::move(needs)),
      analytics(Started(services.Analytics)),
      tool({std::move(options),
            {liveOps.GameId, services.Identification.Player().AccountId()},
            LanguageOf(services.DeviceInfo),
            services.DeviceInfo.System()},
           {services.Networking, services.Logger.Extend("[PopupOffers]"), services.Threading, analytics, *services.View,
            services.Purchases}) {
    analytics.SendFinishInitEvent({});
    RetryPopupRendering();
}

void PopupOffers::RetryPopupRendering() {
    tool.RetryPopups();
    services.Threading.DispatchAfter(
        RetryPopupRenderingTimeSeconds * 1000, [this] { RetryPopupRendering(); }, ThreadType::Main, end.Token());
}

void PopupOffers::TryShowingPopup(const Popups::Popup& popup) {
    const std::string impression = services.Identification.Player().AccountId();
    analytics.SendEvent(Popups::AnalyticsEvents::ShowPopupRequestAccepted,
                        {{Popups::EventParamKey::PopupId, popup.Identifier},
                         {Popups::EventParamKey::PopupCategory, popup.Category},
                         {Popups::EventParamKey::Impression, impression}});
    tool.ShowPopup(popup.Identifier, impression);
}

std::optional<Popups::PopupOffersError> PopupOffers::TryShowingPopupById(const std::string& popupId) {
    if (popupId.empty()) return Popups::PopupOffersError{404, "Popup ID cannot be null or empty"};
    const std::vector<Popups::Popup> popups = tool.CachedPopups();
    const auto found = std::ranges::find(popups, popupId, &Popups::Popup::Identifier);
    if (found == popups.end()) {
        return Popups::PopupOffersError{404, "Popup with ID '" + popupId + "' not found in cache"};
    }
    TryShowingPopup(*found);
    return std::nullopt;
}

}  // namespace Harrowen::Platform
