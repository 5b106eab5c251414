/*
 * Writes recordings to disk frame by frame, and repairs those that an earlier run left unfinished.
 * StartRecording() opens the metadata file and the first chunk folder. Each frame then adds its
 * data to that file and its picture to the chunk, and a full chunk is zipped on a worker while the
 * next one fills. At a later start, TryGetCachedRecordings() finishes or clears what it finds,
 * guided by the state file and the discarded mark. The free functions work on paths alone and use
 * no members of CacheManager, which is why they can run on a worker.
 */
#include "platform/services/playtest/caching/CacheManager.h"

#include <algorithm>
#include <system_error>

#include <fcntl.h>
#include <unistd.h>

#include "engine/base/Files.h"
#include "engine/base/KeptFiles.h"
#include "engine/base/Zip.h"

namespace Harrowen::Platform::Playtest {
namespace {

namespace fs = std::filesystem;

constexpr const char* MetadataFileName = "metadata.json";
constexpr const char* StateFileName = "experiment_state.json";
constexpr const char* DiscardedFileName = "discarded";
// Every write to the metadata file ends with DataEnd, and the next frame overwrites it. The file
// is thus complete JSON between two frames.
constexpr std::string_view DataBegin = "{\n  \"data\": [", DataEnd = "\n  ]\n}\n";

// Reads errno, so call it directly after the failed system call, or set errno first as CheckRoom()
// does.
[[noreturn]] void Fail(const std::string& what) {
    throw std::system_error(errno, std::generic_category(), what);
}

/// Throws if the disk is nearly full. The remaining space is reserved for the player's own data.
void CheckRoom(const fs::path& recordings) {
    if (Engine::HasRoomToKeep(recordings)) return;
    errno = ENOSPC;
    Fail("can't record");
}

void WriteAt(int file, std::string_view text, int64_t place) {
    const ssize_t written = ::pwrite(file, text.data(), text.size(), place);
    // A short write doesn't set errno. If 40 of 100 bytes are written, the error is reported as a
    // full disk. If pwrite returns -1, errno already has the cause.
    if (written >= 0 && written < ssize_t(text.size())) errno = ENOSPC;
    if (written != ssize_t(text.size())) Fail("can't write a recording");
}

/// Like Engine::ReplaceFile, but doesn't allocate memory or wait for the disk.
void WritePicture(const std::string& path, std::span<const std::byte> picture) {
    const int file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, Engine::PrivateFile);
    if (file < 0) Fail("can't write " + path);
    try {
        WriteAt(file, {reinterpret_cast<const char*>(picture.data()), picture.size()}, 0);
    } catch (...) {
        ::close(file);
        throw;
    }
    ::close(file);
}

// Returns a finished list, so callers may delete folders while they go through it. Links are
// skipped, which keeps deletion and counting inside the given folder. A missing folder gives an
// empty list.
std::vector<fs::path> Folders(const fs::path& folder) {
    std::vector<fs::path> folders;
    std::error_code error;
    if (fs::is_symlink(folder, error)) return folders;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, error)) {
        if (entry.is_directory() && !entry.is_symlink()) folders.push_back(entry.path());
    }
    return folders;
}

/// Returns whether the folder contains only files of a recording. Any other folder may be the player's, and is neither
/// deleted nor uploaded.
bool IsRecording(const fs::path& folder) {
    return std::ranges::all_of(fs::directory_iterator(folder), [](const fs::directory_entry& entry) {
        const std::string name = entry.path().filename();
        const size_t endOfNumber = name.find_first_not_of("0123456789");
        // Accepts 0001, 0001.zip and names that continue after .zip. For photo.jpg, endOfNumber is
        // 0, and for 1.jpg there is no .zip at position 1, so both make the folder foreign. An
        // empty folder passes as a recording.
        const bool isChunk = endOfNumber == name.npos || (endOfNumber > 0 && name.find(".zip") == endOfNumber);
        return isChunk || name.starts_with(MetadataFileName) || name.starts_with(StateFileName) ||
               name == DiscardedFileName;
    });
}

fs::path ArchiveOf(const fs::path& chunk) {
    return chunk.string() + ".zip";
}

