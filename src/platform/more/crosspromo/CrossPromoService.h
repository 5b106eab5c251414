#pragma once

#include <set>

#include "platform/more/crosspromo/CrossPromoCacheManager.h"
#include "platform/more/crosspromo/CrossPromoImpressionTracker.h"
#include "platform/more/crosspromo/CrossPromoSources.h"
#include "platform/services/deeplink/DeepLinkService.h"

namespace Harrowen::Platform {

/// Advertises the studio's other games, and reports which of them the player installed because of an advertisement. Use
/// it only on the main thread.
class CrossPromoService : public Engine::Object {
public:
    struct Services {
        /// Stores links and installations.
        CrossPromoCacheManager Cache;
        std::shared_ptr<IAnalytics> Analytics;
        // The service uses the following objects until End
        const PlatformNetworking& Networking;
        const PlatformLogger& Logger;
        const PlatformIdentification& Identification;
        const PlatformDeviceInfo& DeviceInfo;
        const TrackingTransparencyService& TrackingTransparency;
        PlatformApplicationEvents& ApplicationEvents;
        /// Optional. If set, Installs() is updated when DeepLinkService has reported the installation of this game.
        DeepLinkService* DeepLink = nullptr;
    };
    CrossPromoService(const Services& services, std::unique_ptr<ICrossPromoEventSource> source,
                      std::shared_ptr<ICrossPromoActionDelegate> actions);
    /// Stops advertising. Installs still returns what is known, but all other calls fail or do nothing from now on.
    void End();

    using Metadata = Engine::OrderedMap<std::string, std::string>;
    using InstallEvents = std::vector<InstallEvent>;

    /// Games on this device that the player installed because of an advertisement. Empty until the service has sent the
    /// list in this session.
    const InstallEvents& Installs() const { return installs; }
    /// The handler gets the whole list: immediately if it isn't empty, and each time the service sends it.
    Engine::Subscription OnCrossPromoInstall(std::function<void(const InstallEvents& installs)> handler);

    /// Returns the known link of a campaign. Null if there is none.
    std::optional<CrossPromoClickLink> GetClickLink(const std::string& campaignId);
    /// Returns the known link of a campaign, or requests a new one.
    Engine::Task<Result<CrossPromoClickLink>> GenerateClickLink(std::string campaignId, Metadata metadata,
                                                                int64_t expiresInSeconds);
    /// Call it when the player has seen the advertisement.
    void OnView(const CrossPromoClickLink& clickLink) const {
        if (Alive()) impressionTracker.TrackImpressionAsync(clickLink);
    }
    /// Call it when the player has tapped the advertisement.
    void OnClick(const CrossPromoClickLink& clickLink) const;
    bool IsTargetAppInstalled(const CrossPromoClickLink& clickLink) const;

    // For tools and for games that show advertisements in their own way

    Engine::Task<Result<InstallEvents>> FetchInstalls();
    /// Pretends that the player followed the link and installed the game. For tests.
    Engine::Task<Result<InstallEvent>> SimulateTargetInstallEvent(CrossPromoClickLink clickLink);
    Engine::Task<Result<CrossPromoCampaign>> CreateCampaign(CreateCrossPromoCampaignRequest request) const;
    void ClearCache();
    /// Null removes the current source.
    void SetEventSource(std::unique_ptr<ICrossPromoEventSource> source);
    void SetActionDelegate(std::shared_ptr<ICrossPromoActionDelegate> actions) { actionDelegate = std::move(actions); }

private:
    using ClickLinks = Engine::OrderedMap<std::string, CrossPromoClickLink>;
    static constexpr const char* InstallEventsCacheKey = "install_events_cache";
    static constexpr const char* ClickLinksByCampaignIdCacheKey = "click_links_cache";
    static constexpr const char* ClickLinksByPopupIdCacheKey = "click_links_by_popup_id_cache";

    Engine::Task<> OnCrossPromoTriggered(CrossPromoTrigger trigger);
    /// Shows the popup and confirms the action to the journey service.
    Engine::Task<> Promote(CrossPromoTrigger trigger);
    Engine::Task<bool> UpdateClickLinkByPopupId(std::string clickLinkId, std::string popupId);
    /// Sends an analytics event with the advertisement's link. Returns the link; null if the popup advertises nothing.
    const CrossPromoClickLink* ReportPopup(const char* event, const std::string& popupId) const;
    void UpdateInstalls();
    void UpdateInstallsLocalCache(const InstallEvents& found);
    void RemoveExpired(ClickLinks& links, const char* cacheKey) const;
    InstalledDevice ThisDevice() const;

    const Services services;
    const PlatformLogger logger;
    const DeepLinkApi deepLinkApi;
    const CrossPromoImpressionTracker impressionTracker;
    std::unique_ptr<ICrossPromoEventSource> eventSource;
    std::shared_ptr<ICrossPromoActionDelegate> actionDelegate;

    /// Installations that a link led to, by their ids.
    Engine::OrderedMap<std::string, InstallEvent> installEvents;
    ClickLinks clickLinksByCampaignId, clickLinksByPopupId;
    InstallEvents installs;
    /// Ids of actions that are being carried out. The journey service repeats an action until it has been confirmed.
    std::set<std::string> runningActions;
    Engine::Event<const InstallEvents&> installsFound;
    Engine::Subscriptions promotions, subscriptions;
};

}  // namespace Harrowen::Platform
