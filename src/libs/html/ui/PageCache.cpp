#include "libs/html/ui/PageCache.h"

#include <algorithm>
#include <vector>

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/world/World.h"

namespace Html {

namespace files = std::filesystem;

PageCache::PageCache() {
    const files::path& data = Engine::World::Current().Options().data;
    if (!data.empty()) folder = data / "pages";
}

files::path PageCache::FileOf(std::string_view address) const {
    return folder / Engine::Hex(Engine::Sha256(address));
}

std::optional<std::string> PageCache::Read(std::string_view address) const {
    if (folder.empty()) return std::nullopt;
    try {
        auto content = Engine::ReadFile(FileOf(address));
        if (content && !content->empty()) return content;
    } catch (const std::system_error& error) {
        Engine::Log(Engine::LogLevel::Warning, error.what());
    }
    return std::nullopt;
}

void PageCache::Write(std::string_view address, std::string_view content) const {
    constexpr size_t MostFiles = 200;
    if (folder.empty()) return;
    try {
        files::create_directories(folder);
        Engine::ReplaceFile(FileOf(address), content, Engine::PrivateFile);
        std::vector<std::pair<files::file_time_type, files::path>> kept;
        for (const auto& file : files::directory_iterator(folder))
            kept.emplace_back(file.last_write_time(), file.path());
        std::ranges::sort(kept);
        for (size_t i = 0; i + MostFiles < kept.size(); ++i) files::remove(kept[i].second);
    } catch (const std::system_error& error) {
        Engine::Log(Engine::LogLevel::Warning, error.what());
    }
}

void PageCache::Clear() const {
    std::error_code nothingThere;
    if (!folder.empty()) files::remove_all(folder, nothingThere);
}

}  // namespace Html
