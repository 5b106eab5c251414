#pragma once

#include <deque>

#include "engine/world/Component.h"
#include "libs/assets/LoadProgress.h"

namespace Stratolance {

/// Downloads the assets with certain labels, one label after another, while the player is in the hangar.
class BundlesController : public Engine::Component {
public:
    /// Adds all labels to the queue, including those that were downloaded before.
    void StartDownload();

    /// Number of labels that are waiting. The current one isn't included.
    int QueueSize() const { return int(downloadQueue.size()); }
    /// Label that is being downloaded. Empty if there is none.
    const std::string& CurrentDownloadKey() const { return currentDownloadKey; }
    /// Text such as "5/12 MB". It may briefly still describe the previous label.
    const std::string& CurrentDownloadProgress() const { return downloadProgressCache; }

    /// Returns true if all assets with these labels have been downloaded. Throws if a label is unknown.
    Engine::Task<bool> AreBundlesCached(std::vector<std::string> bundleKeys) const;

    /// The action is called with the label of each finished download, until the subscription is dropped.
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
