#pragma once

#include "platform/core/deviceinfo/PlatformDeviceInfo.h"
#include "platform/services/popups/AnalyticsEvents.h"
#include "platform/services/popups/IWebViewController.h"
#include "platform/services/popups/OffersAPI.h"
#include "platform/services/popups/OffersManager.h"
#include "platform/services/popups/ResourceManager.h"
#include "platform/services/popups/Scheduler.h"

namespace Harrowen::Platform::Popups {

/// What a run of the popup tool is set up with.
struct PTConfig {
    PopupOffersOptions Options;
    LiveOpsPlayer Player;
    /// That the popups are written in; stays for the run.
    std::string Language = "en";
    SystemInfo System;
};

/// The heart of the popups: has them downloaded, shown and sold. On a device where that can't be, it stays idle.
class PopupTool final : public IPopupTool, public Engine::Object {
public:
    /// What it refers to outlives it.
    struct Services {
        const PlatformNetworking& Networking;
        PlatformLogger Logger;
        PlatformThreading Threading;
        PopupOffersAnalyticsHandler Analytics;
        IWebViewController& View;
        /// Null: the game sells nothing.
        std::shared_ptr<Platform::Purchases> Purchases;
    };
    PopupTool(PTConfig config, const Services& services);

    /// Nothing waits for its download any more.
    Engine::Event<const std::vector<Popup>&> OnReady;
    Engine::Event<const std::string&> OnPopupDelivered, OnPopupClicked;
    Engine::Event<const PopupOffersError&> OnPurchaseError;

    bool IsNetworkEnabled() const override { return isNetworkEnabled; }
    void SetNetworkEnabled(bool enabled) override;
    bool ShowPopup(const std::string& popupId, const std::string& impression = {}) override;
    /// The same without a word to the analytics, which know of the wish.
    bool ShowRequestedPopup(const std::string& popupId, const std::string& impression);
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
    /// For the player; empty when the store doesn't sell it.
    std::string GetLocalizedPriceFromSku(const std::string& sku) const;

private:
    bool IsSupported() const;
    /// Empty when it can't be made.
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
