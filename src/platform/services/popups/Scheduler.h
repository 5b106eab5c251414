#pragma once

#include <deque>
#include <set>

#include "platform/services/popups/AnalyticsEvents.h"
#include "platform/services/popups/IPopupController.h"
#include "platform/services/popups/IPopupTool.h"

namespace Harrowen::Platform::Popups {

/// Decides when a popup is loaded and shown: one at a time, and only while the game allows it. Others wait, until
/// RetryPopups takes up the next one. Main thread only.
class Scheduler : public Engine::Object {
public:
    /// All of it outlives the scheduler.
    struct Services {
        PopupControllerServices Controllers;
        /// Null: there is no game that could object, and nothing can be sold.
        IPopupGameHandler* Game;
        PopupEvents& Events;
        /// The player touched something in a popup that the game does.
        std::function<void(const std::string& popupId)> OnExecuteAction;
    };
    explicit Scheduler(const Services& services);
    ~Scheduler() override;

    /// False when it won't be shown: it was refused.
    bool ShowPopup(const std::string& popupId, const std::string& impression);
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

    /// Whether the popup waits or is refused; empty when it can be shown now.
    std::optional<bool> CheckRequirementsToShowPopup(const std::string& popupId, const std::string& impression);
    bool VerifyPermissionToShowPopups();
    bool IsKnown(const std::string& popupId);
    bool CheckPopupDownload(const std::string& popupId);

    // These tell whether the popup comes, now or later.
    bool EnqueueRequestToShowPopup(const std::string& popupId, const std::string& impression = {});
    bool ScheduleRequestToShowPopup(const std::string& popupId);
    bool LoadPopup(const std::string& popupId);
    bool LoadPopupController(const std::string& popupId);

    /// The first that is downloaded, but not the last one again.
    void DequeueNextPopup(const std::string& lastPopupId);
    void ScheduleAfterPause(const std::string& popupId);
    void BindEvents(IPopupData& popup, IPopupController& controller);
    void ShowLoadedPopup(const std::string& impression);
    void OnPopupLoaded(IPopupData& popup);
    void OnPopupHalted(IPopupData& popup);
    void OnPopupFailed(IPopupData& popup, const std::string& error);
    void OnPopupWasClosed(IPopupData& popup);
    void CloseCurrent();
    /// For the game. A popup that the player hasn't seen yet waits again.
    void ClearScreen();

    bool IsBusy() const;
    /// Nobody has to ask again for it.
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
    /// Their turn comes after the pause between popups.
    std::set<std::string> nextPopupIds;
    /// Loading or shown; null for none. The resources keep it for the whole run.
    IPopupData* current = nullptr;
    bool wasCurrentShown = false;
    /// Its load has begun last, and it wasn't shown yet: a popup that fails isn't tried again and again.
    std::string lastPopupIdToBeShown;
    bool isNetworkEnabled = true;
    std::map<const IPopupData*, Engine::Subscriptions> controllers;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform::Popups
