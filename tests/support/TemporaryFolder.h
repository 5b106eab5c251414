#pragma once

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

namespace Support {

/// A new, empty folder below the system's temporary folder, deleted with this object. Declare it before worlds and
/// servers that write into it, so that they end first.
class TemporaryFolder {
public:
    TemporaryFolder() = default;
    ~TemporaryFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    operator const std::filesystem::path&() const { return path; }
    friend std::filesystem::path operator/(const TemporaryFolder& folder, const std::filesystem::path& name) {
        return folder.path / name;
    }

    const std::filesystem::path path = Create();

private:
    static std::filesystem::path Create() {
        std::string pattern = (std::filesystem::temp_directory_path() / "test-XXXXXX").string();
        if (!mkdtemp(pattern.data())) throw std::runtime_error("can't create " + pattern);
        return pattern;
    }
};

}  // namespace Support
