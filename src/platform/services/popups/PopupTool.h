#pragma once

#include "platform/core/deviceinfo/PlatformDeviceInfo.h"
#include "platform/services/popups/AnalyticsEvents.h"
#include "platform/services/popups/IWebViewController.h"
#include "platform/services/popups/OffersAPI.h"
#include "platform/services/popups/OffersManager.h"
#include "platform/services/popups/ResourceManager.h"
#include "platform/services/popups/Scheduler.h"

namespace Harrowen::Platform::Popups {

/// Configuration of the popup tool.
struct PTConfig {
    PopupOffersOptions Options;
    LiveOpsPlayer Player;
    /// Language of the popups. It stays the same until the game restarts.
    std::string Language = "en";
    SystemInfo System;
};

/// Downloads popups, shows them and sells their products. Does nothing on devices that don't support popups.
class PopupTool final : public IPopupTool, public Engine::Object {
public:
    /// All references must outlive the tool.
    struct Services {
        const PlatformNetworking& Networking;
        PlatformLogger Logger;
        PlatformThreading Threading;
        PopupOffersAnalyticsHandler Analytics;
        IWebViewController& View;
        /// Null if the game sells nothing.
        std::shared_ptr<Platform::Purchases> Purchases;
    };
    PopupTool(PTConfig config, const Services& services);

    /// Raised when a download has finished and no other popup is waiting for one.
    Engine::Event<const std::vector<Popup>&> OnReady;
    Engine::Event<const std::string&> OnPopupDelivered, OnPopupClicked;
    Engine::Event<const PopupOffersError&> OnPurchaseError;

    bool IsNetworkEnabled() const override { return isNetworkEnabled; }
    void SetNetworkEnabled(bool enabled) override;
    void ShowPopup(const std::string& popupId, const std::string& impression = {}) override;
    /// Like ShowPopup, but doesn't send the analytics event about the request.
    void ShowRequestedPopup(const std::string& popupId, const std::string& impression);
    void HidePopup() override;
    bool PopupVisible() const override { return services.View.IsVisible(); }
    bool HasPendingPopups() const override { return scheduler && scheduler->HasPendingPopups(); }
    void RetryPopups() override;
    void UpdatePopupList(const std::vector<std::string>& popupIds) override;
    bool IsPopupDownloaded(const std::string& popupId) const override;
    IResourcesManager* Resources() override { return resources.get(); }
    void ReloadOffers() override;

    std::vector<Popup> CachedPopups() const { return popups.GetCachedPopups(); }
    const OffersAPI& Offers() const { return offers; }
    const PTConfig& Config() const { return config; }
    const std::shared_ptr<IPopupGameHandler>& PopupGameHandler() const { return config.Options.PopupGameHandler; }
    /// Returns the price to show to the player. Empty if the store doesn't sell the product.
    std::string GetLocalizedPriceFromSku(const std::string& sku) const;

private:
    bool IsSupported() const;
    /// Returns the folder for popups. Empty if it can't be created.
    std::filesystem::path CreateRootFolder() const;
    void OnResourcesDownloaded(const OnResourceDownloadedEventArgs& args);
    Engine::Task<> FetchOffers(bool isReload);

    const PTConfig config;
    const Services services;
    const PlatformLogger logger;
    AnalyticsController analytics;
    PopupAPI popups;
    OffersAPI offers;
    bool isNetworkEnabled = false;
    std::unique_ptr<ResourceManager> resources;
    std::unique_ptr<OffersManager> offersManager;
    std::unique_ptr<Scheduler> scheduler;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform::Popups
