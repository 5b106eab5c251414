#pragma once

#include <filesystem>
#include <map>

#include "platform/api/Result.h"
#include "platform/core/networking/PlatformNetworking.h"

namespace Harrowen::Platform::Notifications {

/// Downloaded pictures as files, which are named after their addresses and forgotten after thirty days.
class NotificationImageCache {
public:
    /// Throws nothing: without the folder there are no pictures.
    NotificationImageCache(const PlatformLogger& logger, std::filesystem::path folder);

    std::optional<std::string> TryGetCachedImagePath(const std::string& url) const;
    /// Gives its path. Fails for an address that doesn't end like a file.
    Result<std::string> StoreImageForURL(const std::string& url, std::string_view bytes) const;
    void ClearCachedImages() const;

private:
    void ForgetOldOnes() const;
    /// Throws std::invalid_argument.
    std::filesystem::path PathOf(const std::string& url) const;

    const PlatformLogger logger;
    const std::filesystem::path folder;
};

/// The pictures of notifications, which have to be on the device when a notification is planned. Main thread only.
class NotificationImageHandler : public Engine::Object {
public:
    using Image = Engine::Task<Result<std::string>>;
    NotificationImageHandler(const PlatformLogger& logger, const PlatformNetworking& networking,
                             std::filesystem::path folder)
        : logger(logger), networking(networking), cache(logger, std::move(folder)) {}

    /// Gives its path. Who asks for a picture that is on its way waits for the same download.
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
