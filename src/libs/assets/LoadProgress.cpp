/*
 * Turns an operation's byte counts into a fraction and a text, and lets a download wait until it
 * is resumed.
 */
#include "libs/assets/LoadProgress.h"

#include "engine/base/Format.h"

namespace Stratolance {

float AsyncOperationLoadProgress::LoadProgress() const {
    // Checked first, because a successful operation may have a total of 0, which would give 0
    // below.
    if (handle.Status() == Engine::AssetStatus::Succeeded) return 1;
    int64_t total = handle.TotalBytes();
    return total > 0 ? float(double(handle.DownloadedBytes()) / double(total)) : 0;
}

std::string AsyncOperationLoadProgress::GetDescription() const {
    constexpr int64_t Megabyte = 1'000'000;
    if (handle.TotalBytes() < Megabyte) return {};
    // Whole megabytes, cut off: 5,900,000 of 12,300,000 bytes gives "5/12 MB".
    return Engine::Format("{0}/{1} MB", handle.DownloadedBytes() / Megabyte, handle.TotalBytes() / Megabyte);
}

Engine::Task<> AsyncOperationLoadProgress::Pause() {
    Engine::TaskSource<> resumed;
    // Shared so that the callback can hold and drop its own subscription, which exists only after
    // Subscribe returns.
    auto subscription = std::make_shared<Engine::Subscription>();
    *subscription = OnResumed.Subscribe([resumed, subscription] {
        resumed.Complete();
        subscription->Reset();
    });
    // Raised after subscribing, so a handler that resumes immediately isn't missed.
    OnAborted();
    return resumed.GetTask();
}

}  // namespace Stratolance
