#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// Permissions of files with secrets or personal data: for the owner only.
constexpr unsigned PrivateFile = 0600;

/// All bytes of a file; none when there is no such file. Throws std::system_error when it can't be read.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

/// Writes a file in pieces and puts it in place of the one there, if any: whoever reads it, even after a crash, finds
/// the old or the new content whole. Its folder must exist. Everything throws std::system_error, and then, or without a
/// Commit, the old file stands.
class FileReplacement {
public:
    explicit FileReplacement(std::filesystem::path path, unsigned permissions = 0644);
    ~FileReplacement();
    FileReplacement(const FileReplacement&) = delete;
    FileReplacement& operator=(const FileReplacement&) = delete;

    void Write(std::string_view piece);
    void Commit();

private:
    [[noreturn]] void Fail();

    std::filesystem::path path;
    std::string temporary;
    int file = -1;
};

/// The same for content that is there as a whole.
void ReplaceFile(const std::filesystem::path& path, std::string_view content, unsigned permissions = 0644);

}  // namespace Engine