/// Archives are written atomically. If the archive exists, the game ended while it was deleting the folder.
void Compress(const fs::path& chunk) {
    if (!fs::exists(ArchiveOf(chunk))) Engine::ZipFolder(chunk, ArchiveOf(chunk));
    fs::remove_all(chunk);
}

void WriteState(const fs::path& recording, const ExperimentMetadata& metadata) {
    Engine::ReplaceFile(recording / StateFileName, Engine::IndentedJsonText(metadata.ToState()), Engine::PrivateFile);
}

/// Deletes the content of a recording. Its state file is kept until the service knows how the recording ended.
void ClearRecording(const fs::path& recording) {
    std::error_code error;
    if (!fs::exists(recording / StateFileName, error)) {
        fs::remove_all(recording, error);
        fs::remove(recording.parent_path(), error);  // fails if the experiment has other recordings
        return;
    }
    for (const fs::directory_entry& entry : fs::directory_iterator(recording, error)) {
        const fs::path name = entry.path().filename();
        // The mark stays beside the state file, so that ReadRecording() still treats the recording
        // as discarded at the next start.
        if (name != StateFileName && name != DiscardedFileName) fs::remove_all(entry.path(), error);
    }
}

int64_t BytesIn(const fs::path& folder) {
    int64_t bytes = 0;
    std::error_code error;
    for (auto entry = fs::recursive_directory_iterator(folder, error); entry != fs::recursive_directory_iterator();
         entry.increment(error)) {
        // A file may disappear between being listed and being measured. It then counts as 0 bytes.
        std::error_code isGone;
        const auto size = entry->is_regular_file(isGone) ? entry->file_size(isGone) : 0;
        if (!isGone) bytes += int64_t(size);
    }
    return bytes;
}

/// Deletes the oldest recordings until they take up at most mostBytes. Never deletes the current one.
void MakeRoom(const fs::path& recordings, const fs::path& current, int64_t mostBytes) {
    struct Kept {
        fs::file_time_type begin;
        int64_t bytes;
        fs::path path;
    };
    std::vector<Kept> all;
    int64_t bytes = 0;
    for (const fs::path& experiment : Folders(recordings)) {
        for (const fs::path& recording : Folders(experiment)) {
            if (!IsRecording(recording)) continue;
            std::error_code unknown;
            // The age is the last write of the state file. Without that file, last_write_time
            // returns the smallest possible time, so such a recording is deleted first.
            all.push_back({fs::last_write_time(recording / StateFileName, unknown), BytesIn(recording), recording});
            bytes += all.back().bytes;
        }
    }
    std::ranges::sort(all, {}, &Kept::begin);
    for (const Kept& oldest : all) {
        if (bytes <= mostBytes) return;
        if (oldest.path == current) continue;
        ClearRecording(oldest.path);
        bytes -= oldest.bytes;
        // The folder still exists if it has a state file. The mark makes the next start report the
        // recording as aborted instead of looking for its pictures.
        if (fs::exists(oldest.path)) Engine::ReplaceFile(oldest.path / DiscardedFileName, "");
    }
}

// The parameters are taken by value, because the coroutine goes on after its caller has returned,
// when references to chunkPath or the logger could be stale.
Engine::Task<> CompressOnWorker(PlatformLogger logger, fs::path chunk, int64_t mostBytes) {
    auto compressing = Engine::RunOnWorker([chunk, mostBytes] {
        Compress(chunk);
        const fs::path recording = chunk.parent_path();
        // From playtest-recordings/E/R/0001, the recording is E/R, and two levels above that is
        // the folder of all recordings.
        MakeRoom(recording.parent_path().parent_path(), recording, mostBytes);
    });
    try {
        co_await compressing;
    } catch (const std::exception& error) {
        // The next start of the game tries again.
        logger.LogError("Failed to compress " + chunk.string() + ": " + error.what());
    }
}

/// Returns the time of the last recorded frame in Unix milliseconds. 0 if there is none.
int64_t EndOf(const fs::path& recording) {
    const auto text = Engine::ReadFile(recording / MetadataFileName);
    const Engine::Json data = text ? Engine::ParseJson(*text).value("data", Engine::Json::array()) : Engine::Json();
    return data.empty() ? 0 : data.back().value("timestamp", int64_t(0));
}

