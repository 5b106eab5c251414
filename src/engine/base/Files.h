#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// Permissions of files with secrets or personal data: only the owner can read and write them.
constexpr unsigned PrivateFile = 0600;

/// Returns the content of a file; empty if the file doesn't exist. Throws std::system_error if it can't be read.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

/// Deletes the file if it is a link; its target stays. Call it before you send or overwrite a file of the data folder:
/// players also get that folder from others, and a link in it could lead to any of their files.
void RemoveLink(const std::filesystem::path& path);

/// Replaces a file atomically. Write the new content in pieces, then call Commit: even after a crash, readers find
/// either the old or the new content, complete. Without Commit the old file stays. The folder must exist. If a function
/// fails, it throws std::system_error and the old file stays.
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

/// Replaces a file atomically, like FileReplacement, with content that is complete already.
void ReplaceFile(const std::filesystem::path& path, std::string_view content, unsigned permissions = 0644);

}  // namespace Engine
