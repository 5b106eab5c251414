#include "engine/base/JsonFiles.h"

#include <algorithm>

namespace Engine {

std::vector<std::filesystem::path> JsonFilesIn(const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> files;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(folder, none)) {
        const std::filesystem::path& file = entry.path();
        if (file.extension() == ".json" && !file.filename().string().starts_with('.')) files.push_back(file);
    }
    std::ranges::sort(files);
    return files;
}

}  // namespace Engine