// The ids come from the folder names, the reverse of PathOf(). An unreadable metadata file also
// ends in the default metadata, because EndOf() runs inside the same try block.
std::shared_ptr<ExperimentMetadata> ReadState(const PlatformLogger& logger, const fs::path& recording) {
    const std::string experimentId = recording.parent_path().filename(), recordingId = recording.filename();
    try {
        if (const auto state = Engine::ReadFile(recording / StateFileName)) {
            auto metadata = std::make_shared<ExperimentMetadata>(experimentId, recordingId, Engine::ParseJson(*state));
            // The state of an interrupted recording was saved before its last frames. With a saved
            // time of 1000 and a last frame at 5000, the recording ends at 5000. Without frames,
            // 1000 remains.
            if (!metadata->Finished) metadata->FinishTime = std::max(metadata->FinishTime, EndOf(recording));
            return metadata;
        }
    } catch (const std::exception& error) {
        logger.LogWarning("Failed to load experiment state for " + experimentId + "/" + recordingId + ": " +
                          error.what() + ". Using default metadata.");
    }
    return std::make_shared<ExperimentMetadata>(experimentId, recordingId);
}

// Looks at files directly in the folder, not at those inside chunk folders. An empty extension
// matches any file.
bool HasFile(const fs::path& recording, std::string_view extension = "") {
    return std::ranges::any_of(fs::directory_iterator(recording), [extension](const fs::directory_entry& entry) {
        return entry.is_regular_file() && (extension.empty() || entry.path().extension() == extension);
    });
}

/// Reads a recording from its folder, and completes it if the game was terminated. Null if the folder contains no
/// recording, or nothing that the service must be informed of.
std::shared_ptr<ExperimentMetadata> ReadRecording(const PlatformLogger& logger, const fs::path& recording) {
    if (!IsRecording(recording)) return nullptr;
    const bool isDiscarded = fs::exists(recording / DiscardedFileName);
    // A folder without files has no state file either, so ClearRecording() removes it entirely. A
    // discarded recording with a state file loses its pictures but stays, and is reported below.
    if (isDiscarded || !HasFile(recording)) ClearRecording(recording);
    if (!fs::exists(recording)) return nullptr;
    // Chunk folders are left over if the game ended before or during their compression. They must
    // be zipped before the check for .zip files below.
    for (const fs::path& chunk : Folders(recording)) {
        if (fs::is_empty(chunk)) {
            fs::remove(chunk);
        } else {
            Compress(chunk);
        }
    }
    auto metadata = ReadState(logger, recording);
    const bool wasCutOff = !metadata->Finished;
    if (!wasCutOff && !isDiscarded) return metadata;
    // If the game ended with 0001.zip and pictures in 0002, both are archives by now and the
    // recording counts as completed. With just metadata and state, it is aborted.
    const bool isWorthSeeing = !isDiscarded && HasFile(recording, ".zip");
    if (metadata->IsWanted()) {
        metadata->CompleteExperiment(isWorthSeeing ? ExperimentResult::Completed : ExperimentResult::Aborted);
    }
    WriteState(recording, *metadata);  // after the upload, it would look as if it never had pictures
    return metadata;
}

}  // namespace

CacheManager::CacheManager(fs::path folder, const PlatformLogger& logger, int64_t mostBytes)
    : folder(std::move(folder)), logger(logger.Extend("[CacheManager]")), mostBytes(mostBytes) {}

CacheManager::~CacheManager() {
    if (metadataFile >= 0) ::close(metadataFile);
}

fs::path CacheManager::PathOf(const ExperimentMetadata& metadata) const {
    return folder / metadata.ExperimentId / metadata.RecordingId;
}

