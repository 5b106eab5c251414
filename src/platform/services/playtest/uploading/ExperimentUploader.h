#pragma once

#include "platform/services/playtest/caching/CacheManager.h"
#include "platform/services/playtest/uploading/AWSS3Uploader.h"

namespace Harrowen::Platform::Playtest {

/// Clients of the services that recordings are sent to.
struct PlaytestServer {
    PlaytestAPIRouter Api;
    AWSS3Uploader Uploader;
};

/// Uploads one recording to the play-test service. The service is informed of the recording as soon as this object is
/// created. Running requests continue after the object is released, so that the service learns how the recording ended.
class ExperimentUploader : public std::enable_shared_from_this<ExperimentUploader> {
public:
    static std::shared_ptr<ExperimentUploader> Make(std::shared_ptr<ExperimentMetadata> metadata,
                                                    const PlaytestServer& server, std::shared_ptr<CacheManager> cache,
                                                    const PlatformLogger& logger);

    /// Returns whether all files were uploaded. The recording is deleted from the device when the service also knows
    /// how it ended. Throws std::logic_error after FinishUpload().
    Engine::Task<bool> UploadDataAsync();
    /// Informs the service how the recording ended and stops the upload. Only the first call has an effect. If it
    /// fails, a later start of the game tries again.
    void FinishUpload();
    /// Stops the upload after the current file.
    void Cancel() { upload.Cancel(); }

private:
    ExperimentUploader(std::shared_ptr<ExperimentMetadata> metadata, const PlaytestServer& server,
                       std::shared_ptr<CacheManager> cache, const PlatformLogger& logger);
    using Self = std::shared_ptr<ExperimentUploader>;
    static Engine::Task<bool> CreateRecording(Self self);
    static Engine::Task<bool> Upload(Self self);
    /// If isOver is true, nothing is left to upload, and the recording is deleted from the device when the service
    /// knows how it ended.
    static Engine::Task<> Finish(Self self, bool isOver);

    const std::shared_ptr<ExperimentMetadata> metadata;
    const PlaytestServer server;
    const std::shared_ptr<CacheManager> cache;
    const PlatformLogger logger;
    /// Completes with true if the service has a record of the recording.
    Engine::Task<bool> created;
    Engine::CancelSource upload;
    bool isFinished = false;
};

}  // namespace Harrowen::Platform::Playtest
