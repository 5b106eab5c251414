#pragma once

#include <deque>
#include <set>

#include "platform/services/popups/AnalyticsEvents.h"
#include "platform/services/popups/IPopupController.h"
#include "platform/services/popups/IPopupTool.h"

namespace Harrowen::Platform::Popups {

/// Decides when a popup is loaded and shown: one at a time, and only while the game allows it. Other popups wait in a
/// queue; RetryPopups() shows the next one. Main thread only.
class Scheduler : public Engine::Object {
public:
    /// All references must outlive the scheduler.
    struct Services {
        PopupControllerServices Controllers;
        /// Null if the game provides no handler. Popups are then always allowed, but only announcements can be shown.
        IPopupGameHandler* Game;
        PopupEvents& Events;
        /// Called when the player taps an element whose action the game performs.
        std::function<void(const std::string& popupId)> OnExecuteAction;
    };
    explicit Scheduler(const Services& services);
    ~Scheduler() override;

    void ShowPopup(const std::string& popupId, const std::string& impression);
    void RetryPopups() { DequeueNextPopup({}); }
    void TryHidePopup();
    void SetNetworkEnabled(bool enabled);
    bool HasPendingPopups() const { return !waitingPopupIds.empty(); }

private:
    static constexpr size_t MaxWaitingPopups = 100;
    struct WaitingPopup {
        std::string Id;
        double Since;
    };

    /// Returns whether the popup can be shown now. If it has to wait, adds it to the queue.
    bool CheckRequirementsToShowPopup(const std::string& popupId, const std::string& impression);
    bool VerifyPermissionToShowPopups();
    bool IsKnown(const std::string& popupId);
    bool CheckPopupDownload(const std::string& popupId);

    void EnqueueRequestToShowPopup(const std::string& popupId, const std::string& impression = {});
    void ScheduleRequestToShowPopup(const std::string& popupId);
    void LoadPopup(const std::string& popupId);
    void LoadPopupController(const std::string& popupId);

    /// Shows the first waiting popup. If that isn't possible now, the popup returns to the end of the queue. Removes
    /// lastPopupId from the queue first.
    void DequeueNextPopup(const std::string& lastPopupId);
    void ScheduleAfterPause(const std::string& popupId);
    void BindEvents(IPopupData& popup, IPopupController& controller);
    void ShowLoadedPopup(const std::string& impression);
    void OnPopupLoaded(IPopupData& popup);
    void OnPopupHalted(IPopupData& popup);
    void OnPopupFailed(IPopupData& popup, const std::string& error);
    void OnPopupWasClosed(IPopupData& popup);
    void CloseCurrent();
    /// Closes the current popup when the game needs the screen. If the player hasn't seen it yet, it returns to the
    /// queue.
    void ClearScreen();

    bool IsBusy() const;
    /// Returns whether the popup will be shown later without another request.
    bool IsWaiting(const std::string& popupId) const;
    void SendEvent(const char* name, const std::string& popupId, AnalyticsParameters parameters = {}) const;
    void ReportFailure(const std::string& popupId, const std::string& reason, bool isWaiting,
                       AnalyticsParameters parameters = {}) const;
    void RaiseError(const std::string& popupId, const std::string& error) const;
    void After(int milliseconds, std::function<void()> action);

    const Services services;
    IWebViewController& view;
    IResourcesManager& resources;
    const PlatformLogger logger;
    std::deque<WaitingPopup> waitingPopupIds;
    /// Popups that were taken from the queue and will be loaded after the pause between popups.
    std::set<std::string> nextPopupIds;
    /// The popup that is being loaded or shown. Null if there is none. Owned by the resources, which never delete it.
    IPopupData* current = nullptr;
    bool wasCurrentShown = false;
    /// Id of the popup that was loaded last, until it is shown. Prevents a popup that fails from being loaded again and
    /// again.
    std::string lastPopupIdToBeShown;
    bool isNetworkEnabled = true;
    std::map<const IPopupData*, Engine::Subscriptions> controllers;
    struct ClosedPopup {
        std::shared_ptr<IPopupController> Controller;
        Engine::Subscriptions Events;
    };
    /// Popups that were just closed, and whose action the game still has to perform.
    std::deque<ClosedPopup> closed;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform::Popups