void CacheManager::StartRecording(const ExperimentMetadata& metadata) {
    const fs::path path = PathOf(metadata);
    fs::create_directories(folder);
    CheckRoom(folder);
    fs::create_directories(path);
    fs::permissions(folder, fs::perms::owner_all);  // recordings show what the player does
    // O_EXCL makes an existing recording fail instead of being overwritten. Up to this point no
    // member has changed, so a failure leaves the previous recording's file open and usable.
    const int file =
        ::open((path / MetadataFileName).c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, Engine::PrivateFile);
    if (file < 0) Fail("can't begin the recording " + path.string());
    if (metadataFile >= 0) ::close(metadataFile);
    metadataFile = file;
    metadataEnd = int64_t(DataBegin.size());
    WriteAt(file, std::string(DataBegin).append(DataEnd), 0);

    recordingPath = path;
    maxChunkSize = metadata.ChunkSize;
    currentChunk = 0;
    BeginChunk();
}

// Numbers start at 0001, because currentChunk is raised before it is used. Throws if the disk is
// nearly full, which StartRecording() passes on and CacheScreenRecording() turns into
// OnCacheFailed.
void CacheManager::BeginChunk() {
    chunkPath = recordingPath / fmt::format("{:04}", ++currentChunk);
    currentChunkSize = 0;
    CheckRoom(folder);
    fs::create_directories(chunkPath);
}

// Call it before BeginChunk(), which replaces chunkPath. Finished tasks are dropped here to keep
// the list short.
void CacheManager::CompressChunk() {
    std::erase_if(compressions, [](const Engine::Task<>& one) { return one.Done(); });
    compressions.push_back(CompressOnWorker(logger, chunkPath, mostBytes));
}

// Labels and data are inserted without escaping, so Data must already be JSON text, such as a
// number or a quoted string. Calls before StartRecording() or after StopRecording() are ignored.
void CacheManager::CacheDataRecording(std::span<const DataPayload> data) {
    if (data.empty() || metadataFile < 0) return;
    // metadataEnd is still at the end of DataBegin, 13, for the first frame, which therefore gets
    // no comma. If that frame has 13 bytes, metadataEnd becomes 26, and the second frame starts
    // there with a comma, over the old DataEnd.
    frameData = metadataEnd == int64_t(DataBegin.size()) ? "\n    {" : ",\n    {";
    for (const DataPayload& payload : data) {
        fmt::format_to(std::back_inserter(frameData), "{}\"{}\": {}", &payload == data.data() ? "" : ", ",
                       payload.Label, payload.Data);
    }
    frameData += '}';
    const size_t length = frameData.size();
    frameData += DataEnd;  // overwritten by the next frame
    try {
        WriteAt(metadataFile, frameData, metadataEnd);
        // Leaves out DataEnd. If the write throws, the position doesn't move, so the failed frame
        // isn't counted.
        metadataEnd += int64_t(length);
    } catch (const std::system_error& error) {
        logger.LogError(std::string("Failed to cache data recording: ") + error.what());
        OnCacheFailed();
    }
}

void CacheManager::CacheScreenRecording(int frameNumber, std::string_view extension,
                                        std::span<const std::byte> picture) {
    if (picture.empty()) return;
    // Assigning to the member reuses its memory for each picture.
    picturePath = chunkPath.native();
    fmt::format_to(std::back_inserter(picturePath), "/{:04}_rgb@720p.{}", frameNumber, extension);
    try {
        WritePicture(picturePath, picture);
        currentChunkSize += int64_t(picture.size());
        // The size is checked after writing, so a chunk can exceed the limit by part of its last
        // picture. With a limit of 100, pictures of 60 and 50 bytes share a chunk of 110, and the
        // next picture opens a new one.
        if (currentChunkSize < maxChunkSize) return;
        CompressChunk();
        BeginChunk();
    } catch (const std::exception& error) {
        logger.LogError(std::string("Failed to cache screen recording: ") + error.what());
        OnCacheFailed();
    }
}

void CacheManager::StopRecording(ExperimentResult result) {
    if (metadataFile < 0) return;
    ::close(std::exchange(metadataFile, -1));
    // The last chunk is usually not full, so it is compressed here. After any other result it
    // stays a plain folder, as its pictures aren't meant to be uploaded.
    if (result == ExperimentResult::Completed && currentChunkSize > 0) CompressChunk();
}

