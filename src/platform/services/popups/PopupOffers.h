#pragma once

#include "platform/core/identification/PlatformIdentification.h"
#include "platform/services/popups/OffersModule.h"

namespace Harrowen::Platform {

/// Shows announcements and offers that the game's team publishes without a new version of the game. Main thread only.
class PopupOffers : public Engine::Object {
public:
    /// All references must outlive this object.
    struct Services {
        const PlatformIdentification& Identification;
        const PlatformDeviceInfo& DeviceInfo;
        const PlatformNetworking& Networking;
        const PlatformLogger& Logger;
        PlatformThreading Threading;
        std::shared_ptr<IAnalytics> Analytics;
        std::unique_ptr<Popups::IWebViewController> View;
        /// Null if the game sells nothing.
        std::shared_ptr<Platform::Purchases> Purchases;
    };
    PopupOffers(Services services, const LiveOpsOptions& liveOps, PopupOffersOptions options);
    /// Reports the end of the initialization and begins to show waiting popups. Call it when everything that uses this
    /// object exists.
    void FinishInitialization();

    Popups::PopupTool& Tool() { return tool; }
    Popups::OffersModule& Offers() { return offers; }
    const Popups::PopupOffersAnalyticsHandler& AnalyticsHandler() const { return analytics; }

    /// Shows the popup now, or as soon as possible.
    void TryShowingPopup(const Popups::Popup& popup);
    /// Downloads the popup if necessary and shows it, now or as soon as possible. Completes when the popup is visible,
    /// or with an error if it won't be shown. A sold-out offer isn't an error.
    Engine::Task<std::optional<Popups::PopupOffersError>> TryShowingPopupById(std::string popupId);

private:
    Engine::Task<bool> Download(std::string popupId);
    static constexpr int RetryPopupRenderingTimeSeconds = 3;
    void RetryPopupRendering();

    const Services services;
    Popups::PopupOffersAnalyticsHandler analytics;
    Popups::PopupTool tool;
    Popups::OffersModule offers;
};

}  // namespace Harrowen::Platform
