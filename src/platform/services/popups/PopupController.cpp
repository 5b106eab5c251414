/*
 * Takes a popup's page from its first load to its dismissal. LoadPage() subscribes to the view,
 * whose events then drive the rest: a loaded page raises OnLoad, a failed one is retried or given
 * up, and a tapped link arrives as a message that usually closes the popup. The time of showing,
 * shownAt, is shared by these steps: it ends the retries, holds back closing and gives the
 * duration for analytics.
 */
#include "platform/services/popups/PopupController.h"

#include "engine/base/Format.h"
#include "engine/device/Device.h"
#include "platform/services/popups/ShowPopupErrors.h"

namespace Harrowen::Platform::Popups {
namespace {

double NowInSeconds() {
    return Engine::World::Current().Time().RealSinceStart();
}

AnalyticsParameters LinkOf(const WebViewMessage& message) {
    return {{EventParamKey::Scheme, message.Scheme}, {EventParamKey::Path, message.Path}};
}

AnalyticsParameters FailedLink(const WebViewMessage& message, const char* reason) {
    AnalyticsParameters parameters = LinkOf(message);
    parameters[EventParamKey::Reason] = reason;
    return parameters;
}

}  // namespace

void PopupController::SendEvent(const char* name, AnalyticsParameters parameters) const {
    // Set here, so callers pass only the parameters that are special to their event.
    parameters[EventParamKey::PopupId] = popup.Id;
    services.Analytics.SendEvent(name, std::move(parameters));
}

void PopupController::Load() {
    // Set at once, although the page starts to load only after the delay. IsLoaded() tells when it
    // is ready.
    isInitialized = true;
    After(100, [this] { LoadPage(); });
}

void PopupController::LoadPage() {
    if (!services.Resources.IsResourcesAvailable(popup.Id)) {
        services.Logger.LogError("error when trying to show popup: resources are not available.");
        SendEvent(AnalyticsEvents::LoadPopupFailed, {{EventParamKey::Reason, ShowPopupErrors::ResourceNotAvailable}});
        return OnError(ShowPopupErrors::ResourceNotAvailable);
    }
    IWebViewController& view = services.View;
    // Ends the subscriptions of an earlier attempt. Otherwise each event would be handled twice
    // after a retry.
    page.End();
    page += view.OnMessageReceived.Subscribe([this](const auto& message) { OnMessageWasReceived(message); });
    page += view.OnExternalCloseCalled.Subscribe([this] { OnExternalCloseCalled(); });
    page += view.OnPageFailedToLoad.Subscribe([this](const auto& error) { OnPageFailedToLoad(error); });
    page += view.OnPageLoaded.Subscribe([this] { OnPageLoaded(); });
    // Counted before the view loads, so that OnPageFailedToLoad() sees this attempt in the number.
    ++loads;
    view.Load(services.Resources.GetPopupHtmlPath(popup.Id), popup);
}

void PopupController::OnPageLoaded() {
    // OnLoad is raised for the first report only, even if the page loads again.
    if (!std::exchange(isLoaded, true)) OnLoad();
}

void PopupController::OnPageFailedToLoad(const std::string& error) {
    services.Logger.LogWarning("PopupController:OnPageFailedToLoad - " + error);
    // With 2 retries, the failures of loads 1 and 2 are retried and that of load 3 is final. A
    // popup that was already shown isn't retried.
    if (shownAt || loads > Retries()) return Fail(error);
    // The wait doubles each time: 1000 ms after the first failure, 2000 ms after the second.
    After(1000 << (loads - 1), [this] { LoadPage(); });
}

void PopupController::Fail(const std::string& error) {
    if (shownAt) return Hide(true);
    services.Logger.LogDebug("PopupController: Failed to load. Abort exhibition of popup " + popup.Id);
    OnError(error.empty() ? ShowPopupErrors::PageFailedToLoad : error);
}

void PopupController::Show() {
    if (services.View.IsVisible() || !services.View.IsInitialized()) {
        return SendEvent(AnalyticsEvents::ShowPopupsFailed, {{EventParamKey::Reason, ShowPopupErrors::AlreadyVisible}});
    }
    services.View.Show();
    // Starts the clock for CloseBlockTimeInSeconds and for the impression duration.
    shownAt = NowInSeconds();
    OnShow();
}

void PopupController::Hide(bool runCallback) {
    services.View.Hide();
    // Delayed, so that the caller can finish its own work first, such as sending the dismissal
    // event after Hide().
    if (runCallback) After(1, [this] { OnHide(); });
}

bool PopupController::CanClosePopup() const {
    // With a block time of 5, closing is refused 3 seconds after showing and allowed from 5
    // seconds on. With 0 it is allowed even before the popup is shown.
    return popup.CloseBlockTimeInSeconds == 0 ||
           (shownAt && NowInSeconds() - *shownAt >= popup.CloseBlockTimeInSeconds);
}

void PopupController::SendDismissed(const char* reason) const {
    const double milliseconds = shownAt ? (NowInSeconds() - *shownAt) * 1000 : 0;
    // Whole milliseconds with a fixed fraction: 2.5 seconds give "2500.000", and a popup that
    // wasn't shown gives "0.000".
    SendEvent(AnalyticsEvents::PopupDismissed,
              {{EventParamKey::Reason, reason},
               {EventParamKey::ImpressionDuration, std::to_string(int64_t(milliseconds)) + ".000"}});
}

void PopupController::OnExternalCloseCalled() {
    if (!services.View.IsVisible() || !CanClosePopup()) return;
    SendEvent(AnalyticsEvents::PopupDismissed, {{EventParamKey::Reason, "dismissed-by-external-close"}});
    Hide(true);
}

void PopupController::OnMessageWasReceived(const WebViewMessage& message) {
    if (!services.View.IsVisible()) {
        return SendEvent(AnalyticsEvents::CallToActionFailed, FailedLink(message, "called-popup-not-visible"));
    }
    const PopupAction action{message.Path, {message.Args.begin(), message.Args.end()}, message.Scheme};
    // Web links close the popup even during the block time, which only the close button and the
    // external close respect.
    if (message.IsWebLink()) {
        Hide(true);
        Engine::Device::Current().OpenUrl(message.RawMessage);
        SendEvent(AnalyticsEvents::CallToActionSuccess, LinkOf(message));
        SendDismissed("dismissed-by-cta");
        OnExecuteAction(action);
    } else if (message.IsCloseMessage()) {
        // A tap that comes too early is ignored without an event, and the popup stays open.
        if (!CanClosePopup()) return;
        Hide(true);
        SendDismissed("dismissed-by-close-button");
    } else if (!message.IsValidMessage()) {
        Hide(true);
        SendEvent(AnalyticsEvents::CallToActionFailed, FailedLink(message, "invalid scheme"));
        SendDismissed("dismissed-by-cta");
    } else if (ExecuteCommand(message)) {
        OnExecuteAction(action);
    } else {
        // Close the popup before the game performs the action, so that the game can show another one in answer.
        hasAction = true;
        services.View.Dispose();
        After(1, [this] { OnHide(); });
        // Runs well after OnHide. The message and the action are captured by value, because the
        // reference is no longer valid by then. The controller must still exist, or the action is
        // dropped.
        After(100, [this, message, action] {
            SendEvent(AnalyticsEvents::CallToActionSuccess, LinkOf(message));
            SendDismissed("dismissed-by-cta");
            OnExecuteAction(action);
        });
    }
}

}  // namespace Harrowen::Platform::Popups
