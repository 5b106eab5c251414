#pragma once

#include "platform/core/identification/PlatformIdentification.h"
#include "platform/services/popups/OffersModule.h"

namespace Harrowen::Platform {

/// Shows the player what the game's team has to say and to sell, without a new version of the game. Main thread only.
class PopupOffers : public Engine::Object {
public:
    /// What it refers to outlives it.
    struct Services {
        const PlatformIdentification& Identification;
        const PlatformDeviceInfo& DeviceInfo;
        const PlatformNetworking& Networking;
        const PlatformLogger& Logger;
        PlatformThreading Threading;
        std::shared_ptr<IAnalytics> Analytics;
        std::unique_ptr<Popups::IWebViewController> View;
        /// Null: the game sells nothing.
        std::shared_ptr<Platform::Purchases> Purchases;
    };
    PopupOffers(Services services, const LiveOpsOptions& liveOps, PopupOffersOptions options);

    Popups::PopupTool& Tool() { return tool; }
    Popups::OffersModule& Offers() { return offers; }
    const Popups::PopupOffersAnalyticsHandler& AnalyticsHandler() const { return analytics; }

    /// Now or later.
    void TryShowingPopup(const Popups::Popup& popup);
    /// The same, also for one that nobody has asked for yet. Completes when the player sees it; an error says why he
    /// won't.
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
