/*
 * Shows one popup at a time and keeps further requests in a queue. A request passes the checks,
 * then either joins the queue or makes the popup `current` and loads its controller. The
 * controller's events drive the rest: a finished load sends the popup through ShowPopup() again,
 * which now displays it, and closing or failing frees `current`. Popups taken from the queue wait
 * for a short pause before they load. `current`, `wasCurrentShown`, `nextPopupIds` and
 * `lastPopupIdToBeShown` together describe where a popup is on this path.
 */
#include "platform/services/popups/Scheduler.h"

#include "engine/base/Format.h"
#include "platform/services/popups/AnalyticsEvents.h"
#include "platform/services/popups/IOffersManager.h"
#include "platform/services/popups/IWebViewController.h"
#include "platform/services/popups/ShowPopupErrors.h"

namespace Harrowen::Platform::Popups {
namespace {

constexpr int PauseBetweenPopups = 500;  // milliseconds
// How long a closed popup's controller is kept for an action that it still has to raise.
constexpr int TimeForAction = 200;       // milliseconds

}  // namespace

Scheduler::Scheduler(const Services& services)
    : services(services),
      view(services.Controllers.View),
      resources(services.Controllers.Resources),
      logger(services.Controllers.Logger) {
    // A popup that has waited for its download is retried as soon as the data arrives, provided
    // that it is first in the queue.
    subscriptions += resources.OnResourceDownloaded.Subscribe([this](const OnResourceDownloadedEventArgs& args) {
        if (HasPendingPopups() && waitingPopupIds.front().Id == args.Id) RetryPopups();
    });
    // If a match begins while a popup covers the hangar, close the popup. While the program quits, no scene is left for
    // MayGameShowPopups() to check.
    Engine::World& world = Engine::World::Current();
    subscriptions += world.GetScenes().OnUnloaded.Subscribe([this, &world](const std::string&) {
        if (current && !world.Quitting() && !VerifyPermissionToShowPopups()) ClearScreen();
    });
}

Scheduler::~Scheduler() {
    if (current) current->Controller()->Dispose();
    view.Dispose();
}

void Scheduler::After(int milliseconds, std::function<void()> action) {
    services.Controllers.Threading.DispatchAfter(*this, milliseconds, std::move(action));
}

void Scheduler::SendEvent(const char* name, const std::string& popupId, AnalyticsParameters parameters) const {
    parameters[EventParamKey::PopupId] = popupId;
    services.Controllers.Analytics.SendEvent(name, std::move(parameters));
}

// isWaiting goes into the analytics event and has no other effect. A caller that passes true must
// put the popup into the queue itself.
void Scheduler::ReportFailure(const std::string& popupId, const std::string& reason, bool isWaiting,
                              AnalyticsParameters parameters) const {
    parameters[EventParamKey::Reason] = reason;
    parameters[EventParamKey::ReloadTriggered] = "false";
    parameters[EventParamKey::AddedToWaitingQueue] = isWaiting ? "true" : "false";
    SendEvent(AnalyticsEvents::ShowPopupsFailed, popupId, std::move(parameters));
}

void Scheduler::RaiseError(const std::string& popupId, const std::string& error) const {
    // Without handlers, analytics must not claim that a callback was invoked.
    if (!services.Events.OnPopupShowError.HasHandlers()) return;
    services.Events.OnPopupShowError(popupId, error);
    SendEvent(AnalyticsEvents::ShowPopupsFailedCallbackInvoked, popupId, {{EventParamKey::Reason, error}});
}

bool Scheduler::IsBusy() const {
    // `current` is set before the controller loads, and it can be reset while the view is still
    // visible, so neither `current` nor the view is enough alone.
    return current || view.IsLoading() || view.IsVisible();
}

bool Scheduler::IsWaiting(const std::string& popupId) const {
    // Counts popups that have left the queue but are still in the pause before loading. Otherwise
    // a second request during those 500 ms would be accepted.
    return nextPopupIds.contains(popupId) ||
           std::ranges::find(waitingPopupIds, popupId, &WaitingPopup::Id) != waitingPopupIds.end();
}

void Scheduler::ShowPopup(const std::string& popupId, const std::string& impression) {
    if (!CheckRequirementsToShowPopup(popupId, impression)) return;
    if (current && current->Id == popupId) {
        // This is the second pass, made by OnPopupLoaded(): the first one led to loading, this one
        // displays the page.
        if (current->Controller()->IsLoaded() && !wasCurrentShown) return ShowLoadedPopup(impression);
        SendEvent(AnalyticsEvents::ShowPopupsFailed, popupId,
                  {{EventParamKey::Reason, ShowPopupErrors::AlreadyVisible}, {EventParamKey::Impression, impression}});
        // While the popup is still loading, a repeated request is noted in analytics but raises no
        // error, because the first request may still succeed.
        if (wasCurrentShown) RaiseError(popupId, ShowPopupErrors::AlreadyVisible);
        return;
    }
    if (IsBusy()) return EnqueueRequestToShowPopup(popupId, impression);
    if (!HasPendingPopups() && !IsWaiting(popupId)) return ScheduleRequestToShowPopup(popupId);
    // Other popups are waiting, so this one goes behind them. If the popup itself is in its pause,
    // the call refuses it as a duplicate.
    EnqueueRequestToShowPopup(popupId, impression);
    RetryPopups();
}

void Scheduler::ShowLoadedPopup(const std::string& impression) {
    // Remembers the popup and its ID, because a handler of the event below can change `current`.
    const IPopupData* popup = current;
    const std::string id = popup->Id;
    services.Events.OnPopupReadyToShow(id);
    if (current != popup) return;  // the game has hidden it, and may have requested another one
    // From here on, ScheduleRequestToShowPopup() no longer refuses this popup as the same one.
    lastPopupIdToBeShown.clear();
    current->Controller()->Show();
    // The OnShow handler sets the flag. If Show() hasn't raised OnShow by now, no success is sent.
    if (wasCurrentShown) SendEvent(AnalyticsEvents::ShowPopupsSuccess, id, {{EventParamKey::Impression, impression}});
}

// The result is true only if the popup can go on at once. With the network off, a game that
// forbids popups or a missing download, the popup is offered to the queue for a later try. A
// sold-out offer and an unknown ID are dropped, since waiting in the queue is meant for popups
// that can still be shown.
bool Scheduler::CheckRequirementsToShowPopup(const std::string& popupId, const std::string& impression) {
    if (!isNetworkEnabled) {
        logger.LogError("Popup won't load, there is no network available!");
        ReportFailure(popupId, ShowPopupErrors::NetworkDisabled, true, {{EventParamKey::Impression, impression}});
        EnqueueRequestToShowPopup(popupId, impression);
        return false;
    }
    const auto popup = resources.GetPopupDataById(popupId);
    IOffersManager* offers = services.Controllers.Offers;
    // The check is skipped for a popup without data and for a game without an offers manager.
    if (popup && offers && !offers->IsSupplyAvailable(*popup)) {
        logger.LogWarning("Offer supply not available, popup: " + popupId);
        RaiseError(popupId, ShowPopupErrors::OfferNotAvailable);
        return false;
    }
    if (!VerifyPermissionToShowPopups()) {
        // Queue first, then clear. If the refused popup is the one that has just loaded,
        // ClearScreen() finds it waiting and doesn't queue it again; in the reverse order this
        // call would report a duplicate.
        EnqueueRequestToShowPopup(popupId);
        ClearScreen();
        logger.LogError("Popup not shown: disabled by the game!");
        SendEvent(AnalyticsEvents::ShowPopupsDisabled, popupId,
                  {{EventParamKey::Reason, ShowPopupErrors::DisabledByGame},
                   {EventParamKey::AddedToWaitingQueue, "true"},
                   {EventParamKey::Impression, impression}});
        RaiseError(popupId, ShowPopupErrors::DisabledByGame);
        return false;
    }
    if (!IsKnown(popupId)) return false;
    if (CheckPopupDownload(popupId)) return true;
    EnqueueRequestToShowPopup(popupId);
    return false;
}

bool Scheduler::VerifyPermissionToShowPopups() {
    const bool mayShow = !services.Game || services.Game->MayGameShowPopups();
    if (!mayShow) {
        logger.LogWarning("popup blocked by the game!");
        // Lets the blocked popup pass the test for the same popup when it is tried again.
        lastPopupIdToBeShown.clear();
    }
    return mayShow;
}

bool Scheduler::IsKnown(const std::string& popupId) {
    // A downloaded popup is known even if no source lists it. An ID that nobody has requested is
    // refused, because no download would ever make it ready.
    if (!popupId.empty() && resources.IsPopupIdOnList(popupId)) return true;
    const char* reason = popupId.empty() ? ShowPopupErrors::IdNull : ShowPopupErrors::UnknownPopupId;
    logger.LogError(popupId.empty() ? "Invalid popupId: " + popupId
                                    : "Incorrect popupId: " + popupId + ", it should be requested in UpdatePopupList.");
    ReportFailure(popupId, reason, false);
    RaiseError(popupId, reason);
    return false;
}

bool Scheduler::CheckPopupDownload(const std::string& popupId) {
    if (resources.IsResourcesAvailable(popupId)) return true;
    logger.LogWarning("Popup data not downloaded yet!");
    ReportFailure(popupId, ShowPopupErrors::NotInitialized, true);
    return false;
}

void Scheduler::EnqueueRequestToShowPopup(const std::string& popupId, const std::string& impression) {
    const bool isDuplicate = IsWaiting(popupId);
    // A duplicate in a full queue is reported as a duplicate. In both cases the request is lost
    // and the caller is told through OnPopupShowError.
    if (isDuplicate || waitingPopupIds.size() >= MaxWaitingPopups) {
        const char* reason = isDuplicate ? ShowPopupErrors::AlreadyVisibleAndDuplicatedIdInQueue
                                         : ShowPopupErrors::AlreadyVisibleAndMaxQueue;
        logger.LogWarning((isDuplicate ? "popup already in the waiting queue: "
                                       : "reached max number of waiting popups! Popup will not be displayed: ") +
                          popupId);
        ReportFailure(popupId, reason, false, {{EventParamKey::Impression, impression}});
        return RaiseError(popupId, reason);
    }
    waitingPopupIds.push_back({popupId, Engine::World::Current().Time().UnscaledNow()});
    SendEvent(AnalyticsEvents::ShowPopupsEnqueued, popupId, {{EventParamKey::Impression, impression}});
}

void Scheduler::DequeueNextPopup(const std::string& lastPopupId) {
    if (IsBusy()) {
        if (!HasPendingPopups()) return;
        return logger.LogWarning(
            "PopupScheduler:DequeueNextPopup - can't dequeue popups because there is a popup visible");
    }
    // The popup that has just ended must not come straight back, so its waiting entry is removed
    // before the next one is chosen.
    if (std::erase_if(waitingPopupIds, [&](const WaitingPopup& waiting) { return waiting.Id == lastPopupId; }) > 0) {
        logger.LogError("PopupScheduler:DequeueNextPopup - popup id not valid: " + lastPopupId);
    }
    if (!HasPendingPopups()) {
        // Nothing is left to show, so the view is released.
        if (view.IsInitialized()) view.Dispose();
        return;
    }
    // A copy, because pop_front() destroys the entry.
    const WaitingPopup next = waitingPopupIds.front();
    waitingPopupIds.pop_front();
    // Time in the queue without the pause that follows: queued at 10 and taken out at 12.5 gives
    // 2.5.
    const double waited = Engine::World::Current().Time().UnscaledNow() - next.Since;
    SendEvent(AnalyticsEvents::ShowPopupsDequeued, next.Id,
              {{EventParamKey::QueueTime, Engine::Format("{0:0.00000}", waited)}});
    ScheduleAfterPause(next.Id);
}

void Scheduler::ScheduleAfterPause(const std::string& popupId) {
    nextPopupIds.insert(popupId);
    After(PauseBetweenPopups, [this, popupId] {
        // Must come before the request. If the screen has become busy during the pause, the popup
        // returns to the queue, which would refuse it as a duplicate while its ID is still in
        // nextPopupIds.
        nextPopupIds.erase(popupId);
        ScheduleRequestToShowPopup(popupId);
    });
}

void Scheduler::ScheduleRequestToShowPopup(const std::string& popupId) {
    // The ID is set when loading starts and cleared when the popup is about to be shown, is closed
    // by CloseCurrent(), is halted or is blocked by the game. A match therefore stops a second
    // load of the same popup.
    if (popupId == lastPopupIdToBeShown) {
        logger.LogWarning("Same popup requested!");
        ReportFailure(popupId, ShowPopupErrors::SamePopupRequested, false);
        return RaiseError(popupId, ShowPopupErrors::SamePopupRequested);
    }
    if (IsBusy()) return EnqueueRequestToShowPopup(popupId);
    LoadPopup(popupId);
}

// Repeats the checks of network, permission and download, because a popup that comes out of the
// pause hasn't passed through ShowPopup(), and the state may have changed meanwhile. Whichever
// check fails, the popup is offered to the queue again.
void Scheduler::LoadPopup(const std::string& popupId) {
    if (!isNetworkEnabled) {
        logger.LogError("PopupScheduler:LoadPopup - popup blocked to be shown to netword disabled: " + popupId + " !");
        SendEvent(
            AnalyticsEvents::LoadPopupFailed, popupId,
            {{EventParamKey::Reason, ShowPopupErrors::NetworkDisabled}, {EventParamKey::AddedToWaitingQueue, "true"}});
    } else if (!VerifyPermissionToShowPopups()) {
        EnqueueRequestToShowPopup(popupId);
        logger.LogError("Popup not loaded: disabled by the game!");
        return SendEvent(AnalyticsEvents::LoadPopupDisabledByGame, popupId,
                         {{EventParamKey::AddedToWaitingQueue, "true"}});
    } else if (CheckPopupDownload(popupId)) {
        return LoadPopupController(popupId);
    }
    EnqueueRequestToShowPopup(popupId);
}

void Scheduler::LoadPopupController(const std::string& popupId) {
    // Not null here, because CheckPopupDownload() has just found the data.
    const auto popup = resources.GetPopupDataById(popupId);
    // An offer leads to actions that the game has to carry out, so it isn't loaded without a game
    // handler. An announcement is.
    if (popup->Category() != Popup::PopupCategoryAnnouncements && !services.Game) {
        logger.LogError(
            "configuration error: you should pass a popup game handler to PTConfig if the popup is an "
            "offer and not a simple announcement.");
        return SendEvent(AnalyticsEvents::LoadPopupFailed, popupId,
                         {{EventParamKey::Reason, ShowPopupErrors::NullPopupGameHandler},
                          {EventParamKey::AddedToWaitingQueue, "false"}});
    }
    const auto controller = popup->CreateController(services.Controllers);
    // An initialized controller has its handlers already.
    if (!controller->IsAlreadyInitialized()) BindEvents(*popup, *controller);
    // Set before OnPopupLoadStarted is raised, so that a handler which hides the popup finds it in
    // `current`.
    current = popup.get();
    wasCurrentShown = false;
    lastPopupIdToBeShown = popupId;
    services.Events.OnPopupLoadStarted(popupId);
    if (current == popup.get()) controller->Load();  // otherwise the game has hidden it
}

void Scheduler::BindEvents(IPopupData& popup, IPopupController& controller) {
    Engine::Subscriptions& bound = controllers[&popup];
    // Drops the subscriptions to a previous controller of this popup. The handlers below hold a
    // reference to the popup, so its data must outlive them.
    bound.Clear();
    bound += controller.OnLoad.Subscribe([this, &popup] { OnPopupLoaded(popup); });
    bound += controller.OnShow.Subscribe([this, &popup] {
        // Set before the event, so that a handler calling TryHidePopup() hides a visible popup
        // instead of cancelling a load.
        wasCurrentShown = true;
        services.Events.OnShowSuccess({popup.Id, popup.Offers});
    });
    bound += controller.OnHide.Subscribe([this, &popup] { OnPopupWasClosed(popup); });
    bound += controller.OnError.Subscribe([this, &popup](const std::string& error) { OnPopupFailed(popup, error); });
    bound += controller.OnProcessHalted.Subscribe([this, &popup] { OnPopupHalted(popup); });
    bound += controller.OnRequestedToBeProcessed.Subscribe([this, &popup] { ScheduleAfterPause(popup.Id); });
    bound += controller.OnExecuteAction.Subscribe([this, &popup](const PopupAction& action) {
        // The game acts first; subscribers are told about the click afterwards, and also when
        // there is no game handler.
        if (services.Game) services.Game->ExecutePopupClickAction(action);
        services.OnExecuteAction(popup.Id);
    });
}

void Scheduler::OnPopupLoaded(IPopupData& popup) {
    SendEvent(AnalyticsEvents::LoadPopupSuccess, popup.Id);
    // Runs the checks again, since the network, the supply or the game's permission may have
    // changed during loading.
    ShowPopup(popup.Id, {});
    // ShowPopup() fails if the game's state has changed during loading, or if the page is empty.
    if (current == &popup && !wasCurrentShown) CloseCurrent();
}

// Frees the screen but, unlike OnPopupWasClosed(), leaves the controller attached to the popup and
// its subscriptions in place, so a later OnRequestedToBeProcessed can still bring the popup back.
void Scheduler::OnPopupHalted(IPopupData& popup) {
    popup.Controller()->Dispose();
    if (current == &popup) current = nullptr;
    lastPopupIdToBeShown.clear();
    RetryPopups();
}

void Scheduler::OnPopupFailed(IPopupData& popup, const std::string& error) {
    const std::string reason = error;  // a copy, because `error` belongs to the controller
    logger.LogError("Error when showing popup " + popup.Id + ", " + reason);
    ReportFailure(popup.Id, reason, false);
    // Closing comes before the error is raised, so a handler that requests another popup finds
    // `current` free. The queue moves on last.
    OnPopupWasClosed(popup);
    RaiseError(popup.Id, reason);
    DequeueNextPopup(popup.Id);
}

void Scheduler::OnPopupWasClosed(IPopupData& popup) {
    if (current == &popup) current = nullptr;
    // This pointer keeps the controller alive after ResetController(). The method is called from
    // the controller's own events, so it must not be destroyed halfway.
    const std::shared_ptr<IPopupController> controller = popup.Controller();
    // Already closed, for example when a failure follows a hide. Repeating the call does no harm.
    if (!controller) return;
    controller->Dispose();
    popup.ResetController();
    if (!controller->HasAction()) return;
    // The subscriptions move along with the controller, so that OnExecuteAction still reaches the
    // game after the popup has let go of both.
    closed.push_back({controller, std::move(controllers[&popup])});
    // Each entry waits for the same 200 ms, so the oldest one, at the front, is due first.
    After(TimeForAction, [this] { closed.pop_front(); });
}

// Needs a popup in `current`, and leaves it null. Clearing the last ID allows the same popup to be
// requested again.
void Scheduler::CloseCurrent() {
    OnPopupWasClosed(*current);
    view.Dispose();
    lastPopupIdToBeShown.clear();
}

void Scheduler::ClearScreen() {
    if (!current) return;
    // A copy, because `current` is null after CloseCurrent().
    const std::string id = current->Id;
    CloseCurrent();
    // A popup that the player has already seen isn't queued again; one that was interrupted while
    // loading gets another chance. CloseCurrent() leaves wasCurrentShown unchanged, so it can
    // still be read here.
    if (!wasCurrentShown && !IsWaiting(id)) EnqueueRequestToShowPopup(id);
}

void Scheduler::TryHidePopup() {
    if (!current) return;
    if (!wasCurrentShown) return CloseCurrent();  // a page that is still loading would appear later
    // `current` isn't reset here. That happens in OnPopupWasClosed(), when the controller raises
    // OnHide.
    current->Controller()->Hide(true);
}

void Scheduler::SetNetworkEnabled(bool enabled) {
    // Switching off leaves the queue and a popup on the screen as they are. Popups that were
    // queued meanwhile get a try when the network returns.
    if (std::exchange(isNetworkEnabled, enabled) == enabled) return;
    if (enabled) RetryPopups();
}

}  // namespace Harrowen::Platform::Popups
