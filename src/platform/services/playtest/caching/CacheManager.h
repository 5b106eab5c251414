#pragma once

#include <span>

#include "platform/core/logging/PlatformLogger.h"
#include "platform/services/playtest/recording/IDataRecorder.h"

namespace Harrowen::Platform::Playtest {

/// Keeps recordings on the device until they are uploaded, also over the end of the game:
///     playtest-recordings/EXPERIMENT/RECORDING/
///         metadata.json            {"data": […]}: what the data recorders told of each frame
///         0001.zip, 0002.zip…      the pictures, in chunks
///         0003/                    the chunk that is being filled
///         experiment_state.json    what became of it; stays until the service knows
///         discarded                nobody may see it any more
/// Whenever the game is cut off, what is there can be read. The oldest recordings go when there are too many. Writing a
/// frame asks for no memory. Main thread only.
class CacheManager final : public IRecordingListener {
public:
    static constexpr int64_t MostBytes = 1 << 30;

    /// The folder is playtest-recordings.
    CacheManager(std::filesystem::path folder, const PlatformLogger& logger, int64_t mostBytes = MostBytes);
    ~CacheManager() override;

    /// A frame can't be written.
    Engine::Event<> OnCacheFailed;

    /// Throws std::system_error when it can't be written or is there already.
    void StartRecording(const ExperimentMetadata& metadata) override;
    void StopRecording(ExperimentResult result) override;
    /// Of the next frame.
    void CacheDataRecording(std::span<const DataPayload> data);
    void CacheScreenRecording(int frameNumber, std::string_view extension, std::span<const std::byte> picture);
    /// Forgets what the recording that began last shows.
    void ClearCache();

    std::vector<std::filesystem::path> GetCachedChunkPaths(const ExperimentMetadata& metadata) const;
    /// None when there is no such file.
    std::optional<std::filesystem::path> GetCachedMetadataPath(const ExperimentMetadata& metadata) const;
    void SaveExperimentState(const ExperimentMetadata& metadata) const;
    /// The service has everything that it may have; what is left goes.
    void DeleteExperimentState(const ExperimentMetadata& metadata) const;

    using Recordings = std::vector<std::shared_ptr<ExperimentMetadata>>;
    /// Those that are on the device now. One that was cut off is finished and made ready to upload; empty folders go.
    Engine::Task<Recordings> TryGetCachedRecordings() const;

    bool IsCompressing() const;
    /// Of all chunks that are complete now.
    Engine::Task<> WaitForCompressionComplete() const;

private:
    std::filesystem::path PathOf(const ExperimentMetadata& metadata) const;
    void BeginChunk();
    void CompressChunk();

    const std::filesystem::path folder;
    const PlatformLogger logger;
    const int64_t mostBytes;
    std::filesystem::path recordingPath;

    int metadataFile = -1;
    /// Behind the last frame's data.
    int64_t metadataEnd = 0;
    std::string frameData;

    int currentChunk = 0;
    int64_t currentChunkSize = 0, maxChunkSize = 0;
    std::filesystem::path chunkPath;
    std::string picturePath;

    std::vector<Engine::Task<>> compressions;
};

}  // namespace Harrowen::Platform::Playtest
