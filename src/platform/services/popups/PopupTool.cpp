/*
 * Sets up the parts that download, schedule and sell popups, and passes calls on to them. Finished
 * downloads come back from the resource manager, are announced to this tool's subscribers and
 * cause a retry of waiting popups. The scheduler raises its results through the tool's own events.
 * If the setup stops early, the resources and the scheduler stay null, and the methods that depend
 * on them check for that and do nothing.
 */
#include "platform/services/popups/PopupTool.h"

#include "platform/services/popups/AnalyticsEventNames.h"
#include "platform/services/popups/IWebViewController.h"
#include "platform/services/popups/ShowPopupErrors.h"

namespace Harrowen::Platform::Popups {

PopupTool::PopupTool(PTConfig configuration, const Services& needs)
    : config(std::move(configuration)),
      services(needs),
      logger(needs.Logger),
      analytics(needs.Analytics),
      popups(needs.Networking, logger, config.Player),
      offers(needs.Networking, logger, config.Player, config.Options.OffersManagerApiToken) {
    if (!IsSupported()) {
        logger.LogWarning("Popup Tool is not supported on this device.");
        analytics.SendEvent(AnalyticsEvents::NotSupported, {{EventParamKey::SystemVersion, config.System.Version}});
        return;
    }
    const std::filesystem::path folder = CreateRootFolder();
    if (folder.empty()) return;
    isNetworkEnabled = true;
    analytics.CurrentLanguage = config.Language;
    analytics.CurrentChosenRenderer = "NativeViewController";
    // The scheduler uses the resources and the offers manager, so both are made before it. The
    // order of the members in the header also destroys the scheduler before them.
    resources = std::make_unique<ResourceManager>(
        ResourceManager::Services{popups, analytics, logger, config.Language, folder});
    // Subscribe before the scheduler does, so that this object is notified of a download first.
    subscriptions += resources->OnResourceDownloaded.Subscribe([this](auto& args) { OnResourcesDownloaded(args); });
    // Without a store or a game handler the scheduler gets a null offers manager and skips its
    // check of the supply.
    if (services.Purchases && PopupGameHandler()) {
        offersManager = std::make_unique<OffersManager>(*this, services.Purchases, logger);
    }
    // This object serves as the scheduler's events, so an error raised there reaches the
    // subscribers of the tool's OnPopupShowError.
    scheduler = std::make_unique<Scheduler>(
        Scheduler::Services{{services.View, *resources, offersManager.get(), analytics, logger, services.Threading},
                            PopupGameHandler().get(),
                            *this,
                            [this](const std::string& popupId) { OnPopupClicked(popupId); }});
    subscriptions += OnShowSuccess.Subscribe([this](const ShowSuccessArgs& shown) { OnPopupDelivered(shown.PopupId); });
    // Not awaited, so SDKInitialized doesn't tell whether the offers have arrived.
    FetchOffers(false);
    analytics.SendEvent(AnalyticsEvents::SDKInitialized);
}

bool PopupTool::IsSupported() const {
    constexpr int OldestAndroid = 21;
    // API level 20 is refused and 21 is accepted. Systems other than Android pass.
    return !config.System.Android || config.System.Android->APILevel >= OldestAndroid;
}

std::filesystem::path PopupTool::CreateRootFolder() const {
    const std::filesystem::path folder = Engine::World::Current().Options().data / "_popuptool";
    std::error_code error;
    // With an error code this call reports a failure of the file system without throwing, and a
    // folder that already exists isn't an error.
    std::filesystem::create_directories(folder, error);
    if (!error) return folder;
    logger.LogError("Could not create root persistent folder for Popup Tool SDK: " + error.message());
    analytics.SendEvent(AnalyticsEvents::CreateRootDirectoryFailed, {{EventParamKey::Exception, error.message()}});
    return {};
}

void PopupTool::SetNetworkEnabled(bool enabled) {
    // exchange() returns the old value, so setting the same state twice stops here. Without a
    // scheduler the flag isn't touched and stays false.
    if (!scheduler || std::exchange(isNetworkEnabled, enabled) == enabled) return;
    scheduler->SetNetworkEnabled(enabled);
    if (enabled) {
        resources->ResumeDownload();
    } else {
        resources->PauseDownload();
    }
}

void PopupTool::ShowPopup(const std::string& popupId, const std::string& impression) {
    analytics.SendEvent(AnalyticsEvents::PopupImpressionRequested,
                        {{EventParamKey::PopupId, popupId}, {EventParamKey::Impression, impression}});
    ShowRequestedPopup(popupId, impression);
}

void PopupTool::ShowRequestedPopup(const std::string& popupId, const std::string& impression) {
    if (!scheduler) return;
    try {
        // Handlers of the game can run inside this call. An exception derived from std::exception
        // is reported here and doesn't reach the caller.
        scheduler->ShowPopup(popupId, impression);
    } catch (const std::exception& error) {
        analytics.SendEvent(AnalyticsEvents::ShowPopupsFailed,
                            {{EventParamKey::Reason, ShowPopupErrors::ExceptionThrown},
                             {EventParamKey::PopupId, popupId},
                             {EventParamKey::Exception, error.what()}});
        logger.LogError(std::current_exception(), "Unexpected error trying to show popup " + popupId);
    }
}

void PopupTool::HidePopup() {
    if (scheduler) scheduler->TryHidePopup();
}

void PopupTool::RetryPopups() {
    if (scheduler) scheduler->RetryPopups();
}

void PopupTool::UpdatePopupList(const std::vector<std::string>& popupIds) {
    // Lists passed here share one source name and add up: a second call doesn't replace the IDs of
    // the first.
    if (resources) resources->UpdatePopupsToDownload({"unknown", popupIds});
}

bool PopupTool::IsPopupDownloaded(const std::string& popupId) const {
    return resources && resources->IsResourcesAvailable(popupId);
}

void PopupTool::OnResourcesDownloaded(const OnResourceDownloadedEventArgs& args) {
    logger.LogDebug("popup downloaded: " + args.Id);
    analytics.SendEvent(AnalyticsEvents::PopupSuccess, {{EventParamKey::PopupId, args.Id}});
    const std::vector<Popup> all = CachedPopups();
    OnPopupsDownloaded(all);
    // The scheduler retries at once if the downloaded popup is first in its queue. This later
    // retry follows a download whatever its place there.
    services.Threading.DispatchAfter(*this, 1000, [this] { RetryPopups(); });
    // If three downloads finish with 2, 1 and 0 left in the queue, OnPopupsDownloaded is raised
    // three times and OnReady once.
    if (args.DownloadQueueCount > 0) return;
    analytics.SendEvent(AnalyticsEvents::GetPopupsSuccess);
    OnReady(all);
}

void PopupTool::ReloadOffers() {
    if (scheduler) FetchOffers(true);
}

// Without a host for offers the task ends with no message and no event. The polling events at the
// end belong to reloads; the first fetch, started by the constructor, is only logged.
Engine::Task<> PopupTool::FetchOffers(bool isReload) {
    if (services.Networking.Hosts().OffersManagerHost.empty()) co_return;
    const ServiceReply<std::vector<Offer>> reply = co_await offers.GetOffers("en");
    if (reply.Value) {
        if (isReload) {
            logger.LogDebug("PopupOffers: offers have been reloaded.");
        } else {
            logger.LogInfo("PopupOffers: offers have been loaded.");
        }
        if (offersManager) offersManager->HandleEarlyPurchases();
    } else {
        logger.LogError("PopupOffers: Offers could not be fetched: " + reply.Error.ErrorMessage);
    }
    if (!isReload) co_return;
    services.Analytics.SendEvent(reply.Value ? AnalyticsEventNames::OffersPollingFetchSucceededEvent
                                             : AnalyticsEventNames::OffersPollingFetchFailedEvent,
                                 {{"player_public_id", config.Player.PlayerId}});
}

std::string PopupTool::GetLocalizedPriceFromSku(const std::string& sku) const {
    if (!services.Purchases) return {};
    const std::vector<Platform::Product> products = services.Purchases->GetProductsList();
    // The first product with this SKU counts. An unknown SKU gives an empty string, as does a
    // missing store.
    const auto found = std::ranges::find(products, sku, &Platform::Product::sku);
    return found == products.end() ? "" : found->price;
}

}  // namespace Harrowen::Platform::Popups
