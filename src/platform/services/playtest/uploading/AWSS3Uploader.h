#pragma once

#include "platform/services/playtest/PlaytestAPIRouter.h"

namespace Harrowen::Platform::Playtest {

/// Uploads files to the URLs that the play-test service provides, one after another, and deletes each when it has
/// arrived. A file that fails is retried after the others, up to four attempts in all. Running uploads continue after
/// this object was destroyed.
class AWSS3Uploader {
public:
    static constexpr int Attempts = 4;

    AWSS3Uploader(const PlatformNetworking& networking, const PlatformLogger& logger)
        : networking(networking), logger(logger.Extend("[AWSS3Uploader]")) {}

    /// Returns whether all files were uploaded. Cancelling the token stops the upload after the current file.
    Engine::Task<bool> UploadFilesAsync(std::vector<std::filesystem::path> paths,
                                        std::shared_ptr<const ExperimentMetadata> metadata, PlaytestAPIRouter api,
                                        Engine::CancelToken token) const;

private:
    const PlatformNetworking networking;
    const PlatformLogger logger;
};

}  // namespace Harrowen::Platform::Playtest
