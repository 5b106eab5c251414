#include "platform/services/playtest/uploading/AWSS3Uploader.h"

#include <deque>

#include "engine/base/Files.h"
#include "engine/base/Format.h"

namespace Harrowen::Platform::Playtest {
namespace {

struct Upload {
    std::filesystem::path path;
    int failures = 0;
};

enum class UploadResult { Sent, Failed, NoSuchPlace };

Engine::Task<UploadResult> UploadFile(PlatformNetworking networking, PlatformLogger logger, std::filesystem::path path,
                                      std::string link) {
    // Don't change the link, because its query contains the storage service's signature.
    PlatformRequest request{std::move(link), "PUT", {}, {}, {}};
    request.Headers = {{"Content-Type", "application/" + path.extension().string().substr(1)}};
    try {
        request.Body = Engine::ReadFile(path);
    } catch (const std::exception& error) {
        logger.LogError(std::string("Exception during upload: ") + error.what());
    }
    if (!request.Body) co_return UploadResult::Failed;
    const PlatformResponse response = co_await networking.Send(std::move(request));
    if (!response.Error) co_return UploadResult::Sent;
    logger.LogError("Upload failed: " + *response.Error);
    co_return response.StatusCode == 404 ? UploadResult::NoSuchPlace : UploadResult::Failed;
}

void GiveUp(const PlatformLogger& logger, const std::filesystem::path& path, UploadResult result) {
    if (result != UploadResult::NoSuchPlace)
        return logger.LogError("Max retries reached for uploading file: " + path.string());
    std::error_code error;
    std::filesystem::remove(path, error);
    if (error) {
        return logger.LogError("Failed to delete file after 404 errors: " + path.string() +
                               ". Error: " + error.message());
    }
    logger.LogWarning("Max retries reached with 404 error for file: " + path.string() + ". File deleted from disk.");
}

Engine::Task<bool> UploadFiles(PlatformNetworking networking, PlatformLogger logger, std::deque<Upload> queue,
                               std::shared_ptr<const ExperimentMetadata> metadata, PlaytestAPIRouter api,
                               Engine::CancelToken token) {
    int uploaded = 0, failed = 0;
    while (!queue.empty() && !token.Cancelled()) {
        Upload file = std::move(queue.front());
        queue.pop_front();
        if (!std::filesystem::exists(file.path)) continue;  // an earlier platform object has uploaded it
        const std::string link = co_await api.GetUploadLink(*metadata, file.path.filename().string());
        UploadResult result = UploadResult::Failed;
        if (!link.empty()) {
            result = co_await UploadFile(networking, logger, file.path, link);
        }
        if (result == UploadResult::Sent) {
            std::error_code error;
            std::filesystem::remove(file.path, error);
            ++uploaded;
        } else if (++file.failures < AWSS3Uploader::Attempts) {
            queue.push_back(std::move(file));
        } else {
            ++failed;
            if (link.empty()) {
                logger.LogError("Max retries reached for getting upload link for file: " + file.path.string());
            } else {
                GiveUp(logger, file.path, result);
            }
        }
    }
    if (failed > 0) {
        logger.LogError(
            Engine::Format("Upload completed with failures. Successful: {0}/{1}", uploaded, uploaded + failed));
    }
    co_return failed == 0 && queue.empty();
}

}  // namespace

Engine::Task<bool> AWSS3Uploader::UploadFilesAsync(std::vector<std::filesystem::path> paths,
                                                   std::shared_ptr<const ExperimentMetadata> metadata,
                                                   PlaytestAPIRouter api, Engine::CancelToken token) const {
    std::deque<Upload> queue;
    for (std::filesystem::path& path : paths) queue.push_back({std::move(path)});
    return UploadFiles(networking, logger, std::move(queue), std::move(metadata), std::move(api), std::move(token));
}

}  // namespace Harrowen::Platform::Playtest
