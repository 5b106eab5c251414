#pragma once

#include <deque>

#include "platform/services/popups/IResourcesManager.h"
#include "platform/services/popups/OffersDataSynchronizer.h"
#include "platform/services/popups/PopupAPI.h"
#include "platform/services/popups/PopupCache.h"

namespace Harrowen::Platform::Popups {

/// Downloads popups one after another: their records, and their pages and pictures if the stored ones are outdated.
/// When the queue is empty, deletes all stored popups that nobody has requested in this run. Main thread only.
class DownloadPopupsWorker : public Engine::Object {
public:
    /// All references must outlive the worker.
    struct Services {
        PopupAPI& Popups;
        const PopupCache& Cache;
        const AnalyticsController& Analytics;
        PlatformLogger Logger;
        std::string Language;
    };
    explicit DownloadPopupsWorker(const Services& services) : services(services), stocks(services.Logger) {}

    Engine::Event<const OnResourceDownloadedEventArgs&> OnResourceDownloaded;
    /// Raised for each failed attempt.
    Engine::Event<const OnResourceErrorDownloadEventArgs&> OnResourceErrorDownload;

    /// Does nothing if the popup is in the queue already, or was downloaded in this run.
    void EnqueuePopupToProcess(const std::string& popupId);
    /// Stops downloading. ResumeDownload() starts the current popup from the beginning.
    void PauseDownload();
    void ResumeDownload();

    /// Writes the popup's page, with its pictures and the given texts in place of their placeholders. Returns false and
    /// sends an analytics event if that fails.
    bool SavePage(const IPopupData& popup, const Texts& additionalTransformation, size_t order) const;

private:
    Engine::Task<> ProcessQueue();
    // These throw std::runtime_error if they fail
    /// Returns the popups of the service's answer. There may be others beside the requested one.
    Engine::Task<std::vector<Popup>> Fetch(std::string popupId);
    Engine::Task<> Process(Popup fresh, std::shared_ptr<IPopupData> popup);
    Engine::Task<> DownloadPictures(std::shared_ptr<IPopupData> popup);
    void ReportFailedRequest(const Error& error) const;
    /// Only logs an error if the record can't be stored. The popup still works, but is downloaded again at the next
    /// start.
    void KeepRecord(const Popup& fresh) const;
    bool IsDownloadNeeded(const Popup& fresh, const IPopupData& popup, const std::optional<Popup>& kept) const;
    void CleanCache() const;

    const Services services;
    const OffersDataSynchronizer stocks;
    std::deque<std::string> waiting;
    std::set<std::string> finished;
    /// Id of the popup that is being downloaded. Empty if there is none.
    std::string current;
    bool isRunning = false, isPaused = false;
};

}  // namespace Harrowen::Platform::Popups
