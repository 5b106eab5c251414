#include "engine/base/LogOutput.h"

#include <chrono>
#include <string>
#include <thread>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Engine {
namespace {

/// Opens the same terminal or pipe once more, so that writing to it never blocks. Changing the program's own descriptor
/// would also affect the shell and other programs. Returns -1 for files, and if it isn't possible.
int OpenWithoutBlocking(int file) {
    struct stat facts;
    if (::fstat(file, &facts) != 0 || S_ISREG(facts.st_mode)) return -1;
    const std::string path = "/proc/self/fd/" + std::to_string(file);
    return ::open(path.c_str(), O_WRONLY | O_NONBLOCK | O_NOCTTY | O_CLOEXEC);
}

}  // namespace

// Other threads may still write while the program ends, so neither needs a destructor.
LogOutput& LogOutput::StandardOutput() {
    static constinit LogOutput output(STDOUT_FILENO);
    return output;
}
LogOutput& LogOutput::StandardError() {
    static constinit LogOutput output(STDERR_FILENO);
    return output;
}

void LogOutput::KeepStderrFromBlocking() {
    const int opened = OpenWithoutBlocking(STDERR_FILENO);
    if (opened < 0) return;
    ::dup2(opened, STDERR_FILENO);
    ::close(opened);
}

void LogOutput::Write(std::string_view text) {
    std::lock_guard guard(lock);
    if (dropped > 0 && !Put("\n" + std::to_string(dropped) + " lines are missing here: nobody read them\n")) {
        ++dropped;
        return;
    }
    dropped = 0;
    if (!Put(text)) dropped = 1;
}

bool LogOutput::Put(std::string_view text) {
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::milliseconds(dropped > 0 ? 0 : 20);
    const int opened = OpenWithoutBlocking(file), target = opened >= 0 ? opened : file;
    // Another user's terminal can't be opened. So the program's own descriptor is changed, but only for a moment.
    const int mode = ::fcntl(target, F_GETFL);
    const bool mayBlock = !(mode & O_NONBLOCK);
    if (mayBlock) ::fcntl(target, F_SETFL, mode | O_NONBLOCK);
    while (!text.empty()) {
        const ssize_t written = ::write(target, text.data(), text.size());
        if (written > 0) {
            text.remove_prefix(size_t(written));
        } else if (Clock::now() < end) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        } else {
            break;
        }
    }
    if (mayBlock) ::fcntl(target, F_SETFL, mode);
    if (opened >= 0) ::close(opened);
    return text.empty();
}

}  // namespace Engine
