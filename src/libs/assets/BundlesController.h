#pragma once

#include <deque>

#include "engine/world/Component.h"
#include "libs/assets/LoadProgress.h"

namespace Stratolance {

/// Downloads a list of labels one after the other while the player looks around the hangar.
class BundlesController : public Engine::Component {
public:
    /// Each call puts all of them into the queue again.
    void StartDownload();

    /// Labels that still wait.
    int QueueSize() const { return int(downloadQueue.size()); }
    /// Empty when nothing is downloaded.
    const std::string& CurrentDownloadKey() const { return currentDownloadKey; }
    /// Like "5/12 MB"; it may still be that of the label before.
    const std::string& CurrentDownloadProgress() const { return downloadProgressCache; }

    /// Whether nothing of these labels is left to download. Fails for an unknown one.
    Engine::Task<bool> AreBundlesCached(std::vector<std::string> bundleKeys) const;

    /// Hears the label of every finished download, until the subscription is dropped.
    Engine::Subscription AddObserver(std::function<void(const std::string& labelKey)> observerAction) {
        return bundleDownloaded.Subscribe(std::move(observerAction));
    }
    void NotifyObservers(const std::string& labelKey) { bundleDownloaded(labelKey); }

    void Describe(Engine::Fields& fields) override { fields("bundleLabelsToDownload", bundleLabelsToDownload); }
    void OnEnable() override;

private:
    Engine::Routine DownloadQueued();

    std::vector<std::string> bundleLabelsToDownload{"environment", "aircraft", "hangar_prefabs", "paintjobs"};
    std::deque<std::string> downloadQueue;
    std::string currentDownloadKey;
    std::string downloadProgressCache;
    Engine::RoutineHandle downloadCoroutine;
    Engine::Event<const std::string&> bundleDownloaded;
};

}  // namespace Stratolance
