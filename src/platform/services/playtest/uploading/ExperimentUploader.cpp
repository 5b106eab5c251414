#include "platform/services/playtest/uploading/ExperimentUploader.h"

namespace Harrowen::Platform::Playtest {

ExperimentUploader::ExperimentUploader(std::shared_ptr<ExperimentMetadata> metadata, const PlaytestServer& server,
                                       std::shared_ptr<CacheManager> cache, const PlatformLogger& logger)
    : metadata(std::move(metadata)),
      server(server),
      cache(std::move(cache)),
      logger(logger.Extend("[ExperimentUploader]")) {}

std::shared_ptr<ExperimentUploader> ExperimentUploader::Make(std::shared_ptr<ExperimentMetadata> metadata,
                                                             const PlaytestServer& server,
                                                             std::shared_ptr<CacheManager> cache,
                                                             const PlatformLogger& logger) {
    const Self self(new ExperimentUploader(std::move(metadata), server, std::move(cache), logger));
    self->created = CreateRecording(self);
    return self;
}

Engine::Task<bool> ExperimentUploader::CreateRecording(Self self) {
    constexpr int Exists = 409;
    const std::string& experiment = self->metadata->ExperimentId;
    const bool hasCachedRecording = !self->cache->GetCachedChunkPaths(*self->metadata).empty();
    const auto made = co_await self->server.Api.CreateRecording(*self->metadata);
    if (made) co_return true;
    if (made.error->StatusCode != Exists) {
        self->logger.LogError("Failed to create recording for experiment " + experiment +
                              ". Error: " + made.error->Message);
        co_return false;
    }
    if (hasCachedRecording) co_return true;
    const auto known = co_await self->server.Api.GetRecording(*self->metadata);
    if (!known) {
        self->logger.LogError("Failed to get recording for experiment " + experiment +
                              ". Error: " + known.error->Message);
        co_return false;
    }
    // After the end of the recording, the device's state is more accurate than the service's.
    if (!self->metadata->Finished) self->metadata->UpdateFromRecording(*known);
    co_return true;
}

Engine::Task<bool> ExperimentUploader::UploadDataAsync() {
    if (isFinished) throw std::logic_error("Experiment Upload is already finished");
    return Upload(shared_from_this());
}

Engine::Task<bool> ExperimentUploader::Upload(Self self) {
    co_await self->cache->WaitForCompressionComplete();
    // Retry, in case the service wasn't available at first.
    if (!co_await self->created) self->created = CreateRecording(self);
    if (!co_await self->created) co_return false;  // nobody could find the pictures without a record
    std::vector<std::filesystem::path> files = self->cache->GetCachedChunkPaths(*self->metadata);
    if (const auto data = self->cache->GetCachedMetadataPath(*self->metadata)) files.push_back(*data);
    const bool isWhole = co_await self->server.Uploader.UploadFilesAsync(std::move(files), self->metadata,
                                                                         self->server.Api, self->upload.Token());
    if (isWhole) {
        co_await Finish(self, true);
    }
    co_return isWhole;
}

void ExperimentUploader::FinishUpload() {
    Finish(shared_from_this(), !metadata->IsWanted());
}

Engine::Task<> ExperimentUploader::Finish(Self self, bool isOver) {
    if (std::exchange(self->isFinished, true)) co_return;
    const bool isKnown = co_await self->created;
    self->upload.Cancel();
    if (!isKnown) {
        self->logger.LogWarning("Cannot finish upload: recording was not created successfully");
        co_return;
    }
    const PlatformResponse updated = co_await self->server.Api.UpdateRecording(*self->metadata);
    if (isOver && !updated.Error) self->cache->DeleteExperimentState(*self->metadata);
}

}  // namespace Harrowen::Platform::Playtest
