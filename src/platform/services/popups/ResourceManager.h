/*
 * Declares the manager that stands between the sources that want popups and the worker that
 * downloads them. Requests go to the worker, and its results return through the subscriptions to
 * the two private handlers. The maps are keyed by source for lists and callbacks, and by popup ID
 * for data.
 */
#pragma once

#include "platform/services/popups/DownloadPopupsWorker.h"

namespace Harrowen::Platform::Popups {

/// Keeps track of which source has requested which popups, and downloads them.
class ResourceManager final : public IResourcesManager {
public:
    /// All references must outlive the manager. The folder must exist.
    struct Services {
        PopupAPI& Popups;
        const AnalyticsController& Analytics;
        PlatformLogger Logger;
        std::string Language;
        std::filesystem::path Folder;
    };
    explicit ResourceManager(const Services& services);

    void UpdatePopupsToDownload(const PopupListUpdate& update) override;
    void OverridePopupsToDownload(const PopupListUpdate& update) override;
    void RemovePopupsToDownload(const PopupListUpdate& update) override;
    // Null if the source has no list. The pointer leads into the map, so don't keep it across a
    // call that changes the lists.
    const std::vector<std::string>* GetPopupListBySource(const std::string& source) const override {
        return popupIdsBySource.Find(source);
    }
    void RegistryOnDownloadCallbacks(const DownloadCallbacks& callbacks) override;
    // The source's list of popups stays, and so do its downloads.
    void RemoveOnDownloadCallbacks(const std::string& source) override { callbacksBySource.erase(source); }

    bool TransformPopup(const IPopupData& popup, const Texts& additionalTransformation, size_t order) override;
    // Looks at the data received in this session and not at files in the cache folder.
    bool IsResourcesAvailable(const std::string& popupId) const override { return popups.contains(popupId); }
    bool IsPopupIdOnList(const std::string& popupId) const override;
    std::shared_ptr<IPopupData> GetPopupDataById(const std::string& popupId) const override;
    std::filesystem::path GetPopupHtmlPath(const std::string& popupId) const override {
        return cache.GetPopupHtmlPath(popupId);
    }

    void ResumeDownload() override { worker.ResumeDownload(); }
    void PauseDownload() override { worker.PauseDownload(); }

private:
    void OnDownloadCompleted(const OnResourceDownloadedEventArgs& args);
    void OnDownloadError(const OnResourceErrorDownloadEventArgs& args);
    /// Returns the callbacks of all sources that have requested the popup.
    std::vector<DownloadCallbacks> CallbacksFor(const std::string& popupId) const;

    const AnalyticsController& analytics;
    const PlatformLogger logger;
    // Declared before the worker, whose constructor receives it.
    const PopupCache cache;
    DownloadPopupsWorker worker;
    // A source is present from its first update until its last ID is removed.
    Engine::OrderedMap<std::string, std::vector<std::string>> popupIdsBySource;
    std::map<std::string, DownloadCallbacks> callbacksBySource;
    std::map<std::string, std::shared_ptr<IPopupData>> popups;
    // Declared last, so it is destroyed before the worker and the maps that its handlers use.
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform::Popups
