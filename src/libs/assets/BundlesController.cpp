/*
 * Works through a queue of labels in a single routine, so that only one label downloads at a time.
 * StartDownload fills the queue, and OnEnable starts the routine if there is work and none is
 * running. For each label the routine polls the progress once per frame until the success callback
 * sets a shared flag, and that callback also notifies the observers.
 */
#include "libs/assets/BundlesController.h"

#include "engine/world/Entity.h"
#include "libs/assets/AddressablesUtils.h"
#include "libs/assets/HarrowAddressables.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<BundlesController> registered;

/// Pause after several failures in a row, when the player probably has no network connection.
constexpr int SecondsUntilResume = 30;

// Ends the pause that AddressablesUtils enters after repeated failures; without Resume, its retry
// loop would wait forever.
Engine::Task<> ResumeLater(std::weak_ptr<AsyncOperationLoadProgress> progress) {
    co_await Engine::Delay(Engine::TimeSpan::FromSeconds(SecondsUntilResume));
    if (auto waiting = progress.lock()) waiting->Resume();
}

}  // namespace

void BundlesController::StartDownload() {
    downloadQueue.insert(downloadQueue.end(), bundleLabelsToDownload.begin(), bundleLabelsToDownload.end());
    // If the component is inactive, the labels stay queued until it is enabled. A routine that is
    // already running picks them up by itself.
    if (IsActiveAndEnabled()) OnEnable();
}

void BundlesController::OnEnable() {
    if (!downloadQueue.empty() && !downloadCoroutine.Running()) downloadCoroutine = StartRoutine(DownloadQueued());
}

Engine::Routine BundlesController::DownloadQueued() {
    while (!downloadQueue.empty()) {
        co_await Engine::NextFrame{};
        currentDownloadKey = downloadQueue.front();
        downloadQueue.pop_front();
        auto progress = std::make_shared<AsyncOperationLoadProgress>(currentDownloadKey);
        // The subscription must live until the label is finished. The lambda holds a weak pointer,
        // because a shared one stored in the progress's own event would keep the progress alive.
        Engine::Subscription aborted =
            progress->OnAborted.Subscribe([waiting = std::weak_ptr(progress)] { ResumeLater(waiting); });
        // Shared with the callback, which the download may hold longer than this routine exists.
        auto finished = std::make_shared<bool>(false);
        auto onSuccess = [self = Engine::Ref(this), finished, label = currentDownloadKey] {
            *finished = true;
            if (self) self->NotifyObservers(label);
        };
        AddressablesUtils::StartAddressablesDownloads(currentDownloadKey, progress, std::move(onSuccess));
        while (!*finished) {
            co_await Engine::EndOfFrame{};
            downloadProgressCache = progress->GetDescription();
        }
        currentDownloadKey.clear();
    }
}

Engine::Task<bool> BundlesController::AreBundlesCached(std::vector<std::string> bundleKeys) const {
    std::vector<Engine::AssetResult<int64_t>> sizes;
    // All sizes are requested before the first wait, so the queries can overlap.
    for (auto& key : bundleKeys) sizes.push_back(Dravo::HarrowAddressables::GetDownloadSizeAsync(key));
    bool cached = true;
    for (auto& size : sizes) {
        int64_t bytes = co_await size.GetTask();
        if (size.Status() == Engine::AssetStatus::Failed) throw std::runtime_error(size.Error());
        // No early exit, so a failure in a later label still throws. Sizes 0 and 500 give false;
        // an empty list gives true.
        cached = cached && bytes == 0;
    }
    co_return cached;
}

}  // namespace Stratolance
