/*
 * Preloads the assets under a label for the world, and downloads labels in the background with
 * retries. Both paths are coroutines that go through HarrowAddressables, which also reports
 * failures to analytics. The retry loop hands each new operation to the caller's progress object
 * and relies on its Pause to hold the loop until it is resumed.
 */
#include "libs/assets/AddressablesUtils.h"

#include "libs/assets/HarrowAddressables.h"

namespace Stratolance {
namespace {

using Dravo::HarrowAddressables;

const Engine::WorldLocal<std::vector<Engine::AssetOperation>> preloaded;

constexpr int LastRetry = 7;
constexpr int FirstWaitMilliseconds = 32;

}  // namespace

Engine::Task<> AddressablesUtils::Preload(std::string label) {
    auto locations = co_await HarrowAddressables::LoadResourceLocationsAsync(label).GetTask();
    std::vector<Engine::AssetOperation> loading;
    for (const Engine::AssetLocation& location : locations) {
        // The comparison is exact: anything but lowercase .png or .jpg is loaded as an
        // EntityTemplate.
        bool picture = location.file.extension() == ".png" || location.file.extension() == ".jpg";
        if (picture) {
            loading.push_back(HarrowAddressables::LoadAssetAsync<Engine::Texture>(location));
        } else {
            loading.push_back(HarrowAddressables::LoadAssetAsync<Engine::EntityTemplate>(location));
        }
    }
    // The handles are stored before the wait, so the world already holds them while the loads run
    // side by side.
    preloaded->insert(preloaded->end(), loading.begin(), loading.end());
    for (auto& operation : loading) co_await operation.Finished();
}

void AddressablesUtils::StartAddressablesDownloads(const std::string& labelKey,
                                                   std::shared_ptr<AsyncOperationLoadProgress> addressablesProgress,
                                                   std::function<void()> onSuccess) {
    Download(labelKey, std::move(addressablesProgress), std::move(onSuccess));
}

// The parameters are taken by value because the coroutine continues after
// StartAddressablesDownloads has returned.
Engine::Task<> AddressablesUtils::Download(std::string label, std::shared_ptr<AsyncOperationLoadProgress> progress,
                                           std::function<void()> onSuccess) {
    for (int retries = 0;; ++retries) {
        Engine::AssetOperation operation = HarrowAddressables::DownloadDependenciesAsync(label);
        if (progress) progress->SetHandle(operation);
        co_await operation.Finished();
        if (operation.Status() == Engine::AssetStatus::Succeeded) break;
        if (retries >= LastRetry) {
            if (progress) co_await progress->Pause();
            retries = 0;
        }
        // The waits double from 32 ms to 32 << 6 = 2048 ms. The eighth failure sets retries to 0,
        // so the wait after it is 32 ms again.
        co_await Engine::Delay(Engine::TimeSpan::FromMilliseconds(FirstWaitMilliseconds << retries));
    }
    if (onSuccess) onSuccess();
}

}  // namespace Stratolance
