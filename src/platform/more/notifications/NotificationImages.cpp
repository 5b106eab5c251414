#include "platform/more/notifications/NotificationImages.h"

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/KeptFiles.h"
#include "engine/base/Text.h"
#include "engine/net/WebAddress.h"

namespace Harrowen::Platform::Notifications {
namespace {

namespace fs = std::filesystem;

constexpr auto LongestAge = std::chrono::hours(30 * 24);

Result<std::string> ImageFailure(const std::string& why) {
    return Result<std::string>::Error(std::make_exception_ptr(std::runtime_error(why)));
}

/// True if the data is an HTML page. Public Wi-Fi networks return their login page instead of the image.
bool IsWebPage(std::string_view bytes) {
    const std::string begin = Engine::Trim(bytes.substr(0, 100));
    return Engine::StartsWithIgnoringCase(begin, "<!doctype") || Engine::StartsWithIgnoringCase(begin, "<html");
}

std::vector<fs::path> CachedFiles(const fs::path& folder, std::error_code& failure) {
    constexpr size_t DigitsOfSha256 = 64;
    return Engine::FindKeptFiles(folder, DigitsOfSha256, Engine::AnyExtension, &failure);
}

}  // namespace

NotificationImageCache::NotificationImageCache(const PlatformLogger& logger, fs::path path)
    : logger(logger), folder(std::move(path)) {
    try {
        fs::create_directories(folder);
        ForgetOldOnes();
    } catch (const fs::filesystem_error& error) {
        logger.LogWarning(std::string("No pictures for notifications: ") + error.what());
    }
}

void NotificationImageCache::ForgetOldOnes() const {
    std::error_code failure;
    for (const fs::path& file : CachedFiles(folder, failure)) {
        std::error_code problem;
        const auto written = fs::last_write_time(file, problem);
        if (!problem && fs::file_time_type::clock::now() - written > LongestAge) {
            logger.LogDebug("Image cache expired for " + file.string());
            fs::remove(file, problem);
        }
        if (problem) logger.LogError("Image cache expired for file " + file.string() + " failed");
    }
    if (failure) logger.LogWarning("No pictures for notifications: " + failure.message());
}

fs::path NotificationImageCache::PathOf(const std::string& url) const {
    const std::string_view path = std::string_view(url).substr(0, url.find_first_of("?#"));
    const std::string extension = Engine::HostOfUrl(url).empty() ? "" : fs::path(path).extension().string();
    if (extension.size() < 2 || path.find('/', path.find("://") + 3) == path.npos) {
        throw std::invalid_argument("Invalid URL " + url);
    }
    return folder / (Engine::Hex(Engine::Sha256(url), Engine::HexCase::Upper) + extension);
}

std::optional<std::string> NotificationImageCache::TryGetCachedImagePath(const std::string& url) const {
    try {
        const fs::path path = PathOf(url);
        std::error_code ignored;
        if (fs::exists(path, ignored)) return path.string();
    } catch (const std::invalid_argument&) {
    }
    return std::nullopt;
}

Result<std::string> NotificationImageCache::StoreImageForURL(const std::string& url, std::string_view bytes) const {
    try {
        const fs::path path = PathOf(url);
        Engine::ReplaceFile(path, bytes);
        logger.LogDebug("Stored cache for URL '" + url + "' on path '" + path.string() + "'.");
        return Result<std::string>::Success(path.string());
    } catch (const std::exception& error) {
        logger.LogError("Failed to stored cache for URL '" + url + "' due to exception: " + error.what());
        return Result<std::string>::Error(std::current_exception());
    }
}

void NotificationImageCache::ClearCachedImages() const {
    logger.LogInfo("Clearing image cache");
    std::error_code failure;
    for (const fs::path& file : CachedFiles(folder, failure)) {
        std::error_code problem;
        fs::remove(file, problem);
        if (problem) logger.LogError("Error deleting file '" + file.string() + "': " + problem.message());
    }
    if (failure) return logger.LogError("Error fetching cache files for deletion: " + failure.message());
    logger.LogInfo("Image cache cleared");
}

NotificationImageHandler::Image NotificationImageHandler::DownloadAndCacheImage(const std::string& url) {
    if (const auto known = running.find(url); known != running.end()) {
        logger.LogDebug("Reusing existing download task: " + url);
        return known->second;
    }
    // Images that come with the game needn't be downloaded.
    const auto cached = ExistsLocally(url) ? std::optional(url) : cache.TryGetCachedImagePath(url);
    if (cached) {
        const Engine::TaskSource<Result<std::string>> answer;
        answer.Complete(Result<std::string>::Success(*cached));
        return answer.GetTask();
    }
    logger.LogInfo("Fetching image: " + url);
    logger.LogDebug("Starting new download: " + url);
    return running[url] = Download(url);
}

NotificationImageHandler::Image NotificationImageHandler::Download(std::string url) {
    const PlatformNetworkingOptions options{.ExponentialBackoffMaxAttempts = 3, .MaxRetryIntervalInSeconds = 3};
    logger.LogDebug("Sending network request: " + url);
    const PlatformResponse response = co_await networking.Send({url}, options);
    running.erase(url);
    std::string problem = response.Error.value_or("");
    if (!response.Error && IsWebPage(response.RawData)) problem = "a web page came instead";
    logger.LogInfo("Download completed: " + url + ", " + (problem.empty() ? "Success" : "Failed"));
    if (problem.empty()) {
        logger.LogDebug(Engine::Format("Download successful: {0}, {1} bytes", url, response.RawData.size()));
        co_return cache.StoreImageForURL(url, response.RawData);
    }
    logger.LogError("Download failed: " + url + ", " + problem);
    co_return ImageFailure(problem);
}

Result<std::string> NotificationImageHandler::FetchCachedImage(const std::string& url) const {
    const auto cached = cache.TryGetCachedImagePath(url);
    return cached ? Result<std::string>::Success(*cached) : ImageFailure("Image cache not found");
}

bool NotificationImageHandler::ExistsLocally(const std::string& url) {
    std::error_code ignored;
    return fs::is_regular_file(url, ignored);
}

}  // namespace Harrowen::Platform::Notifications
