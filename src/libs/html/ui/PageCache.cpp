/*
 * Keeps downloaded files on disk, one per address, under the hash of that address. Write stores a
 * file and then lets KeepNewest delete the oldest ones beyond the limits. An empty folder path
 * switches the cache off, which Read, Write and Clear check first. Read and Write log system
 * errors instead of passing them on, so a page still works without its cache.
 */
#include "libs/html/ui/PageCache.h"

#include <algorithm>
#include <vector>

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/KeptFiles.h"
#include "engine/base/Log.h"
#include "engine/world/World.h"

namespace Html {

namespace files = std::filesystem;

namespace {
// SHA-256 has 32 bytes, each written as two hexadecimal digits.
constexpr size_t DigitsOfSha256 = 64;
}  // namespace

PageCache::PageCache() {
    const files::path& data = Engine::World::Current().Options().data;
    if (!data.empty()) folder = data / "pages";
}

files::path PageCache::FileOf(std::string_view address) const {
    // The hash gives names of equal length, whatever characters the address contains.
    return folder / Engine::Hex(Engine::Sha256(address));
}

std::optional<std::string> PageCache::Read(std::string_view address) const {
    if (folder.empty()) return std::nullopt;
    try {
        auto content = Engine::ReadFile(FileOf(address));
        // An empty file counts as missing, so the caller downloads it again.
        if (content && !content->empty()) return content;
    } catch (const std::system_error& error) {
        Engine::Log(Engine::LogLevel::Warning, error.what());
    }
    return std::nullopt;
}

void PageCache::Write(std::string_view address, std::string_view content) const {
    if (folder.empty()) return;
    try {
        files::create_directories(folder);
        if (!Engine::HasRoomToKeep(folder)) return;
        Engine::ReplaceFile(FileOf(address), content, Engine::PrivateFile);
        // Runs after the new file is in place, so that the limits include it.
        KeepNewest();
    } catch (const std::system_error& error) {
        Engine::Log(Engine::LogLevel::Warning, error.what());
    }
}

void PageCache::KeepNewest() const {
    constexpr size_t MostFiles = 200;
    constexpr uintmax_t MostBytes = 100'000'000;
    struct Kept {
        files::file_time_type written;
        uintmax_t bytes;
        files::path path;
    };
    std::vector<Kept> all;
    for (files::path& path : Engine::FindKeptFiles(folder, DigitsOfSha256)) {
        std::error_code isGone;  // another thread may have deleted the file
        const auto written = files::last_write_time(path, isGone);
        const uintmax_t bytes = isGone ? 0 : files::file_size(path, isGone);
        if (!isGone) all.push_back({written, bytes, std::move(path)});
    }
    std::ranges::sort(all, std::ranges::greater(), &Kept::written);
    uintmax_t bytes = 0;
    for (size_t i = 0; i < all.size(); ++i) {
        // The sum includes deleted files, so once it passes the limit, all older files go too.
        // With 60, 50 and 1 million bytes, only the newest file stays.
        bytes += all[i].bytes;
        std::error_code isGone;
        if (i >= MostFiles || bytes > MostBytes) files::remove(all[i].path, isGone);
    }
}

void PageCache::Clear() const {
    if (folder.empty()) return;
    std::error_code isGone;
    for (const files::path& path : Engine::FindKeptFiles(folder, DigitsOfSha256)) files::remove(path, isGone);
}

}  // namespace Html
