#pragma once

#include <set>

#include "platform/more/crosspromo/CrossPromoCacheManager.h"
#include "platform/more/crosspromo/CrossPromoImpressionTracker.h"
#include "platform/more/crosspromo/CrossPromoSources.h"
#include "platform/services/deeplink/DeepLinkService.h"

namespace Harrowen::Platform {

/// Advertises the maker's other games in this one, and tells when the player has installed one because of it. Main
/// thread only.
class CrossPromoService : public Engine::Object {
public:
    struct Services {
        /// Where it keeps what it knows.
        CrossPromoCacheManager Cache;
        std::shared_ptr<IAnalytics> Analytics;
        /// Complete once the player has logged in.
        Engine::Task<> Authenticated;
        // These outlive it
        const PlatformNetworking& Networking;
        const PlatformLogger& Logger;
        const PlatformIdentification& Identification;
        const PlatformDeviceInfo& DeviceInfo;
        const TrackingTransparencyService& TrackingTransparency;
        PlatformApplicationEvents& ApplicationEvents;
        /// Null: it doesn't hear when this game's own installation was reported.
        DeepLinkService* DeepLink = nullptr;
    };
    CrossPromoService(const Services& services, std::unique_ptr<ICrossPromoEventSource> source,
                      std::shared_ptr<ICrossPromoActionDelegate> actions);

    using Metadata = Engine::OrderedMap<std::string, std::string>;
    using InstallEvents = std::vector<InstallEvent>;

    /// Games on this device that the player came to by an advertisement. Empty until the service has said so in this
    /// run.
    const InstallEvents& Installs() const { return installs; }
    /// Hears of all of them: now, if there are any, and whenever the service names them.
    Engine::Subscription OnCrossPromoInstall(std::function<void(const InstallEvents& installs)> handler);

    /// The one that is known for a campaign.
    std::optional<CrossPromoClickLink> GetClickLink(const std::string& campaignId);
    /// The same, or a new one.
    Engine::Task<Result<CrossPromoClickLink>> GenerateClickLink(std::string campaignId, Metadata metadata,
                                                                int64_t expiresInSeconds);
    /// The player has seen the advertisement.
    void OnView(const CrossPromoClickLink& clickLink) const { impressionTracker.TrackImpressionAsync(clickLink); }
    /// He wants to see the game.
    void OnClick(const CrossPromoClickLink& clickLink) const;
    bool IsTargetAppInstalled(const CrossPromoClickLink& clickLink) const;

    // For tools and for games that advertise in their own way

    Engine::Task<Result<InstallEvents>> FetchInstalls();
    /// As if the player had followed the link and installed the game.
    Engine::Task<Result<InstallEvent>> SimulateTargetInstallEvent(CrossPromoClickLink clickLink);
    Engine::Task<Result<CrossPromoCampaign>> CreateCampaign(CreateCrossPromoCampaignRequest request) const;
    void ClearCache();
    /// Null for none.
    void SetEventSource(std::unique_ptr<ICrossPromoEventSource> source);
    void SetActionDelegate(std::shared_ptr<ICrossPromoActionDelegate> actions) { actionDelegate = std::move(actions); }

private:
    using ClickLinks = Engine::OrderedMap<std::string, CrossPromoClickLink>;
    static constexpr const char* InstallEventsCacheKey = "install_events_cache";
    static constexpr const char* ClickLinksByCampaignIdCacheKey = "click_links_cache";
    static constexpr const char* ClickLinksByPopupIdCacheKey = "click_links_by_popup_id_cache";

    Engine::Task<> OnCrossPromoTriggered(CrossPromoTrigger trigger);
    /// Whether the player has seen the popup and the journey knows it.
    Engine::Task<bool> Promote(CrossPromoTrigger trigger);
    Engine::Task<bool> UpdateClickLinkByPopupId(std::string clickLinkId, std::string popupId);
    /// Null when the popup advertises nothing.
    const CrossPromoClickLink* ReportPopup(const char* event, const std::string& popupId) const;
    Engine::Task<> UpdateInstalls();
    void UpdateInstallsLocalCache(const InstallEvents& found);
    void RemoveExpired(ClickLinks& links, const char* cacheKey) const;
    InstalledDevice ThisDevice() const;

    const Services services;
    const PlatformLogger logger;
    const DeepLinkApi deepLinkApi;
    const CrossPromoImpressionTracker impressionTracker;
    std::unique_ptr<ICrossPromoEventSource> eventSource;
    std::shared_ptr<ICrossPromoActionDelegate> actionDelegate;

    /// Those that a link led to, by their ids.
    Engine::OrderedMap<std::string, InstallEvent> installEvents;
    ClickLinks clickLinksByCampaignId, clickLinksByPopupId;
    InstallEvents installs;
    /// The journey names an action until it knows that it was carried out.
    std::set<std::string> actionsTaken;
    Engine::Event<const InstallEvents&> installsFound;
    Engine::Subscriptions promotions, subscriptions;
};

}  // namespace Harrowen::Platform
