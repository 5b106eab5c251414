#pragma once

#include <span>

#include "platform/core/logging/PlatformLogger.h"
#include "platform/services/playtest/recording/IDataRecorder.h"

namespace Harrowen::Platform::Playtest {

/// Stores recordings on the device until they are uploaded, even if the game ends before that:
///     playtest-recordings/EXPERIMENT/RECORDING/
///         metadata.json            {"data": […]}: values of the data recorders for each frame
///         0001.zip, 0002.zip…      the pictures, in chunks
///         0003/                    the chunk that is being recorded
///         experiment_state.json    how the recording ended; kept until the service knows
///         discarded                marks a recording that must not be uploaded
/// All files stay readable if the game is terminated. If the recordings take up too much space, the oldest are deleted.
/// Writing a frame allocates no memory. Main thread only.
class CacheManager final : public IRecordingListener {
public:
    static constexpr int64_t MostBytes = 1 << 30;

    /// `folder` is playtest-recordings. If the recordings exceed mostBytes, the oldest ones are deleted.
    CacheManager(std::filesystem::path folder, const PlatformLogger& logger, int64_t mostBytes = MostBytes);
    ~CacheManager() override;

    /// Raised when a frame can't be written.
    Engine::Event<> OnCacheFailed;

    /// Throws std::system_error if the recording can't be written, or exists already.
    void StartRecording(const ExperimentMetadata& metadata) override;
    void StopRecording(ExperimentResult result) override;
    /// Appends the data of the next frame.
    void CacheDataRecording(std::span<const DataPayload> data);
    void CacheScreenRecording(int frameNumber, std::string_view extension, std::span<const std::byte> picture);
    /// Deletes the pictures and data of the latest recording.
    void ClearCache();

    std::vector<std::filesystem::path> GetCachedChunkPaths(const ExperimentMetadata& metadata) const;
    /// Empty if there is no such file.
    std::optional<std::filesystem::path> GetCachedMetadataPath(const ExperimentMetadata& metadata) const;
    void SaveExperimentState(const ExperimentMetadata& metadata) const;
    /// Deletes what is left of the recording. Call it when the service knows how the recording ended and needs no more
    /// files.
    void DeleteExperimentState(const ExperimentMetadata& metadata) const;

    using Recordings = std::vector<std::shared_ptr<ExperimentMetadata>>;
    /// Returns the recordings that are on the device. Completes those that were interrupted when the game was
    /// terminated, and deletes empty folders.
    Engine::Task<Recordings> TryGetCachedRecordings() const;

    bool IsCompressing() const;
    /// Waits until all full chunks are compressed.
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
    /// Position in the metadata file after the last frame's data.
    int64_t metadataEnd = 0;
    std::string frameData;

    int currentChunk = 0;
    int64_t currentChunkSize = 0, maxChunkSize = 0;
    std::filesystem::path chunkPath;
    std::string picturePath;

    std::vector<Engine::Task<>> compressions;
};

}  // namespace Harrowen::Platform::Playtest