void CacheManager::ClearCache() {
    if (recordingPath.empty()) return logger.LogWarning("There's nothing cached to clear!");
    // Copies the path, because a new recording may change recordingPath before the function runs.
    const auto clear = [path = recordingPath] { ClearRecording(path); };
    if (IsCompressing()) {
        try {
            Engine::ReplaceFile(recordingPath / DiscardedFileName, "");  // in case the game ends before the compression
        } catch (const std::exception& error) {
            logger.LogError(std::string("Failed to discard a recording: ") + error.what());
        }
        // Deleting during the compression would take away files that the worker is reading, and
        // the worker could leave a new archive behind.
        const Engine::Task<> compressed = WaitForCompressionComplete();
        compressed.Then(clear);
    } else {
        clear();
    }
}

std::vector<fs::path> CacheManager::GetCachedChunkPaths(const ExperimentMetadata& metadata) const {
    std::vector<fs::path> chunks;
    std::error_code error;
    for (const fs::directory_entry& entry : fs::directory_iterator(PathOf(metadata), error)) {
        // Skips the folders of chunks that aren't compressed yet.
        if (entry.path().extension() == ".zip") chunks.push_back(entry.path());
    }
    // Zero-padded names sort in the order of recording, 0002.zip before 0010.zip, up to 9999.
    std::ranges::sort(chunks);
    return chunks;
}

std::optional<fs::path> CacheManager::GetCachedMetadataPath(const ExperimentMetadata& metadata) const {
    const fs::path path = PathOf(metadata) / MetadataFileName;
    return fs::exists(path) ? std::optional(path) : std::nullopt;
}

void CacheManager::SaveExperimentState(const ExperimentMetadata& metadata) const {
    const fs::path path = PathOf(metadata);
    // The folder isn't created here, or a recording that has been deleted would come back with
    // nothing but a state.
    if (!fs::exists(path)) {
        return logger.LogWarning("Cannot save experiment state - directory does not exist: " + path.string());
    }
    try {
        WriteState(path, metadata);
    } catch (const std::exception& error) {
        logger.LogError(std::string("Failed to save experiment state: ") + error.what());
    }
}

void CacheManager::DeleteExperimentState(const ExperimentMetadata& metadata) const {
    const fs::path path = PathOf(metadata);
    std::error_code error;
    // The state file must go first: ClearRecording() deletes the whole folder only if that file is
    // missing.
    if (fs::remove(path / StateFileName, error)) {
        logger.LogDebug("Deleted experiment state file for " + metadata.ExperimentId + "/" + metadata.RecordingId);
        if (!IsCompressing()) ClearRecording(path);  // otherwise the next start deletes it
    } else if (error) {
        logger.LogError("Failed to delete experiment state file: " + error.message());
    }
}

Engine::Task<CacheManager::Recordings> CacheManager::TryGetCachedRecordings() const {
    // List the folders now, so that a recording that begins in the meantime isn't touched.
    std::vector<fs::path> found;
    for (const fs::path& experiment : Folders(folder)) {
        std::error_code isInUse;
        // Removes an experiment's folder if it is empty. Otherwise remove() fails, returns false,
        // and the recordings inside are listed.
        if (fs::remove(experiment, isInUse)) continue;
        std::ranges::move(Folders(experiment), std::back_inserter(found));
    }
    return Engine::RunOnWorker([logger = logger, found = std::move(found)] {
        Recordings recordings;
        for (const fs::path& path : found) {
            // Caught for each recording, so that one damaged folder doesn't hide the others.
            try {
                if (auto recording = ReadRecording(logger, path)) recordings.push_back(std::move(recording));
            } catch (const std::exception& error) {
                logger.LogWarning("Can't read the recording " + path.string() + ": " + error.what());
            }
        }
        return recordings;
    });
}

bool CacheManager::IsCompressing() const {
    // Finished tasks stay in the list until the next CompressChunk(), so a list with entries
    // doesn't mean that work is going on.
    return std::ranges::any_of(compressions, [](const Engine::Task<>& one) { return !one.Done(); });
}

Engine::Task<> CacheManager::WaitForCompressionComplete() const {
    return Engine::WhenAll(compressions);
}

}  // namespace Harrowen::Platform::Playtest
