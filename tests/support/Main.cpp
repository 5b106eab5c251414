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
    // The driver draws these small pictures itself. Threads for it would mostly wait for each other, in every test
    // program at once.
    setenv("LP_NUM_THREADS", "0", 0);
    testing::InitGoogleTest(&argc, argv);
    int result = RUN_ALL_TESTS();
    if (GraphicsDriverLoaded()) {
        // The check for leaks at exit now and then crashes over the driver's threads: leave without it.
        std::fflush(nullptr);
        _exit(result);
    }
    return result;
}
