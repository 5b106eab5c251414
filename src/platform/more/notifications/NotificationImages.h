#pragma once

#include <filesystem>
#include <map>

#include "platform/api/Result.h"
#include "platform/core/networking/PlatformNetworking.h"

namespace Harrowen::Platform::Notifications {

/// Stores downloaded images in files named after the hash of their URL. Files are deleted after thirty days.
class NotificationImageCache {
public:
    /// Doesn't throw if the folder can't be created; images can't be stored in that case.
    NotificationImageCache(const PlatformLogger& logger, std::filesystem::path folder);

    std::optional<std::string> TryGetCachedImagePath(const std::string& url) const;
    /// Returns the file's path. Fails if the URL has no file extension.
    Result<std::string> StoreImageForURL(const std::string& url, std::string_view bytes) const;
    void ClearCachedImages() const;

private:
    void ForgetOldOnes() const;
    /// Throws std::invalid_argument if the URL has no file extension.
    std::filesystem::path PathOf(const std::string& url) const;

    const PlatformLogger logger;
    const std::filesystem::path folder;
};

/// Downloads images for notifications. They must be on the device before the notification is scheduled. Use it only on
/// the main thread.
class NotificationImageHandler : public Engine::Object {
public:
    using Image = Engine::Task<Result<std::string>>;
    NotificationImageHandler(const PlatformLogger& logger, const PlatformNetworking& networking,
                             std::filesystem::path folder)
        : logger(logger), networking(networking), cache(logger, std::move(folder)) {}

    /// Returns the file's path. Several requests for the same image share one download.
    Image DownloadAndCacheImage(const std::string& url);
    Result<std::string> FetchCachedImage(const std::string& url) const;
    static bool ExistsLocally(const std::string& url);
    void ClearCachedImages() const { cache.ClearCachedImages(); }

private:
    Image Download(std::string url);

    const PlatformLogger logger;
    const PlatformNetworking networking;
    const NotificationImageCache cache;
    std::map<std::string, Image> running;
};

}  // namespace Harrowen::Platform::Notifications
