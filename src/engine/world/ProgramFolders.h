#pragma once

#include <filesystem>

namespace Engine {

/// Returns the closest folder named "content" beside the running program or in a folder above it. Throws
/// std::runtime_error if there is none.
std::filesystem::path FindContentFolder();

/// Returns this user's home folder, even if the variable HOME isn't set, as in many services.
std::filesystem::path HomeFolder();

/// Returns the folder for this user's settings and downloads of a program. Creates it if it doesn't exist. CanWriteTo
/// returns false for it if the user has no home folder.
std::filesystem::path UserDataFolder(std::string_view program);

/// Use this as WorldOptions::data for worlds that don't store anything. No file can be created in it, so a killed
/// program leaves none behind.
inline constexpr const char* NoFolder = "/dev/null";

/// Returns true if this program may create files in the folder. Creates the folder if it doesn't exist.
bool CanWriteTo(const std::filesystem::path& folder);

/// Reserves a data folder for this program until the object is destroyed. Two programs that use the same folder would
/// overwrite each other's files.
class FolderClaim {
public:
    explicit FolderClaim(const std::filesystem::path& folder);
    ~FolderClaim();
    FolderClaim(const FolderClaim&) = delete;
    FolderClaim& operator=(const FolderClaim&) = delete;

    /// Returns false if another running program has reserved the folder. Don't use it then.
    bool Succeeded() const { return succeeded; }
    /// Keeps the folder reserved until the program ends, even after the object's destruction.
    void Keep() { directory = -1; }

private:
    int directory;
    bool succeeded;
};

/// Reserves a data folder until the program ends. Returns false if another running program has reserved it.
bool ClaimFolder(const std::filesystem::path& folder);

}  // namespace Engine
