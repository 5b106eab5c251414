#include <cstdio>
#include <cstdlib>
#include <cstring>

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
}  // namespace

int main(int argc, char** argv) {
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
