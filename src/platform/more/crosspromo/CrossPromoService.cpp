/*
 * Carries an advertisement from its trigger to the installation it leads to. A trigger from the
 * event source fetches a click link, shows a popup through the action delegate and confirms the
 * action; later events of that popup find the link by the popup's id. Independently, installations
 * are requested from the deep link API, merged with the known ones and published to handlers.
 * Links and installations are kept in maps, which are loaded from the cache at the start and saved
 * when they change.
 */
#include "platform/more/crosspromo/CrossPromoService.h"

#include <algorithm>

#include "engine/base/Uuid.h"
#include "engine/device/Device.h"

namespace Harrowen::Platform {

CrossPromoService::CrossPromoService(const Services& needs, std::unique_ptr<ICrossPromoEventSource> source,
                                     std::shared_ptr<ICrossPromoActionDelegate> actions)
    : services(needs),
      logger(needs.Logger.Extend("[CrossPromo]")),
      deepLinkApi(needs.Networking),
      impressionTracker(needs.Networking, needs.Logger, needs.Analytics),
      actionDelegate(std::move(actions)) {
    subscriptions += services.ApplicationEvents.ApplicationEnteredForeground.Subscribe([this] { UpdateInstalls(); });
    if (services.DeepLink) {
        subscriptions += services.DeepLink->OnInstallEventSent.Subscribe([this] { UpdateInstalls(); });
    }
    SetEventSource(std::move(source));
    // Cached installations go only into installEvents, where GetClickLink can find their links.
    // The public list stays empty until UpdateInstallsLocalCache fills it.
    installEvents = services.Cache.Load<InstallEvent>(InstallEventsCacheKey);
    clickLinksByCampaignId = services.Cache.Load<CrossPromoClickLink>(ClickLinksByCampaignIdCacheKey);
    clickLinksByPopupId = services.Cache.Load<CrossPromoClickLink>(ClickLinksByPopupIdCacheKey);
    RemoveExpired(clickLinksByCampaignId, ClickLinksByCampaignIdCacheKey);
    RemoveExpired(clickLinksByPopupId, ClickLinksByPopupIdCacheKey);
    // Comes after the maps are loaded, so that even a handler that is called at once finds the
    // cached installations in place.
    subscriptions += services.TrackingTransparency.OnStatusResolved([this](auto) { UpdateInstalls(); });
}

void CrossPromoService::End() {
    // Comes first, so that Alive() is already false while the subscriptions are being ended.
    EndLife();
    promotions.End();
    subscriptions.End();
}

void CrossPromoService::SetEventSource(std::unique_ptr<ICrossPromoEventSource> source) {
    // The old subscriptions refer to events of the old source, so they are dropped before the
    // assignment destroys it.
    promotions.Clear();
    eventSource = std::move(source);
    // After End, a new source is still stored, but nothing subscribes to it.
    if (!eventSource || !Alive()) return;
    promotions +=
        eventSource->OnCrossPromoTriggered.Subscribe([this](auto& trigger) { OnCrossPromoTriggered(trigger); });
    // A delivered popup counts as a view. ReportPopup returns null for popups without a stored
    // link, which are ignored here.
    promotions += eventSource->OnPopupDelivered.Subscribe([this](const std::string& popupId) {
        if (const auto* link = ReportPopup("cross-promo:popup-delivered", popupId)) OnView(*link);
    });
    promotions += eventSource->OnPopupClicked.Subscribe([this](const std::string& popupId) {
        if (const auto* link = ReportPopup("cross-promo:popup-clicked", popupId)) OnClick(*link);
    });
}

InstalledDevice CrossPromoService::ThisDevice() const {
    return DeepLinkService::DescribeDevice(services.DeviceInfo, services.TrackingTransparency);
}

// Links

void CrossPromoService::RemoveExpired(ClickLinks& links, const char* cacheKey) const {
    const Engine::DateTime now = Engine::World::Current().Time().UtcNow();
    ClickLinks valid;
    for (const auto& [key, link] : links) {
        if (!link.IsExpired(now)) valid[key] = link;
    }
    // Links are only ever left out, so equal sizes mean that nothing has expired and the file
    // needn't be written. Otherwise the map is replaced, which invalidates pointers into it.
    if (valid.size() == links.size()) return;
    links = std::move(valid);
    services.Cache.Save(cacheKey, links);
}

// Searches in order of directness: links requested for the campaign, then links fetched for
// popups, then links that led to an installation. The first two maps are purged beforehand, but a
// link from an installation is returned even if it has expired.
std::optional<CrossPromoClickLink> CrossPromoService::GetClickLink(const std::string& campaignId) {
    if (!Alive()) return std::nullopt;
    RemoveExpired(clickLinksByCampaignId, ClickLinksByCampaignIdCacheKey);
    RemoveExpired(clickLinksByPopupId, ClickLinksByPopupIdCacheKey);
    if (const auto* link = clickLinksByCampaignId.Find(campaignId)) return *link;
    for (const auto& [popupId, link] : clickLinksByPopupId) {
        if (link.CampaignId == campaignId) return link;
    }
    for (const auto& [id, install] : installEvents) {
        const std::optional<CrossPromoClickLink>& link = install.SourceCrossPromoClickLink;
        if (link && link->CampaignId == campaignId) return link;
    }
    return std::nullopt;
}

Engine::Task<Result<CrossPromoClickLink>> CrossPromoService::GenerateClickLink(std::string campaignId,
                                                                               Metadata metadata,
                                                                               int64_t expiresInSeconds) {
    if (!Alive()) co_return PlatformHasEnded<CrossPromoClickLink>();
    RemoveExpired(clickLinksByCampaignId, ClickLinksByCampaignIdCacheKey);
    // A known link is returned as it is, so the given metadata and lifetime have no effect until
    // that link has expired. Links of popups aren't considered, unlike in GetClickLink.
    if (const auto* known = clickLinksByCampaignId.Find(campaignId)) {
        co_return Result<CrossPromoClickLink>::Success(*known);
    }
    const Result<CrossPromoClickLink> link = co_await WithReason(
        "Failed to create cross promo click link: ",
        deepLinkApi.CreateCrossPromoClickLink({campaignId, std::move(metadata), expiresInSeconds, ThisDevice()}));
    // A failure isn't stored, so the next call sends a new request.
    if (!link.IsSuccessful()) co_return link;
    clickLinksByCampaignId[campaignId] = link.Value();
    services.Cache.Save(ClickLinksByCampaignIdCacheKey, clickLinksByCampaignId);
    co_return link;
}

void CrossPromoService::OnClick(const CrossPromoClickLink& clickLink) const {
    if (!Alive()) return;
    LogFields fields = LogFieldsOf(clickLink);
    if (clickLink.ShortUrl.empty()) {
        return logger.LogWarning("CrossPromo OnClick called with empty ShortUrl", fields);
    }
    AnalyticsParameters parameters = ParametersOf(clickLink);
    parameters["target_tenant_id"] = clickLink.TargetTenantId.empty() ? "unknown" : clickLink.TargetTenantId;
    // Sent before the URL is opened, so the tap is counted even if opening fails. A link without a
    // short URL has already been turned away and sends no event.
    services.Analytics->SendEvent("cross-promo:click", parameters, false);
    fields["short_url"] = clickLink.ShortUrl;
    logger.LogDebug("CrossPromo OnClick: Opening URL for campaign " + clickLink.CampaignId, fields);
    if (!Engine::Device::Current().OpenUrl(clickLink.ShortUrl)) {
        logger.LogError("CrossPromo OnClick failed to open URL", fields);
    }
}

// Compares projects and ignores the environment. For the tenant id "puzzle:test", find returns 6
// and the project id is "puzzle". Without a colon, find returns npos and substr keeps the whole
// id.
bool CrossPromoService::IsTargetAppInstalled(const CrossPromoClickLink& clickLink) const {
    if (!Alive()) return false;
    if (clickLink.TargetTenantId.empty()) {
        logger.LogError("Invalid target tenant id", {{"click_link", Engine::ToJson(clickLink)}});
        return false;
    }
    // The tenant id is the project id, then a colon and the environment.
    const std::string projectId = clickLink.TargetTenantId.substr(0, clickLink.TargetTenantId.find(':'));
    const std::vector<HarrowenApp> installed = services.DeviceInfo.FetchInstalledHarrowenApps();
    return std::ranges::find(installed, projectId, &HarrowenApp::ProjectId) != installed.end();
}

// Advertisements in popups

Engine::Task<> CrossPromoService::OnCrossPromoTriggered(CrossPromoTrigger trigger) {
    // The insertion fails if the action is already running, so a repeated trigger can't show the
    // popup twice while the first one is waiting.
    if (!runningActions.insert(trigger.ActionId).second) co_return;
    co_await Promote(trigger);
    // The id is released whether or not the promotion succeeded, so a later repeat of an
    // unconfirmed action gets another try.
    runningActions.erase(trigger.ActionId);
}

// Each step runs only if the one before it succeeded. An action whose popup wasn't shown therefore
// stays unconfirmed.
Engine::Task<> CrossPromoService::Promote(CrossPromoTrigger trigger) {
    logger.LogDebug("Cross promo triggered: ClickLinkId=" + trigger.ClickLinkId + ", PopupId=" + trigger.PopupId +
                    ", ActionId=" + trigger.ActionId);
    services.Analytics->SendEvent(
        "cross-promo:triggered",
        {{"click_link_id", trigger.ClickLinkId}, {"popup_id", trigger.PopupId}, {"action_id", trigger.ActionId}},
        false);
    // Fetch the link before showing the popup, so that a tap on it always leads somewhere.
    const bool isUpdated = co_await UpdateClickLinkByPopupId(trigger.ClickLinkId, trigger.PopupId);
    if (!isUpdated) {
        logger.LogError("Failed to update click link for popup '" + trigger.PopupId + "', skipping popup display");
        co_return;
    }
    // The local pointer keeps the delegate alive during the waits below, and has the same delegate
    // show and confirm, even if SetActionDelegate replaces it meanwhile.
    const std::shared_ptr<ICrossPromoActionDelegate> actions = actionDelegate;
    if (!actions) {
        logger.LogWarning("No actionDelegate set, cannot show popup: PopupId=" + trigger.PopupId +
                          ", ActionId=" + trigger.ActionId);
        co_return;
    }
    const bool isShown = co_await actions->ShowPopup(trigger.PopupId);
    if (!isShown) {
        logger.LogError("Failed to show popup: " + trigger.PopupId + ", action confirmation skipped");
        co_return;
    }
    // The popup has been shown by now. Without an id there is just nothing to confirm.
    if (trigger.ActionId.empty()) {
        logger.LogError("Cannot confirm action: actionId is null or empty");
        co_return;
    }
    const bool isConfirmed = co_await actions->ConfirmAction(trigger.ActionId);
    if (!isConfirmed) logger.LogError("Failed to confirm action: " + trigger.ActionId);
}

Engine::Task<bool> CrossPromoService::UpdateClickLinkByPopupId(std::string clickLinkId, std::string popupId) {
    RemoveExpired(clickLinksByPopupId, ClickLinksByPopupIdCacheKey);
    const CrossPromoClickLink* known = clickLinksByPopupId.Find(popupId);
    // The ids must match, because a popup can be used again with another link. If popup P is
    // stored with link A and the trigger names B, B is fetched and replaces A. The pointer isn't
    // used after the wait below, since the map may have changed by then.
    if (known && known->Id == clickLinkId) co_return true;
    const Result<CrossPromoClickLink> link = co_await deepLinkApi.GetClickLinkById(clickLinkId);
    if (!link.IsSuccessful()) {
        logger.LogError("UpdateClickLinkByPopupId failed: " + ReasonOf(link.Exception()));
        co_return false;
    }
    clickLinksByPopupId[popupId] = link.Value();
    services.Cache.Save(ClickLinksByPopupIdCacheKey, clickLinksByPopupId);
    co_return true;
}

// The returned pointer leads into clickLinksByPopupId and is valid only until that map changes, so
// use it at once. Expired links aren't removed here, so a popup that is still on screen can be
// reported.
const CrossPromoClickLink* CrossPromoService::ReportPopup(const char* event, const std::string& popupId) const {
    const CrossPromoClickLink* link = clickLinksByPopupId.Find(popupId);
    if (!link) return nullptr;
    AnalyticsParameters parameters = ParametersOf(*link);
    parameters["popup_id"] = popupId;
    // Constant, because popups without a link have already returned above.
    parameters["click_link_exists"] = "true";
    services.Analytics->SendEvent(event, parameters, false);
    return link;
}

// Installations

Engine::Subscription CrossPromoService::OnCrossPromoInstall(std::function<void(const InstallEvents&)> handler) {
    // Subscribes before calling the handler. The handler gets a copy of the list, so it can safely
    // cause changes to installs, and the subscription is a local variable that can be returned
    // even if this service is gone.
    Engine::Subscription subscription = installsFound.Subscribe(handler);
    // Call it last, because the handler may destroy this service.
    if (!installs.empty()) handler(InstallEvents(installs));
    return subscription;
}

// Called when the game returns to the foreground, when DeepLinkService has reported an
// installation and when the tracking status is resolved. The last of these makes up for calls
// skipped while the status was pending. FetchInstalls itself doesn't check the status.
void CrossPromoService::UpdateInstalls() {
    // The request contains the player's ids, so it must wait until the player has decided about tracking.
    if (services.TrackingTransparency.Status() != TrackingTransparencyStatus::Pending) FetchInstalls();
}

Engine::Task<Result<CrossPromoService::InstallEvents>> CrossPromoService::FetchInstalls() {
    if (!Alive()) co_return PlatformHasEnded<InstallEvents>();
    // Becomes null when this service is destroyed, which a handler may do during
    // UpdateInstallsLocalCache. After that, no member may be touched.
    const Engine::Ref self = this;
    const Result<InstallEvents> found =
        co_await WithReason("Failed to list installs from deep link: ", deepLinkApi.ListInstalls(ThisDevice()));
    if (!found.IsSuccessful()) co_return found;
    UpdateInstallsLocalCache(found.Value());
    if (!self) co_return found;  // an event handler has destroyed this service
    // Returns the merged list rather than the response: it lacks installations without a link, but
    // may contain known ones that the response didn't mention.
    co_return Result<InstallEvents>::Success(installs);
}

// Merges the given installations into the known ones, and forgets those only if the given list is
// empty. If a is known and the list has b with a link and c without one, the result is a and b.
// This also lets SimulateTargetInstallEvent add a single installation without losing the others.
void CrossPromoService::UpdateInstallsLocalCache(const InstallEvents& found) {
    if (found.empty()) installEvents.clear();
    for (const InstallEvent& install : found) {
        // The id is the key, so an installation that is sent again replaces its earlier record.
        if (install.SourceCrossPromoClickLink) installEvents[install.Id] = install;
    }
    installs.clear();
    for (const auto& [id, install] : installEvents) installs.push_back(install);
    services.Cache.Save(InstallEventsCacheKey, installEvents);
    // Must stay last, because a handler may destroy this service. The handlers get a copy, and
    // aren't called for an empty list.
    if (!installs.empty()) installsFound(InstallEvents(installs));
}

Engine::Task<Result<InstallEvent>> CrossPromoService::SimulateTargetInstallEvent(CrossPromoClickLink clickLink) {
    if (!Alive()) co_return PlatformHasEnded<InstallEvent>();
    const std::string problem = "Failed to simulate target install event: ";
    const std::string ownBundle = services.Identification.BundleId();
    // Keeps the own bundle id up to and including its last dot, then appends the tenant id. In
    // "com.studio.game" the last dot is at 10, so the first 11 characters, "com.studio.", are
    // kept. Without a dot, npos + 1 wraps to 0 and the prefix is empty.
    const std::string bundle = ownBundle.substr(0, ownBundle.rfind('.') + 1) + clickLink.TargetTenantId;
    const CreateInstallEventRequest install{
        clickLink.TargetTenantId,
        Engine::NewUuid(),
        ThisDevice(),
        {Engine::NewUuid(), bundle, "1.0.0", "77", Engine::World::Current().Time().UtcNow().ToUnixSeconds()}};
    // Follows the link first, as a player would. If that fails, no installation is created.
    const PlatformResponse click = co_await services.Networking.Send({clickLink.ShortUrl});
    if (click.Error) {
        co_return Result<InstallEvent>::Error(std::make_exception_ptr(std::runtime_error(problem + *click.Error)));
    }
    const Result<InstallEvent> created = co_await WithReason(problem, deepLinkApi.CreateInstallEvent(install));
    // Publishes the installation to the handlers like a real one. They may destroy this service,
    // so only the local result is used afterwards.
    if (created.IsSuccessful()) UpdateInstallsLocalCache({created.Value()});
    co_return created;
}

Engine::Task<Result<CrossPromoCampaign>> CrossPromoService::CreateCampaign(
    CreateCrossPromoCampaignRequest request) const {
    if (!Alive()) co_return PlatformHasEnded<CrossPromoCampaign>();
    // Changes no stored links or installations. The result is returned unaltered, so the caller
    // gets the error as well as the log.
    const Result<CrossPromoCampaign> campaign = co_await deepLinkApi.CreateCrossPromoCampaign(request);
    if (campaign.IsSuccessful()) {
        logger.LogDebug("Campaign created successfully: " + campaign.Value().Id);
    } else {
        logger.LogError("Failed to create campaign: " + ReasonOf(campaign.Exception()));
    }
    co_return campaign;
}

// Saves the emptied maps over the files, so that the old data doesn't return at the next start.
// Handlers aren't told, and promotions that are under way continue and may store their link again.
void CrossPromoService::ClearCache() {
    if (!Alive()) return;
    installEvents.clear();
    clickLinksByCampaignId.clear();
    clickLinksByPopupId.clear();
    installs.clear();
    services.Cache.Save(InstallEventsCacheKey, installEvents);
    services.Cache.Save(ClickLinksByCampaignIdCacheKey, clickLinksByCampaignId);
    services.Cache.Save(ClickLinksByPopupIdCacheKey, clickLinksByPopupId);
}

}  // namespace Harrowen::Platform
