#pragma once

#include "platform/services/playtest/caching/CacheManager.h"
#include "platform/services/playtest/uploading/AWSS3Uploader.h"

namespace Harrowen::Platform::Playtest {

/// Where recordings go.
struct PlaytestServer {
    PlaytestAPIRouter Api;
    AWSS3Uploader Uploader;
};

/// Brings one recording to the play-test service, which hears of it at once. What it has begun goes on without it, for
/// the service has to hear how the recording ended when the play-tests end, too.
class ExperimentUploader : public std::enable_shared_from_this<ExperimentUploader> {
public:
    static std::shared_ptr<ExperimentUploader> Make(std::shared_ptr<ExperimentMetadata> metadata,
                                                    const PlaytestServer& server, std::shared_ptr<CacheManager> cache,
                                                    const PlatformLogger& logger);

    /// Whether every file has arrived; then nothing of the recording is left on the device once the service knows how
    /// it ended. Throws std::logic_error once finished.
    Engine::Task<bool> UploadDataAsync();
    /// Tells the service how the recording ended, once, and ends the upload. What it can't tell is told at a later
    /// start.
    void FinishUpload();
    /// No further file is begun.
    void Cancel() { upload.Cancel(); }

private:
    ExperimentUploader(std::shared_ptr<ExperimentMetadata> metadata, const PlaytestServer& server,
                       std::shared_ptr<CacheManager> cache, const PlatformLogger& logger);
    using Self = std::shared_ptr<ExperimentUploader>;
    static Engine::Task<bool> CreateRecording(Self self);
    static Engine::Task<bool> Upload(Self self);
    /// Nothing more is to be uploaded when it is over.
    static Engine::Task<> Finish(Self self, bool isOver);

    const std::shared_ptr<ExperimentMetadata> metadata;
    const PlaytestServer server;
    const std::shared_ptr<CacheManager> cache;
    const PlatformLogger logger;
    /// Whether the service has the recording's record.
    Engine::Task<bool> created;
    Engine::CancelSource upload;
    bool isFinished = false;
};

}  // namespace Harrowen::Platform::Playtest
