/*
 * Finds assets by address, id or label, and downloads the files that are missing. Download
 * collects the missing entries, Fetch starts several lanes, and each lane takes entries from a
 * shared queue until it is empty. FetchFile writes to a temporary file that gets its final name
 * only after its checksum was compared. The lanes and the caller's AssetOperation share one
 * AssetWork, which holds progress and outcome. Entries are passed as pointers into the catalog, so
 * it must not change after the constructor.
 */
#include "engine/assets/Assets.h"

#include <unordered_set>

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/KeptFiles.h"
#include "engine/base/Text.h"
#include "engine/world/EntityLoader.h"

namespace Engine {
namespace {

const WorldLocal<Assets> instances;

size_t ParallelDownloads(LoadingPriority priority) {
    // Low has the value 0, and doubling it would start no lane at all. Normal gives 2 * 2 = 4
    // downloads, High 4 * 2 = 8.
    return priority == LoadingPriority::Low ? 1 : size_t(priority) * 2;
}

/// Deletes downloads that the catalog doesn't contain any more, and those that a crash left unfinished.
void RemoveOthers(const std::filesystem::path& folder, const std::unordered_set<std::string>& known) {
    constexpr size_t DigitsOfSha256 = 64;
    std::error_code failed;
    for (const std::filesystem::path& file : FindKeptFiles(folder, DigitsOfSha256)) {
        if (!known.contains(file.filename())) std::filesystem::remove(file, failed);
    }
}

/// Moves a downloaded file to its final name if its checksum is right. Returns an error message; empty if it succeeded.
std::string Accept(const std::filesystem::path& fresh, const std::filesystem::path& file, const std::string& sha256) {
    auto bytes = ReadFile(fresh);
    if (!bytes || Hex(Sha256(*bytes)) != sha256) {
        std::filesystem::remove(fresh);
        return "it is not what the catalog says";
    }
    // Replaces a file that another operation has put there in the meantime; both have the same
    // checksum, so both operations succeed.
    std::filesystem::rename(fresh, file);
    return {};
}

}  // namespace

// Operations

void Detail::AssetWork::Finish(AssetStatus result, std::string problem) {
    // Status and error are set before finished completes, so that code waiting for it sees the
    // outcome. Clearing the transfers keeps their bytes from being added to a total that is
    // already full.
    status = result;
    error = std::move(problem);
    if (result == AssetStatus::Succeeded) downloaded = total;
    transfers.clear();
    finished.Complete();
}

// Adds the sizes of finished files to what running transfers have received. With files of 300 and
// 500 bytes, the first one done and 200 bytes of the second received, this is 500 of 800. The
// limit matters when a server sends more than the catalog's size.
int64_t AssetOperation::DownloadedBytes() const {
    if (!IsValid()) return 0;
    int64_t bytes = claim->work->downloaded;
    for (auto& transfer : claim->work->transfers) bytes += transfer->received;
    return std::min(bytes, claim->work->total);
}

Task<> AssetOperation::Finished() const {
    // A released or empty operation gets a completed task, so that waiting for it ends.
    if (IsValid()) return claim->work->finished.GetTask();
    TaskSource<> released;
    released.Complete();
    return released.GetTask();
}

// The catalog

Assets& Assets::Of(World& world) {
    return instances.Get(world);
}

// The catalog must be read before RemoveOthers is called, since downloads it doesn't name are
// deleted.
Assets::Assets(World& world) : world(world), folder(world.Options().data / "assets") {
    if (TemplateExists("assets/Catalog")) ReadJson(ContentJson("assets/Catalog"), catalog);
    std::unordered_set<std::string> known;
    for (auto& [address, entry] : catalog.assets) known.insert(entry.sha256);
    RemoveOthers(folder, known);
}

std::vector<const Assets::Entry*> Assets::Find(std::string_view key) const {
    std::vector<const Entry*> found;
    for (auto& entry : catalog.assets) {
        auto& [address, asset] = entry;
        bool labelled = std::find(asset.labels.begin(), asset.labels.end(), key) != asset.labels.end();
        // Ids may be left empty, so an empty key must not match them. An entry that matches in
        // several ways is still added once.
        if (labelled || address == key || (!key.empty() && asset.id == key)) found.push_back(&entry);
    }
    // A label that is listed but has no assets gives an empty result, not an error; Download then
    // succeeds at once.
    bool known = !found.empty() || std::find(catalog.labels.begin(), catalog.labels.end(), key) != catalog.labels.end();
    if (!known) throw std::runtime_error("there is no asset or label " + std::string(key));
    return found;
}

std::vector<const Assets::Entry*> Assets::Missing(std::string_view key) const {
    std::vector<const Entry*> missing = Find(key);
    // Only the size is compared here; the content is checked by Accept and ReadChecked. If the
    // file doesn't exist, file_size returns its largest value, which becomes -1 as int64_t and so
    // differs from every real size.
    std::erase_if(missing, [&](const Entry* entry) {
        std::error_code none;
        return !entry->second.Downloaded() ||
               int64_t(std::filesystem::file_size(DownloadOf(entry->second), none)) == entry->second.size;
    });
    return missing;
}

std::filesystem::path Assets::DownloadOf(const CatalogEntry& entry) const {
    return folder / entry.sha256;
}

// The first ending that fits wins: "views/LapTimer" is tried as it stands, then with ".json", and
// so on. Normalizing turns "views/../../x" into "../x", which ends the search because it leads out
// of the content folder. An empty result means that there is no file.
std::filesystem::path Assets::ContentFile(std::string_view path) const {
    for (const char* ending : {"", ".json", ".png", ".jpg"}) {
        std::filesystem::path relative = std::filesystem::path(std::string(path) + ending).lexically_normal();
        if (path.empty() || relative.is_absolute() || *relative.begin() == "..") break;
        if (std::filesystem::is_regular_file(world.Options().content / relative)) {
            return world.Options().content / relative;
        }
    }
    return {};
}

AssetLocation Assets::LocationOf(const Entry& entry) const {
    auto& [address, asset] = entry;
    // The path is returned even if the file hasn't been downloaded yet; loading it then fails in
    // ReadChecked.
    if (asset.Downloaded()) return {address, DownloadOf(asset), asset.sha256};
    return {address, ContentFile(asset.file.empty() ? address : asset.file)};
}

// Labels are not considered, and an unknown key is no error: it becomes the address itself. For an
// id, the location holds the entry's address, so Load finds the same work in memory for both.
AssetLocation Assets::Locate(std::string_view key) const {
    for (auto& entry : catalog.assets) {
        if (entry.first == key || (!key.empty() && entry.second.id == key)) return LocationOf(entry);
    }
    return {std::string(key), ContentFile(key)};
}

AssetResult<std::vector<AssetLocation>> Assets::LoadLocations(std::string_view key) {
    return Answer<std::vector<AssetLocation>>([&] {
        std::vector<AssetLocation> locations;
        for (const Entry* entry : Find(key)) locations.push_back(LocationOf(*entry));
        return locations;
    });
}

AssetResult<int64_t> Assets::DownloadSize(std::string_view key) {
    return Answer<int64_t>([&] {
        int64_t size = 0;
        for (const Entry* entry : Missing(key)) size += entry->second.size;
        return size;
    });
}

// Downloads

void Assets::SetSource(std::string_view value) {
    // The steps of a local path are escaped one by one, so that the slashes between them stay.
    // Slashes at the end are dropped because FetchFile adds its own.
    source = value;
    if (source.starts_with('/')) {
        auto steps = Split(source, "/");
        for (std::string& step : steps) step = EscapeUrl(step);
        source = "file://" + Join(steps, "/");
    }
    while (source.ends_with('/')) source.pop_back();
}

// Errors, such as an unknown key, are reported by the returned operation and not thrown. The total
// is complete before Fetch starts, because Finish copies it to the downloaded bytes.
AssetOperation Assets::Download(std::string_view key) {
    auto work = std::make_shared<Detail::AssetWork>();
    try {
        auto missing = Missing(key);
        for (const Entry* entry : missing) work->total += entry->second.size;
        if (missing.empty()) {
            work->Finish(AssetStatus::Succeeded);
        } else {
            std::filesystem::create_directories(folder);
            Fetch(work, std::move(missing));
        }
    } catch (const std::exception& error) {
        work->Finish(AssetStatus::Failed, error.what());
    }
    return AssetOperation(work);
}

Task<> Assets::Fetch(std::shared_ptr<Detail::AssetWork> work, std::vector<const Entry*> missing) {
    // Reversed, so that pop_back takes the files in the order of the catalog.
    auto queue = std::make_shared<std::vector<const Entry*>>(missing.rbegin(), missing.rend());
    std::vector<Task<>> lanes;
    // Three files at Normal priority get min(3, 4) = 3 lanes. The priority is read only here, so
    // changing it affects later downloads.
    for (size_t i = 0; i < std::min(missing.size(), ParallelDownloads(priority)); ++i)
        lanes.push_back(FetchNext(work, queue));
    std::string problem;
    try {
        co_await WhenAll(std::move(lanes));
    } catch (const std::exception& error) {
        problem = error.what();
    }
    work->Finish(problem.empty() ? AssetStatus::Succeeded : AssetStatus::Failed, problem);
}

Task<> Assets::FetchNext(std::shared_ptr<Detail::AssetWork> work, std::shared_ptr<std::vector<const Entry*>> queue) {
    while (!queue->empty()) {
        const Entry& entry = *queue->back();
        // Removed before the co_await, or another lane could take the same entry while this one
        // waits. The reference stays valid, as it refers to the catalog and not to the queue.
        queue->pop_back();
        std::string problem = co_await FetchFile(work, entry.second);
        if (problem.empty()) continue;
        // Stops the other lanes too: each ends after the file it is working on.
        queue->clear();
        throw std::runtime_error("can't download " + entry.first + ": " + problem);
    }
}

Task<std::string> Assets::FetchFile(std::shared_ptr<Detail::AssetWork> work, const CatalogEntry& entry) {
    if (source.empty()) co_return "no place is set to download from";
    auto progress = std::make_shared<WebProgress>();
    work->transfers.push_back(progress);
    // The temporary name is unique, because another operation may be downloading the same file.
    std::filesystem::path file = DownloadOf(entry), fresh = file.string() + "-" + std::to_string(++downloads);
    WebRequest request{.url = source + "/" + entry.sha256, .file = fresh, .progress = progress};
    WebResponse response = co_await request.Send();
    std::string problem = response.error;
    if (response.Ok()) {
        // Accept reads and hashes the whole file, so it runs on a worker, with copies of all it
        // needs.
        auto accept = [fresh, file, sha256 = entry.sha256] { return Accept(fresh, file, sha256); };
        problem = co_await RunOnWorker(std::move(accept));
    }
    // No co_await may come between these two steps, or DownloadedBytes would briefly drop by the
    // size of this file.
    std::erase(work->transfers, progress);
    if (problem.empty()) work->downloaded += entry.size;
    co_return problem;
}

}  // namespace Engine
