/*
 * Locates the program's content and data folders and reserves data folders with a file lock.
 * UserDataFolder and FolderClaim call CanWriteTo just to create the folder, and ignore its answer.
 */
#include "engine/world/ProgramFolders.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <stdexcept>

namespace Engine {

std::filesystem::path FindContentFolder() {
    std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe");
    for (std::filesystem::path folder = program.parent_path();; folder = folder.parent_path()) {
        if (std::filesystem::is_directory(folder / "content")) return folder / "content";
        // The root folder is its own parent, which ends the search.
        if (folder == folder.parent_path()) break;
    }
    throw std::runtime_error("There is no folder \"content\" beside " + program.string());
}

std::filesystem::path HomeFolder() {
    if (const char* home = std::getenv("HOME"); home && *home) return home;
    const passwd* user = ::getpwuid(::geteuid());
    return user ? user->pw_dir : "/nonexistent";
}

std::filesystem::path UserDataFolder(std::string_view program) {
    const char* data = std::getenv("XDG_DATA_HOME");
    // A relative XDG_DATA_HOME is ignored, like an unset one.
    std::filesystem::path folder = data && *data == '/' ? std::filesystem::path(data) : HomeFolder() / ".local/share";
    folder /= program;
    CanWriteTo(folder);
    return folder;
}

bool CanWriteTo(const std::filesystem::path& folder) {
    // A failure shows up in the access check below, which needs both rights because creating a
    // file takes write and search permission.
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    return ::access(folder.c_str(), W_OK | X_OK) == 0;
}

FolderClaim::FolderClaim(const std::filesystem::path& folder) {
    CanWriteTo(folder);
    // The lock lasts as long as the folder is open. The system releases it however the program ends.
    directory = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    // Fails only if the lock is held elsewhere, even by another claim in this same program. A
    // folder that can't be opened, such as NoFolder, counts as reserved.
    succeeded = directory < 0 || ::flock(directory, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

FolderClaim::~FolderClaim() {
    if (directory >= 0) ::close(directory);
}

bool ClaimFolder(const std::filesystem::path& folder) {
    FolderClaim claim(folder);
    // Without Keep, the destructor would close the folder and release the lock on return.
    if (claim.Succeeded()) claim.Keep();
    return claim.Succeeded();
}

}  // namespace Engine
