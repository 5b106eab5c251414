#pragma once

#include "platform/services/playtest/PlaytestAPIRouter.h"

namespace Harrowen::Platform::Playtest {

/// Sends files to where the play-test service says, one after the other, and deletes those that have arrived. One that
/// fails is tried again after the others, four times in all. Uploads under way outlive it.
class AWSS3Uploader {
public:
    static constexpr int Attempts = 4;

    AWSS3Uploader(const PlatformNetworking& networking, const PlatformLogger& logger)
        : networking(networking), logger(logger.Extend("[AWSS3Uploader]")) {}

    /// Whether all have arrived. Once cancelled, the next file isn't begun.
    Engine::Task<bool> UploadFilesAsync(std::vector<std::filesystem::path> paths,
                                        std::shared_ptr<const ExperimentMetadata> metadata, PlaytestAPIRouter api,
                                        Engine::CancelToken token) const;

private:
    const PlatformNetworking networking;
    const PlatformLogger logger;
};

}  // namespace Harrowen::Platform::Playtest
