#include "engine/world/ProgramFolders.h"

#include <cstdlib>
#include <stdexcept>

namespace Engine {

std::filesystem::path FindContentFolder() {
    std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe");
    for (std::filesystem::path folder = program.parent_path();; folder = folder.parent_path()) {
        if (std::filesystem::is_directory(folder / "content")) return folder / "content";
        if (folder == folder.parent_path()) break;
    }
    throw std::runtime_error("There is no folder \"content\" beside " + program.string());
}

std::filesystem::path UserDataFolder(std::string_view program) {
    const char* data = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    std::filesystem::path folder = data && *data == '/' ? std::filesystem::path(data)
                                                        : std::filesystem::path(home ? home : "/tmp") / ".local/share";
    folder /= program;
    std::filesystem::create_directories(folder);
    return folder;
}

}  // namespace Engine
