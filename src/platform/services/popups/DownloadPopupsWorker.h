#pragma once

#include <deque>

#include "platform/services/popups/IResourcesManager.h"
#include "platform/services/popups/OffersDataSynchronizer.h"
#include "platform/services/popups/PopupAPI.h"
#include "platform/services/popups/PopupCache.h"

namespace Harrowen::Platform::Popups {

/// Gets popups onto this device, one after another: their records from the service, and their pictures where the kept
/// ones are no longer true. What it hasn't got in this run is deleted when nothing waits any more. Main thread only.
class DownloadPopupsWorker : public Engine::Object {
public:
    /// All of it outlives the worker.
    struct Services {
        PopupAPI& Popups;
        const PopupCache& Cache;
        const AnalyticsController& Analytics;
        PlatformLogger Logger;
        std::string Language;
    };
    explicit DownloadPopupsWorker(const Services& services) : services(services), stocks(services.Logger) {}

    Engine::Event<const OnResourceDownloadedEventArgs&> OnResourceDownloaded;
    /// Once for each attempt.
    Engine::Event<const OnResourceErrorDownloadEventArgs&> OnResourceErrorDownload;

    /// Does nothing for one that waits already, or that it got in this run.
    void EnqueuePopupToProcess(const std::string& popupId);
    /// What is under way is begun anew later.
    void PauseDownload();
    void ResumeDownload();

    /// Writes the page with its pictures and other texts in their places. The analytics hear when that fails.
    bool SavePage(const IPopupData& popup, const Texts& additionalTransformation, size_t order) const;

private:
    Engine::Task<> ProcessQueue();
    /// All of these throw std::runtime_error with the reason when it fails.
    Engine::Task<std::shared_ptr<IPopupData>> Process(std::string popupId);
    Engine::Task<> DownloadPictures(std::shared_ptr<IPopupData> popup);
    Engine::Task<Popup> Fetch(std::string popupId);
    /// The popup can do without what is kept of it: it is only downloaded again next time.
    void KeepRecord(const Popup& fresh) const;
    bool IsDownloadNeeded(const Popup& fresh, const IPopupData& popup, const std::optional<Popup>& kept) const;
    void Finish(const std::string& popupId, std::shared_ptr<IPopupData> popup);
    void CleanCache() const;

    const Services services;
    const OffersDataSynchronizer stocks;
    std::deque<std::string> waiting;
    std::set<std::string> finished;
    /// The one under way; empty between two.
    std::string current;
    bool isRunning = false, isPaused = false;
};

}  // namespace Harrowen::Platform::Popups
