#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>

#include <gtest/gtest.h>
#include <link.h>
#include <unistd.h>

namespace {
bool GraphicsDriverLoaded() {
    auto isDriver = [](dl_phdr_info* library, size_t, void*) -> int {
        return std::strstr(library->dlpi_name, "/dri/") != nullptr;
    };
    return dl_iterate_phdr(isDriver, nullptr) != 0;
}

/// Makes the project's folder the current one, because tests read its files by relative paths, and many editors start
/// programs in the folder that contains them. If the program isn't inside the project, the current folder stays.
void EnterProjectFolder() {
    std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe");
    while (folder.has_relative_path()) {
        folder = folder.parent_path();
        if (std::filesystem::exists(folder / "content/BuildInfo.txt")) return std::filesystem::current_path(folder);
    }
}
}  // namespace

int main(int argc, char** argv) {
    // The game speaks the player's language, but tests expect English texts.
    setenv("LC_ALL", "C", 1);
    // Settings of the match server, which many developers have set for other programs.
    for (const char* variable : {"PORT", "STACK", "LOG_LEVEL"}) unsetenv(variable);
    EnterProjectFolder();  // before InitGoogleTest, which looks for the accounts that SavesTest opens
    // Small pictures are drawn faster without the driver's worker threads, especially while several test programs run
    // at once.
    setenv("LP_NUM_THREADS", "0", 0);
    testing::InitGoogleTest(&argc, argv);
    int result = RUN_ALL_TESTS();
    if (GraphicsDriverLoaded()) {
        // The leak check at exit sometimes crashes because of the driver's threads, so the program exits without it.
        std::fflush(nullptr);
        _exit(result);
    }
    return result;
}
