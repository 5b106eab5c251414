/*
 * Builds the analytics handler, the popup tool and the offers module from one set of services, and
 * turns the tool's events into tasks that a caller can await. Construction reports the start of
 * the initialization; FinishInitialization() reports its end and starts a timer that retries
 * waiting popups. A popup requested by ID is downloaded if necessary, looked up in the tool's
 * cache and passed to the tool, and the task then waits for the event that settles the request.
 */
#include "platform/services/popups/PopupOffers.h"

#include "libs/localization/LocalizationManager.h"
#include "platform/services/popups/IWebViewController.h"
#include "platform/services/popups/ShowPopupErrors.h"

namespace Harrowen::Platform {
namespace {

// Runs inside the member initializers, so that the flow ID and the start time are set before the
// tool receives its copy of the handler.
Popups::PopupOffersAnalyticsHandler Started(std::shared_ptr<IAnalytics> analytics) {
    Popups::PopupOffersAnalyticsHandler handler(std::move(analytics));
    handler.SendStartInitEvent();
    return handler;
}

/// Returns the language that the player chose in the game, which may differ from the device's.
std::string LanguageOf(const PlatformDeviceInfo& device) {
    const auto* texts = Dravo::LocalizationManager::Instance();
    const std::string& chosen = texts ? texts->SelectedLanguage() : device.Region().LanguageCode;
    // "pt-BR" gives "pt". Without a hyphen, find() returns npos and the whole code is kept; an
    // empty result becomes "en".
    const std::string language = chosen.substr(0, chosen.find('-'));
    return language.empty() ? "en" : language;
}

}  // namespace

// The initializers run in the order of the header. They read services and not needs, which has
// been moved from. The view belongs to services, which is declared first and so outlives the tool
// that refers to it.
PopupOffers::PopupOffers(Services needs, const LiveOpsOptions& liveOps, PopupOffersOptions options)
    : services(std::move(needs)),
      analytics(Started(services.Analytics)),
      tool({std::move(options),
            {liveOps.GameId, services.Identification.Player().AccountId()},
            LanguageOf(services.DeviceInfo),
            services.DeviceInfo.System()},
           {services.Networking, services.Logger.Extend("[PopupOffers]"), services.Threading, analytics, *services.View,
            services.Purchases}),
      offers({services.Networking, services.Logger.Extend("[PopupOffers]"), analytics, tool},
             LanguageOf(services.DeviceInfo)) {}

void PopupOffers::FinishInitialization() {
    analytics.SendFinishInitEvent({});
    RetryPopupRendering();
}

// Retries at once and again after 3 * 1000 = 3000 ms, without end, so a second call from outside
// would start a second chain.
void PopupOffers::RetryPopupRendering() {
    tool.RetryPopups();
    services.Threading.DispatchAfter(*this, RetryPopupRenderingTimeSeconds * 1000, [this] { RetryPopupRendering(); });
}

void PopupOffers::TryShowingPopup(const Popups::Popup& popup) {
    const std::string impression = services.Identification.FirstInstall().player.accountId;
    const AnalyticsParameters request{{Popups::EventParamKey::PopupId, popup.Identifier},
                                      {Popups::EventParamKey::PopupCategory, popup.Category},
                                      {Popups::EventParamKey::Impression, impression}};
    analytics.SendEvent(Popups::AnalyticsEvents::PopupImpressionRequested, request);
    analytics.SendEvent(Popups::AnalyticsEvents::ShowPopupRequestAccepted, request);
    // ShowPopup() would send PopupImpressionRequested a second time.
    tool.ShowRequestedPopup(popup.Identifier, impression);
}

Engine::Task<bool> PopupOffers::Download(std::string popupId) {
    Popups::IResourcesManager* resources = tool.Resources();
    // Without resources the result is false; a popup that is already here gives true without a
    // download.
    if (!resources || resources->IsResourcesAvailable(popupId)) co_return resources != nullptr;
    const Engine::TaskSource<bool> decided;
    Engine::Subscriptions answers;
    answers += resources->OnResourceDownloaded.Subscribe([=](const auto& popup) {
        if (popup.Id == popupId) decided.Complete(true);
    });
    answers += resources->OnResourceErrorDownload.Subscribe([=](const auto& popup) {
        if (popup.Id == popupId) decided.Complete(false);
    });
    // Requested after subscribing, so that an answer raised during this call isn't lost.
    tool.UpdatePopupList({popupId});
    co_return co_await decided.GetTask();
}

Engine::Task<std::optional<Popups::PopupOffersError>> PopupOffers::TryShowingPopupById(std::string popupId) {
    using Popups::PopupOffersError;
    if (popupId.empty()) co_return PopupOffersError{404, "Popup ID cannot be null or empty"};
    const bool isThere = co_await Download(popupId);
    // A failed download leaves the list empty, so it ends in the same 404 as a popup missing from
    // the cache.
    const std::vector<Popups::Popup> popups = isThere ? tool.CachedPopups() : std::vector<Popups::Popup>();
    const auto found = std::ranges::find(popups, popupId, &Popups::Popup::Identifier);
    if (found == popups.end()) {
        co_return PopupOffersError{404, "Popup with ID '" + popupId + "' not found in cache"};
    }
    const Engine::TaskSource<std::optional<PopupOffersError>> decided;
    Engine::Subscriptions answers;
    answers += tool.OnPopupDelivered.Subscribe([=](const std::string& id) {
        if (id == popupId) decided.Complete(std::nullopt);
    });
    answers += tool.OnPopupShowError.Subscribe([=](const std::string& id, const std::string& error) {
        if (id != popupId || Popups::ShowPopupErrors::IsOnlyLater(error)) return;
        const bool isSettled = Popups::ShowPopupErrors::IsSettled(error);
        decided.Complete(isSettled ? std::nullopt : std::optional(PopupOffersError{500, error}));
    });
    // The tool can raise OnPopupShowError before this call returns, for example for a sold-out
    // offer, so the subscriptions must exist first.
    TryShowingPopup(*found);
    co_return co_await decided.GetTask();
}

}  // namespace Harrowen::Platform
